#pragma once

#include "config/tables/weapon.h"
#include "protocol/messages/client/objects.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/ls/facilities.h"
#include "standin/net/Answers.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace qv {
struct MapDefine;
}

namespace standin {

// Two sides with a city and a dozen units each: those of one player, and of one who isn't there. Units go straight to
// where they are sent, fight whom they are sent to or who comes near, and die.
class Battlefield {
public:
    static constexpr int64_t Enemy = 1000000;
    static constexpr int EnterOrder = 3, AttackOrder = 8, HoldOrder = 9, CaptureOrder = 10,
                         BuildOrder = 101; // eventType
    struct Cities {
        qv::Vector2D own, enemy;
        qv::Vector2D land; // next to the own one, and what grows there
        std::vector<qv::Vector2D> waters{};
    };

    // The middle of each block of open water, the nearest to a place first.
    static std::vector<qv::Vector2D> FindWaters(const qv::MapDefine& map, const qv::Vector2D& place);

    Battlefield(int64_t player, const std::string& name, const Cities& cities, const qv::TCombatWeaponInfo& weapons);

    // Tells the player everything in view, from now on also what changes. A new connection takes the place of the last.
    void Show(std::weak_ptr<Peer> player, const qv::ViewParam& view);
    void Look(const qv::MapId& map, const qv::ViewParam& view, bool isFirst);
    void Pass(float seconds);

    // So that troops which are sent to one place together don't stand in each other.
    static qv::Vector2D PlaceInCompany(const qv::Vector2D& centre, size_t index);
    // An order takes the place of all earlier ones, or waits behind them. What isn't the player's doesn't obey.
    void Order(const qv::MapObjId& id, const qv::ExecuteListBean& order, bool waits = false);
    void Stop(const qv::MapObjId& id);
    void DropOrder(const qv::MapObjId& id, size_t index);
    void DropWaitingOrders(const qv::MapObjId& id);
    void GoTo(const qv::MapObjId& id, int32_t order, const qv::MapObjId& target);
    // A special behaviour, by the constants of MapObjState; at once where the place is (0, 0).
    void Behave(const qv::MapObjId& id, int32_t behavior, const qv::Vector2D& place);
    void EndBehavior(const qv::MapObjId& id);
    // A building is repaired, upgraded or pulled down; an army goes home.
    void WorkOn(const qv::MapObjId& id, int32_t state);
    void StopWorkOn(const qv::MapObjId& id, bool isDone);
    void Construct(int32_t weapon, const qv::Vector2D& place);
    // What engineers are still to build.
    void Plan(const qv::MapObjId& army, int32_t weapon, const qv::Vector2D& place);
    void DropPlan(size_t index);
    // Nobody fires any more.
    void MakePeace();
    bool IsAtPeace() const { return isAtPeace; }

    // What takes its time, and what comes of it.
    struct Unit;
    struct Work {
        float left; // seconds
        std::function<void(Unit&)> done;
    };
    // What policies do: everything of the enemy within the circle is hit; a city is as new; a fresh unit arrives.
    void Bombard(const qv::Vector2D& centre, float radius, int damage);
    void Renew(const qv::MapObjId& id);
    void Drop(const qv::CombatWeaponInfo& weapon, const qv::Vector2D& place);

    // A unit of either side has been destroyed.
    std::function<void(const qv::EnterAttr& lost)> onLoss;

    struct Unit {
        qv::EnterAttr state;
        std::vector<qvio::Shared<qv::ExecuteListBean>> orders; // the first is being carried out
        std::optional<qv::MapObjId> target;
        std::optional<qv::Vector2D> beat; // the other end of its patrol
        float untilBlow = 0;
        std::optional<Work> work;
        std::optional<qv::Vector2D> shelled; // a place that it bombards
        bool isInside = false;               // of a base
        bool isInView = false;
    };
    const std::vector<Unit>& Units() const { return units; }
    const Unit* Find(const qv::MapObjId& id) const;
    const qv::MapObjId& Engineers() const { return engineers; }
    qv::FacilityBuildQueue BuildQueue() const;
    // Where the player's foremost unit began.
    const qv::Vector2D& Front() const { return front; }

private:
    void Place(int64_t owner, const qv::Vector2D& city, const qv::Vector2D& opposite, float vanguard,
               const qv::TCombatWeaponInfo& weapons);
    void Build(const Cities& cities, const qv::TCombatWeaponInfo& weapons);
    void Launch(const Cities& cities, const qv::TCombatWeaponInfo& weapons);
    // Where the player's engineers will build next.
    std::vector<qvio::Shared<qv::FacilityShadowBean>> Plans() const;
    Unit& Add(int64_t owner, const qv::CombatWeaponInfo& weapon, const qv::Vector2D& position);

    Unit* Get(const qv::MapObjId& id);
    Unit* OwnUnit(const qv::MapObjId& id);
    Unit* NearestFoe(const Unit& unit, float reach);
    void Begin(Unit& unit);
    void Finish(Unit& unit);
    void TellOrders(const Unit& unit);
    void Act(Unit& unit, float seconds);
    void Walk(Unit& unit, float seconds);
    void Fight(Unit& unit, Unit& foe, float seconds);
    void Strike(Unit& unit, Unit& foe);
    void SetOut(Unit& unit, std::vector<qv::Vector2D> way);
    void Halt(Unit& unit);
    void SetState(Unit& unit, int32_t bit);
    static qv::BattleMapObjInfo After(const qv::EnterAttr& state);
    void Hit(Unit& foe, int damage);
    void Bury(float seconds);

    void Arrive(Unit& unit, const qv::ExecuteListBean& order);
    void StartWork(Unit& unit, int32_t state, float seconds, std::function<void(Unit&)> done);
    void GoOnWorking(Unit& unit, float seconds);
    void EndWork(Unit& unit);
    void HandOver();
    void Shell(Unit& gun, const qv::Vector2D& place);
    void GoOnShelling(Unit& gun, float seconds);
    void UpdateView();
    bool IsInView(const Unit& unit) const;
    int64_t Time();

    template <class Message>
    void Tell(const typename Message::Data& news)
    {
        if (const auto peer = player.lock()) peer->Send<Message>(news);
    }

    const int64_t playerId;
    const std::string playerName;
    const qv::TCombatWeaponInfo& weapons;
    std::weak_ptr<Peer> player;
    qv::ViewParam view;
    qv::Vector2D front;
    std::vector<qv::Vector2D> plans; // of the engineers
    qv::MapObjId engineers;
    std::vector<Unit> units;
    struct Wreck {
        qv::MapObjId id;
        float left; // seconds
    };
    std::vector<Wreck> wrecks;
    std::vector<qv::MapObjId> captured;
    std::vector<qv::ExecuteListBean> sites; // engineers have come there
    int32_t nextInstance = 1000;            // of what the player has captured
    bool isAtPeace = false;
    std::map<int64_t, int32_t> made; // units, by owner
    int64_t lastTime = 0;
};

}
