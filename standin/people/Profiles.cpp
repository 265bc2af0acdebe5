#include "config/tables/officer.h"
#include "config/tables/role.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "protocol/messages/ls/gang.h"
#include "protocol/messages/ls/role.h"
#include "standin/goods/Officers.h"
#include "standin/people/Membership.h"
#include "standin/world/Feature.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// Who a role is, and what it has achieved.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t MostMedals = 4; // that can be worn

struct Tables {
    TLobbyAchievement achievements;
    TLobbyAchievementSteps steps;
    TLobbyAchievementMetal medals;
};

struct Achieved {
    std::map<int32_t, AchievementState> states; // by achievement
    int32_t points = 40;
};

// Everybody begins with some steps that can be claimed and some under way; who is decorated has completed some, too.
Achieved& AchievedBy(Role& role, const Tables& tables)
{
    auto& achieved = role.Kept<Achieved>();
    if (!achieved.states.empty()) return achieved;
    int32_t number = 0;
    for (const LobbyAchievement& each : tables.achievements._data) {
        const LobbyAchievementSteps* step = tables.steps.Get(each.id, 1);
        const int32_t progress = number % 3 == 1 ? step->value1 / 2 : step->value1;
        const bool isFinished = role.isDecorated && number % 5 == 3;
        achieved.states[each.id] = {.achievementId = each.id,
                                    .isFinished = isFinished,
                                    .step = isFinished ? each.maxSteps : 1,
                                    .progress = progress};
        number++;
    }
    return achieved;
}

CategorizedAchievementsSummary Summarise(const Achieved& achieved, const Tables& tables, int32_t category)
{
    CategorizedAchievementsSummary summary{.canReceive = false};
    for (const auto& [id, state] : achieved.states) {
        if (tables.achievements.Get(id)->category != category) continue;
        summary.achievementsTotal++;
        summary.finishedAchievementsCount += state.isFinished;
        if (!state.isFinished) summary.canReceive |= state.progress >= tables.steps.Get(id, state.step)->value1;
    }
    return summary;
}

template <class Reply>
void AddSummaries(Reply& reply, const Achieved& achieved, const Tables& tables)
{
    enum { Own = 1, OfAlliance, OfSeason = 4 };
    reply.roleAchievementsSummary = Summarise(achieved, tables, Own);
    reply.gangAchievementsSummary = Summarise(achieved, tables, OfAlliance);
    reply.seasonAchievementsSummary = Summarise(achieved, tables, OfSeason);
    reply.achievementPoints = achieved.points;
}

AchievementState* StateOf(Achieved& achieved, const Tables& tables, int32_t medal)
{
    for (auto& [id, state] : achieved.states)
        if (tables.achievements.Get(id)->awardMetalId == medal) return &state;
    return nullptr;
}

std::vector<qvio::Shared<MedalBean>> MedalsOf(const Role& role, Achieved& achieved, const Tables& tables)
{
    std::vector<qvio::Shared<MedalBean>> medals;
    for (const LobbyAchievementMetal& medal : tables.medals._data) {
        const AchievementState* state = StateOf(achieved, tables, medal.id);
        // Those without an achievement came from events.
        const bool isOwned = state ? state->isFinished : role.isDecorated && medal.id % 2 == 0;
        medals.push_back(Share(MedalBean{.id = medal.id, .num = isOwned}));
    }
    return medals;
}

void AnswerProfiles(World& world, const std::shared_ptr<const Tables>& tables)
{
    world.OnLogin([tables](Role& role, LobbyLoginRep::Data& login) {
        const Looks& looks = Looks::Of(role);
        login._headId = looks.head;
        login.headFrame = looks.frame;
        for (const auto& [place, medal] : looks.medals)
            login.activeMedals.insert(place, medal);
    });
    world.On<LobbyRoleInfoReq>([&world, tables](const auto& request, Role&, Peer& client) {
        Role* role = world.Find(request.targetRoleId);
        // Rankings are full of players whom only the answers of their windows know.
        if (!role && request.targetRoleId > 0 && !request._targetRoleName.empty()) {
            role = &world.Make(request.targetRoleId);
            role->name = request._targetRoleName;
        }
        if (!role) return Refuse<LobbyRoleInfoReq>(client, NobodyOfThatName);
        const Looks& looks = Looks::Of(*role);
        Achieved& achieved = AchievedBy(*role, *tables);
        const LobbySynRoleInfoRep::Data known = DescribeRole(world, *role);
        LobbyRoleInfoRep::Data reply{._roleName = role->name,
                                     ._gangName = known._gangName,
                                     ._headId = looks.head,
                                     .headFrame = looks.frame,
                                     .level = known.level,
                                     .curExp = known.curExp,
                                     .needExp = known.maxExp - known.curExp,
                                     .achievementPoint = achieved.points,
                                     .medalList = MedalsOf(*role, achieved, *tables),
                                     .honorInfo = known.honorInfoBean,
                                     .dataStatistics = {.gameTime = 3725,
                                                        .score = 2500,
                                                        .killCount = 70,
                                                        .deadCount = 20,
                                                        .winCount = 2,
                                                        .joinBattleCount = 3,
                                                        .privateBattleChampionCnt = 1,
                                                        .assessMap = {{1, 1}, {2, 1}, {6, 1}}},
                                     .policyInfo = {.policyUseNum = {{1, 5}, {2, 3}, {3, 2}, {4, 2}, {5, 1}, {6, 1}},
                                                    .learnedPolicyNum = 6,
                                                    .usePolicyPointCount = 40}};
        for (const auto& [place, medal] : looks.medals)
            reply.activeMedalList.insert(place, medal);
        client.Send<LobbyRoleInfoRep>(reply);
    });
    world.On<ShowBattleRoleInfoReq>([](const auto&, Role&, Peer& client) {
        client.Send<ShowbattleRoleInfoRep>({.dataStatistics = {.battleLevel = 2,
                                                               .battleExp = 120,
                                                               .battleMaxExp = 300,
                                                               .battleRank = 4,
                                                               .killCount = 12,
                                                               .deadCount = 5,
                                                               .score = 860}});
    });
}

void AnswerLooks(World& world)
{
    const auto officers =
        std::make_shared<const TOfficerInfoNew>(world.content.ReadTable<TOfficerInfoNew>("tofficer_info_new"));
    world.On<LobbyRoleOfficerHeadListReq>([officers](const auto&, Role& role, Peer& client) {
        LobbyRoleOfficerHeadListRep::Data reply{.headFrameList = {Share(HeadFrameBean{.id = 2501, .time = Now()}),
                                                                  Share(HeadFrameBean{.id = 2504, .time = Now()})},
                                                .specialHeadMap = {{"head_11", Now() + 3 * 24 * 3600 * 1000}}};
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
        const bool isTaken =
            std::ranges::any_of(world.Roles(), [&](const auto& other) { return other.second.name == request._name; });
        if (isTaken) return client.Send<LobbySaveNameRep>({.result = NameIsTaken});
        role.name = request._name;
        client.Send<LobbySaveNameRep>({._name = role.name});
    });
    world.On<NotifyChangeNameReq>([](const auto&, Role&, Peer& client) { client.Send<NotifyChangeNameRep>({}); });
}

void AnswerMedals(World& world, const std::shared_ptr<const Tables>& tables)
{
    world.On<LobbyAchievementMetalInfoReq>([tables](const auto& request, Role& role, Peer& client) {
        const AchievementState* state = StateOf(AchievedBy(role, *tables), *tables, request.metalId);
        const bool isWorn = std::ranges::any_of(Looks::Of(role).medals,
                                                [&](const auto& worn) { return worn.second == request.metalId; });
        client.Send<LobbyAchievementMetalInfoRep>(
            {.metalId = request.metalId,
             .achievementState = state ? *state : AchievementState{.isFinished = role.isDecorated},
             .isWearing = isWorn});
    });
    world.On<LobbyAchievementMetalWearReq>([](const auto& request, Role& role, Peer& client) {
        auto& medals = Looks::Of(role).medals;
        std::erase_if(medals, [&](const auto& worn) { return worn.second == request.wearMetalId; });
        if (request.isWear) {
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
        const Achieved& achieved = AchievedBy(role, *tables);
        LobbyAchievementCategorizedRep::Data reply{.category = request.category};
        for (const auto& [id, state] : achieved.states)
            if (tables->achievements.Get(id)->category == request.category)
                reply.categorizedAchievements.insert(id, Share(state));
        AddSummaries(reply, achieved, *tables);
        client.Send<LobbyAchievementCategorizedRep>(reply);
    });
    world.On<LobbyAchievementReceiveReq>([tables](const auto& request, Role& role, Peer& client) {
        Achieved& achieved = AchievedBy(role, *tables);
        const auto found = achieved.states.find(request.achievementId);
        const LobbyAchievementSteps* step =
            found == achieved.states.end() ? nullptr : tables->steps.Get(found->first, found->second.step);
        if (!step || found->second.isFinished || found->second.progress < step->value1)
            return Refuse<LobbyAchievementReceiveReq>(client, NothingToClaim);
        AchievementState& state = found->second;
        achieved.points += step->awardAchievementPoints;
        role.purse.Add({{GT_DIAMOND, step->awardDiamonds}});
        if (state.step == tables->achievements.Get(state.achievementId)->maxSteps)
            state.isFinished = true;
        else
            state.step++;
        LobbyAchievementReceiveRep::Data reply{.achievementState = state};
        AddSummaries(reply, achieved, *tables);
        client.Send<LobbyAchievementReceiveRep>(reply);
    });
}

const Feature profiles([](World& world) {
    const auto tables = std::make_shared<const Tables>(
        Tables{world.content.ReadTable<TLobbyAchievement>("tlobby_achievement"),
               world.content.ReadTable<TLobbyAchievementSteps>("tlobby_achievement_steps"),
               world.content.ReadTable<TLobbyAchievementMetal>("tlobby_achievement_metal")});
    AnswerProfiles(world, tables);
    AnswerLooks(world);
    AnswerMedals(world, tables);
    AnswerAchievements(world, tables);
});

}

}
