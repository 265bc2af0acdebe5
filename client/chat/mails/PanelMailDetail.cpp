/*
 * Shows one mail in two steps: the list's entry, kept in _mail, is there from the start, and the
 * lobby's reply brings the text and the gifts into _mailResData. SetData stores the entry and
 * sends the request; whatever needs the reply tests _mailResData for null first, since the player
 * can act before it comes. Collecting, deleting and marking as read go through MailManager, whose
 * OnMailCollectChange leads back here to redraw the gifts.
 */
#include "client/chat/mails/PanelMailDetail.h"

#include "client/chat/friends/FriendsManager.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/chat/mails/MailManager.h"
#include "client/chat/mails/MailTexts.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelMailDetail, nodes(GSenderText, GSenderBtn, GTitleText, GTimeText, GContentText, GAppendList),
      clicks(OnPopupMenuClick, OnReplyClick, OnDeleteMailClick, OnCollectAllClick, OnCloseClick),
      controllers(type, enclosure));

void PanelMailDetail::Start()
{
    GContentText->onLink.Add(this, &PanelMailDetail::OnLinkClick);
    MailManager::Instance()->OnMailCollectChange.Add(this, &PanelMailDetail::UpdateAppendixes);
    SetStart();
}

void PanelMailDetail::SetData(const Shared<LobbyMail>& mail)
{
    // UpdateView dereferences _mail without a test, so the entry has to be in place before
    // anything can draw.
    _mail = mail;
    SkeinPanel::SetData();
    AskToShow<LobbyReadMailReq, LobbyReadMailRes>(this, {.mailId = mail->id}, &PanelMailDetail::OnLobbyReadMailRes);
}

void PanelMailDetail::OnLobbyReadMailRes(const LobbyReadMailRes::Data& reply)
{
    // The handler gets a reference, but the text and gifts are needed for later redraws, so the
    // panel keeps its own copy.
    _mailResData = Share(LobbyReadMailRes::Data(reply));
    TryUpdateView();
}

// The game's own mails may hold marks and one tag <text="words" url="address">. What players write is shown as it is,
// also where it is filled into those.
static ui::Marked ParseMailContent(const LobbyMail& mail, const LobbyReadMailRes::Data& reply)
{
    constexpr std::string_view Begin = "<text=\"", End = "\">";
    // Alliance mails leave here too, so a tag written by a player stays plain text.
    if (mail.type != LobbyMail::SystemMail) return {ui::RichText::Escape(reply.content())};
    const std::string raw = Localization::TryParseOwn(reply._content).text;
    const size_t begin = raw.find(Begin);
    // One test covers both failures: without an opening the search for the closing is skipped and
    // end is npos, as it is when the closing is missing.
    const size_t end = begin == raw.npos ? raw.npos : raw.find(End, begin);
    if (end == raw.npos) return {raw};
    // The piece is cut just before the closing quote. With the words "here" and the address "shop"
    // it splits at the quotes into four parts: the opening, here, the url key and shop. A further
    // quote inside either value gives more than four, and the mail then shows unchanged.
    const std::vector<std::string> parts = config::Split(raw.substr(begin, end - begin), '"');
    if (parts.size() != 4) return {raw};
    const std::string &words = parts[1], &address = parts[3];
    // The words are escaped before they go between marks. If the address holds a bracket, they
    // keep the colour but get no link.
    std::string link = "[color=info]" + ui::RichText::Escape(words) + "[/color]";
    const bool isSafe = address.find_first_of("[]") == address.npos; // else it could end the mark and begin others
    if (isSafe) link = "[url=" + address + ']' + link + "[/url]";
    // The first tag alone is replaced; text before and after it is kept, with End.size() skipping
    // the closing quote and bracket.
    return {raw.substr(0, begin) + link + raw.substr(end + End.size())};
}

void PanelMailDetail::UpdateView()
{
    // Generic because the list's entry and the reply are different types that offer the same
    // header members.
    const auto show = [this](const auto& mail) {
        GSenderText->SetText(mail.senderName());
        GSenderBtn->SetText(mail.senderName());
        GTitleText->SetText(mail.title());
        GTimeText->SetText(MailTime(mail.sendTime));
    };
    // Once the reply is here its header replaces the entry's. The type is still read from _mail.
    _mailResData ? show(*_mailResData) : show(*_mail);
    SetPage("type", _mail->type == LobbyMail::SystemMail ? "system"
                    : _mail->type == LobbyMail::GangMail ? "alliance"
                                                         : "personal");
    // Until the reply comes, an empty text takes the place of whatever the widget held.
    GContentText->SetText(_mailResData ? ParseMailContent(*_mail, *_mailResData) : ui::Marked());
    UpdateAppendixes();
}

void PanelMailDetail::UpdateAppendixes()
{
    // The reply is not asked for again after collecting, so its list of gifts stays filled. The
    // flag of the shared entry is what can hide them: three gifts in the reply with hasAppendix
    // false show none.
    const bool hasAny = _mailResData && !_mailResData->appendixes.empty() && _mail->hasAppendix;
    SetPage("enclosure", hasAny);
    if (!hasAny) return;
    SkeinTools::SetGListData<PanelPartGoods>(
        GAppendList, _mailResData->appendixes,
        [](PanelPartGoods& item, const auto& goods, int32_t) { item.SetData(goods.first, goods.second); });
}

// Only pages of the web open.
void PanelMailDetail::OnLinkClick(ui::Event& event)
{
    UIManager::Instance()->ShowWebView(event.data);
}

void PanelMailDetail::OnPopupMenuClick(ui::Event& event)
{
    // The menu acts on the sender as a role, so mails of the other types have none.
    if (_mail->type != LobbyMail::PersionalMail) return;
    const auto friends = FriendsManager::Instance();
    std::vector<std::string> entries{RoleMenu::PrivateChat, RoleMenu::Mail, RoleMenu::Details};
    if (!friends->IsInFriendList(_mail->senderId)) entries.push_back(RoleMenu::AddFriend);
    if (!friends->IsInBlack(_mail->senderId)) entries.push_back(RoleMenu::Block);
    if (Session::EnterBattleData->gangId > 0) entries.push_back(RoleMenu::InviteToGang);
    UIManager::Instance()->ShowCommonPopUpMenu(
        event.place, std::move(entries), [panel = Ref(this)](int32_t index, const std::string& entry) {
            // The menu can still be open when the panel is gone, hence the Ref and its test. An
            // index below 0 counts as no choice and leaves the mail open.
            if (index < 0 || !panel) return;
            RoleMenu::Choose(entry, {panel->_mail->senderId, panel->_mail->_senderName});
            panel->CloseAsRead();
        });
}

void PanelMailDetail::OnReplyClick(ui::Event&)
{
    MailManager::Instance()->SendPersonalMail(_mail->_senderName);
    Close();
}

void PanelMailDetail::OnDeleteMailClick(ui::Event&)
{
    const char* question = _mail->hasAppendix ? "MAIL_CONFIRM_DELETE_HAS_UNCOLLET" : "MAIL_CONFIRM_DELETE";
    Confirm(this, "MAIL_TITLE_DELETE", Localization::Rich(question), [this] {
        // The window closes without waiting for the lobby's answer; a refusal is told by
        // MailManager.
        MailManager::Instance()->RequestRemoveMail({_mail->id});
        CloseAsRead();
    });
}

void PanelMailDetail::OnCollectAllClick(ui::Event&)
{
    // Nothing changes in the window yet: the gifts are redrawn when OnMailCollectChange fires.
    MailManager::Instance()->RequestTakeAppendix(_mail->id);
}

void PanelMailDetail::CloseAsRead()
{
    // A mail closed before its text arrived has not been seen, so it isn't marked as read.
    if (_mailResData) MailManager::Instance()->SetMailReadState(_mail->id);
    Close();
}
