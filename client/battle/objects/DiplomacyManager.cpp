/*
 * Keeps the server's lists of roles and alliances and answers from them how an owner stands to the
 * player. Full lists replace what was known, change messages edit it, and a default from the
 * battlefield's row fills in for an id on no list. The first signal waits until both the role
 * lists and the alliance lists have come, in either order.
 */
#include "client/battle/objects/DiplomacyManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "engine/Log.h"

#include <algorithm>

static constexpr int64_t FreeGround = 0;

Ref<DiplomacyManager> DiplomacyManager::_instance;

// Whoever has none is told as -1, or not at all.
static bool IsGang(int64_t gangId)
{
    return gangId > 0;
}

static DiplomacyType ParseRelation(int32_t relation)
{
    // 1 gives enemy and 2 friend; the rest, such as 0 and 3, comes out as neutral.
    return relation == 2 ? DiplomacyType::Friend : relation == 1 ? DiplomacyType::Enemy : DiplomacyType::Neutral;
}

// Of several the first is for players.
static DiplomacyType ParseDefaultRelation(const std::string& relations)
{
    // From 2,1 the result is friend, as only the 2 counts. A list without numbers is read as 0 and
    // so gives neutral.
    const std::vector<int32_t> all = config::ReadInts(relations, ',');
    return ParseRelation(all.empty() ? 0 : all.front());
}

void DiplomacyManager::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<SynRelationship>(this, &DiplomacyManager::OnSynRelationship);
    SocketWorker::AddProtListener<SynGangRelationship>(this, &DiplomacyManager::OnSynGanRelationship);
    SocketWorker::AddProtListener<RelationChange>(this, &DiplomacyManager::OnRelationChange);
    SocketWorker::AddProtListener<NotifyGangRelationshipChange>(this,
                                                                &DiplomacyManager::OnNotifyGangRelationshipChange);
    LoadDefaultRelation();
}

void DiplomacyManager::LoadDefaultRelation()
{
    const int32_t battle = CurrentBattle::Id();
    const Battlefield* battlefield = Config<TBattlefield>().Get(battle);
    // Without a row for this battle all five defaults stay neutral. They are read once, on
    // creation, so the battle's id has to be known by then.
    if (!battlefield) return;
    _defaultRelation = ParseDefaultRelation(battlefield->relation());
    _defaultNpcRelation = ParseRelation(battlefield->npcRelation);
    _defaultFactionNpcRelation = ParseRelation(battlefield->factionNpcRelation);
    _defaultGangRelation = ParseDefaultRelation(battlefield->gangRelation());
    _defaultFactionGangRelation = ParseRelation(battlefield->factionGangRelation);
}

// --- Who is what

std::optional<DiplomacyType> DiplomacyManager::Relations::Find(int64_t id) const
{
    // The order settles an id that is on several lists: friend wins over enemy, enemy over
    // neutral. On no list, the caller picks the default, which differs for roles and alliances.
    if (friends.contains(id)) return DiplomacyType::Friend;
    if (enemies.contains(id)) return DiplomacyType::Enemy;
    if (neutrals.contains(id)) return DiplomacyType::Neutral;
    return std::nullopt;
}

// The order of the tests is the rule: the player's own things first, then those who have
// surrendered, and only then alliances or roles. If the player is in alliance 7 and the owner in
// 9, and 9 is among the enemies, the answer is enemy even when the owner is on the list of
// friendly roles.
DiplomacyType DiplomacyManager::GetDiplomacy(int64_t owner, int64_t gangId) const
{
    const PlayerInfo& player = PlayerManager::MainPlayer();
    if (owner == player._id) return DiplomacyType::Owner;
    if (_surrender.contains(owner)) return DiplomacyType::Surrender;
    // One side without an alliance is enough to judge by role. NPCs and factions then get their
    // own defaults, and the role lists aren't searched for them.
    if (!IsGang(gangId) || !IsGang(player._ganId)) {
        if (MapObjId::isNpc(owner)) return _defaultNpcRelation;
        if (MapObjId::isFaction(owner)) return _defaultFactionNpcRelation;
        return _roles.Find(owner).value_or(_defaultRelation);
    }
    if (gangId == player._ganId) return DiplomacyType::Friend;
    // A faction on either side, even the player's own, selects the faction default.
    const bool isFaction = MapObjId::isFactionGang(gangId) || MapObjId::isFactionGang(player._ganId);
    return _gangs.Find(gangId).value_or(isFaction ? _defaultFactionGangRelation : _defaultGangRelation);
}

bool DiplomacyManager::GetRelationTypeFacilityShow(const std::vector<int32_t>& needs, int64_t owner,
                                                   int64_t gangId) const
{
    // The numbers in needs follow this order, from 1 for Enemy to 7 for EnemyPlayer. Reordering
    // the names changes what the numbers mean; a number outside the range fits nothing.
    enum Need { Enemy = 1, FriendOrOwn, Neutral, Own, OwnOrGang, Nobody, EnemyPlayer };
    const DiplomacyType relation = GetDiplomacy(owner, gangId);
    const int64_t ownGang = GameUtils::GangId();
    // One fitting need is enough, but on free ground their order counts: 6,2 gives true, while 2,6
    // gives false, since the 2 is met first. An empty list gives false.
    for (const int32_t need : needs) {
        // Free ground ends the list here.
        if (need == FriendOrOwn && owner == FreeGround) return false;
        // OwnOrGang tests for a real alliance first, or two sides that both have -1 would count as
        // allies. EnemyPlayer leaves out NPCs and factions, which Enemy takes in.
        const bool fits =
            need == Enemy         ? relation == DiplomacyType::Enemy
            : need == FriendOrOwn ? relation == DiplomacyType::Friend || relation == DiplomacyType::Owner
            : need == Neutral     ? relation == DiplomacyType::Neutral
            : need == Own         ? relation == DiplomacyType::Owner
            : need == OwnOrGang   ? relation == DiplomacyType::Owner || (IsGang(gangId) && gangId == ownGang)
            : need == Nobody      ? owner == FreeGround
            : need == EnemyPlayer
                ? !MapObjId::isNpc(owner) && !MapObjId::isFaction(owner) && relation == DiplomacyType::Enemy
                : false;
        if (fits) return true;
    }
    return false;
}

// --- What the server tells

static std::set<int64_t> SetOf(const std::vector<int64_t>& ids)
{
    return {ids.begin(), ids.end()};
}

void DiplomacyManager::OnSynRelationship(const SynRelationship::Data& all)
{
    // The values go in the order in which Relations declares its sets: enemies, friends, neutrals.
    // All have the same type, so a swap would still compile.
    _roles = {SetOf(all.enemies), SetOf(all.friends), SetOf(all.neutrals)};
    _surrender = SetOf(all.surrenders);
    _bSynPlayerOk = true;
    TryNotifyInitEvent();
}

void DiplomacyManager::OnSynGanRelationship(const SynGangRelationship::Data& all)
{
    _gangs = {SetOf(all.enemies), SetOf(all.friends), SetOf(all.neutrals)};
    // Comes before the signals, so their listeners run when the alliance is already set.
    Membership::SetInBattle(all.gangId);
    _bSynGangOk = true;
    TryNotifyInitEvent();
    // If these lists complete the first set, both signals are raised, OnInitialized first. Later
    // ones raise only this.
    if (_initialized) OnDiplomacyChange.Raise();
}

void DiplomacyManager::TryNotifyInitEvent()
{
    // Lets the signal through once: too early while one flag is missing, too late when it has been
    // raised.
    if (_initialized || !_bSynPlayerOk || !_bSynGangOk) return;
    _initialized = true;
    OnInitialized.Raise();
}

void DiplomacyManager::OnRelationChange(const RelationChange::Data& change)
{
    // Removes before it adds, so an id in both parts of a change stays on the list.
    const auto update = [](std::set<int64_t>& known, const auto& gone, const auto& added) {
        for (const int64_t id : gone)
            known.erase(id);
        known.insert(added.begin(), added.end());
    };
    // Each list is edited by itself. A role that turns from enemy to neutral has to be named in
    // both remenemies and addneutralas, otherwise Find still meets it among the enemies first.
    update(_roles.enemies, change.remenemies, change.addenemies);
    update(_roles.friends, change.remfriends, change.addfriends);
    update(_roles.neutrals, change.remneutralas, change.addneutralas);
    _surrender.insert(change.addsurrenders.begin(), change.addsurrenders.end());
    OnDiplomacyChange.Raise();
}

void DiplomacyManager::OnNotifyGangRelationshipChange(const NotifyGangRelationshipChange::Data& change)
{
    const int64_t own = GameUtils::GangId();
    if (own != change.srcGangId && own != change.dstgetGangId) return;
    // The change may name the player's alliance on either side. With own 7, source 9 and target 7,
    // the other is 9.
    const int64_t other = own == change.srcGangId ? change.dstgetGangId : change.srcGangId;
    // Taken off all three lists first, so that it ends up on one. A former friend left among the
    // friends would stay a friend to Find.
    for (auto* known : {&_gangs.enemies, &_gangs.friends, &_gangs.neutrals})
        known->erase(other);
    if (change.type < 1 || change.type > 3)
        return Log::Error("OnNotifyGangRelationshipChange: invalid d.type ({})", change.type);
    // Here the type is 1, 2 or 3, and 3 becomes neutral.
    const DiplomacyType relation = ParseRelation(change.type);
    (relation == DiplomacyType::Enemy    ? _gangs.enemies
     : relation == DiplomacyType::Friend ? _gangs.friends
                                         : _gangs.neutrals)
        .insert(other);
    OnDiplomacyChange.Raise();
}

// --- What the player wants

void DiplomacyManager::ChangeRelation(Component* asker, const std::string& name, int32_t relation,
                                      std::function<void(const AddRelationRes::Data&)> done)
{
    // Only asks. The lists change when the server's messages arrive, not with this reply.
    Ask<ReqAddRelation, AddRelationRes>(asker, {.typeId = relation, ._addname = name}, EvenRefused(std::move(done)));
}

void DiplomacyManager::ChangeGangRelation(Component* asker, int64_t gangId, int32_t relation,
                                          std::function<void(const LogicDipRelationChangeRes::Data&)> done)
{
    Ask<LogicDipRelationChangeReq, LogicDipRelationChangeRes>(
        asker, {.selfGangId = GameUtils::GangId(), .gangId = gangId, .relationType = relation},
        EvenRefused(std::move(done)));
}
