#pragma once

#include "config/tables/weapon.h"
#include "protocol/messages/client/objects.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/ls/facilities.h"
#include "standin/net/Answers.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace qv {
struct MapDataSet;
struct MapDefine;
}

namespace standin {

// In the map's units.
float Distance(const qv::Vector2D& one, const qv::Vector2D& other);

// What stands and moves on a map. Each player has a city there and two dozen units, and so has one who isn't there.
// Units go straight to where they are sent, fight whom they are sent to or who comes near, and die.
class Battlefield {
public:
    static constexpr int64_t Enemy = 1000000;                  // whom nobody plays
    static constexpr int64_t Raiders = (int64_t{1} << 60) + 1; // fight everybody; an NPC, as MapObjId tells
    // Of the weapons.
    static constexpr int32_t City = 2005, GangCity = 2023, Wonder = 2027, Stronghold = 2006;
    static constexpr int32_t Camp = 2001, Works = 2002, Bunker = 2501, Engineers = 1006;
    static constexpr int32_t FirstCentre = 300, FirstBuilding = 400, FirstFacility = 500; // army types
    static constexpr int MoveOrder = 2, EnterOrder = 3, AttackOrder = 8, HoldOrder = 9, CaptureOrder = 10,
                         BuildOrder = 101; // eventType

    // What the map has to offer.
    struct Ground {
        struct Territory {
            int32_t id;
            int32_t area; // of those that players start from
            qv::Vector2D place;
            bool isCity;
            std::string name{};
        };
        static constexpr int32_t CityKind = 1; // in the upper four bits of a territory's id
        std::vector<Territory> territories;
        std::vector<qv::Vector2D> waters{};              // blocks that are open on all sides
        std::vector<qv::Vector2D> meadows{};             // the middles of blocks on which one can build
        std::set<std::pair<int32_t, int32_t>> rough{};   // blocks with sea or mountains in them or beside them
        std::set<std::pair<int32_t, int32_t>> borders{}; // territories that touch, the lower id first

        // The territory at a place.
        int32_t LandAt(const qv::Vector2D& place) const;
        bool IsRough(const qv::Vector2D& place) const;
        // The nearest place on which one can build.
        qv::Vector2D MeadowAt(const qv::Vector2D& place) const;
        // The nearest place for a ship: here, when this is water.
        qv::Vector2D WaterAt(const qv::Vector2D& place) const;

        explicit Ground(const qv::MapDataSet& map);
        explicit Ground(std::vector<Territory> territories) : territories(std::move(territories)) {}

    private:
        void FindBorders(const qv::MapDefine& map);
    };

    struct Unit;

    // Something that engineers are to do.
    struct Job {
        int32_t idx = 0;
        qv::MapObjId army{};
        int32_t type = 1; // of FacilityWorkType
        int32_t weapon = 0;
        qv::Vector2D place{};
        qv::MapObjId facility{}; // none yet when they are to build it
    };

    // One player's part of it.
    struct Side {
        int64_t id;
        std::string name;
        int64_t alliance = -1; // none
        std::string allianceName{}, badge{};
        int32_t area = 0;             // 0 as long as there is no city; also the camp
        bool isBorn = false;          // has been here before
        qv::MapObjId city{};          // the capital
        qv::Vector2D home{}, front{}; // and where its foremost unit began
        std::vector<Job> jobs{};      // of all engineers
        int32_t nextJob = 0;
        int64_t shieldEnd = 0;                                  // milliseconds since 1970 (UTC)
        std::map<int32_t, std::pair<int32_t, int32_t>> skins{}; // effect and look, by weapon
        std::weak_ptr<Peer> player{};
        qv::ViewParam view{};
        int32_t made = 0;            // units
        int32_t nextInstance = 1000; // of what it captures and builds
    };

    Battlefield(Ground ground, const qv::TCombatWeaponInfo& weapons);

    // Everybody once. Later calls give the same side.
    Side& Join(int64_t id, const std::string& name);
    // Builds a city where one is free, in that area if there is any. Area 0 leaves the choice. False when all are
    // taken.
    bool Settle(Side& side, int32_t area);
    // Gives it another city beside the first one, with a camp. False when there is no place for it.
    bool Extend(Side& side);
    // The areas that have cities, and how many of them are free.
    std::map<int32_t, std::pair<int32_t, int32_t>> Areas() const;
    // Where the members of an alliance are; 0: nowhere yet.
    int32_t AreaOf(int64_t alliance) const;
    const std::map<int64_t, Side>& Sides() const { return sides; }
    qv::SynCityList::Data CitiesOf(const Side& side) const;
    // To which of its owner's cities a building belongs: the nearest one, as long as nobody has decided otherwise.
    qv::MapObjId CityOf(const Unit& building) const;
    void GiveTo(const qv::MapObjId& building, const qv::MapObjId& city);
    // An alliance's centre becomes a centre of another kind.
    void Rebuild(const qv::MapObjId& centre, int32_t weapon);
    // The city is another side's from now on.
    void GiveAway(Side& side, const qv::MapObjId& city, int64_t to);
    // Where the side's foremost unit began; without a city any place worth seeing.
    qv::Vector2D Front(const Side& side) const;
    const std::vector<Ground::Territory>& Territories() const { return ground.territories; }
    // None where there is none now.
    const Unit* CityAt(const Ground::Territory& territory) const;
    // The city where nobody starts, if there is one.
    const Unit* Citadel() const;
    bool HoldsCitadel(const Side& side) const { return Citadel() && Citadel()->state.id.owner == side.id; }
    // Of each territory; 0: nobody.
    qvio::Map<int32_t, int64_t> Owners() const;
    // Only those buildings may be attacked whose land touches the own.
    bool attacksNeighbours = false;
    bool MayAttack(int64_t side, const Unit& foe) const;

    // Tells the player everything in view, from now on also what changes. A new connection takes the place of the last.
    void Show(Side& side, std::weak_ptr<Peer> player, const qv::ViewParam& view);
    void Look(Side& side, const qv::MapId& map, const qv::ViewParam& view, bool isFirst);
    void Pass(float seconds);

    // So that troops which are sent to one place together don't stand in each other.
    static qv::Vector2D PlaceInCompany(const qv::Vector2D& centre, size_t index);
    // An order takes the place of all earlier ones, or waits behind them. What isn't the side's own doesn't obey.
    void Order(Side& side, const qv::MapObjId& id, const qv::ExecuteListBean& order, bool waits = false);
    void Stop(Side& side, const qv::MapObjId& id);
    void DropOrder(Side& side, const qv::MapObjId& id, size_t index);
    void DropLastOrder(Side& side, const qv::MapObjId& id);
    void GoTo(Side& side, const qv::MapObjId& id, int32_t order, const qv::MapObjId& target);
    // Until it is told something else, or the other one is gone.
    void Follow(Side& side, const qv::MapObjId& id, const qv::MapObjId& leader);
    // A special behaviour, by the constants of MapObjState; at once where the place is (0, 0).
    void Behave(Side& side, const qv::MapObjId& id, int32_t behavior, const qv::Vector2D& place);
    void EndBehavior(Side& side, const qv::MapObjId& id);
    // A march or an assault has begun. Some kinds of unit show it, and can break it off.
    void Hurry(Side& side, const qv::MapObjId& id);
    // A building is repaired, upgraded or pulled down; an army goes home.
    void WorkOn(Side& side, const qv::MapObjId& id, int32_t state);
    void StopWorkOn(Side& side, const qv::MapObjId& id, bool isDone);
    void Construct(Side& side, int32_t weapon, const qv::Vector2D& place);
    // What engineers have to do. Without an index they forget everything.
    void Assign(Side& side, Job job, bool isFirst);
    void DropJobs(Side& side, const qv::MapObjId& army, std::optional<int32_t> idx = {});
    void MoveJobToTop(Side& side, const qv::MapObjId& army, int32_t idx);
    // The skins of a kind of unit, from now on.
    void Dress(Side& side, int32_t weapon, int32_t effect, int32_t look);
    // Of all its cities.
    void SetLogo(Side& side, int32_t logo);
    // Puts a side into an alliance, or with -1 out of it. Everybody hears of it.
    void Enlist(Side& side, int64_t alliance, const std::string& name, const std::string& badge);
    // What two alliances have agreed on, by the constants of RelationType; 0 for nothing.
    int32_t PactOf(int64_t one, int64_t other) const;
    void Agree(int64_t one, int64_t other, int32_t relation);
    // The same between two players, where their alliances have agreed on nothing. Who is no foe any more stops firing.
    int32_t RelationOf(const Side& one, const Side& other) const;
    void Relate(int64_t one, int64_t other, int32_t relation);

    // Nobody can attack its cities for so long.
    void Shield(Side& side, int64_t seconds);
    static int64_t ShieldLeft(const Side& side); // seconds

    // What takes its time, and what comes of it.
    struct Work {
        float left; // seconds
        std::function<void(Unit&)> done;
    };
    // What policies do: all foes within the circle are hit; a city is as new; a fresh unit arrives.
    void Bombard(const Side& side, const qv::Vector2D& centre, float radius, int damage);
    void Renew(const qv::MapObjId& id);
    void Drop(Side& side, const qv::CombatWeaponInfo& weapon, const qv::Vector2D& place);

    // In a base or aboard a ship units neither see nor are seen. They come out when they are told to, or get an order.
    const Unit& PutInto(Side& side, const qv::CombatWeaponInfo& weapon, int32_t level, const qv::MapObjId& house);
    std::vector<const Unit*> In(const qv::MapObjId& house) const;
    void SendOut(const qv::MapObjId& id);
    // The same by the player's wish, or because it is new: it goes on to where its base gathers its units.
    void Deploy(Side& side, const qv::MapObjId& id);
    // Where the units of a base gather from now on. False when it isn't the side's own.
    bool Rally(const Side& side, const qv::MapObjId& base, const qv::Vector2D& place);
    void Refill(const qv::MapObjId& id);
    void Hurt(const qv::MapObjId& id, float share);
    void Raise(const qv::MapObjId& id, int32_t level);

    // A unit of either side has been destroyed, a building is ready, or somebody has taken one from somebody else.
    std::function<void(const qv::EnterAttr& lost)> onLoss;
    std::function<void(const qv::EnterAttr& built)> onBuilt;
    std::function<void(int64_t by, const qv::EnterAttr& lost)> onCapture;

    struct Unit {
        qv::EnterAttr state;
        std::vector<qvio::Shared<qv::ExecuteListBean>> orders; // the first is being carried out
        std::optional<qv::MapObjId> target;
        std::optional<qv::Vector2D> beat;     // the other end of its patrol
        std::optional<qv::MapObjId> leader{}; // whom it follows
        float untilBlow = 0;
        std::optional<Work> work;
        std::optional<qv::MapObjId> house{}; // the base or ship that it is in
        std::optional<qv::MapObjId> city{};  // that its owner has given the building to
        std::optional<qv::Vector2D> shelled; // a place that it bombards
        qv::Vector2D rally{};                // where its new units gather; (0, 0) for nowhere
        std::set<int64_t> seenBy{};          // sides
    };
    const std::vector<Unit>& Units() const { return units; }
    const Unit* Find(const qv::MapObjId& id) const;
    // By the constants of MapObjState.
    static bool Has(const qv::EnterAttr& object, int32_t state);
    // By army type: neither plane nor ship nor building.
    static bool IsOfLand(const qv::EnterAttr& unit);
    static bool IsShip(const qv::EnterAttr& unit);
    qv::FacilityBuildQueue BuildQueue(const Side& side, const qv::MapObjId& army) const;
    bool AreFoes(int64_t one, int64_t other) const;

private:
    // A city, with what stands around it, and troops on their way to the opposite one.
    void Place(Side& side, const qv::Vector2D& opposite);
    void Build(Side& side, const qv::Vector2D& opposite);
    void Garrison(Side& side, qv::MapObjId camp);
    void Launch(Side& side, const qv::Vector2D& opposite);
    void Embark(Side& side, qv::MapObjId carrier);
    // Where the engineers of all friends will build next.
    std::vector<qvio::Shared<qv::FacilityShadowBean>> Plans(const Side& side) const;
    Unit& Add(Side& side, const qv::CombatWeaponInfo& weapon, const qv::Vector2D& position);
    const Ground::Territory* FindFreeCity(int32_t area) const;
    void AbandonVillages();
    void SettleVillage(Side& side);
    // The foes' cities and works on land that touches the side's own.
    std::vector<qv::MapObjId> Reachable(const Side& side) const;

    Unit* Get(const qv::MapObjId& id);
    Unit* OwnUnit(const Side& side, const qv::MapObjId& id);
    Unit* NearestFoe(const Unit& unit, float reach, bool isTroop = false);
    Unit& DefenderOf(Unit& foe, Unit& attacker);
    bool CanReach(const Unit& unit, const Unit& foe) const;
    // Not shielded, not aboard, neither dead nor in ruins.
    bool CanBeHit(const Unit& unit) const;
    void CountDownShield(Unit& city);
    void Begin(Unit& unit);
    void Finish(Unit& unit);
    void KeepTogether(const Unit& unit);
    void SetSpeed(Unit& unit, float speed);
    void TellOrders(const Unit& unit);
    void Act(Unit& unit, float seconds);
    void Walk(Unit& unit, float seconds);
    void KeepUp(Unit& unit);
    void Fight(Unit& unit, Unit& foe, float seconds);
    void CallHelp(const Unit& unit, const Unit& against);
    void Strike(Unit& unit, Unit& foe);
    void SetOut(Unit& unit, std::vector<qv::Vector2D> way);
    void Halt(Unit& unit);
    void SetState(Unit& unit, int32_t bit);
    static qv::BattleMapObjInfo After(const qv::EnterAttr& state);
    void Hit(Unit& foe, int damage);
    static bool LeavesRuins(const qv::EnterAttr& object);
    void Bury(float seconds);

    void Arrive(Unit& unit, const qv::ExecuteListBean& order);
    // All troops that it carries; a ship keeps its planes.
    void PutDown(const Unit& carrier, const qv::Vector2D& place);
    static bool IsCentre(int32_t weapon);
    void StartWork(Unit& unit, int32_t state, float seconds, std::function<void(Unit&)> done);
    void GoOnWorking(Unit& unit, float seconds);
    void EndWork(Unit& unit);
    // What engineers have built is in a list that its owner may look at.
    void TellOfFacility(const Unit& unit) const;
    void HandOver();
    bool FallsWith(const Unit& unit, const Unit& city) const;
    void ChangeHands(qv::MapObjId id, Side& to);
    void Dispatch(Side& side, const qv::MapObjId& army);
    void DoJob(Side& side, int32_t idx);
    void Shell(Unit& gun, const qv::Vector2D& place);
    void GoOnShelling(Unit& gun, float seconds);
    void UpdateView(Side& side);
    static bool IsInView(const Side& side, const Unit& unit);
    void UpdateOwners();
    int64_t Time();

    // Everybody.
    template <class Message>
    void Tell(const typename Message::Data& news)
    {
        for (const auto& [id, side] : sides)
            TellOne<Message>(side, news);
    }
    template <class Message>
    static void TellOne(const Side& side, const typename Message::Data& news)
    {
        if (const auto peer = side.player.lock()) peer->Send<Message>(news);
    }

    const Ground ground;
    const qv::TCombatWeaponInfo& weapons;
    std::map<int64_t, Side> sides;
    std::map<std::pair<int64_t, int64_t>, int32_t> pacts, relations; // the lower id first
    std::vector<Unit> units;
    struct Wreck {
        qv::MapObjId id;
        float left; // seconds
    };
    std::vector<Wreck> wrecks;
    std::vector<std::pair<int64_t, qv::MapObjId>> captured;     // by whom
    std::vector<std::pair<int64_t, qv::ExecuteListBean>> sites; // whose engineers have come there
    qvio::Map<int32_t, int64_t> owners;                         // as everybody knows them
    int64_t lastTime = 0;
};

}
