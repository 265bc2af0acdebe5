#include "client/chat/mails/PanelMailListMain.h"

#include "client/chat/mails/MailManager.h"
#include "client/core/Localization.h"
#include "client/ui/SkeinManager.h"
#include "client/ui/UIManager.h"

#include <algorithm>

PANEL(PanelMailListMain, nodes(GItemList), clicks(OnSelectedAllClick, OnMailAddClick, OnDeleteMailClick),
      controllers(IsEmpty));

void PanelMailListMain::OnCreate()
{
    MailManager::Instance()->OnMailRedPoint.Add(this, [this](bool) { TryUpdateView(); });
    MailManager::Instance()->OnMailCollectChange.Add(this, &PanelMailListMain::TryUpdateView);
}

void PanelMailListMain::OnEnable()
{
    MailManager::Instance()->RequestMailAppend();
    SetData();
}

void PanelMailListMain::UpdateView()
{
    const std::vector<int32_t> selected = Selected();
    _csItemList.clear();
    GItemList->ReturnItems();
    for (const auto& mail : MailManager::Instance()->ListMail()) {
        const auto item = SkeinManager::GListAddItemFromPool<PanelMailListItem>(GItemList);
        item->SetData(mail);
        item->SetSelectState(std::ranges::find(selected, mail->id) != selected.end());
        _csItemList.push_back(item);
    }
    SetPage("IsEmpty", _csItemList.empty());
}

std::vector<int32_t> PanelMailListMain::Selected() const
{
    std::vector<int32_t> ids;
    for (const auto& item : _csItemList)
        if (item->IsSelected()) ids.push_back(item->MailInfo()->id);
    return ids;
}

void PanelMailListMain::OnMailAddClick(ui::Event&)
{
    MailManager::Instance()->SendPersonalMail();
}

// Gifts that wait are not lost by a tap on "all".
void PanelMailListMain::OnSelectedAllClick(ui::Event&)
{
    m_bCheckAll = !m_bCheckAll;
    for (const auto& item : _csItemList)
        item->SetSelectState(m_bCheckAll && !item->MailInfo()->hasAppendix);
}

void PanelMailListMain::OnDeleteMailClick(ui::Event&)
{
    const std::vector<int32_t> ids = Selected();
    if (ids.empty()) return;
    const auto isAny = [&](bool LobbyMail::*state) {
        return std::ranges::any_of(_csItemList,
                                   [&](const auto& item) { return item->IsSelected() && (*item->MailInfo()).*state; });
    };
    const char* question = isAny(&LobbyMail::readState)     ? "MAIL_CONFIRM_DELETE_HAS_UNREAD"
                           : isAny(&LobbyMail::hasAppendix) ? "MAIL_CONFIRM_DELETE_HAS_UNCOLLET"
                                                            : "MAIL_CONFIRM_DELETE";
    UIManager::Instance()->ShowMessageBox(Localization::Get("MAIL_TITLE_DELETE"), Localization::Get(question),
                                          Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
                                          [ids](int32_t button) {
                                              if (button == 0) MailManager::Instance()->RequestRemoveMail(ids);
                                          });
}
