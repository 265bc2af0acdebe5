/*
 * Shows the list that MailManager holds and keeps the ticks, by mail id, which the rows set.
 * Opening the page asks for what has changed and draws the known mails meanwhile; the manager's
 * signals cause the later redraws. Deleting gathers the ticked mails that are still listed, asks
 * the player and hands their ids to the manager.
 */
#include "client/chat/mails/PanelMailListMain.h"

#include "client/chat/mails/MailManager.h"
#include "client/chat/mails/PanelMailListItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ListRows.h"

#include <algorithm>

PANEL(PanelMailListMain, nodes(GItemList), clicks(OnSelectedAllClick, OnMailAddClick, OnDeleteMailClick),
      controllers(IsEmpty));

void PanelMailListMain::OnCreate()
{
    // Used as the sign that the list has changed, so the flag itself is ignored.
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
    // A copy on purpose: the row callback holds it too, so an index stays in range even if the
    // manager's list shrinks later. It copies pointers, and the mails stay shared.
    const auto mails = MailManager::Instance()->ListMail();
    SetGListRows<PanelMailListItem>(GItemList, mails.size(),
                                    [this, mails](auto& item, int32_t index) { item.SetData(mails[index], _ticks); });
    SetPage("IsEmpty", mails.empty());
}

void PanelMailListMain::OnMailAddClick(ui::Event&)
{
    MailManager::Instance()->SendPersonalMail();
}

// Gifts that wait are not lost by a tap on "all". When all others have their ticks, it takes them away.
void PanelMailListMain::OnSelectedAllClick(ui::Event&)
{
    // With mails 1, 2 and 3 and a gift waiting in 2, the set is 1 and 3.
    std::set<int32_t> all;
    for (const auto& mail : MailManager::Instance()->ListMail())
        if (!mail->hasAppendix) all.insert(mail->id);
    _ticks.Toggle(std::move(all));
    UpdateView();
}

void PanelMailListMain::OnDeleteMailClick(ui::Event&)
{
    MailManager::List selected;
    // Going through the list rather than the ticks drops ids whose mails are gone.
    std::ranges::copy_if(MailManager::Instance()->ListMail(), std::back_inserter(selected),
                         [this](const Shared<LobbyMail>& mail) { return _ticks.Has(mail->id); });
    if (selected.empty()) return;
    std::vector<int32_t> ids(selected.size());
    std::ranges::transform(selected, ids.begin(), &LobbyMail::id);
    const auto isAny = [&](bool LobbyMail::*state) { return std::ranges::count(selected, true, state) > 0; };
    // The graver loss is asked about first: if one ticked mail has a gift and another is unread,
    // the question names the gift.
    const char* question = isAny(&LobbyMail::hasAppendix) ? "MAIL_CONFIRM_DELETE_HAS_UNCOLLET"
                           : isAny(&LobbyMail::readState) ? "MAIL_CONFIRM_DELETE_HAS_UNREAD"
                                                          : "MAIL_CONFIRM_DELETE";
    // The ids are copied into the callback, so ticks changed after the question can't alter what
    // is deleted.
    Confirm(this, "MAIL_TITLE_DELETE", Localization::Rich(question),
            [ids] { MailManager::Instance()->RequestRemoveMail(ids); });
}
