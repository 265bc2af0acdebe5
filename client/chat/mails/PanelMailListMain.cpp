#include "client/chat/mails/PanelMailListMain.h"

#include "client/chat/mails/MailManager.h"
#include "client/chat/mails/PanelMailListItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/WhileShown.h"

#include <algorithm>
#include <functional>
#include <tuple>

PANEL(PanelMailListMain, nodes(GItemList), clicks(OnSelectedAllClick, OnMailAddClick, OnDeleteMailClick),
      controllers(IsEmpty));

void PanelMailListMain::OnCreate()
{
    MailManager::Instance()->OnMailRedPoint.Add(this, [this](bool) { TryUpdateView(); });
    MailManager::Instance()->OnMailCollectChange.Add(this, &PanelMailListMain::TryUpdateView);
    WhileShown(*this, [] { MailManager::Instance()->RequestMailAppend(); });
}

void PanelMailListMain::OnEnable()
{
    _wereUnread.clear();
    _first = 0;
    MailManager::Instance()->RequestMailAppend();
    SetData();
}

// What the player reads here stays where it is: in its place the next tap would hit another one.
void PanelMailListMain::UpdateView()
{
    auto mails = MailManager::Instance()->ListMail();
    for (const auto& mail : mails)
        if (mail->readState) _wereUnread.insert(mail->id);
    std::ranges::stable_sort(mails, std::greater(), [this](const auto& mail) {
        return std::tuple(_wereUnread.contains(mail->id), mail->sendTime, mail->id);
    });
    SetGListRows<PanelMailListItem>(GItemList, mails.size(),
                                    [this, mails](auto& item, int32_t index) { item.SetData(mails[index], _ticks); });
    SetPage("IsEmpty", mails.empty() && MailManager::Instance()->IsKnown());
    const auto known = std::ranges::find(mails, _first, &LobbyMail::id);
    if (known != mails.end()) KeepPlace(GItemList, known - mails.begin());
    _first = mails.empty() ? 0 : mails.front()->id;
}

void PanelMailListMain::OnMailAddClick(ui::Event&)
{
    MailManager::Instance()->SendPersonalMail();
}

// Gifts that wait are not lost by a tap on "all". When all others have their ticks, it takes them away.
void PanelMailListMain::OnSelectedAllClick(ui::Event&)
{
    std::set<int32_t> all;
    for (const auto& mail : MailManager::Instance()->ListMail())
        if (!mail->hasAppendix) all.insert(mail->id);
    if (all.empty() && !MailManager::Instance()->ListMail().empty()) return Tell("MAIL_GIFTS_STAY");
    _ticks.Toggle(std::move(all));
    UpdateView();
}

void PanelMailListMain::OnDeleteMailClick(ui::Event&)
{
    MailManager::List selected;
    std::ranges::copy_if(MailManager::Instance()->ListMail(), std::back_inserter(selected),
                         [this](const Shared<LobbyMail>& mail) { return _ticks.Has(mail->id); });
    if (selected.empty()) return Tell("MAIL_CHOOSE_FIRST");
    std::vector<int32_t> ids(selected.size());
    std::ranges::transform(selected, ids.begin(), &LobbyMail::id);
    const auto isAny = [&](bool LobbyMail::*state) { return std::ranges::count(selected, true, state) > 0; };
    const bool isUnread = isAny(&LobbyMail::readState), hasGifts = isAny(&LobbyMail::hasAppendix);
    ui::Marked question = Localization::Rich(isUnread   ? "MAIL_CONFIRM_DELETE_HAS_UNREAD"
                                             : hasGifts ? "MAIL_CONFIRM_DELETE_HAS_UNCOLLET"
                                                        : "MAIL_CONFIRM_DELETE");
    if (isUnread && hasGifts) question.text += "\n" + Localization::Rich("MAIL_GIFTS_ARE_LOST").text;
    Confirm(this, "MAIL_TITLE_DELETE", question, [ids] { MailManager::Instance()->RequestRemoveMail(ids); });
}
