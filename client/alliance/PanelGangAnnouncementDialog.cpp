#include "client/alliance/PanelGangAnnouncementDialog.h"

#include "client/alliance/DutyNote.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/Session.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelGangAnnouncementDialog, nodes(InputText, InputCountText, DutyText), clicks(OnConfirmClick, OnCloseClick),
      controllers(IsLeader));

void PanelGangAnnouncementDialog::SetData(const std::string& curAnnouncement, bool isLeader, Confirmed confirmCallback)
{
    _curAnnouncement = curAnnouncement;
    _isLeader = isLeader;
    _ConfirmCallback = std::move(confirmCallback);
    SkeinPanel::SetData();
}

void PanelGangAnnouncementDialog::Start()
{
    InputText->onChange.Add(this, [this](ui::Event&) { OnChangeText(); });
    SetStart();
}

void PanelGangAnnouncementDialog::UpdateView()
{
    SetPage("IsLeader", _isLeader);
    if (!_isLeader) DutyNote::Show(*this, DutyText);
    const bool goesOn = _draft.author == Session::RoleId() && _draft.before == _curAnnouncement;
    InputText->SetText(goesOn ? _draft.text : _curAnnouncement);
    OnChangeText();
}

void PanelGangAnnouncementDialog::OnChangeText()
{
    InputCountText->Fill({ForbidenPhaseManager::LenStr(InputText->GetText())});
}

void PanelGangAnnouncementDialog::OnCloseClick(ui::Event&)
{
    ConfirmLoss(this, InputText->GetText() != _curAnnouncement, [this] { Finish(); });
}

void PanelGangAnnouncementDialog::Finish()
{
    InputText->SetText(_curAnnouncement);
    Close();
}

void PanelGangAnnouncementDialog::OnDestroy()
{
    _draft = {Session::RoleId(), _curAnnouncement, InputText->GetText()};
}

void PanelGangAnnouncementDialog::OnConfirmClick(ui::Event&)
{
    const std::string text = InputText->GetText();
    if (ForbidenPhaseManager::CheckHasForbidenPhase(text, false)) {
        InputText->SetText(ForbidenPhaseManager::RemoveForbidenPhase(text));
        return OnChangeText();
    }
    const std::string announcement = ForbidenPhaseManager::ReplaceForbidenPhase(text);
    Ask<LobbyChangeAnnouncementReq, LobbyChangeAnnouncementRep>(this, {._announcement = announcement},
                                                                [this, announcement](const auto&) {
                                                                    if (_ConfirmCallback)
                                                                        _ConfirmCallback(announcement);
                                                                    Finish();
                                                                });
}
