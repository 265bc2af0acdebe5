#pragma once

#include "config/tables/army.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"
#include "config/tables/mission.h"
#include "config/tables/role.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/role.h"
#include "protocol/messages/ls/situation.h"
#include "standin/battle/Battlefield.h"
#include "standin/battle/Staff.h"
#include "standin/net/TcpServer.h"
#include "standin/world/Published.h"
#include "standin/world/World.h"

#include <map>
#include <memory>
#include <set>
#include <string>

namespace qv {
struct LogicGangRankInfo;
struct LogicMemnberRankInfo;
struct LogicMissionData;
}

namespace standin {

struct HouseWork;
struct Outcome;

// Leads roles into battles, which go on when the connection is lost.
class BattleServer {
public:
    // `files` gives the address of the file server.
    BattleServer(ServerThread& thread, World& world, std::function<std::string()> files);
    ~BattleServer();

    std::string Address() const { return server->Address(); }
    // As when the network fails.
    void CutConnections();

private:
    struct Battle;
    struct Player {
        int64_t roleId;
        Role& role;
        Battle& battle;
        Battlefield& field;
        Battlefield::Side& side;
        std::weak_ptr<Peer> connection{};
        Staff staff{};
        qvio::Octets told{};             // of the role, the last time
        std::vector<int32_t> progress{}; // of the missions, the last time
    };
    struct Battle : Keeper {
        Battle(int32_t id, const qv::Battlefield& row, const Battlefield::Ground& ground,
               const qv::TCombatWeaponInfo& weapons)
            : id(id), row(row), field(ground, weapons)
        {
        }

        const int32_t id;
        const qv::Battlefield& row;
        const int64_t start = Now(); // milliseconds since 1970 (UTC)
        Battlefield field;
        std::map<int64_t, Player> players{};
        int64_t nextLook = 0, nextMinute = start + Minute;
    };

    void Greet(const std::shared_ptr<Peer>& client);
    Answers MakeAnswers();
    void AnswerTroops(Answers& answers);
    void AnswerHouses(Answers& answers);
    void AnswerSupplies(Answers& answers);
    void AnswerTransport(Answers& answers);
    void AnswerPolicies(Answers& answers);
    void AnswerMarks(Answers& answers);
    void AnswerEvents(Answers& answers);
    void AnswerMissions(Answers& answers);
    void AnswerSpoils(Answers& answers);
    void AnswerPlots(Answers& answers);
    void AnswerRanks(Answers& answers);
    void AnswerReturns(Answers& answers);
    void AnswerVotes(Answers& answers);
    void AnswerCities(Answers& answers);
    void AnswerEntry(Answers& answers);
    void AnswerAreas(Answers& answers);
    void AnswerOrders(Answers& answers);
    void AnswerQueues(Answers& answers);
    void AnswerWork(Answers& answers);
    void AnswerConstruction(Answers& answers);
    void AnswerAffairs(Answers& answers);
    void AnswerFactories(Answers& answers);
    void AnswerEngineers(Answers& answers);
    void AnswerVillages(Answers& answers);
    void AnswerGiving(Answers& answers);
    void AnswerMorale(Answers& answers);
    void AnswerStudy(Answers& answers);
    void AnswerOfficers(Answers& answers);
    void AnswerRelations(Answers& answers);
    void AnswerAlliances(Answers& answers);
    void AnswerMembers(Answers& answers);
    void AnswerDiplomacy(Answers& answers);
    // The player belongs to that one now, or to none. The lobby knows it already.
    void Enlist(Player& player);
    void Change(Battle& battle, int64_t one, int64_t other, int32_t relation);
    void AnswerBuildings(Answers& answers);
    void AnswerSelection(Answers& answers);
    void AnswerSituation(Answers& answers);
    Battle& Open(int32_t battlefield, int32_t id);
    void Enter(const qv::EnterBattleFromLobbyReq::Data& request, Peer& client);
    // Who the player is there. Everybody hears whether that is a friend.
    void TellRole(Player& player);
    // Once a second: what is ready, and what has changed.
    // Also with what the cities have in store. Gives the reason when there is too little, and 0 else.
    static int32_t Pay(Player& player, const Purse::Goods& cost);
    void Watch(Battle& battle);
    void TakeIn(Player& player) const;
    void WatchRole(Player& player) const;
    qv::SynRoleInfo::Data RoleOf(Player& player) const;
    int32_t MostTroops(const Player& player) const; // for the player's level
    void GainExperience(Player& player) const;
    HouseWork Enter(Player& player, const qv::MapObjId& house);
    void SettleHouses(Player& player);
    static void SettleFactories(Player& player);
    static void TellRelations(const Player& player);
    static void Dress(Player& player);
    // That the special cities of the player's alliance use.
    int32_t LeaderPoints(const Player& player) const;
    // A unit is gone.
    void Report(Battle& battle, const qv::EnterAttr& lost);
    // For an enemy.
    static constexpr int32_t Bounty = 60; // money, for raiders
    static void GiveSpoils(Player& player, const qv::EnterAttr& beaten);
    // The special goods of a period.
    static constexpr int32_t ProductsEvery = 5; // minutes
    static void BringProducts(Player& player);
    static int32_t Progress(const Player& player, int32_t target, int32_t one, int32_t two);
    static qv::LogicMissionData Tell(const Player& player, const qv::Mission& mission);
    std::vector<qvio::Shared<qv::LogicMissionData>> CurrentMissions(const Player& player) const;
    void WatchMissions(Player& player) const;
    static const Battlefield::Unit* PlaceOf(const Player& player, const qv::Mission& mission);
    void TellMarks(const Player& player);
    static std::vector<qvio::Shared<qv::LogicMemnberRankInfo>> RankPlayers(const Battle& battle);
    static std::vector<qvio::Shared<qv::LogicGangRankInfo>> RankAlliances(const Battle& battle);
    static void TellRank(const Player& player, Peer& client);
    void ReturnEnemies(Battle& battle);
    std::vector<qvio::Shared<qv::NpcRefreshBean>> ReturnPoints(Battle& battle) const;
    void WatchVote(Battle& battle);
    static int32_t VoteBoxOf(const Player& player);
    static void TellVoteBoxes(Battle& battle);
    void CountVotes(Battle& battle);
    // For a row of the end descriptions, with what fills its places.
    static constexpr const char* ByVote = "vote";
    static constexpr const char* ByGoal = "goal";
    void Close(Battle& battle, const std::string& cause, const std::vector<std::string>& names);
    Outcome OutcomeOf(Player& player, const std::string& cause, bool hasWon) const;
    void ShowField(Player& player, const qv::ViewParam& view);
    void Tick();

    Player* Of(const Peer& client);
    // Answers only those who have entered.
    template <class Request>
    void On(Answers& answers, std::function<void(const typename Request::Data&, Player&, Peer&)> answer)
    {
        answers.On<Request>([this, answer = std::move(answer)](const auto& request, Peer& client) {
            if (Player* player = Of(client)) answer(request, *player, client);
        });
    }

    ServerThread& thread;
    World& world;
    const Published& content;
    const std::function<std::string()> files;
    const qv::TCombatWeaponInfo weapons;
    const qv::TArmyProductCost armyCosts;
    const qv::TBattlefield battlefields;
    const qv::TRoleLevel levels;
    const qv::TCityProductRate centres;
    const qv::TMission missions;
    const qv::TNpcRefresh npcs;
    const qv::TInitGConfig settings;
    const qv::TMapDataEditor cities;
    const qv::TSpecialCityRules cityRules;
    std::vector<std::weak_ptr<Peer>> clients;
    std::set<int64_t> peaceful; // roles that have agreed to the enemy's offer, maybe before they came
    // Ends with the server: the clock looks whether it is still there.
    std::shared_ptr<std::map<int32_t, Battle>> battles = std::make_shared<std::map<int32_t, Battle>>();
    std::unique_ptr<TcpServer> server;
};

}
