/*
 * Keeps the player's mails in step with the lobby and tells the rest of the client about unread
 * ones. Both list requests are answered through the listener set in OnCreate, which merges new
 * mails and removes deleted ones. Changes to the list or to a mail's read state end in
 * ValidateUnReadMails, which sorts, counts and raises the signals. Removing mails and taking an
 * appendix change the local data once the lobby has replied.
 */
#include "client/chat/mails/MailManager.h"

#include "client/chat/mails/PanelSendMailDialog.h"
#include "client/core/RoleManager.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/player/Reminders.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>
#include <tuple>

static const AfterLogin mails([] { MailManager::Instance()->MailRequest(); });

Ref<MailManager> MailManager::Instance()
{
    static Ref<MailManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void MailManager::OnCreate()
{
    SocketWorker::AddProtListener<LobbyMailListRes>(this, &MailManager::OnLobbyMailListRes);
}

Shared<LobbyMail> MailManager::Find(int32_t id) const
{
    const auto found = std::ranges::find(_listMail, id, &LobbyMail::id);
    return found == _listMail.end() ? nullptr : *found;
}

int32_t MailManager::GetUnReadNum() const
{
    // In spite of its name, readState is true while a mail is unread; SetMailReadState sets it to
    // false.
    return static_cast<int32_t>(std::ranges::count(_listMail, true, &LobbyMail::readState));
}

// --- In step with the lobby

void MailManager::MailRequest()
{
    AskQuietly<LobbyMailListReq, LobbyMailListRes>(this);
}

void MailManager::RequestMailAppend()
{
    LobbyMailListReq::Data request;
    // The ids already held go along with the request, whereas MailRequest sends none.
    for (const auto& mail : _listMail)
        request.exists.push_back(mail->id);
    AskQuietly<LobbyMailListReq, LobbyMailListRes>(this, request);
}

void MailManager::OnLobbyMailListRes(const LobbyMailListRes::Data& reply)
{
    AddMailList(reply.mailList);
    // This has to come second: AddMailList neither sorts nor raises anything, and RemoveMail does
    // both for the new mails too, even when nothing was deleted.
    RemoveMail(reply.deleted);
}

// A mail that is held already keeps what the player has done with it.
void MailManager::AddMailList(const List& mails)
{
    for (const auto& mail : mails)
        if (!Find(mail->id)) _listMail.push_back(mail);
}

void MailManager::RemoveMail(const std::vector<int32_t>& ids)
{
    std::erase_if(_listMail, [&](const auto& mail) { return std::ranges::find(ids, mail->id) != ids.end(); });
    ValidateUnReadMails();
}

void MailManager::SetMailReadState(int32_t id)
{
    if (const auto mail = Find(id)) mail->readState = false;
    ValidateUnReadMails();
}

void MailManager::RequestRemoveMail(std::vector<int32_t> ids)
{
    // The ids are captured because the removal uses what was asked for and doesn't look at the
    // reply.
    Ask<LobbyRemoveMailReq, LobbyRemoveMailRes>(this, {.mailIds = ids}, [this, ids](const auto&) { RemoveMail(ids); });
}

void MailManager::RequestTakeAppendix(int32_t id)
{
    Ask<LobbyTakeAppendixReq, LobbyTakeAppendixRes>(this, {.mailId = id}, [this, id](const auto&) {
        SetMailColletState(id);
        GameUtils::SynPlayerGem();
    });
}

void MailManager::SetMailColletState(int32_t id)
{
    if (const auto mail = Find(id)) mail->hasAppendix = false;
    // Raised even if the mail has been removed in the meantime.
    OnMailCollectChange.Raise();
}

void MailManager::ValidateUnReadMails()
{
    // Unread mails come first, and within each group the latest. Unread from 100, read from 300
    // and unread from 200 end up as 200, 100, 300. Mails that are equal in both keep their order.
    std::ranges::stable_sort(_listMail, std::greater(),
                             [](const auto& mail) { return std::tuple(mail->readState, mail->sendTime); });
    const int32_t unread = GetUnReadNum();
    // The number is announced only when it differs from the last one, while the reminder and the
    // red point are set on each call.
    if (unread != _lastUnReadNum) {
        _lastUnReadNum = unread;
        OnMailNumberChange.Raise(unread);
    }
    Reminders::Set(RemindType::Mail, unread > 0);
    OnMailRedPoint.Raise(unread > 0);
}

// --- Writing

void MailManager::SendPersonalMail(const std::string& receiverName)
{
    if (const auto dialog = UIManager::Instance()->AddPopupPanel<PanelSendMailDialog>())
        dialog->SetData(PanelSendMailDialog::Personal, receiverName);
}

void MailManager::SendGangMail()
{
    if (const auto dialog = UIManager::Instance()->AddPopupPanel<PanelSendMailDialog>())
        dialog->SetData(PanelSendMailDialog::Gang, {});
}
