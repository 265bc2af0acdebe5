/*
 * Answers the client about bubbles on the map, the player's city and his missions, and reports
 * losses in battle. Bubbles are not stored here: the client sends back the one it touched, and its
 * state decides the reply. Missions hang on two numbers in the player's staff, the current mission
 * and the victories. Report raises the victories, and the mission answers compare them with the
 * goal in the table.
 */
#include "config/GoodType.h"
#include "config/tables/mission.h"
#include "protocol/messages/ls/army_city.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/login_log.h"
#include "protocol/messages/ls/mission.h"
#include "standin/BattleServer.h"
#include "standin/Now.h"

#include <algorithm>
#include <cmath>

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

enum LogTemplateId { TroopLost = 1, TroopDestroyed };

constexpr int Taxes = 200;
constexpr int Supplies = 40;
constexpr int64_t TaxEvery = 60'000; // milliseconds

// Territories are named after the block of their city.
constexpr int BlockSide = 64;
constexpr int CityKind = 1;

// Taxes wait in the player's city, and farmers at his foremost troop.
static std::vector<Shared<BubbleEvent>> FirstEvents(const Battlefield& field)
{
    std::vector<Shared<BubbleEvent>> events;
    const auto add = [&events](int32_t type, const EnterAttr& object) {
        events.push_back(Share(
            BubbleEvent{.type = type, .id = object.id, .pos = object.curpos, .state = BubbleEvent::State_Trigger}));
    };
    // The first unit of a field is taken to be the city, here and in the list of cities, so it
    // must be added before the others.
    add(BubbleEvent::Type_Tax, field.Units()[0].state);
    // Measures how far a unit is from the front; the smallest distance picks the unit for the
    // second bubble.
    const auto distance = [&field](const Battlefield::Unit& unit) {
        return std::hypot(unit.state.curpos.x - field.Front().x, unit.state.curpos.y - field.Front().y);
    };
    add(BubbleEvent::Type_Affairs, std::ranges::min(field.Units(), {}, distance).state);
    return events;
}

void BattleServer::AnswerEvents(Answers& answers)
{
    On<BubbleEventReq>(answers, [](const auto& request, Player& player, Peer& client) {
        // A request for a single type gets no reply.
        if (request.type == BubbleEvent::Type_All)
            client.Send<BubbleEventRes>({.bubleEventList = FirstEvents(player.field)});
    });
    // Taxes come again; also the end of a pause is told by the client.
    On<BubbleEventOprateReq>(answers, [](const auto& request, Player& player, Peer& client) {
        // Starts as a copy of the client's bubble, so its id and place go back unchanged.
        BubbleEventOprateRes::Data reply{.bubble = request.bubble, .expRate = 1};
        const bool isTaken = request.bubble.state == BubbleEvent::State_Trigger;
        if (!isTaken) {
            // The bubble was not ready to be taken, so it is made ready again and brings no goods.
            reply.bubble.state = BubbleEvent::State_Trigger;
        } else if (request.bubble.type == BubbleEvent::Type_Tax) {
            reply.bubble.state = BubbleEvent::State_CD;
            // Both get the full minute: the time left and the length that it is measured against.
            reply.bubble.cd = reply.bubble.cd_max = TaxEvery;
            reply.goods = {{GT_MONEY, Taxes}};
            player.role.purse.Add({{GT_MONEY, Taxes}});
        } else {
            reply.bubble.state = BubbleEvent::State_End;
            reply.goods = {{GT_STEEL, Supplies}};
            reply._dialogue = "BUBBLE_AFFAIR";
            reply._icon = "farmer";
        }
        client.Send<BubbleEventOprateRes>(reply);
    });
}

void BattleServer::AnswerCities(Answers& answers)
{
    On<PlayerCityListReq>(answers, [](const auto&, Player& player, Peer& client) {
        const EnterAttr& city = player.field.Units()[0].state;
        // The cast comes before the division, so whole blocks are counted: 1000.5 becomes 1000,
        // and 1000 / 64 gives column 15.
        const int32_t column = static_cast<int32_t>(city.curpos.x) / BlockSide,
                      row = static_cast<int32_t>(city.curpos.y) / BlockSide;
        // Column 15 and row 3 give 15 + 3 * 16384 + 268435456 = 268484623. Each must stay below
        // 16384, or it would run into the bits above it.
        const auto item = Share(PlayerCityListItem{.cityId = city.id,
                                                   ._name = city._name,
                                                   .cityLevel = city.level,
                                                   .terId = column | row << 14 | CityKind << 28});
        client.Send<PlayerCityListRes>({.myCities = {item}, .gangSpecialCitiesLeader = {item}});
    });
}

void BattleServer::AnswerMissions(Answers& answers)
{
    // Shared, because the answers outlive this method and both use the table.
    const auto missions = std::make_shared<const TMission>(content.ReadTable<TMission>("tmission"));
    // With a goal of 5, three victories give state 0 and progress 3, and seven give state 1 and
    // progress 5. The list is empty when the table has no mission of that number.
    const auto current = [missions](const Staff& staff) {
        std::vector<Shared<LogicMissionData>> list;
        if (const Mission* mission = missions->Get(staff.mission))
            list.push_back(Share(LogicMissionData{.id = mission->id,
                                                  .state = staff.victories >= mission->tOnePOne,
                                                  .progress1 = std::min(staff.victories, mission->tOnePOne)}));
        return list;
    };
    On<LogicSynMissionDataReq>(answers, [current](const auto&, Player& player, Peer& client) {
        client.Send<LogicSynMissionDataRep>({.curMissionList = current(player.staff), .expRate = 1});
    });
    On<LogicSubmitMissionReq>(answers, [missions, current](const auto& request, Player& player, Peer& client) {
        const Mission* done = missions->Get(player.staff.mission);
        // An unfinished or unknown mission gets no reply and no reward.
        if (!done || player.staff.victories < done->tOnePOne) return;
        player.role.purse.Add({{done->rewardId1, done->rewardNum1}});
        // Raised before the reply, so that the list in it already names the next mission. The
        // victories are not set back and count towards that one too.
        ++player.staff.mission;
        client.Send<LogicSubmitMissionRep>(
            {.missionIds = request.missionIds, .curMainMissionList = current(player.staff)});
    });
}

void BattleServer::Report(Player& player, const EnterAttr& lost)
{
    const auto client = player.connection.lock();
    // Without a connection the loss is dropped altogether, and no victory is counted for it.
    if (!client) return;
    const bool isOwn = lost.id.owner == player.roleId;
    // Adds 1 for a unit of any other owner and 0 for the player's own.
    player.staff.victories += !isOwn;
    const auto place = [](const char* key, float value) { return Share(LogProperty{key, std::to_string(value)}); };
    // The map's y goes out under the key "z".
    client->Send<UpdateRoleLog>({.roleId = player.roleId,
                                 .type = Log::Battle,
                                 .log = {.template_ = isOwn ? TroopLost : TroopDestroyed,
                                         .paramMap = {place("x", lost.curpos.x), place("z", lost.curpos.y)}}});
    // Sent at each victory, whether the goal is reached or not; the submit request does the
    // comparing.
    if (!isOwn) client->Send<LogicMissionCanSubmitRep>({});
}

}
