/*
 * Lets the player edit the alliance's announcement, shows its length as the text changes and sends
 * it to the lobby. Confirming a text with a forbidden phrase only puts the cleaned text into the
 * field, and it takes another confirmation to send it. Once the lobby answers, the caller's
 * callback gets the text, and then the dialog closes.
 */
#include "client/alliance/PanelGangAnnouncementDialog.h"

#include "client/chat/ForbidenPhaseManager.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelGangAnnouncementDialog, nodes(InputText, InputCountText), clicks(OnConfirmClick, OnCloseClick));

void PanelGangAnnouncementDialog::SetData(const std::string& curAnnouncement, Confirmed confirmCallback)
{
    _curAnnouncement = curAnnouncement;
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
    InputText->SetText(_curAnnouncement);
    // Sets the count for the initial text without relying on a change event.
    OnChangeText();
}

void PanelGangAnnouncementDialog::OnChangeText()
{
    InputCountText->Fill({ForbidenPhaseManager::LenStr(InputText->GetText())});
}

void PanelGangAnnouncementDialog::OnConfirmClick(ui::Event&)
{
    const std::string text = InputText->GetText();
    if (ForbidenPhaseManager::CheckHasForbidenPhase(text, false)) {
        InputText->SetText(ForbidenPhaseManager::RemoveForbidenPhase(text));
        return OnChangeText();
    }
    // The lambda keeps its own copy, so the callback gets exactly the text that was sent, whatever
    // the field holds by then.
    const std::string announcement = ForbidenPhaseManager::ReplaceForbidenPhase(text);
    Ask<LobbyChangeAnnouncementReq, LobbyChangeAnnouncementRep>(this, {._announcement = announcement},
                                                                [this, announcement](const auto&) {
                                                                    if (_ConfirmCallback)
                                                                        _ConfirmCallback(announcement);
                                                                    Close();
                                                                });
}
