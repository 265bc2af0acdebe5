/*
 * Tells clients who a role is: its looks and name, its medals, its achievements and the figures of
 * its battles. Progress isn't stored here. Each request works it out anew from the tables and from
 * the deeds kept with the role; Achieved keeps just the claimed steps and their points. StateOf
 * turns these into the state of one achievement, and Reached decides from that state whether a
 * step can be claimed. The feature near the end reads the tables, hands them to the handlers and
 * leaves a pointer in the world, which CanReceiveAchievement needs.
 */
#include "config/tables/officer.h"
#include "config/tables/policy.h"
#include "config/tables/role.h"
#include "protocol/messages/lobby/battle_history.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "standin/goods/KnownPolicies.h"
#include "standin/goods/Officers.h"
#include "standin/people/Achievements.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/Membership.h"
#include "standin/people/Ranked.h"
#include "standin/text/FindName.h"
#include "standin/world/Deeds.h"
#include "standin/world/Enemies.h"
#include "standin/world/Feature.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"

#include <algorithm>

// Who a role is, and what it has achieved.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t MostMedals = 4; // that can be worn

// Read once and then constant. Handlers hold it by shared pointer, so rows that are pointed to
// stay valid while a handler works.
struct Tables {
    TLobbyAchievement achievements;
    TLobbyAchievementSteps steps;
    TLobbyAchievementMetal medals;
    TPolicy policies;
};

// Kept with each role. The points are the sum over claimed steps, so both change together, in
// Claim.
struct Achieved {
    // An achievement without an entry reads as 0, no step claimed.
    std::map<int32_t, int32_t> claimed; // steps, by achievement
    int32_t points = 0;
    // Set by the first AchievedBy, so that the past isn't counted twice.
    bool isKnown = false;

    // Overwrites the step but adds the points, so a step must be claimed once, and in rising
    // order. Steps 1 and 2 with 10 and 20 points leave step 2 and 30 points.
    void Claim(const LobbyAchievementSteps& step)
    {
        claimed[step.id] = step.step;
        points += step.awardAchievementPoints;
    }
};

// The target in the table is taken as the number of a DeedKind, so the two must agree.
Goal GoalOf(const LobbyAchievementSteps& step)
{
    return {DeedKind{step.target}, step.value1, step.value2};
}

// What was reached before the game began has been claimed, too.
Achieved& AchievedBy(Role& role, const Tables& tables)
{
    // The past has to be complete before the first call, for it isn't looked at again. A role made
    // from a ranking gets its victories while it is made, so its profile counts them.
    auto& achieved = role.Kept<Achieved>();
    if (std::exchange(achieved.isKnown, true)) return achieved;
    // Rows of one achievement must come in rising order, as the last claim stays. With goals of
    // 10, 50 and 100 times and a past of 60, steps 1 and 2 are claimed and step 3 is next.
    for (const LobbyAchievementSteps& step : tables.steps._data)
        if (const Goal goal = GoalOf(step); role.Kept<Deeds>().past.Of(goal.kind, goal.What()) >= goal.Times())
            achieved.Claim(step);
    return achieved;
}

// Shows the step that the role is working on, or the last one when all are claimed. Calling it may
// claim the past first, through AchievedBy.
AchievementState StateOf(Role& role, const LobbyAchievement& achievement, const Tables& tables)
{
    const int32_t claimed = AchievedBy(role, tables).claimed[achievement.id];
    // With three steps, 2 claimed means step 3 is shown; 3 claimed means finished, and step 3
    // stays on show, since there is no fourth to look up.
    const bool isFinished = claimed >= achievement.maxSteps;
    // Null when the table has no such step. Then the state names step 1 and measures progress by
    // an empty goal.
    const LobbyAchievementSteps* step = tables.steps.Get(achievement.id, isFinished ? claimed : claimed + 1);
    const Goal goal = step ? GoalOf(*step) : Goal{};
    return {.achievementId = achievement.id,
            .isFinished = isFinished,
            .step = step ? step->step : 1,
            .progress = role.Kept<Deeds>().Ever(goal.kind, goal.What())};
}

// The next step, when it can be claimed.
const LobbyAchievementSteps* Reached(const AchievementState& state, const Tables& tables)
{
    // An unfinished state names the step after the claimed one, so steps are offered one at a
    // time, even when progress is enough for several.
    const LobbyAchievementSteps* step = tables.steps.Get(state.achievementId, state.step);
    return step && !state.isFinished && state.progress >= GoalOf(*step).Times() ? step : nullptr;
}

// The numbers are those of the category column in the table. An achievement of another category
// enters no summary, but can still be listed and claimed.
enum Category { Own = 1, OfAlliance, OfSeason = 4 };

// Of a season's achievements, players see those that they have begun.
CategorizedAchievementsSummary Summarise(Role& role, const Tables& tables, Category category)
{
    CategorizedAchievementsSummary summary{.canReceive = false};
    for (const LobbyAchievement& each : tables.achievements._data) {
        if (each.category != category) continue;
        const AchievementState state = StateOf(role, each, tables);
        // Skipped before anything is counted, so they don't raise the total either: of ten, with
        // three begun and one of these finished, players see 1 of 3.
        if (category == OfSeason && !state.isFinished && state.progress == 0) continue;
        summary.achievementsTotal++;
        summary.finishedAchievementsCount += state.isFinished;
        summary.canReceive |= Reached(state, tables) != nullptr;
    }
    return summary;
}

// A template because two replies, to listing and to claiming, have the same four fields but no
// common type.
template <class Reply>
void AddSummaries(Reply& reply, Role& role, const Tables& tables)
{
    reply.roleAchievementsSummary = Summarise(role, tables, Own);
    reply.gangAchievementsSummary = Summarise(role, tables, OfAlliance);
    reply.seasonAchievementsSummary = Summarise(role, tables, OfSeason);
    reply.achievementPoints = AchievedBy(role, tables).points;
}

// Some medals have no achievement: they come from events.
const LobbyAchievement* AchievementFor(int32_t medal, const Tables& tables)
{
    // The first achievement that awards the medal counts. The pointer leads into the table; null
    // means that none awards it.
    const auto found = std::ranges::find(tables.achievements._data, medal, &LobbyAchievement::awardMetalId);
    return found == tables.achievements._data.end() ? nullptr : &*found;
}

// Lists the whole table, with 1 for a medal that the role has and 0 for others. It has one when
// the last step is claimed; reaching that step isn't enough.
std::vector<qvio::Shared<MedalBean>> MedalsOf(Role& role, const Tables& tables)
{
    std::vector<qvio::Shared<MedalBean>> medals;
    for (const LobbyAchievementMetal& medal : tables.medals._data) {
        const LobbyAchievement* achievement = AchievementFor(medal.id, tables);
        medals.push_back(
            Share(MedalBean{.id = medal.id, .num = achievement && StateOf(role, *achievement, tables).isFinished}));
    }
    return medals;
}

// Of what was before this game began, victories and defeats are known.
qvio::Map<int32_t, int32_t> MarksOf(Role& role)
{
    // Old battles have no grades, so victories count as A and the rest as D: 12 finished and 10
    // won give 10 A and 2 D. Finished battles must include the won ones, or D would fall below
    // zero.
    const Tally& past = role.Kept<Deeds>().past;
    const int32_t won = past.Of(DeedKind::WinBattleTimes);
    qvio::Map<int32_t, int32_t> marks{{LobbyReward::A, won},
                                      {LobbyReward::D, past.Of(DeedKind::FinishBattleTimes) - won}};
    for (const RoleBattles::Result& result : role.Kept<RoleBattles>().results)
        marks[result.outcome.Grade()]++;
    return marks;
}

// Seconds, also in battles that were given up.
int64_t TimeInBattles(Role& role)
{
    // Widened before multiplying: in 32 bits, the product would overflow from 35,791,395 minutes
    // on.
    int64_t all = role.Kept<Deeds>().past.Of(DeedKind::WaitMinutes) * int64_t{60};
    for (const RoleBattles::Result& result : role.Kept<RoleBattles>().results)
        all += result.outcome.duration;
    return all;
}

DataInfoBean FiguresOf(Role& role)
{
    // The place that counts as champion: deeds of this kind are looked up by the place reached.
    constexpr int32_t First = 1;
    const Deeds& deeds = role.Kept<Deeds>();
    // Added to the finished ones below, which don't include them: 20 finished and 2 given up make
    // 22 joined.
    const auto givenUp = std::ranges::count(role.Kept<RoleBattles>().results, true, &RoleBattles::Result::isGivenUp);
    // One that still runs isn't lost.
    const int32_t over = deeds.Ever(DeedKind::FinishBattleTimes) + static_cast<int32_t>(givenUp);
    return {.gameTime = TimeInBattles(role),
            .score = deeds.Ever(DeedKind::BattleScore),
            .killCount = deeds.Ever(DeedKind::KillArmy),
            .deadCount = deeds.Ever(DeedKind::LostArmy),
            .winCount = deeds.Ever(DeedKind::WinBattleTimes),
            .joinBattleCount = over,
            .privateBattleChampionCnt = deeds.Ever(DeedKind::PersonalPVPRank, First),
            .assessMap = MarksOf(role)};
}

// Learned policies include those held for a time. Uses are counted apart from that, so a policy
// that the role no longer holds still shows its uses.
PolicyInfoBean PoliciesOf(Role& role, const TPolicy& policies)
{
    KnownPolicies& known = role.Kept<KnownPolicies>();
    PolicyInfoBean info{.learnedPolicyNum = static_cast<int32_t>(known.ids.size() + known.ForATime().size())};
    for (const Policy& policy : policies._data)
        if (const int32_t uses = role.Kept<Deeds>().Ever(DeedKind::UsePolicy, policy.id)) {
            // Policies never used get no entry. Points are reckoned at the cost in the table: 3
            // uses at 20 and 2 at 50 make 160.
            info.policyUseNum[policy.id] = uses;
            info.usePolicyPointCount += uses * policy.battleCostPoint;
        }
    return info;
}

void AnswerProfiles(World& world, const std::shared_ptr<const Tables>& tables)
{
    world.OnLogin([&world](Role& role, LobbyLoginRep::Data& login) {
        const Looks& looks = Looks::Of(role);
        login._headId = looks.head;
        login.canReceiveAchievement = CanReceiveAchievement(world, role);
        login.headFrame = looks.frame;
        for (const auto& [place, medal] : looks.medals)
            login.activeMedals.insert(place, medal);
    });
    // A role that the world doesn't have yet is made on the spot, so that players who are known
    // from a ranking or a battle can be looked at, too.
    world.On<LobbyRoleInfoReq>([&world, tables](const auto& request, Role& asker, Peer& client) {
        Role* role = world.Find(request.targetRoleId);
        // Needs both an id and a name. The ranking is tried first, because its row also brings
        // rank, score and victories; otherwise the role starts with nothing but its name and id.
        if (!role && request.targetRoleId > 0 && !request._targetRoleName.empty()) {
            role = MakeRanked(world, asker, request._targetRoleName);
            if (!role) role = &world.MakeAbsent(request._targetRoleName, request.targetRoleId);
        }
        if (!role) return Refuse<LobbyRoleInfoReq>(client, NobodyOfThatName);
        const Looks& looks = Looks::Of(*role);
        // Supplies level, experience and alliance. What is missing to the next level is a
        // difference: 300 of 1000 leaves 700. An alliance of the lobby goes before the one that a
        // ranking or battle named.
        const LobbySynRoleInfoRep::Data known = DescribeRole(world, *role);
        LobbyRoleInfoRep::Data reply{._roleName = role->name,
                                     ._gangName =
                                         known._gangName.empty() ? role->Kept<NamedAlliance>() : known._gangName,
                                     ._headId = looks.head,
                                     .headFrame = looks.frame,
                                     .level = known.level,
                                     .curExp = known.curExp,
                                     .needExp = known.maxExp - known.curExp,
                                     .achievementPoint = AchievedBy(*role, *tables).points,
                                     .medalList = MedalsOf(*role, *tables),
                                     .honorInfo = known.honorInfoBean,
                                     .dataStatistics = FiguresOf(*role),
                                     .policyInfo = PoliciesOf(*role, tables->policies)};
        // The computer's marshal is a member of an alliance that only battles know.
        if (const Alliance* met = world.Kept<Enemies>().Find(role->Kept<NamedAlliance>()); met && known.gangId == 0)
            reply.honorInfo.gangFlagBean = AllianceRecord::FlagOf(world, *met);
        for (const auto& [place, medal] : looks.medals)
            reply.activeMedalList.insert(place, medal);
        client.Send<LobbyRoleInfoRep>(reply);
    });
}

// Around a head, with the victories that earn them.
constexpr std::pair<int32_t, int32_t> Frames[] = {{2501, 0}, {2502, 1}, {2503, 10}, {2504, 0}};

void AnswerLooks(World& world)
{
    const auto officers =
        std::make_shared<const TOfficerInfoNew>(world.content.ReadTable<TOfficerInfoNew>("tofficer_info_new"));
    // A frame is offered from its number of victories on. With 5 victories these are 2501, 2502
    // and 2504; 2503 needs 10.
    world.On<LobbyRoleOfficerHeadListReq>([officers, &world](const auto&, Role& role, Peer& client) {
        LobbyRoleOfficerHeadListRep::Data reply{.specialHeadMap = {{"head_11", world.begun + 3 * Day}}};
        for (const auto& [frame, victories] : Frames)
            if (role.Kept<Deeds>().Ever(DeedKind::WinBattleTimes) >= victories)
                reply.headFrameList.push_back(Share(HeadFrameBean{.id = frame, .time = world.begun}));
        // Clients get all heads and, apart from them, those whose officers the role owns.
        for (const OfficerInfoNew& officer : officers->_data) {
            reply.allHeadList.push_back(officer._icon);
            if (Officers::Owns(role, officer.id)) reply.headList.push_back(officer._icon);
        }
        client.Send<LobbyRoleOfficerHeadListRep>(reply);
    });
    world.On<LobbySaveHeadReq>([](const auto& request, Role& role, Peer& client) {
        Looks& looks = Looks::Of(role);
        looks.head = request._headId;
        looks.frame = request.headFrameId;
        Answer<LobbySaveHeadReq>(client);
    });
    world.On<LobbySaveNameReq>([&world](const auto& request, Role& role, Peer& client) {
        // The role itself is left out, or it couldn't save a name that matches its present one.
        const bool isTaken = std::ranges::any_of(world.Roles(), [&](const auto& other) {
            return &other.second != &role && IsNamed(other.second.name, request._name);
        });
        if (isTaken) return client.Send<LobbySaveNameRep>({.result = NameIsTaken});
        // The old name is kept because the search for roles by name also looks through former
        // names, so friends still find him.
        Looks::Of(role).formerNames.insert(std::exchange(role.name, request._name));
        client.Send<LobbySaveNameRep>({._name = role.name});
    });
}

void AnswerMedals(World& world, const std::shared_ptr<const Tables>& tables)
{
    world.On<LobbyAchievementMetalInfoReq>([tables](const auto& request, Role& role, Peer& client) {
        // Null for medals that no achievement awards; they are shown as not finished.
        const LobbyAchievement* achievement = AchievementFor(request.metalId, *tables);
        const bool isWorn = std::ranges::any_of(Looks::Of(role).medals,
                                                [&](const auto& worn) { return worn.second == request.metalId; });
        client.Send<LobbyAchievementMetalInfoRep>({.metalId = request.metalId,
                                                   .achievementState = achievement
                                                                           ? StateOf(role, *achievement, *tables)
                                                                           : AchievementState{.isFinished = false},
                                                   .isWearing = isWorn});
    });
    world.On<LobbyAchievementMetalWearReq>([](const auto& request, Role& role, Peer& client) {
        auto& medals = Looks::Of(role).medals;
        // Taking it off first serves both wishes: it is all that unwearing needs, and it keeps a
        // medal from being worn in two places. It loses nothing when the request is refused below,
        // since a medal that was worn has just freed a place.
        std::erase_if(medals, [&](const auto& worn) { return worn.second == request.wearMetalId; });
        if (request.isWear) {
            // The lowest free place. With 1, 2 and 4 taken it is 3; with all four taken it comes
            // to 5, and the request is refused.
            int32_t place = 1;
            while (medals.contains(place))
                place++;
            if (place > MostMedals) return Refuse<LobbyAchievementMetalWearReq>(client, NoPlaceForMedal);
            medals[place] = request.wearMetalId;
        }
        client.Send<LobbyAchievementMetalWearRep>({.wearMetalId = request.wearMetalId});
    });
}

void AnswerAchievements(World& world, const std::shared_ptr<const Tables>& tables)
{
    world.On<LobbyAchievementCategorizedReq>([tables](const auto& request, Role& role, Peer& client) {
        LobbyAchievementCategorizedRep::Data reply{.category = request.category};
        // Compares the number as the client sent it, so categories without a name here work, too.
        for (const LobbyAchievement& each : tables->achievements._data)
            if (each.category == request.category)
                reply.categorizedAchievements.insert(each.id, Share(StateOf(role, each, *tables)));
        AddSummaries(reply, role, *tables);
        client.Send<LobbyAchievementCategorizedRep>(reply);
    });
    world.On<LobbyAchievementReceiveReq>([tables](const auto& request, Role& role, Peer& client) {
        const LobbyAchievement* achievement = tables->achievements.Get(request.achievementId);
        // Null for an unknown achievement, a finished one or one whose next goal isn't reached;
        // all three get the same refusal.
        const auto* step = achievement ? Reached(StateOf(role, *achievement, *tables), *tables) : nullptr;
        if (!step) return Refuse<LobbyAchievementReceiveReq>(client, NothingToClaim);
        // Must come before the reply is made, which then shows the following step and the new
        // points. It also keeps a repeated request from being paid again for this step.
        AchievedBy(role, *tables).Claim(*step);
        Give(role, {{GT_DIAMOND, step->awardDiamonds}});
        LobbyAchievementReceiveRep::Data reply{.achievementState = StateOf(role, *achievement, *tables)};
        AddSummaries(reply, role, *tables);
        client.Send<LobbyAchievementReceiveRep>(reply);
    });
}

const Feature profiles([](World& world) {
    // The world's pointer is for CanReceiveAchievement, which is called from outside and has no
    // captured tables.
    const auto tables = world.Kept<std::shared_ptr<const Tables>>() = std::make_shared<const Tables>(
        Tables{world.content.ReadTable<TLobbyAchievement>("tlobby_achievement"),
               world.content.ReadTable<TLobbyAchievementSteps>("tlobby_achievement_steps"),
               world.content.ReadTable<TLobbyAchievementMetal>("tlobby_achievement_metal"),
               world.content.ReadTable<TPolicy>("tpolicy")});
    AnswerProfiles(world, tables);
    AnswerLooks(world);
    AnswerMedals(world, tables);
    AnswerAchievements(world, tables);
});

}

// Works only after the feature above has run, as the pointer is empty before. It looks at
// achievements of all categories and stops at the first that can be claimed. Steps that the past
// covers are claimed on the way and don't count.
bool CanReceiveAchievement(World& world, Role& role)
{
    const Tables& tables = *world.Kept<std::shared_ptr<const Tables>>();
    return std::ranges::any_of(tables.achievements._data, [&](const LobbyAchievement& each) {
        return Reached(StateOf(role, each, tables), tables) != nullptr;
    });
}

}
