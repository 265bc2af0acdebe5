/*
 * Connects the server's messages and a few local signals to the objects. Start subscribes the
 * handlers; most of them pass a message on through Tell, which looks the object up by id and does
 * nothing when it is not in view. Messages that change what is in view go through AddActors and
 * RemoveActors and also keep the facility shadows in step. Leaving the view and ceasing to exist
 * are kept apart: only the latter raises OnGone.
 */
#include "client/battle/objects/ActorManager.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/objects/IsGenuine.h"
#include "client/battle/objects/behaviours/BhCitySigns.h"
#include "client/battle/view/PanelHudText.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "engine/Log.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/globallist_mark.h"

// What the map server tells, handed to the objects that it names.

void ActorManager::Start()
{
    SocketWorker::AddProtListener<ChangeViewRes>(this, &ActorManager::OnChangeViewRes);
    SocketWorker::AddProtListener<MoveToEnter>(this, &ActorManager::OnMoveToEnter);
    SocketWorker::AddProtListener<MoveToLeave>(this, &ActorManager::OnMoveToLeave);
    SocketWorker::AddProtListener<DelMapObject>(this, &ActorManager::OnDelMapObject);
    SocketWorker::AddProtListener<DelFacility>(this, &ActorManager::OnDelFacility);
    SocketWorker::AddProtListener<MoveBroadcast>(this, &ActorManager::OnMoveBroadcast);
    SocketWorker::AddProtListener<MoveStopBroadcast>(this, &ActorManager::OnMoveStopBroadcast);
    SocketWorker::AddProtListener<MoveStopBroadcastBatch>(this, &ActorManager::OnMoveStopBroadcastBatch);
    SocketWorker::AddProtListener<MapStartAttack>(this, &ActorManager::OnMapStartAttack);
    SocketWorker::AddProtListener<MapAttackResult>(this, &ActorManager::OnMapAttackRes);
    SocketWorker::AddProtListener<MapStartAoeAttack>(this, &ActorManager::OnMapStartAoeAttack);
    SocketWorker::AddProtListener<MapAoeAttackResult>(this, &ActorManager::OnMapAoeAttackResult);
    SocketWorker::AddProtListener<NotifyChange>(this, &ActorManager::OnNotifyChange);
    SocketWorker::AddProtListener<BatchNotifyChange>(this, &ActorManager::OnBatchNotifyChange);
    SocketWorker::AddProtListener<NotifyRoleGangChange>(this, &ActorManager::OnNotifyRoleGangChange);
    SocketWorker::AddProtListener<LogicBuildingStateShownRep>(this, &ActorManager::OnLogicBuildingStateShownRep);
    SocketWorker::AddProtListener<TKillNpcrewardRes>(this, &ActorManager::OnTKillNpcrewardRes);

    Game::OnEnterWorld.Add(this, &ActorManager::OnEnterWorld);
    // The camera and the diplomacy manager are subscribed to only if they exist by now; there is
    // no later attempt.
    if (const auto camera = TerrainCamera::Instance()) camera->OnLayerChange.Add(this, &ActorManager::OnLayerChange);
    if (const auto relations = DiplomacyManager::Instance())
        relations->OnDiplomacyChange.Add(this, &ActorManager::HandleOnDiplomacyChange);
    // A change of this setting drops all objects and asks for the view again, so that they are
    // built anew.
    BhCitySigns::ShowResGrow.OnChange.Add(this, &ActorManager::ClearActors);
}

// The method's parameters and the given arguments are deduced apart, so they need not be of
// identical types, such as a value passed for a const reference.
template <class... Parameters, class... Arguments>
void ActorManager::Tell(const MapObjId& id, void (Actor::*method)(Parameters...), const Arguments&... arguments)
{
    if (const Ref<Actor> actor = TryGetActor(id)) (*actor.*method)(arguments...);
}

// One that was changed on its way is not applied.
void ActorManager::OnChangeViewRes(const ChangeViewRes::Data& reply)
{
    // The test comes before any change, so a rejected reply leaves objects, shadows and the attack
    // list as they were.
    if (!IsGenuine(reply)) {
        Log::Error("ChangeViewRes hash changed");
        return Monitor::DataChanged("ChangeViewRes hash changed", "ChangeViewRes", 0);
    }
    // Leaving comes before entering: an id in both lists is removed and made anew, where the other
    // order would end with it missing.
    RemoveActors(reply.leaveList);
    AddActors(reply.enterList, reply.fightObjList);
    RequestBuildingStateUpdate();
    // The return code guards only the shadows and the attack list; the objects above are applied
    // whatever it is.
    if (reply.retCode != 0) return;
    _shadows.Replace(reply.facilityShadows);
    if (!GameUtils::IsShowConnectSnapshot()) return;
    // Those that lose the permission must be refreshed as well as those that gain it, so the old
    // list is joined to the new one before it is replaced. With A and B before and B and C now, A
    // and C are told once and B twice.
    std::vector<MapObjId> changed = reply.canBeAttackedList;
    changed.insert(changed.end(), CanBeAttackedList.begin(), CanBeAttackedList.end());
    // Replaced before anyone is told, so CanBeAttacked already gives the new answer during
    // ApplyChange.
    CanBeAttackedList = {reply.canBeAttackedList.begin(), reply.canBeAttackedList.end()};
    for (const MapObjId& id : changed)
        Tell(id, &Actor::ApplyChange);
}

void ActorManager::OnMoveToEnter(const MoveToEnter::Data& enter)
{
    AddActors(enter.enterList, enter.fightObjList);
    _shadows.AddFacilitiesShade(enter.facilityShadows);
    RequestBuildingStateUpdate();
}

void ActorManager::OnMoveToLeave(const MoveToLeave::Data& leave)
{
    // These have only left the view and may still exist, so OnGone is not raised.
    RemoveActors(leave.leaveList);
    _shadows.RemoveFacilitiesShade(leave.facilityShadows);
}

void ActorManager::OnDelMapObject(const DelMapObject::Data& gone)
{
    Lose(gone.leaveList);
}

void ActorManager::OnDelFacility(const DelFacility::Data& gone)
{
    // The flag lets the death effect play. Lose always passes false, which is why this handler
    // removes the object and raises OnGone by itself.
    RemoveActor(gone.id, true);
    OnGone.Raise({gone.id});
}

void ActorManager::OnMoveBroadcast(const MoveBroadcast::Data& move)
{
    Tell(move.id, &Actor::OnMoveBroadcast, move.curPos, move.toList);
}

void ActorManager::OnMoveStopBroadcast(const MoveStopBroadcast::Data& stop)
{
    // This message carries no further path, so an empty one is handed on; the batch below passes
    // each object's own list.
    Tell(stop.id, &Actor::OnMoveStopBroadcast, stop.curpos, std::vector<Vector2D>());
}

void ActorManager::OnMoveStopBroadcastBatch(const MoveStopBroadcastBatch::Data& stops)
{
    for (const auto& stop : stops.list)
        Tell(stop->id, &Actor::OnMoveStopBroadcast, stop->curPos, stop->toList);
}

void ActorManager::OnMapStartAttack(const MapStartAttack::Data& attack)
{
    // Both sides get the same message, and each is looked up by itself, so one still hears of it
    // when the other is out of view.
    Tell(attack.fightAttrObj.attackerId, &Actor::OnMapStartAttack, attack);
    Tell(attack.fightAttrObj.defenderId, &Actor::OnMapStartAttack, attack);
}

void ActorManager::OnMapAttackRes(const MapAttackResult::Data& result)
{
    // A refused attack reaches neither side.
    if (result.retCode != 0) return;
    Tell(result.fightAttrObj.attackerId, &Actor::OnMapAttackRes, result);
    Tell(result.fightAttrObj.defenderId, &Actor::OnMapAttackRes, result);
}

void ActorManager::OnMapStartAoeAttack(const MapStartAoeAttack::Data& attack)
{
    Tell(attack.attackerId, &Actor::OnMapStartAoeAttack, attack);
}

void ActorManager::OnMapAoeAttackResult(const MapAoeAttackResult::Data& result)
{
    Tell(result.attackerId, &Actor::OnMapAoeAttackRes, result);
    // The attacker may be among those hit by its own attack, and it has been told already. With
    // attacker A and defenders A, B and C, each is told once.
    for (const auto& [defender, info] : result.defenderInfoList)
        if (!(defender == result.attackerId)) Tell(defender, &Actor::OnMapAoeAttackRes, result);
}

void ActorManager::OnNotifyChange(const NotifyChange::Data& change)
{
    Tell(change.mapObj.id, &Actor::OnNotifyChange, change.mapObj);
}

void ActorManager::OnBatchNotifyChange(const BatchNotifyChange::Data& changes)
{
    for (const auto& change : changes.changes)
        Tell(change->mapObj.id, &Actor::OnNotifyChange, change->mapObj);
}

void ActorManager::OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change)
{
    // Walks the table itself, not a copy as ForeachActor does, so what is called here must not add
    // or remove objects.
    for (const auto& [id, actor] : _actors)
        if (id.owner == change.roleId) actor->OnNotifyRoleGangChange(change);
    if (Actor::IsMyId(change.roleId)) Membership::SetInBattle(change.gangId, change._gangName, change._gangIcon);
    // Sent whoever's alliance changed, not only for the player's own.
    SocketWorker::Instance()->SendProtocol<PointMarkReq>({});
}

void ActorManager::OnLogicBuildingStateShownRep(const LogicBuildingStateShownRep::Data& reply)
{
    // A building may have left the view between request and reply; its state is then skipped.
    for (const auto& state : reply.buildings)
        if (const Ref<Actor> actor = TryGetActor(state->id))
            actor->ForBehaviours([&](IActorBehaviour& each) { each.RefreshBuildingStateShown(*state); });
}

void ActorManager::OnTKillNpcrewardRes(const TKillNpcrewardRes::Data& reward)
{
    // The map's second coordinate becomes the third of the world, with height 0.
    PanelHudText::ShowGoods({reward.pos.x, 0, reward.pos.y}, reward.goods);
}

void ActorManager::OnLayerChange(int32_t from, int32_t to)
{
    // The same limit holds here and in HandleOnDiplomacyChange: behaviours must not add or remove
    // objects while the table is walked.
    for (const auto& [id, actor] : _actors)
        actor->ForBehaviours([&](IActorBehaviour& each) { each.OnLayerChange(from, to); });
}

void ActorManager::HandleOnDiplomacyChange()
{
    _shadows.HandleOnDiplomacyChange();
    for (const auto& [id, actor] : _actors)
        actor->ForBehaviours([](IActorBehaviour& each) { each.HandleOnDiplomacyChange(); });
}
