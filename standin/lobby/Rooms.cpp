/*
 * Offers battles to a role, gathers players in rooms and leads them into a battle. A room lists
 * its members, and each member's RoleBattles entry names the room. Both have to agree, as RoomsOf
 * removes whoever's entry is gone or names another room, and then the rooms without members. So
 * joining has to write both, while leaving erases just the entry, through DropBattle. A room
 * gathers until Begin passes its members to Battles, which also gives the battle's number. Wars of
 * alliances use the same rooms, but the alliance's members can still join them after the
 * beginning.
 */
#include "client/core/time/UtilityTools.h"
#include "config/tables/season.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "standin/lobby/Lobby.h"
#include "standin/people/AllianceRecords.h"
#include "standin/world/Battles.h"
#include "standin/world/FirstWin.h"
#include "standin/world/Inbox.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/ScoreLevels.h"

#include <algorithm>
#include <utility>

// The doors of the lobby: what is on offer, rooms in which players gather, and the way into a battle.

namespace standin {

using namespace qv;
using qvio::Share;

using Bean = LobbyBattlecopyBean;
// BeginWar takes it and the leaving step in AnswerRooms gives it back, so both have to use this
// one number.
constexpr int32_t CallPrice = 1000; // the alliance's coins

namespace {

// Much of the code reads members[0] without asking, so a room needs a member before anyone else
// gets to see it. The time in begun counts only while hasBegun is set, since a cancelled queue
// resets just the flag.
struct Room {
    int64_t id;
    int32_t battlefield;
    bool hasBegun = false;
    int64_t begun = 0;              // milliseconds since 1970 (UTC)
    std::vector<int64_t> members{}; // the first leads
    int64_t alliance = 0;           // whose war it is; it has paid for it, unless somebody has challenged it

    // Also for those who come later.
    void Begin(World& world)
    {
        // The first call sets the time and later ones keep it, so a latecomer doesn't restart the
        // clock. After a cancelled queue the next beginning sets a new time.
        if (!std::exchange(hasBegun, true)) begun = Now();
        // Runs with each call and with the whole list, so that a member added after the beginning
        // is gathered too. He has to be in members before Begin is called.
        world.Kept<Battles>().Gather(battlefield, members);
    }
};

// The leader stands for the whole room: the battle's number is looked up through him. The room
// must have a member.
int32_t NumberOf(const Room& room, World& world)
{
    return world.Kept<Battles>().On(room.battlefield, room.members[0]);
}

// Has given up the battle of that room. As long as it gathers, it has none.
bool HasLeft(const Room& room, World& world, int64_t role)
{
    // The flag is tested first, so a room that still gathers isn't asked for a battle's number.
    return room.hasBegun && world.Kept<Battles>().HasGivenUp(role, NumberOf(room, world));
}

// An alliance's, in which that role isn't.
bool IsOfOthers(const Room& room, World& world, int64_t role)
{
    const Alliance* own = world.alliances.Of(role);
    // A room with alliance 0 belongs to nobody, so the answer is false for everyone. In the room
    // of alliance 7 it is true for a member of 8 and also for a role without an alliance.
    return room.alliance != 0 && (!own || own->id != room.alliance);
}

// Whoever looks at the room is led into its battle. Who isn't there by then is called.
constexpr int64_t TimeToCome = 10'000;

// The lobby's rooms, by their numbers.
struct Rooms {
    // A std::map doesn't move its entries, so a pointer or reference to a room outlasts the coming
    // and going of others. It ends with the room itself, which RoomsOf may erase.
    std::map<int64_t, Room> all;
    // Only grows, so the number of an erased room isn't given to another one, and an old entry
    // can't point to a new room by chance. The first room gets 101.
    int64_t last = 100;

    // Null for a number that is unknown or whose room is gone. The handlers have to expect that,
    // as a client may still show a room that has been erased.
    Room* Find(int64_t id)
    {
        const auto found = all.find(id);
        return found == all.end() ? nullptr : &found->second;
    }
    // The new room is empty and belongs to no alliance. The caller has to add a member, and write
    // the room's number into his entry, before RoomsOf runs again, or the room is erased.
    Room& Open(int32_t battlefield)
    {
        ++last;
        return all.emplace(last, Room{last, battlefield}).first->second;
    }
    // One that the role could join, or in which it is. Only an alliance follows those who have begun.
    Room* On(int32_t battlefield, World& world, int64_t role, bool isAlliances)
    {
        const Alliance* own = world.alliances.Of(role);
        for (auto& [id, room] : all) {
            // Being a member opens the room at first. For common battles a room that hasn't begun
            // is open too. In a war the role's own alliance decides instead, so somebody who is
            // still listed after changing his alliance doesn't get in; without any alliance,
            // membership still counts.
            bool isOpen = std::ranges::count(room.members, role) > 0;
            if (!isAlliances)
                isOpen |= !room.hasBegun;
            else if (own)
                isOpen = own->id == room.alliance;
            // A battle that the role has given up is passed over, even if its room would be open
            // to him. Of several fitting rooms the one with the lowest number, thus the oldest, is
            // taken.
            if (room.battlefield == battlefield && isOpen && !HasLeft(room, world, role)) return &room;
        }
        return nullptr;
    }
};

}

// Whoever waits for its battle no more, or has left it, isn't in a room any more. It goes with the last one.
static Rooms& RoomsOf(World& world)
{
    // The tidying happens with each access instead of at each place where an entry changes. Code
    // that reached the rooms in another way could meet members who have left, or a room without a
    // leader.
    Rooms& rooms = world.Kept<Rooms>();
    for (auto& [id, room] : rooms.all)
        std::erase_if(room.members, [&, id = id, battlefield = room.battlefield](int64_t member) {
            const auto& battles = world.Make(member).Kept<RoleBattles>().all;
            const auto own = battles.find(battlefield);
            // An entry for the same battlefield isn't enough, it has to name this room. If he is
            // listed in room 101 but his entry says 105, he is taken out of 101.
            return own == battles.end() || own->second.room != id;
        });
    // Has to come after the members are sorted out, as that may have emptied a room. Whoever gets
    // the rooms from here can rely on members[0].
    std::erase_if(rooms.all, [](const auto& each) { return each.second.members.empty(); });
    return rooms;
}

// Leads all who wait there into its battle. Who isn't there soon after the first one is called.
static void Lead(Room& room, World& world, int64_t first, const std::string& battlefield)
{
    // Has to be read before Begin, which sets the flag. Afterwards a first beginning would look
    // like a late arrival, and the other members would be neither led nor called.
    const bool isNews = !room.hasBegun;
    room.Begin(world);
    for (const int64_t member : room.members) {
        // If the battle runs already, only the one who asks is led into it. The others got their
        // entry and their call at the beginning and aren't called again.
        if (!isNews && member != first) continue;
        Role& role = world.Make(member);
        role.Kept<RoleBattles>().Set(room.battlefield, Bean::Open, room.id);
        if (member == first) continue;
        // A role whose battle type isn't 0 is called at once. Any other has ten seconds to come by
        // himself: a beginning at 50,000 sets the call for 60,000, and a poll handler in
        // AnswerRooms delivers it if it is still needed. There is one such slot for each role, so
        // a later call replaces one that waits.
        if (role.BattleType() != 0)
            role.Kept<Inbox>().CallTo(room.battlefield, battlefield);
        else
            role.Kept<Inbox>().laterCall = {room.battlefield, Now() + TimeToCome};
    }
}

// Whoever is called to a war finds it, with his whole alliance, as one that it has called itself.
static void JoinWar(World& world, const Battlefield& row, int64_t role)
{
    // If no room of that war is open to the role, he has to be in an alliance, since its number is
    // read without a check. The callers see to that. Opening the room here takes no coins, unlike
    // a war that goes through BeginWar.
    Rooms& rooms = RoomsOf(world);
    Room* room = rooms.On(row.id, world, role, true);
    if (!room) {
        room = &rooms.Open(row.id);
        room->alliance = world.alliances.Of(role)->id;
    }
    // He may be listed already, as On also finds rooms in which he is. A second mention would
    // count him twice and would need two steps to disappear.
    if (std::ranges::count(room->members, role) == 0) room->members.push_back(role);
    Lead(*room, world, role, row._name);
}

// His alliance has accepted that war, and nobody has gone there yet.
static bool IsCalledTo(const Battlefield& row, World& world, int64_t role)
{
    // The alliance is tested before the rooms and the inbox. As soon as a room of the war is open
    // to the role this turns false, and the callers go by that room instead, so JoinWar isn't
    // needed a second time for the others.
    return row.memberType == Battlefield::Alliances && world.alliances.Of(role) &&
           !RoomsOf(world).On(row.id, world, role, true) &&
           world.Make(role).Kept<Inbox>().HasCall(world.Kept<Battles>().On(row.id, role));
}

// Takes the coins without looking whether there are enough; the caller has to check that and the
// role's right to call. The row may be null, in which case the alliance's log names no
// battlefield.
static void BeginWar(World& world, Alliance& alliance, int64_t role, const Battlefield* row)
{
    alliance.money -= CallPrice;
    AllianceRecord::Of(world, alliance)
        .Tell(LobbyLog::eGang, "##ALLIANCE_LOG_CALLED", world.Make(role).name, row ? row->_name : "");
}

// Of the league, by the same rows as the client's cards.
static void TellRound(const TLeagueMatchActive& league, RoleDoingBattlecopyListRep::Data& reply)
{
    // A date that can't be read becomes 0 and so lies in the past. A row with such an end is
    // skipped below, and such a start counts as no fixed start.
    const auto read = [](const std::string& date) { return UtilityTools::ReadDate(date).value_or(0); };
    // Takes the first row whose end is still to come, so the rows have to be in order of time.
    // With ends at 100, 200 and 300 and the time 150, it is the second. After the last end the
    // reply keeps its defaults.
    const auto round = std::ranges::find_if(
        league._data, [&](const LeagueMatchActive& each) { return read(each.endRoundTime()) > Now(); });
    if (round == league._data.end()) return;
    reply.curRound = round->round;
    // In some rounds leaders begin whenever they like.
    reply.startFightTime = read(round->startFightTime());
    // Without a fixed start the other two times stay unset as well. Otherwise the end of this
    // round is told as the start of the next.
    if (reply.startFightTime == 0) return;
    reply.endRegisterTime = read(round->endRegisterTime());
    reply.startNextRoundTime = read(round->endRoundTime());
}

// A battle that has ended keeps the number under which it ended. For one that goes on the number
// is asked from Battles, which may know another battle on that battlefield later.
LobbyBattlecopyBean Lobby::Show(int64_t roleId, int32_t battlefield, const RoleBattles::One& battle) const
{
    const std::string address = addresses().battle;
    const size_t colon = address.find(':');
    return {.id = battle.ended != 0 ? battle.ended : world.Kept<Battles>().On(battlefield, roleId),
            .battleId = battlefield,
            ._ip = address.substr(0, colon),
            ._port = address.substr(colon + 1),
            .joinBattleNum = 1,
            .joinable = true,
            .state = battle.state,
            .startTime = battle.since,
            .roomId = battle.room,
            .startFightTime = battle.since};
}

// Their windows ask for the room only then.
static void TellMembers(const Room& room, World& world)
{
    // Reaches everybody in the list, also whoever caused the change. It only sets flags, so it can
    // be called before or after the change itself, as long as the list still has those who should
    // hear of it.
    for (const int64_t member : room.members) {
        auto& battles = world.Make(member).Kept<RoleBattles>();
        battles.isNews = battles.isRoomNews = true;
    }
}

// The one way out of a room or battle, used for leaving, being kicked, cancelling and taking a
// reward. He isn't taken from the member list here: without his entry, the next RoomsOf does it
// and erases the room if he was the last.
void Lobby::DropBattle(int64_t roleId, int32_t battlefield)
{
    // Has to happen before the entry is erased. Later RoomsOf would already have removed him, so
    // his room wouldn't be found through him and the others wouldn't hear that he has gone.
    for (const auto& [id, room] : RoomsOf(world).all)
        if (room.battlefield == battlefield && std::ranges::count(room.members, roleId) > 0) TellMembers(room, world);
    RoleBattles& battles = BattlesOf(roleId);
    world.Make(roleId).Kept<Inbox>().TakeCallTo(battlefield);
    battles.all.erase(battlefield);
    battles.isNews = true;
}

// The battles of the role's alliance: its rooms, and who is in them.
static void AnswerBattlesOfAlliances(Answers& answers, World& world, const TBattlefield& battlefields)
{
    // The handlers run after this method has returned. They hold on to the world and the lobby's
    // table by reference, so both have to live as long as the answers.
    answers.On<LobbyGangBattleInfoReq>([&](const auto& request, Peer& client) {
        // These numbers go to the client as they are, so their values matter: Running is 2, and 3
        // and 4 aren't sent from here.
        enum State { Gathering = 1, Running, Left = 5 };
        const Alliance* own = world.alliances.Of(request.roleId);
        LobbyGangBattleInfoRep::Data reply;
        for (const auto& [id, room] : RoomsOf(world).all) {
            const Battlefield* row = battlefields.Get(room.battlefield);
            if (!own || !row || own->id != room.alliance) continue;
            // Left is tested before Running, because a battle that the role has given up has begun
            // as well. The time since the beginning is in whole seconds: 90,500 milliseconds
            // become 90. Before the beginning both the time and the battle's number are 0.
            reply.gangBattleList.push_back(
                Share(GangBattleBean{.roomId = id,
                                     .battlefieldPrototypeId = room.battlefield,
                                     .state = HasLeft(room, world, request.roleId) ? Left
                                              : room.hasBegun                      ? Running
                                                                                   : Gathering,
                                     .maxMemberCnt = row->playerLimit,
                                     .curMemberCnt = static_cast<int32_t>(room.members.size()),
                                     .startYetTime = room.hasBegun ? (Now() - room.begun) / 1000 : 0,
                                     .battleInstanceId = room.hasBegun ? NumberOf(room, world) : 0}));
        }
        // Accepted wars without a room open to the role. They are listed as running and carry no
        // room number, so the client can enter them only by the battle's number, which
        // EnterBattlecopyReq understands.
        for (const Battlefield& row : battlefields._data)
            if (IsCalledTo(row, world, request.roleId))
                reply.gangBattleList.push_back(
                    Share(GangBattleBean{.battlefieldPrototypeId = row.id,
                                         .state = Running,
                                         .maxMemberCnt = row.playerLimit,
                                         .battleInstanceId = world.Kept<Battles>().On(row.id, request.roleId)}));
        reply.maxOpenBattleCnt = reply.totalSize = static_cast<int32_t>(reply.gangBattleList.size());
        client.Send<LobbyGangBattleInfoRep>(reply);
    });
    answers.On<LobbyGangBattleMemberReq>([&](const auto& request, Peer& client) {
        LobbyGangBattleMemberRep::Data reply;
        const Room* room = RoomsOf(world).Find(request.targetRoomId);
        // An unknown room gives an empty list, not a refusal.
        for (const int64_t id : room ? room->members : std::vector<int64_t>()) {
            Role& member = world.Make(id);
            const Alliance* alliance = world.alliances.Of(id);
            reply.gangBattleMembers.push_back(
                Share(GangBattleMember{._avatar = Looks::Of(member).head,
                                       .headFrame = Looks::Of(member).frame,
                                       ._roleName = member.name,
                                       .position = alliance ? alliance->members.at(id) : 0,
                                       .level = member.rank.level,
                                       .battlePoint = ScoreOf(member)}));
        }
        client.Send<LobbyGangBattleMemberRep>(reply);
    });
}

void Lobby::AnswerBattles(Answers& answers)
{
    answers.On<ChooseBattleTypeReq>([this](const auto& request, Peer& client) {
        ChooseBattleTypeRep::Data reply{.selfGangLeagueMatchLevel = 1};
        for (const Battlefield& each : battlefields._data) {
            // Type 0 asks for battles of every kind, any other number for one member type.
            if (request.type != 0 && each.memberType != request.type) continue;
            LobbyBattles offer{.battleId = each.id,
                               .cupType = each.memberType == Battlefield::Alliances,
                               .firstWinId = FirstWinOf(world, world.Make(request.roleId), each.id)};
            const Room* room =
                RoomsOf(world).On(each.id, world, request.roleId, each.memberType == Battlefield::Alliances);
            // A gathering room is offered by its number and how full it is. For a running battle,
            // or a war to which the role is called, the battle's number is sent instead.
            if (room && !room->hasBegun) {
                offer.roomId = room->id;
                offer.roomCurMemberCnt = static_cast<int32_t>(room->members.size());
                offer.roomMaxMemberCnt = each.playerLimit;
            } else if (room || IsCalledTo(each, world, request.roleId)) {
                offer.battleInstanceId = world.Kept<Battles>().On(each.id, request.roleId);
            }
            // A room would take the place of the battle in which he is.
            const RoleBattles& own = BattlesOf(request.roleId);
            // Waiting in a room doesn't count as being in the battle. Wars are left out below,
            // since asking for a room is also the way into one that runs.
            const bool isIn = own.Has(each.id, Bean::Open) || own.Has(each.id, Bean::Playing);
            if (isIn && each.memberType != Battlefield::Alliances) {
                offer.canEnter = false;
                offer.whyCantEnter = {"##BATTLE_LIST_YOURS"};
            }
            reply.battleList.push_back(Share(offer));
        }
        client.Send<ChooseBattleTypeRep>(reply);
    });
    // The league's table is read once, when the handler is made, and kept in it. TellRound picks
    // the round from it anew with each request.
    answers.On<RoleDoingBattlecopyListReq>([this, league = content.ReadTable<TLeagueMatchActive>(
                                                      "tleague_match_active")](const auto& request, Peer& client) {
        RoleDoingBattlecopyListRep::Data reply{.serverCurTime = Now(), .hasReward = false};
        TellRound(league, reply);
        for (const auto& [battlefield, battle] : BattlesOf(request.roleId).all)
            reply.battlecopyList.push_back(Share(Show(request.roleId, battlefield, battle)));
        client.Send<RoleDoingBattlecopyListRep>(reply);
    });
    answers.On<EnterBattlecopyReq>([this](const auto& request, Peer& client) {
        // 0 for who isn't in that battle.
        const auto battlefieldOf = [&](int64_t role) {
            // The number is compared with that of each battle the role is in, leaving out those
            // that have ended. Since 0 stands for none, no battlefield may have that number.
            for (const auto& [battlefield, battle] : BattlesOf(role).all)
                if (battle.ended == 0 && world.Kept<Battles>().On(battlefield, role) == request.id) return battlefield;
            return 0;
        };
        int32_t own = battlefieldOf(request.roleId);
        // The list of his alliance's battles leads into one that runs already.
        const auto isWar = [&](const Battlefield& each) {
            // A war fits in two ways: the role is called to it and no room is open yet, or his
            // alliance's room has begun. A room that still gathers has no battle to enter.
            if (each.memberType != Battlefield::Alliances) return false;
            if (IsCalledTo(each, world, request.roleId))
                return world.Kept<Battles>().On(each.id, request.roleId) == request.id;
            const Room* room = RoomsOf(world).On(each.id, world, request.roleId, true);
            return room && room->hasBegun && NumberOf(*room, world) == request.id;
        };
        const auto war = std::ranges::find_if(battlefields._data, isWar);
        // Joins only if he isn't in that battle yet and no reward waits on its battlefield, as Set
        // would otherwise replace the ended entry before its reward is taken.
        if (!own && war != battlefields._data.end() && !HasReward(request.roleId, war->id)) {
            own = war->id;
            JoinWar(world, *war, request.roleId);
        }
        // Has to be asked after the joining, which changes the entry to Open.
        const bool isGathering = own && BattlesOf(request.roleId).Has(own, Bean::InRoom);
        if (own && !isGathering)
            return client.Send<EnterBattlecopyRep>({.id = request.id, ._addr = addresses().battle, .battleId = own});
        // The order matters, as the first reason that fits is sent. If a war was found and he
        // still isn't in it, only the waiting reward can have stopped him above. The search
        // through all roles comes late, and a number that nobody knows stays NoSuchBattle.
        int32_t why = NoSuchBattle;
        if (isGathering)
            why = NotNow;
        else if (war != battlefields._data.end())
            why = RewardWaits;
        else if (std::ranges::any_of(world.Roles(), [&](const auto& each) { return battlefieldOf(each.first) != 0; }))
            why = OthersBattle;
        else if (BattlesOf(request.roleId).Find(request.id))
            why = BattleIsOver;
        client.Send<EnterBattlecopyRep>({.errCode = why, .id = request.id});
    });
    answers.On<LobbyHandleMeetBattleReq>([this, assemblies = content.ReadTable<TLeagueMatchTime>("tleague_match_time")](
                                             const auto& request, Peer& client) {
        Role& role = world.Make(request.roleId);
        // The call names a battle, not a battlefield. If no battlefield has that number for the
        // role now, the battle is taken as over, and row must not be read.
        const auto row = std::ranges::find_if(battlefields._data, [&](const Battlefield& each) {
            return world.Kept<Battles>().On(each.id, request.roleId) == request.instanceId;
        });
        const bool isOver = row == battlefields._data.end();
        // The call waits until he has taken the reward.
        if (request.join && !isOver && HasReward(request.roleId, row->id))
            return Refuse<LobbyHandleMeetBattleReq>(client, RewardWaits);
        // The call goes whether he accepts, declines or comes too late; only the refusal above
        // keeps it. Declining is answered before the check for a battle that is over, so an old
        // call can be declined too.
        role.Kept<Inbox>().TakeCall(request.instanceId);
        if (!request.join) return Answer<LobbyHandleMeetBattleReq>(client);
        if (isOver) return Refuse<LobbyHandleMeetBattleReq>(client, BattleIsOver);
        // The client's entry to an assembly leads only into a battle that is played.
        const bool isAssembly = std::ranges::count(assemblies._data, row->id, &LeagueMatchTime::battleId) > 0;
        RoleBattles& own = role.Kept<RoleBattles>();
        const bool isIn = own.Has(row->id, Bean::Open);
        // A war in which he isn't yet goes through JoinWar, so that he shares his alliance's room.
        // Otherwise his entry is set directly and keeps its room number, since RoomsOf would take
        // him out of the room if it changed.
        if (row->memberType == Battlefield::Alliances && world.alliances.Of(role.id) && !isIn)
            JoinWar(world, *row, role.id);
        else
            own.Set(row->id, isAssembly ? Bean::Playing : Bean::Open, own.all[row->id].room);
        // Built from a new entry in the state Open, not from the stored one, which is Playing for
        // an assembly.
        client.Send<LobbyHandleMeetBattleRep>({.battleDetail = Show(request.roleId, row->id, {Bean::Open})});
    });
}

void Lobby::AnswerRooms(Answers& answers)
{
    AnswerBattlesOfAlliances(answers, world, battlefields);
    // Joins the list, then the battle if it runs, then writes the entry. The list has to come
    // first, because Begin gathers those who are in it, and the entry has to name the room before
    // RoomsOf is called again. Entering twice doesn't list him twice.
    const auto enter = [this](Room& room, int64_t role) {
        if (std::ranges::count(room.members, role) == 0) room.members.push_back(role);
        if (room.hasBegun) room.Begin(world);
        BattlesOf(role).Set(room.battlefield, room.hasBegun ? Bean::Open : Bean::InRoom, room.id);
        TellMembers(room, world);
    };
    answers.On<LobbyCreateRoomReq>([this, enter](const auto& request, Peer& client) {
        Rooms& rooms = RoomsOf(world);
        if (HasReward(request.roleId, request.battlePrototypeId))
            return client.Send<LobbyCreateRoomRep>({.retCode = RewardWaits, .roomType = request.roomType});
        const bool isAlliances = request.roomType == Battlefield::Alliances;
        Alliance* alliance = world.alliances.Of(request.roleId);
        if (isAlliances && !alliance)
            return client.Send<LobbyCreateRoomRep>({.retCode = WithoutAlliance, .roomType = request.roomType});
        // Into a battle of the alliance that runs one comes the same way.
        const Battlefield* row = battlefields.Get(request.battlePrototypeId);
        // Joining the accepted war first opens its room, which the search below then finds for an
        // alliance's request. So the alliance doesn't pay for a war to which it was called.
        if (row && IsCalledTo(*row, world, request.roleId)) JoinWar(world, *row, request.roleId);
        // An open room is used before a new one is made, so whoever asks for a room may come into
        // that of others.
        Room* room = rooms.On(request.battlePrototypeId, world, request.roleId, isAlliances);
        if (!room) {
            // Both the right and the coins are checked before BeginWar takes anything, so a
            // refusal leaves the alliance as it was. With 999 coins it is refused, with 1000 it is
            // left with 0.
            if (isAlliances && !AllianceRecord::May(world, request.roleId, AllianceRecord::CallToBattle))
                return client.Send<LobbyCreateRoomRep>({.retCode = NotAllowed, .roomType = request.roomType});
            if (isAlliances && alliance->money < CallPrice)
                return client.Send<LobbyCreateRoomRep>({.retCode = LackCoins, .roomType = request.roomType});
            if (isAlliances) BeginWar(world, *alliance, request.roleId, row);
            room = &rooms.Open(request.battlePrototypeId);
            // Without this number the other members of the alliance wouldn't find the room, and
            // nobody would get the coins back.
            if (isAlliances) room->alliance = alliance->id;
        }
        enter(*room, request.roleId);
        client.Send<LobbyCreateRoomRep>({.roomType = request.roomType, .roomId = room->id});
    });
    answers.On<LobbyJoinRoomReq>([this, enter](const auto& request, Peer& client) {
        const Battlefield* row = battlefields.Get(request.battlePrototypeId);
        const bool isAlliances = row && row->memberType == Battlefield::Alliances;
        // The room is found by battlefield, as in creating one. An unknown battlefield is searched
        // like a common one, but refused below in any case.
        Room* room = RoomsOf(world).On(request.battlePrototypeId, world, request.roleId, isAlliances);
        if (!row || !room) return client.Send<LobbyJoinRoomRep>({.resultCode = NoSuchRoom});
        if (HasReward(request.roleId, row->id)) return client.Send<LobbyJoinRoomRep>({.resultCode = RewardWaits});
        enter(*room, request.roleId);
        client.Send<LobbyJoinRoomRep>(
            {.roomId = room->id, .battlePrototypeId = room->battlefield, .roomType = row->memberType});
    });
    answers.On<LobbyRoomInfoReq>([this](const auto& request, Peer& client) {
        const Room* room = RoomsOf(world).Find(request.roomId);
        if (!room) return Refuse<LobbyRoomInfoReq>(client, NoSuchRoom);
        // Being no longer listed is told apart from a room that is gone, so a kicked player learns
        // why his room has closed.
        if (std::ranges::count(room->members, request.roleId) == 0)
            return Refuse<LobbyRoomInfoReq>(client, RemovedFromRoom);
        const Battlefield* row = battlefields.Get(room->battlefield);
        // The first member is the leader, and RoomsOf has left no room without one. A battlefield
        // that isn't in the table counts as one for a single player.
        LobbyRoomInfoRep::Data reply{.maxMemberCnt = row ? row->playerLimit : 1,
                                     .leaderId = room->members[0],
                                     .battlePrototypeId = room->battlefield};
        for (const int64_t id : room->members) {
            const Alliance* alliance = world.alliances.Of(id);
            Role& member = world.Make(id);
            const Looks& looks = Looks::Of(member);
            reply.members.push_back(Share(RoomMemberBean{.roleId = id,
                                                         ._name = member.name,
                                                         .level = member.rank.level,
                                                         ._gangName = alliance ? alliance->name : "",
                                                         ._avatar = looks.head,
                                                         .headFrame = looks.frame}));
        }
        client.Send<LobbyRoomInfoRep>(reply);
    });
    const auto leave = [this](const Room& room, int64_t role) {
        // The last one calls the battle off, and the alliance that has paid for it has its coins again.
        const bool isCalledOff = !room.hasBegun && room.members == std::vector{role};
        Alliance* alliance = world.alliances.Find(room.alliance);
        if (isCalledOff && alliance) alliance->money += CallPrice;
        DropBattle(role, room.battlefield);
    };
    answers.On<LobbyLeaveRoomReq>([this, leave](const auto& request, Peer& client) {
        // Leaving a room that is already gone is answered as a success, as there is nothing left
        // to do.
        if (const Room* room = RoomsOf(world).Find(request.roomId)) leave(*room, request.roleId);
        Answer<LobbyLeaveRoomReq>(client);
    });
    // Whoever has left his alliance doesn't wait for its battles any more, also when he is away.
    world.OnPoll([this, leave](Role&, LobbySynPoolRep::Data&) {
        // Stops after one member, since leaving tidies the rooms over which this loop runs.
        // Further ones go with the next polls, whoever sends them, and the last of them brings the
        // coins back.
        for (const auto& [id, room] : RoomsOf(world).all)
            for (const int64_t member : room.members)
                if (!room.hasBegun && IsOfOthers(room, world, member)) return leave(room, member);
    });
    world.OnPoll([this](Role& role, LobbySynPoolRep::Data&) {
        Inbox::LaterCall& call = role.Kept<Inbox>().laterCall;
        // A due time of 0 means that no call waits. It is set back before the rest is checked, so
        // each call is tried once, even if it turns out not to be needed.
        if (call.due == 0 || call.due > Now()) return;
        call.due = 0;
        const Battlefield* row = battlefields.Get(call.battlefield);
        // If the entry isn't Open any more, he has dropped the battle or gone on to another state,
        // and a call would be out of place.
        if (row && role.Kept<RoleBattles>().Has(call.battlefield, Bean::Open))
            role.Kept<Inbox>().CallTo(call.battlefield, row->_name);
    });
    answers.On<LobbyKickRoomReq>([this](const auto& request, Peer& client) {
        const Room* room = RoomsOf(world).Find(request.roomId);
        // Somebody who isn't the leader gets the same answer as for a room that doesn't exist. The
        // members are read only if there is a room.
        const bool leads = room && room->members[0] == request.roleId;
        if (!leads) return Answer<LobbyKickRoomReq>(client, NoSuchRoom);
        // Another member may have begun the battle meanwhile.
        if (room->hasBegun) return Answer<LobbyKickRoomReq>(client, NotNow);
        // He may have left by himself, and play there alone.
        if (std::ranges::count(room->members, request.targetRoleId) > 0)
            DropBattle(request.targetRoleId, room->battlefield);
        Answer<LobbyKickRoomReq>(client);
    });
    answers.On<LobbyRoomChangeLeaderReq>([this](const auto& request, Peer& client) {
        Room* room = RoomsOf(world).Find(request.roomId);
        if (!room || room->members[0] != request.roleId) return Refuse<LobbyRoomChangeLeaderReq>(client, NoSuchRoom);
        const auto next = std::ranges::find(room->members, request.targetRoleId);
        if (next == room->members.end()) return Refuse<LobbyRoomChangeLeaderReq>(client, PlayerHasLeft);
        // The two change places and the rest stay where they are: with 1, 2, 3 and the third as
        // the new leader, the list becomes 3, 2, 1.
        std::swap(room->members[0], *next);
        TellMembers(*room, world);
        Answer<LobbyRoomChangeLeaderReq>(client);
    });
    // Nobody waits long: a battle is open at once for all who queue.
    answers.On<LobbyRoomIntoQueue>([this](const auto& request, Peer& client) {
        Room* room = RoomsOf(world).Find(request.roomId);
        if (!room) return Answer<LobbyRoomIntoQueue>(client, NoSuchRoom);
        // Its leader may have left the alliance that has paid for it.
        if (IsOfOthers(*room, world, request.roleId)) return Answer<LobbyRoomIntoQueue>(client, CalledByOthers);
        const Battlefield* row = battlefields.Get(room->battlefield);
        if (std::ranges::count(room->members, request.roleId) == 0)
            return Answer<LobbyRoomIntoQueue>(client, RemovedFromRoom);
        // Any member may begin, not just the leader. The first to do so leads in all the others; a
        // later one is only led in himself.
        Lead(*room, world, request.roleId, row ? row->_name : "");
        Answer<LobbyRoomIntoQueue>(client);
    });
    answers.On<LobbyRoomCancelQueueReq>([this](const auto& request, Peer& client) {
        if (Room* room = RoomsOf(world).Find(request.roomId)) {
            // Puts the whole room back to gathering, not just the one who asks. The entries have
            // to follow the flag, as EnterBattlecopyReq goes by their state, and they keep the
            // room's number so that nobody falls out of the list.
            room->hasBegun = false;
            for (const int64_t member : room->members)
                BattlesOf(member).Set(room->battlefield, Bean::InRoom, room->id);
        }
        Answer<LobbyRoomCancelQueueReq>(client);
    });
    answers.On<LobbySingleRoleIntoQueue>([this](const auto& request, Peer& client) {
        if (HasReward(request.roleId, request.battlefieldPrototypeId))
            return Refuse<LobbySingleRoleIntoQueue>(client, RewardWaits);
        // Has to come before Set, as it would otherwise erase the new entry. That one names no
        // room, so he plays apart from any he was in.
        DropBattle(request.roleId, request.battlefieldPrototypeId); // others may be in a room with him
        BattlesOf(request.roleId).Set(request.battlefieldPrototypeId, Bean::Open);
        Answer<LobbySingleRoleIntoQueue>(client);
    });
    answers.On<LobbyRoleCancelQueueReq>([this](const auto& request, Peer& client) {
        // Also fits when he has no battle there: erasing an entry that doesn't exist changes
        // nothing.
        DropBattle(request.roleId, request.battlefieldPrototypeId);
        Answer<LobbyRoleCancelQueueReq>(client);
    });
}

}
