/*
 * Draws one row of the mail list and handles its two taps: one on the row opens PanelMailDetail
 * with the same shared mail, one on the button writes the tick into the list's Ticks. The row
 * keeps no tick of its own, so a redraw takes it from there again by mail id.
 */
#include "client/chat/mails/PanelMailListItem.h"

#include "client/chat/mails/MailTexts.h"
#include "client/chat/mails/PanelMailDetail.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelMailListItem, nodes(GOperateBtn, GSenderText, GTitleText, GTimeText), clicks(), controllers(changeState));

void PanelMailListItem::Start()
{
    Panel->onClick.Add(this, &PanelMailListItem::OnItemClick);
    GOperateBtn->onClick.Add(this, &PanelMailListItem::OnOperateClick);
    SetStart();
}

void PanelMailListItem::SetData(const Shared<LobbyMail>& mailInfo, Ticks& ticks)
{
    _mailInfo = mailInfo;
    // A bare pointer: the Ticks must outlive the row's use of them, and SetData must come before
    // UpdateView or a tap.
    _ticks = &ticks;
    SkeinPanel::SetData();
}

static const char* StateOf(const LobbyMail& mail)
{
    // The order decides: a waiting gift wins over everything else, so an unread system mail with a
    // gift shows "gift". A readState of true means unread, and only then does the type choose the
    // page.
    if (mail.hasAppendix) return "gift";
    if (!mail.readState) return "read";
    switch (mail.type) {
    case LobbyMail::SystemMail:
        return "system";
    case LobbyMail::GangMail:
        return "alliance";
    default:
        return "personal";
    }
}

void PanelMailListItem::UpdateView()
{
    GSenderText->SetText(_mailInfo->senderName());
    GTitleText->SetText(_mailInfo->title());
    GTimeText->SetText(MailTime(_mailInfo->sendTime));
    GOperateBtn->SetSelected(_ticks->Has(_mailInfo->id));
    SetPage("changeState", StateOf(*_mailInfo));
}

void PanelMailListItem::OnItemClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelMailDetail>()->SetData(_mailInfo);
}

void PanelMailListItem::OnOperateClick(ui::Event& event)
{
    // Keeps the tap from going on to the row, which would open the mail as well.
    event.Stop();
    _ticks->Set(_mailInfo->id, GOperateBtn->IsSelected());
}
