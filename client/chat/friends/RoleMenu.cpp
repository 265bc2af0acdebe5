/*
 * Carries out a menu entry for a role by passing it to the manager in charge. Entries are compared
 * by their text keys, and one that matches none falls through without effect.
 */
#include "client/chat/friends/RoleMenu.h"

#include "client/chat/ChatManager.h"
#include "client/chat/friends/FriendsManager.h"
#include "client/chat/mails/MailManager.h"
#include "client/profile/CharacterInfoManger.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_join.h"

static void InviteJoinGang(const RoleMenu::Role& role)
{
    // The menu has no panel of its own, so the request is tied to the FriendsManager.
    Ask<LobbyGangInviteReq, LobbyRequestRes>(FriendsManager::Instance().Get(), {.targetRoleId = role.id},
                                             [](const auto&) { Tell("ROLE_INFO_MESSAGE"); });
}

void RoleMenu::Choose(const std::string& entry, const Role& role)
{
    // An id from a battle isn't used for private chat: -1 is passed and the name has to do. For
    // example, id 11 stays 11 from the lobby but becomes -1 from a battle.
    const bool isKnown = role.id > 0 && !role.isFromBattle;
    if (entry == PrivateChat) ChatManager::Instance()->ChatPrivate(role.name, isKnown ? role.id : -1);
    if (entry == Mail) MailManager::Instance()->SendPersonalMail(role.name);
    if (entry == Details) CharacterInfoManger::RequestCharacterInfo(role.id, role.name);
    if (entry == AddFriend) FriendsManager::Instance()->RequestAddFriend(role.name);
    if (entry == Block) FriendsManager::Instance()->RequestAddBlack(role.name);
    if (entry == InviteToGang) InviteJoinGang(role);
}
