#pragma once

#include "config/tables/army.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/building.h"
#include "config/tables/role.h"
#include "config/tables/tech.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/role.h"
#include "standin/battle/Battle.h"
#include "standin/net/TcpServer.h"
#include "standin/world/Feature.h"
#include "standin/world/Published.h"

#include <map>
#include <memory>
#include <set>
#include <string>

namespace standin {

struct Outcome;

// Leads roles into battles, which go on when the connection is lost. What players do there is the work of features.
class BattleServer {
public:
    // `files` gives the address of the file server.
    BattleServer(ServerThread& thread, World& world, std::function<std::string()> files);
    ~BattleServer();

    std::string Address() const { return server->Address(); }
    // As when the network fails.
    void CutConnections();

    // --- For the features

    // Answers only those who have entered.
    template <class Request>
    void On(std::function<void(const typename Request::Data&, Player&, Peer&)> answer)
    {
        answers.On<Request>([this, answer = std::move(answer)](const auto& request, Peer& client) {
            if (Player* player = Of(client)) answer(request, *player, client);
        });
    }
    Answers answers; // those to everybody; from the start on they are the server's

    // A new battle, before anybody is there.
    void OnOpen(std::function<void(Battle&)> call) { onOpen.push_back(std::move(call)); }
    // What goes on by itself: a few times a second; each second, before a player is told what he has now; each minute
    // of his battle; whenever he has beaten a unit.
    void EachStep(std::function<void(Battle&)> call) { eachStep.push_back(std::move(call)); }
    void EachSecond(std::function<void(Player&)> call) { eachSecond.push_back(std::move(call)); }
    void EachMinute(std::function<void(Player&)> call) { eachMinute.push_back(std::move(call)); }
    void OnVictory(std::function<void(Player&, const qv::EnterAttr&)> call) { onVictory.push_back(std::move(call)); }
    // What a player has that makes his units of a kind better.
    using Bonus = std::function<Levels::Strength(Player&, const qv::CombatWeaponInfo&)>;
    void OnEquip(Bonus call) { onEquip.push_back(std::move(call)); }
    // For each player, before he hears how the battle has ended.
    void OnClose(std::function<void(Player&)> call) { onClose.push_back(std::move(call)); }

    // The player's own, by row of their rules.
    std::map<int32_t, int32_t> CountSpecialCities(const Player& player) const;
    // For his place today, once a day for each role. None when it has had it.
    const qv::BattlefieldDayReward* FindDayReward(const Player& player) const;

    // The leadership with which an alliance holds the city of its member; 0 where he needs his own.
    int32_t LeaderPointsFor(const Battle& battle, const qv::EnterAttr& city) const;
    // That an alliance with so many members takes. Nobody gets into the computer's.
    int32_t MostMembers(int64_t alliance, int32_t members) const;

    // Who the player is there. Everybody hears whether that is a friend.
    void TellRole(Player& player);
    static void TellRelations(const Player& player);
    int32_t MostTroops(const Player& player) const; // for the player's level, as the next
    int32_t MostFacilityPoints(const Player& player) const;
    // Money in an hour. Who holds more than he can lead gets half of it.
    int32_t IncomeFrom(Player& player, const qv::EnterAttr& building) const;
    // As if the battle ended now.
    Outcome OutcomeOf(Player& player, const std::string& cause, bool hasWon) const;
    // For a row of the end descriptions, with what fills its places.
    static constexpr const char* ByVote = "vote";
    static constexpr const char* ByTime = "time";
    static constexpr const char* ByGoal = "goal";
    void Close(Battle& battle, const std::string& cause, const std::vector<std::string>& names);

    ServerThread& thread;
    World& world;
    const Published& content;
    const qv::TCombatWeaponInfo weapons;
    const qv::TCombatArmyType kinds;
    const qv::TBuildingCost buildings;
    const qv::TArmyUpLevelCost troopLevels;
    const qv::TSpecialCityRules cityRules;
    const qv::TCityProductRate centres; // the money that buildings bring, and the leadership that they take
    std::set<int32_t> peaceful;         // battles whose player has agreed to the enemy's offer before he came
    // Ends with the server: the clock looks whether it is still there.
    std::shared_ptr<std::map<int32_t, Battle>> battles = std::make_shared<std::map<int32_t, Battle>>();

private:
    void Greet(const std::shared_ptr<Peer>& client);
    void AnswerEntry();
    Battle& Open(int32_t battlefield, int32_t id);
    void Enter(const qv::EnterBattleFromLobbyReq::Data& request, Peer& client);
    void GiveUp(Player& player);
    void End(const Battle& battle);
    void Equip(Player& player) const;
    void ShowField(Player& player, const qv::ViewParam& view);
    void Tick();
    // Once a second: what has changed.
    void Watch(Battle& battle);
    void TakeIn(Player& player) const;
    void WatchRole(Player& player) const;
    qv::SynRoleInfo::Data RoleOf(Player& player) const;
    void GainExperience(Player& player) const;
    // That the special cities of the player's alliance use.
    int32_t LeaderPoints(const Player& player) const;
    void Report(Battle& battle, int64_t by, const qv::EnterAttr& lost);
    Player* Of(const Peer& client);

    const std::function<std::string()> files;
    const qv::TBattlefield battlefields;
    const qv::TRoleLevel levels;
    const qv::TInitGConfig settings;
    const qv::TMapDataEditor cities;
    const qv::TLobbyTechCost techs;
    const qv::TBattlefieldDayReward dayRewards;
    std::vector<std::function<void(Battle&)>> onOpen, eachStep;
    std::vector<std::function<void(Player&)>> eachSecond, eachMinute, onClose;
    std::vector<std::function<void(Player&, const qv::EnterAttr&)>> onVictory;
    std::vector<Bonus> onEquip;
    std::vector<std::weak_ptr<Peer>> clients;
    std::unique_ptr<TcpServer> server;
};

// A subject of the battles, in one file that nobody else has to know:
//
//     static const BattleFeature marks([](BattleServer& server) {
//         server.On<PointMarkReq>([](const auto& request, Player& player, Peer& client) { ... });
//     });
using BattleFeature = FeatureOf<BattleServer>;

}
