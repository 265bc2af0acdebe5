#include "client/chat/friends/RoleMenu.h"

#include "client/chat/ChatManager.h"
#include "client/chat/friends/FriendsManager.h"
#include "client/chat/mails/MailManager.h"
#include "client/core/texts/Localization.h"
#include "client/profile/CharacterInfoManger.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_join.h"

// The text takes the role's name.
static void AskAbout(const RoleMenu::Role& role, const char* key, std::function<void()> confirmed)
{
    Confirm(FriendsManager::Instance().Get(), "MESSAGE_BOX_TITLE", Localization::Rich(key, {role.name}),
            std::move(confirmed));
}

static void AddFriend(const RoleMenu::Role& role)
{
    const auto friends = FriendsManager::Instance();
    if (!friends->IsInBlack(role.name)) return friends->RequestAddFriend(role.name);
    AskAbout(role, "MsgBox_Friends_PlayerInBlackList",
             [name = role.name] { FriendsManager::Instance()->RequestAddFriend(name); });
}

static void Block(const RoleMenu::Role& role)
{
    const auto friends = FriendsManager::Instance();
    if (!friends->IsInFriendList(role.name)) return friends->RequestAddBlack(role.name);
    AskAbout(role, "MsgBox_Friends_PlayerInFriendList",
             [name = role.name] { FriendsManager::Instance()->RequestAddBlack(name); });
}

static void Remove(const RoleMenu::Role& role)
{
    const bool isFriend = FriendsManager::Instance()->IsInFriendList(role.id);
    AskAbout(role, isFriend ? "MsgBox_Friends_RemoveFromFriendList" : "MsgBox_Friends_RemoveFromBlackList",
             [id = role.id] { FriendsManager::Instance()->RequestRemovePlayer(id); });
}

static void InviteJoinGang(const RoleMenu::Role& role)
{
    Ask<LobbyGangInviteReq, LobbyRequestRes>(FriendsManager::Instance().Get(), {.targetRoleId = role.id},
                                             [](const auto&) { Tell("ROLE_INFO_MESSAGE"); });
}

void RoleMenu::Choose(const std::string& entry, const Role& role)
{
    if (entry == PrivateChat) ChatManager::Instance()->ChatPrivate(role.name, role.id > 0 ? role.id : -1);
    if (entry == Mail) MailManager::Instance()->SendPersonalMail(role.name);
    if (entry == Details) CharacterInfoManger::RequestCharacterInfo(role.id, role.name);
    if (entry == AddFriend) ::AddFriend(role);
    if (entry == Block) ::Block(role);
    if (entry == Remove) ::Remove(role);
    if (entry == InviteToGang) InviteJoinGang(role);
}

void RoleMenu::Show(engine::Vector2 place, std::vector<std::string> entries, Role role, std::function<void()> chosen)
{
    UIManager::Instance()->ShowCommonPopUpMenu(
        place, std::move(entries),
        [role = std::move(role), chosen = std::move(chosen)](int32_t index, const std::string& entry) {
            if (index < 0) return;
            Choose(entry, role);
            if (chosen) chosen();
        });
}
