/*
 * Answers a role's requests about offers, its current main mission and a survey, and pushes the
 * lobby's offers and the mission when a purchase changes them. What a role has is kept with it by
 * type, made on first use and changed in place by the handlers. A purchase reaches into the other
 * parts: it brings the offer of thanks and finishes the first mission, which can then be submitted
 * for its reward. The survey stands apart and pays once. The tables are read when the feature is
 * set up and shared by the handlers.
 */
#include "config/tables/entry.h"
#include "config/tables/mission.h"
#include "config/tables/shop.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/giftPackage.h"
#include "protocol/messages/lobby/mission.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/giftPackage.h"
#include "standin/events/Rewards.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What headquarters wants of a role: that it takes its offers, follows its missions and answers its survey.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t OfLobby = 2;                           // ConditionGiftpackage.type
constexpr int32_t Thanks = 2;                            // the offer for whoever has taken another one
constexpr int32_t TakeAnOffer = 9001, LookAround = 9002; // missions

// isMade tells a role that has never had offers from one whose offers are all bought or over, so
// emptied lists aren't filled from the table again.
struct Offers {
    bool isMade = false;
    std::vector<qvio::Shared<ConditionGiftInfo>> lobby, battle;

    auto& In(bool isLobby) { return isLobby ? lobby : battle; }
};

// A role that has no mission kept yet starts with these values: the first mission, unfinished.
struct LobbyMission {
    int32_t id = TakeAnOffer;
    bool isFinished = false;
};

struct Answered {
    bool survey = false;
};

// Offers that are over leave; for those of the beginning others come.
Offers& OffersOf(const TConditionGiftpackage& table, Role& role)
{
    Offers& offers = role.Kept<Offers>();
    // exchange returns the old flag, so the lists are filled at the first call only. The offer of
    // thanks is left out, because Buy adds it.
    if (!std::exchange(offers.isMade, true))
        for (const ConditionGiftpackage& row : table._data)
            if (row.id != Thanks) offers.In(row.type == OfLobby).push_back(Share(ConditionGiftInfo{row.id, Now()}));
    // An offer ends as soon as startTime plus duration times 60,000 is reached: a duration of 30
    // ends 1,800,000 after the start. The product is taken in 64 bits. Every id in the lists needs
    // a row in the table, since the result of Get is dereferenced.
    for (auto* list : {&offers.lobby, &offers.battle})
        std::erase_if(*list, [&](const auto& offer) {
            return offer->startTime + table.Get(offer->id)->duration * int64_t(60'000) <= Now();
        });
    return offers;
}

// Gives 0 for any other costType, and Buy then asks for no payment.
int32_t CurrencyOf(const ConditionGiftpackage& row)
{
    enum { Crystals = 1, Gems = 2 };
    return row.costType == Crystals ? GT_CRYSTAL : row.costType == Gems ? GT_DIAMOND : 0;
}

SynMissionDataRep::Data Describe(const LobbyMission& mission)
{
    return {.curMainMissionList = {Share(MissionData{.id = mission.id, .state = mission.isFinished})}};
}

// 0, or why not.
int32_t Buy(const TConditionGiftpackage& table, Role& role, int32_t id, bool isLobby)
{
    constexpr int32_t OfferIsOver = 708;
    // Offers that are over have just been removed, so buying one too late is refused like an
    // unknown id or one from the other list.
    auto& list = OffersOf(table, role).In(isLobby);
    const auto offer = std::ranges::find(list, id, [](const auto& each) { return each->id; });
    if (offer == list.end()) return OfferIsOver;
    const ConditionGiftpackage& row = *table.Get(id);
    // Paying comes before the erase, so a refused payment leaves the offer in its list.
    if (const int32_t currency = CurrencyOf(row))
        if (const int32_t refusal = Pay(role, {{currency, row.costVaule}})) return refusal;
    list.erase(offer);
    GiveReward(role, config::ReadGoods(row.reward(), '|', '_'));

    auto& lobby = role.Kept<Offers>().lobby;
    // Any other purchase puts a fresh offer of thanks in the lobby, its time starting anew. The
    // older one goes first, so there are never two. Buying the thanks itself brings no further
    // one.
    if (id != Thanks) {
        std::erase_if(lobby, [](const auto& each) { return each->id == Thanks; });
        lobby.push_back(Share(ConditionGiftInfo{Thanks, Now()}));
        role.Tell<LobbyConditionGiftRes>({.giftList = lobby});
    }
    // Once the first mission has been submitted, purchases no longer touch the mission.
    if (auto& mission = role.Kept<LobbyMission>(); mission.id == TakeAnOffer) {
        mission.isFinished = true;
        role.Tell<SynMissionDataRep>(Describe(mission));
    }
    return 0;
}

void AnswerOffers(World& world)
{
    const auto table = std::make_shared<const TConditionGiftpackage>(
        world.content.ReadTable<TConditionGiftpackage>("tcondition_giftpackage"));
    world.On<LobbyConditionGiftReq>([table](const auto&, Role& role, Peer& client) {
        client.Send<LobbyConditionGiftRes>({.giftList = OffersOf(*table, role).lobby});
    });
    world.On<LogicConditionGiftReq>([table](const auto&, Role& role, Peer& client) {
        client.Send<LogicConditionGiftRes>({.giftList = OffersOf(*table, role).battle});
    });
    // An id that isn't in the list is passed over, and the handlers below confirm it all the same.
    const auto read = [table](Role& role, bool isLobby, int32_t id) {
        for (const auto& offer : OffersOf(*table, role).In(isLobby))
            if (offer->id == id) offer->isNew = 1;
    };
    world.On<LobbyConditionGiftReadReq>([read](const auto& request, Role& role, Peer& client) {
        read(role, true, request.id);
        client.Send<LobbyConditionGiftReadRes>({.id = request.id});
    });
    world.On<LogicConditionGiftReadReq>([read](const auto& request, Role& role, Peer& client) {
        read(role, false, request.id);
        client.Send<LogicConditionGiftReadRes>({.id = request.id});
    });
    world.On<LobbyConditionGiftBuyReq>([table](const auto& request, Role& role, Peer& client) {
        if (const int32_t why = Buy(*table, role, request.id, true))
            return Refuse<LobbyConditionGiftBuyReq>(client, why);
        client.Send<LobbyConditionGiftBuyRes>({.id = request.id});
    });
    world.On<LogicConditionGiftBuyReq>([table](const auto& request, Role& role, Peer& client) {
        if (const int32_t why = Buy(*table, role, request.id, false))
            return Refuse<LogicConditionGiftBuyReq>(client, why);
        client.Send<LogicConditionGiftBuyRes>({.id = request.id});
    });
}

void AnswerMissions(World& world)
{
    const auto table = std::make_shared<const TMission>(world.content.ReadTable<TMission>("tmission"));
    world.OnLogin(
        [](Role& role, LobbyLoginRep::Data&) { role.Tell<SynMissionDataRep>(Describe(role.Kept<LobbyMission>())); });
    world.On<SubmitMissionReq>([table](const auto& request, Role& role, Peer& client) {
        auto& mission = role.Kept<LobbyMission>();
        // Submitting the same mission twice is refused, since the first time puts another in its
        // place.
        if (mission.id != request.missionId || !mission.isFinished)
            return client.Send<SubmitMissionRep>({.retCode = NothingToClaim, .missionId = request.missionId});
        const Mission& row = *table->Get(mission.id);
        Give(role, {{row.rewardId1, row.rewardNum1}});
        // This also sets isFinished back to false.
        mission = {.id = LookAround};
        client.Send<SubmitMissionRep>(
            {.missionId = request.missionId, .curMainMissionList = Describe(mission).curMainMissionList});
    });
}

void AnswerSurvey(World& world)
{
    constexpr int32_t Survey = 1;
    const auto table = std::make_shared<const TSurvey>(world.content.ReadTable<TSurvey>("tsurvey"));
    world.OnLogin(
        [](Role& role, LobbyLoginRep::Data& reply) { reply.questionId = role.Kept<Answered>().survey ? 0 : Survey; });
    world.On<LobbyQuestionRewardReq>([table](const auto& request, Role& role, Peer& client) {
        const qv::Survey* row = table->Get(request.questionId);
        // The row is checked first, so an unknown id doesn't use up the reward. One flag serves
        // all ids: after one rewarded answer every other id is refused too.
        if (!row || std::exchange(role.Kept<Answered>().survey, true))
            return client.Send<LobbyQuestionRewardRes>({.code = NothingToClaim});
        GiveReward(role, config::ReadGoods(row->rewardItem(), '|', ','));
        client.Send<LobbyQuestionRewardRes>({});
    });
}

const Feature offers([](World& world) {
    AnswerOffers(world);
    AnswerMissions(world);
    AnswerSurvey(world);
});

}

}
