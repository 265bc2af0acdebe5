/*
 * Brings the lobby's alliances into a battle and handles their members and relations there. A
 * handler that changes membership does so in the lobby's records first and then calls Enlist,
 * which reads the result back, updates the player's side, returns shared cities and tells the
 * players. A check each second makes the same call for changes made in the lobby. Relations belong
 * to the battle: questions and notices lie in Proposals, and Change puts a relation into force. An
 * alliance that the lobby doesn't know counts as full and agrees to peace without being asked.
 */
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlearrange_diplomacy.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang.h"
#include "protocol/messages/ls/gang_member.h"
#include "protocol/messages/ls/gang_relation.h"
#include "protocol/messages/ls/relation.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Techs.h"
#include "standin/goods/TechTrees.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/Invitations.h"
#include "standin/text/FindName.h"
#include "standin/world/Inbox.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"
#include "standin/world/TextAbout.h"

// The alliances of a battlefield are those of the lobby. Their members come and go here too, and they make friends and
// enemies, for this battle alone.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

// Whoever leaves has again what he has shared. When the alliance has ended so have the others, and he has the rest:
// nobody else could do anything with it.
static void ReturnCities(Battle& battle, int64_t alliance, bool hasEnded, int64_t leaver)
{
    // Collected first and handed over afterwards, because giving a city changes the owner by which
    // the units are picked.
    std::vector<std::pair<MapObjId, int64_t>> heirs;
    // While the alliance lives on, only what the leaver gave is picked. Once it has ended
    // everything is: a giver who is among the battle's players gets his own, and the leaver gets
    // the rest.
    for (const Unit& unit : battle.field.Units())
        if (unit.state.id.owner == alliance && (hasEnded || unit.giver == leaver))
            heirs.emplace_back(unit.state.id, battle.players.contains(unit.giver) ? unit.giver : leaver);
    for (const auto& [city, heir] : heirs)
        battle.field.conquests.Give(battle.field.Join(alliance, ""), city, heir);
}

// The player belongs to that one now, or to none. The lobby knows it already.
static void Enlist(BattleServer& server, Player& player)
{
    const Alliance* own = server.world.alliances.Of(player.roleId);
    // Noted before the side changes in the next line, since the old alliance is needed to undo
    // what tied him to it.
    const int64_t former = player.side.alliance;
    // -1 and empty texts stand for no alliance.
    player.field.diplomacy.Enlist(player.side, own ? own->id : -1, own ? own->name : "", own ? own->badge : "");
    if (own) player.field.conquests.ShareCentres(player.side);
    // Skipped when the alliance is the same, as when just its name or badge has changed.
    if (former > 0 && former != player.side.alliance) {
        player.field.land.RecallOfficer(player.side);
        // If the lobby no longer finds the old alliance, it has ended, and all its cities need an
        // owner.
        ReturnCities(player.battle, former, !server.world.alliances.Find(former), player.roleId);
    }
    // Everybody is told, because one player's change also alters how the others stand to him.
    for (const auto& [id, each] : player.battle.players)
        BattleServer::TellRelations(each);
}

// Takes three steps, and a miss at one of them gives 0: the place is looked up by the map and the
// land under the city, its type must be 2, and its rule holds the points.
int32_t BattleServer::LeaderPointsFor(const Battle& battle, const EnterAttr& city) const
{
    constexpr int32_t Special = 2;
    const auto* place =
        IsCity(city) ? cities.Get({battle.row.mapFile(), battle.field.land.IdAt(city.curpos)}) : nullptr;
    const auto* rules = place && place->cityType == Special ? cityRules.Get(place->cityRule) : nullptr;
    return rules ? rules->gangLeaderPoint : 0;
}

int32_t BattleServer::LeaderPoints(const Player& player) const
{
    int32_t points = 0;
    // The alliance marked on the unit decides, not its owner. What is no special city adds 0, so
    // two that give 3 and 5 among many other units make 8.
    for (const Unit& unit : player.field.Units())
        if (player.side.alliance > 0 && unit.state.gangId == player.side.alliance)
            points += LeaderPointsFor(player.battle, unit.state);
    return points;
}

// --- Finding and founding

int32_t BattleServer::MostMembers(int64_t alliance, int32_t members) const
{
    // An alliance that the lobby doesn't know is full with the members it has: 12 of 12.
    return world.alliances.Find(alliance) ? AllianceRecord::MostMembers : members;
}

static const BattleFeature alliances([](BattleServer& server) {
    // Serves the three requests below, which differ only in the filter they pass. The order is
    // that of the ranking.
    const auto list = [&server](const Player& asker,
                                const std::function<bool(const LogicGangRecommendBean&)>& isMeant) {
        std::vector<Shared<LogicGangRecommendBean>> found;
        for (const auto& ranked : RankAlliances(asker.battle)) {
            const Alliance* alliance = server.world.alliances.Find(ranked->gangId);
            // The condition and the way to apply set here hold for an alliance without a record;
            // one that the lobby knows gets its own below.
            LogicGangRecommendBean gang{.gangId = ranked->gangId,
                                        ._gangName = ranked->_name,
                                        .rank = ranked->rank,
                                        ._gangLeadername = ranked->_leader,
                                        .memberNum = ranked->battleNum,
                                        .memberLimit = server.MostMembers(ranked->gangId, ranked->battleNum),
                                        .condition = 1,
                                        .applyStrategy = AllianceRecord::WaitsForApproval,
                                        .gangFlagBean = ranked->gangFlagBean,
                                        .gangLevel = 1,
                                        .score = ranked->score};
            if (alliance) {
                const AllianceRecord& record = AllianceRecord::Of(server.world, *alliance);
                gang.applyState = record.Has(asker.roleId);
                gang.applyStrategy = record.rule;
                gang.condition = record.lowestLevel;
            }
            // Any member's home may serve as the position. With several the last one found stays,
            // with none the position is left as it was.
            for (const auto& [id, side] : asker.field.Sides())
                if (side.alliance == gang.gangId) gang.pos = side.home;
            // The filter comes last, as it may ask for the limit or the application filled in
            // above.
            if (isMeant(gang)) found.push_back(Share(gang));
        }
        return found;
    };
    server.On<GangRecommendReq>([list](const auto&, Player& player, Peer& client) {
        // An alliance unknown to the lobby has as many members as its limit and so isn't
        // recommended.
        client.Send<GangRecommendRes>(
            {.gangList = list(player, [](const auto& gang) { return gang.memberNum < gang.memberLimit; })});
    });
    server.On<PlayerApplyGangsReq>([list](const auto&, Player& player, Peer& client) {
        client.Send<PlayerApplyGangsRes>(
            {.gangList = list(player, [](const auto& gang) { return gang.applyState == 1; })});
    });
    server.On<BattlefieldAllGangsReq>([list](const auto& request, Player& player, Peer& client) {
        client.Send<BattlefieldAllGangsRes>({.gangList = list(player, [&](const auto& gang) {
                                                 return FindName(gang._gangName, request._gangName) !=
                                                        std::string::npos;
                                             })});
    });
    server.On<LogicPlayerCreateGangReq>([&server](const auto& request, Player& player, Peer& client) {
        if (server.world.alliances.Of(player.roleId))
            return client.Send<LogicPlayerCreateGangRes>({.resultCode = LeaveAllianceFirst});
        if (server.world.alliances.IsTaken(request._name))
            return client.Send<LogicPlayerCreateGangRes>({.resultCode = NameIsTaken});
        // Payment comes after the checks that can refuse, so a name that is taken costs nothing.
        if (const int32_t refusal = Pay(player, {{GT_GOLD, AllianceRecord::Price}}))
            return client.Send<LogicPlayerCreateGangRes>({.resultCode = refusal});
        // Must come before Enlist, which asks the lobby for the player's alliance.
        const Alliance& alliance = AllianceRecord::Found(server.world, player.role, request._name, request._badgeId,
                                                         request.strategy, request.strategyLevel);
        Enlist(server, player);
        client.Send<LogicPlayerCreateGangRes>({.gangId = alliance.id});
    });
    server.On<BattlefieldJoinGangApplyReq>([&server](const auto& request, Player& player, Peer& client) {
        Alliance* alliance = server.world.alliances.Find(request.gangId);
        if (server.world.alliances.Of(player.roleId))
            return client.Send<BattlefieldJoinGangApplyRes>({.result = LeaveAllianceFirst});
        if (!alliance) {
            // The opponent's is as large as it gets: it takes nobody, as the list of alliances says.
            const bool isHere = std::ranges::any_of(
                player.field.Sides(), [&](const auto& side) { return side.second.alliance == request.gangId; });
            return client.Send<BattlefieldJoinGangApplyRes>({.result = isHere ? AllianceIsFull : NoSuchAlliance});
        }
        if (const int32_t refusal = AllianceRecord::WhyNot(server.world, *alliance, player.role))
            return client.Send<BattlefieldJoinGangApplyRes>({.result = refusal});
        // True means that he is a member at once. Otherwise the application waits; the answer sent
        // is the same in both cases.
        if (AllianceRecord::Apply(server.world, *alliance, player.roleId)) Enlist(server, player);
        client.Send<BattlefieldJoinGangApplyRes>({});
    });
    server.On<BattlefieldGanginviteReq>([&server](const auto& request, Player& player, Peer& client) {
        client.Send<BattlefieldGanginviteRes>(
            {.result = InviteIntoAlliance(server.world, player.role, request.targetRoleId)});
    });
});

// --- Members

static const BattleFeature members([](BattleServer& server) {
    server.On<LogicGangMembersReq>([&server, trees = server.content.ReadTable<TTechTreesInfo>("ttech_trees_info")](
                                       const auto& request, Player& player, Peer& client) {
        // Without a number the player asks for his own alliance.
        const int64_t id = request.gangId > 0 ? request.gangId : player.side.alliance;
        LogicGangMembersRep::Data reply{.myGang = id == player.side.alliance};
        const Alliance* alliance = server.world.alliances.Find(id);
        auto ranked = RankPlayers(player.battle);
        // Taken before others are added, so members who have no side in this battle share one
        // place behind all the ranked: with 20 ranked it is 21.
        const auto last = static_cast<int32_t>(ranked.size()) + 1;
        // Without an alliance in the lobby this walks an empty map, and the members come from the
        // ranking alone.
        for (const auto& [role, duty] : alliance ? alliance->members : std::map<int64_t, int32_t>())
            if (!player.field.Sides().contains(role))
                ranked.push_back(Share(LogicMemnberRankInfo{.roleId = role,
                                                            .rank = last,
                                                            ._name = server.world.Make(role).name,
                                                            .isQuit = true,
                                                            ._gangName = alliance->name,
                                                            .gangId = id,
                                                            .isOnline = false}));
        for (const auto& member : ranked) {
            // Who has given up is ranked with the alliance that he had then.
            const bool hasLeft = alliance && !alliance->members.contains(member->roleId);
            if (member->gangId != id || hasLeft) continue;
            Role& role = server.world.Make(member->roleId);
            const Looks& looks = Looks::Of(role);
            member->_roleIcon = looks.head;
            member->headFrame = looks.frame;
            const auto here = player.battle.players.find(role.id);
            // Taken from the battle for its own players and from the role for the rest.
            member->treeType =
                here == player.battle.players.end() ? BestTreeOf(role, trees) : TreeOf(here->second, trees);
            reply._gangName = member->_gangName;
            // The battle knows three duties.
            if (alliance) member->position = std::min(alliance->members.at(member->roleId), 3);
            // An alliance of the lobby is led by its chief. For another the first in the ranking
            // counts, as the name is still empty then and filled afterwards.
            if (alliance ? member->position == GangDuty::Chief : reply._gangLeaderName.empty()) {
                reply._gangLeaderName = member->_name;
                reply._gangLeaderIcon = looks.head;
                reply.headFrame = looks.frame;
            }
            reply.gangMemberList.push_back(member);
        }
        for (const auto& each : RankAlliances(player.battle))
            if (each->gangId == id) reply.ranking = each->rank;
        if (alliance) {
            // The lobby's word for the leader takes the place of the name found in the loop.
            reply._gangLeaderName = AllianceRecord::LeaderOf(server.world, *alliance);
            reply._announcement = AllianceRecord::Of(server.world, *alliance).notice;
            reply.lobbyGangMembers = static_cast<int32_t>(alliance->members.size());
        }
        // Must come before the limit, which falls back on this number for an alliance unknown to
        // the lobby.
        reply.gangMembers = static_cast<int32_t>(reply.gangMemberList.size());
        reply.gangMembersTop = server.MostMembers(id, reply.gangMembers);
        client.Send<LogicGangMembersRep>(reply);
    });
    server.On<GangApprovalInfoReq>([&server](const auto&, Player& player, Peer& client) {
        GangApprovalInfoRes::Data reply{.id = player.side.alliance};
        // Whoever has no alliance gets an empty list.
        if (const Alliance* own = server.world.alliances.Of(player.roleId))
            for (const int64_t id : AllianceRecord::Of(server.world, *own).applicants) {
                Role& applicant = server.world.Make(id);
                const Looks& looks = Looks::Of(applicant);
                // An applicant may come from the lobby without playing here. He is then listed
                // with battle level 0 and a default position.
                const auto side = player.field.Sides().find(id);
                const auto here = player.battle.players.find(id);
                reply.memberApplys.push_back(
                    Share(MemberApply{.id = id,
                                      ._name = applicant.name,
                                      .time = Now(),
                                      .roleLevel = applicant.rank.level,
                                      .battleLevel = here == player.battle.players.end() ? 0 : here->second.staff.level,
                                      .pos = side == player.field.Sides().end() ? Vector2D{} : side->second.home,
                                      ._roleIcon = looks.head,
                                      .headFrame = looks.frame}));
            }
        client.Send<GangApprovalInfoRes>(reply);
    });
    server.On<BattlefieldApproveGangReq>([&server](const auto& request, Player& player, Peer& client) {
        if (!AllianceRecord::May(server.world, player.roleId, AllianceRecord::AnswerApplications))
            return client.Send<BattlefiedlApproveGangRes>({.gangId = request.gangId, .result = NotAllowed});
        // Relies on May having refused whoever has no alliance.
        Alliance& own = *server.world.alliances.Of(player.roleId);
        // Code 1 accepts; any other is passed on as a rejection.
        if (const int32_t refusal =
                AllianceRecord::Decide(server.world, own, request.targetId, request.operationCode == 1))
            return client.Send<BattlefiedlApproveGangRes>({.gangId = own.id, .result = refusal});
        const auto applicant = player.battle.players.find(request.targetId);
        // Only an accepted applicant who is in this battle joins it now. For anyone else the
        // decision in the lobby is enough.
        if (request.operationCode == 1 && applicant != player.battle.players.end()) {
            Enlist(server, applicant->second);
            applicant->second.template Tell<BattlefiedlApproveGangRes>({.gangId = own.id});
        }
        client.Send<BattlefiedlApproveGangRes>({.gangId = own.id});
    });
    server.On<BattlefieldKickOffGangReq>([&server](const auto& request, Player& player, Peer& client) {
        const int32_t refusal =
            AllianceRecord::WhyNotTo(server.world, player.roleId, AllianceRecord::Expel, request.targetRoleId);
        if (!refusal) {
            // The lobby lets him go first: Enlist then finds him without this alliance, and the
            // cities he shared return at once instead of with the check of the next second.
            AllianceRecord::ExpelMember(server.world, request.targetRoleId);
            const auto gone = player.battle.players.find(request.targetRoleId);
            if (gone != player.battle.players.end()) Enlist(server, gone->second);
        }
        client.Send<BattlefieldKickOffGangRes>({.result = refusal});
    });
    server.On<BattlefieldQuitGangReq>([&server](const auto&, Player& player, Peer& client) {
        const Alliance* own = server.world.alliances.Of(player.roleId);
        // A chief may leave only as the last member: alone he goes, but with one other left he is
        // told to stay.
        const bool isNeeded = own && own->members.size() > 1 && own->members.at(player.roleId) == GangDuty::Chief;
        if (own && !isNeeded) {
            AllianceRecord::Quit(server.world, player.roleId);
            Enlist(server, player);
        }
        client.Send<BattlefieldQuitGangRes>({.result = !own ? NoAlliance : isNeeded ? ChiefMustStay : 0});
    });
    server.On<ChangeGangMemberDuty>([&server](const auto& request, Player& player, Peer& client) {
        Alliance* own = server.world.alliances.Of(player.roleId);
        const bool isChief = own && own->members.at(player.roleId) == GangDuty::Chief;
        const bool handsOver = request.duty.value == GangDuty::Chief;
        // The client also lets him claim the command that he has.
        if (isChief && handsOver && request.targetId == player.roleId) return;
        if (handsOver && !isChief) return Refuse<ChangeGangMemberDuty>(client, NotAllowed);
        // Judges by the duties as they stand, so it must come before any of them changes.
        if (const int32_t refusal =
                AllianceRecord::WhyNotTo(server.world, player.roleId, AllianceRecord::GiveDuties, request.targetId))
            return Refuse<ChangeGangMemberDuty>(client, refusal);
        // All below a deputy are soldiers in a battle: none of them rises in the lobby by being made one.
        if (request.duty.value == GangDuty::Official && own->members[request.targetId] > GangDuty::Official) return;
        // The former chief becomes a deputy in the same order, so handing over doesn't leave the
        // alliance with two chiefs.
        if (handsOver) own->members[player.roleId] = GangDuty::Official;
        own->members[request.targetId] = request.duty.value;
    });
    // The number of the alliance may be the same here, and then the check each second wouldn't
    // notice a new name or badge.
    server.On<UpdateGangInfoReq>([&server](const auto&, Player& player, Peer&) { Enlist(server, player); });
    // Those in the lobby decide too.
    server.EachSecond([&server](Player& player) {
        const Alliance* own = server.world.alliances.Of(player.roleId);
        // Only the numbers are compared, with -1 for no alliance as Enlist sets it. Joining,
        // leaving or being expelled in the lobby thus takes effect here with the next check.
        if (player.side.alliance != (own ? own->id : -1)) Enlist(server, player);
    });
    server.On<SetGangAfficheReq>([](const auto&, Player&, Peer& client) {
        Answer<SetGangAfficheReq>(client); // the lobby has kept it
    });
});

// --- Friends and enemies

namespace {

// What alliances have asked of each other.
struct Proposals {
    // By the alliance that is asked. Looking up one that has no entry yet makes an empty list.
    std::map<int64_t, std::vector<Shared<ForeignApplyBean>>> to;
    // Counted up before use, so the first proposal gets 1.
    int32_t last = 0;
};

// A question waits for an answer and can be withdrawn. A notice tells what the answer was, and
// withdrawing or answering doesn't remove it.
constexpr int32_t Question = 1, Notice = 2;

}

// Puts a relation into force and tells the members of both alliances. Consent must be settled by
// the caller, as nothing is asked here.
static void Change(Battle& battle, int64_t one, int64_t other, int32_t relation)
{
    battle.field.diplomacy.Agree(one, other, relation);
    for (const auto& [id, player] : battle.players)
        if (player.side.alliance == one || player.side.alliance == other)
            player.Tell<NotifyGangRelationshipChange>({.srcGangId = one, .dstgetGangId = other, .type = relation});
}

// It no longer wants what it has asked for.
static void Withdraw(Battle& battle, int64_t own, int64_t other)
{
    // Notices stay, and so do questions that other alliances have put to the same one.
    std::erase_if(battle.Kept<Proposals>().to[other],
                  [own](const auto& each) { return each->gangId == own && each->type == Question; });
}

// Also whoever has closed his alliance's window.
static void TellMembers(const Battle& battle, int64_t alliance, const Shared<LobbyPushInfo>& news)
{
    // Each member gets a message of his own instead of sharing one object with the others.
    for (const auto& [id, player] : battle.players)
        if (player.side.alliance == alliance) player.role.Kept<Inbox>().Put(Share(LobbyPushInfo(*news)));
}

// The text depends on the wish and, when that is neutrality, on how things stand now: out of a war
// it is an offer of peace, otherwise the end of a friendship. It must therefore run before the
// relation changes.
static void TellWish(const Battle& battle, int64_t alliance, const Side& from, int32_t relation)
{
    const auto tell = [&](Inbox::Kind kind, const char* text) {
        TellMembers(battle, alliance,
                    Inbox::Tell(from.alliance, kind, TextAbout(from.allianceName, text, battle.row._name)));
    };
    if (relation == RelationType::Hostile)
        tell(Inbox::DeclaredWar, "##TOLD_WAR");
    else if (relation == RelationType::Alliance)
        tell(Inbox::AllianceOffered, "##TOLD_FRIENDSHIP");
    else if (battle.field.diplomacy.RelationOf(from.alliance, alliance) == RelationType::Hostile)
        tell(Inbox::NeutralityOffered, "##TOLD_NEUTRALITY");
    else
        tell(Inbox::FriendshipEnded, "##WarNews_ChangeDiplomacy_Msg_2_3_Req");
}

static const BattleFeature diplomacy([](BattleServer& server) {
    // Puts a question or a notice on the list of the alliance it is meant for and lets that
    // alliance's players know. The relation at that moment is kept with it, and nothing changes by
    // this alone.
    static const auto propose = [](Battle& battle, int64_t to, const Side& from, int32_t relation, int32_t type,
                                   bool result) {
        auto& proposals = battle.Kept<Proposals>();
        proposals.to[to].push_back(
            Share(ForeignApplyBean{.id = ++proposals.last,
                                   .gangId = from.alliance,
                                   ._name = from.allianceName,
                                   .relationType = relation,
                                   .originalType = battle.field.diplomacy.RelationOf(to, from.alliance),
                                   .type = type,
                                   .time = Now(),
                                   .result = result}));
        // This news has no content; the list itself goes out with the answer to
        // LogicDipSituationReq.
        for (const auto& [id, player] : battle.players)
            if (player.side.alliance == to) player.Tell<LogicDipHaveNew>({});
    };
    server.On<LogicDipSituationReq>([&server](const auto&, Player& player, Peer& client) {
        LogicDipSituationRep::Data reply{
            .right = AllianceRecord::May(server.world, player.roleId, AllianceRecord::Negotiate),
            .foreignApplyList = player.battle.Kept<Proposals>().to[player.side.alliance]};
        // The player's own alliance is left out, as it has no relation to itself.
        for (const auto& gang : RankAlliances(player.battle))
            if (gang->gangId != player.side.alliance)
                reply.dipSituationList.push_back(Share(LogicDipSituation{
                    .gangId = gang->gangId,
                    .rank = gang->rank,
                    .relationType = player.field.diplomacy.RelationOf(player.side.alliance, gang->gangId),
                    ._gangIcon = gang->gangFlagBean._gangIcon,
                    ._name = gang->_name,
                    ._leader = gang->_leader,
                    .limitNum = server.MostMembers(gang->gangId, gang->battleNum),
                    .num = gang->battleNum}));
        client.Send<LogicDipSituationRep>(reply);
    });
    server.On<LogicDipRelationChangeReq>([&server](const auto& request, Player& player, Peer& client) {
        if (!AllianceRecord::May(server.world, player.roleId, AllianceRecord::Negotiate))
            return client.Send<LogicDipRelationChangeRes>({.retCode = NotAllowed});
        Battle& battle = player.battle;
        const int64_t own = player.side.alliance;
        const int32_t before = battle.field.diplomacy.RelationOf(own, request.gangId);
        if (before == request.relationType) return client.Send<LogicDipRelationChangeRes>({.retCode = RelatedSo});
        // What makes things worse needs no consent: a declaration of war, or a step away from
        // friendship. Going from war to neutrality or from neutrality to friendship isn't worse,
        // so there the other alliance has a say.
        const bool isWorse = request.relationType == RelationType::Hostile || before == RelationType::Alliance;
        // Comes before the change, as the text depends on the relation until now.
        TellWish(battle, request.gangId, player.side, request.relationType);
        // An offer still open could otherwise be accepted later and undo the step taken now.
        if (isWorse) Withdraw(battle, own, request.gangId);
        // Peace and friendship need both. Where nobody plays, nobody minds.
        if (!isWorse && server.world.alliances.Find(request.gangId)) {
            // The relation stays as it is until the other side confirms.
            propose(battle, request.gangId, player.side, request.relationType, Question, false);
        } else {
            // Reached when things get worse, and also by an offer to an alliance that the lobby
            // doesn't know, which takes effect at once.
            Change(battle, own, request.gangId, request.relationType);
            // Such an alliance can't answer by itself, so the asker's members are told of its
            // consent here. The ranking is walked to get its name.
            for (const auto& gang : RankAlliances(battle))
                if (!isWorse && gang->gangId == request.gangId)
                    TellMembers(battle, own, Inbox::TellAnswer(gang->gangId, gang->_name, request.relationType, true));
        }
        client.Send<LogicDipRelationChangeRes>({});
    });
    server.On<LogicDipRelationChangeConfirmReq>([&server](const auto& request, Player& player, Peer&) {
        auto& asked = player.battle.Kept<Proposals>().to[player.side.alliance];
        // The answer must fit a question in both alliance and relation. One that has been
        // withdrawn or answered before isn't found, and then nothing more happens.
        const bool wasAsked = std::erase_if(asked, [&](const auto& each) {
            return each->gangId == request.gangId && each->relationType == request.relationType &&
                   each->type == Question;
        });
        if (!wasAsked || !AllianceRecord::May(server.world, player.roleId, AllianceRecord::Negotiate)) return;
        if (request.result) Withdraw(player.battle, player.side.alliance, request.gangId); // both may have asked
        // An older offer of peace would end the friendship.
        if (request.result && request.relationType == RelationType::Alliance)
            Withdraw(player.battle, request.gangId, player.side.alliance);
        // The asker learns of a refusal too, and the notice goes on his alliance's list.
        propose(player.battle, request.gangId, player.side, request.relationType, Notice, request.result);
        TellMembers(
            player.battle, request.gangId,
            Inbox::TellAnswer(player.side.alliance, player.side.allianceName, request.relationType, request.result));
        // A refusal leaves the relation as it was.
        if (request.result) Change(player.battle, player.side.alliance, request.gangId, request.relationType);
    });
    server.On<GetMyRelationsOfRolesReq>([](const auto& request, Player& player, Peer& client) {
        GetMyRelationsOfRolesRep::Data reply;
        // Goes by the sides in the battle, so players asked about who aren't here are left out of
        // the reply.
        for (const auto& [id, side] : player.field.Sides())
            if (std::ranges::count(request.roleIds, id))
                reply.relations[id] = player.field.diplomacy.StandingOf(player.roleId, id);
        client.Send<GetMyRelationsOfRolesRep>(reply);
    });
    server.On<GetMyAllyRolesReq>([&server](const auto&, Player& player, Peer& client) {
        GetMyAllyRolesRep::Data reply;
        for (const auto& [id, side] : player.field.Sides()) {
            const int32_t relation = player.field.diplomacy.StandingOf(player.roleId, id);
            if (relation != RelationType::League && relation != RelationType::Alliance) continue;
            const Alliance* alliance = server.world.alliances.Find(side.alliance);
            // For an alliance without a record in the lobby, the badge of the side is all that the
            // flag holds.
            const GangFlagBean flag =
                alliance ? AllianceRecord::FlagOf(server.world, *alliance) : GangFlagBean{._gangIcon = side.badge};
            // No alliance, which is -1 on the side, goes out as 0.
            reply.relations.push_back(Share(SendBirdSearchRoleBean{.roleId = id,
                                                                   ._roleName = side.name,
                                                                   ._roleHead = Looks::Of(server.world.Make(id)).head,
                                                                   .gangId = std::max<int64_t>(side.alliance, 0),
                                                                   ._gangName = side.allianceName,
                                                                   .gangFlagBean = flag}));
        }
        client.Send<GetMyAllyRolesRep>(reply);
    });
});

}
