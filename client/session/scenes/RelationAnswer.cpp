/*
 * Picks the way by which an answer reaches its battle. A player in a battle sends it over the
 * connection in use; otherwise the battle is looked up by sceneId in the lobby's list and the
 * message goes to that battle's own address. Without a list or a match the player sees an error.
 */
#include "client/session/scenes/RelationAnswer.h"

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/player/LobbyScreen.h"
#include "client/ui/waiting/ErrCodeManager.h"

void RelationAnswer::Send(ResponseRelation::Data answer)
{
    // Filled in here, so callers needn't set the sender.
    answer.roleId = Session::RoleId();
    if (GameDataManager::IsInBattle()) return SocketWorker::Instance()->SendProtocol<ResponseRelation>(answer);
    const auto lobby = LobbyScreen::Current();
    const auto battles = lobby ? lobby->GetBattleListData() : nullptr;
    if (battles)
        for (const Shared<LobbyBattlecopyBean>& battle : battles->battlecopyList)
            if (battle->id == answer.sceneId) {
                const bool isOpen = !battle->_ip.empty() && !battle->_port.empty();
                if (isOpen)
                    SocketWorker::Instance()->SendOnceProtocol<ResponseRelation>(answer,
                                                                                 battle->_ip + ":" + battle->_port);
                return;
            }
    ErrCodeManager::ShowServerError(ErrCodeManager::NoSuchBattle);
}
