/*
 * Keeps the three red points that share a button and raises an event when one of them changes.
 * Lobby messages and the mail manager both end in Set, so a state told twice raises nothing the
 * second time. Other kinds of reminder are handed on without being stored.
 */
#include "client/battle/hud/BattleWndManager.h"

#include "client/chat/mails/MailManager.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/login/LobbySession.h"

Ref<BattleWndManager> BattleWndManager::_instance;

void BattleWndManager::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &BattleWndManager::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<LobbyPushInfoRep>(this, &BattleWndManager::OnPushInfoRes);
    MailManager::Instance()->OnMailRedPoint.Add(this, &BattleWndManager::OnMailRedPointChanged);
}

void BattleWndManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    if (!LobbySession::IsOfSession(reply)) return;
    for (const auto& [key, isNew] : reply.remindMap) {
        const auto type = static_cast<RemindType>(key);
        switch (type) {
        case RemindType::Mail:
            Set(type, _mailRedPoint, isNew);
            break;
        case RemindType::HasBattleAccount:
            Set(type, _battleHistoryRedPoint, isNew);
            break;
        case RemindType::SkinCombinationTab:
        case RemindType::TechmoneyPoint:
        case RemindType::OfficerUnlockPoint:
            // No flag is kept for these, so the event goes out with every message and carries the
            // kind's own state.
            onRedPointRefreshEvent.Raise(type, isNew);
            break;
        default:
            break;
        }
    }
    Set(RemindType::PushMessage, _pushMsgRedPoint, reply.totalPushNum > 0);
}

// The player has read them.
void BattleWndManager::OnPushInfoRes(const LobbyPushInfoRep::Data&)
{
    Set(RemindType::PushMessage, _pushMsgRedPoint, false);
}

void BattleWndManager::Set(RemindType type, bool& point, bool isNew)
{
    if (point == isNew) return;
    point = isNew;
    // The event carries the shared state, not isNew. If mail is read while the battle history is
    // still new, it says Mail and true, and the button keeps its point.
    onRedPointRefreshEvent.Raise(type, HasNews());
}
