#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/social_mail.h"

#include <string>
#include <vector>

// The role's mails as the lobby lists them: who wrote, when and about what. Their texts and gifts are asked for when
// one is opened. The list outlives scenes.
class MailManager : public Component {
public:
    using List = std::vector<Shared<LobbyMail>>;

    static Ref<MailManager> Instance();

    // Unread ones first, then the newest.
    const List& ListMail() const { return _listMail; }
    // None when the list doesn't hold it any more.
    Shared<LobbyMail> Find(int32_t id) const;
    int32_t GetUnReadNum() const;

    // After each login: all mails.
    void MailRequest();
    // What has changed since.
    void RequestMailAppend();

    void SetMailReadState(int32_t id);
    // Both tell the player when the lobby refuses.
    void RequestRemoveMail(std::vector<int32_t> ids);
    void RequestTakeAppendix(int32_t id);

    // The window to write one. Without a name the player fills in the receiver.
    void SendPersonalMail(const std::string& receiverName = {});
    void SendGangMail();

    Signal<int32_t> OnMailNumberChange; // of unread mails
    Signal<bool> OnMailRedPoint;        // whether any is unread, at each change of the list
    Signal<> OnMailCollectChange;

protected:
    void OnCreate() override;

private:
    void OnLobbyMailListRes(const LobbyMailListRes::Data& reply);
    void AddMailList(const List& mails);
    void RemoveMail(const std::vector<int32_t>& ids);
    void SetMailColletState(int32_t id);
    void ValidateUnReadMails();

    List _listMail;
    int32_t _lastUnReadNum = 0;
};
