#pragma once

#include "standin/battle/field/Bases.h"
#include "standin/battle/field/Borders.h"
#include "standin/battle/field/Works.h"

namespace standin {

// The orders of troops, and their ways.
class Marches {
public:
    // ExecuteListBean.eventType
    static constexpr int Move = 2, Enter = 3, Attack = 8, Hold = 9, Capture = 10, Build = 101;

    Marches(Forces& forces, const Ground& ground, const Diplomacy& diplomacy, const Borders& borders, Bases& bases,
            Works& works)
        : forces(forces), ground(ground), diplomacy(diplomacy), borders(borders), bases(bases), works(works)
    {
    }

    // An order takes the place of all earlier ones, or waits behind them.
    void Order(Side& side, const qv::MapObjId& id, const qv::ExecuteListBean& order, bool waits = false);
    void Stop(Side& side, const qv::MapObjId& id);
    // All but the one that it carries out.
    void DropWaiting(Side& side, const qv::MapObjId& id);
    // To something that is there; nothing happens when it has gone.
    void GoTo(Side& side, const qv::MapObjId& id, int32_t order, const qv::MapObjId& target, bool waits = false);
    // Until it is told something else, or the other one is gone.
    void Follow(Side& side, const qv::MapObjId& id, const qv::MapObjId& leader);
    // Out of its base, and on to where that gathers its units.
    void Deploy(Side& side, const qv::MapObjId& id);
    void Disband(Side& side, const qv::MapObjId& id);
    // What it has with it from now on. Without fuel it gets slower, and faster again with it.
    void Supply(const qv::MapObjId& troop, const Unit::Supplies& supplies);

    // --- For what else goes on there
    // To each of these places in turn.
    void SetOut(Unit& unit, const std::vector<qv::Vector2D>& places);
    void Halt(Unit& unit);
    // Tells whether it is where it set out for.
    bool Advance(Unit& unit, float seconds);
    // The same, and there it has carried out its order.
    void Walk(Unit& unit, float seconds);
    void KeepUp(Unit& unit);
    // Faster than usual, until its order ends.
    void Hasten(Unit& unit);
    // With its first order. The next one begins once the unit has done what it has come for.
    void Begin(Unit& unit);
    void Finish(Unit& unit);
    // With the rest of its way, or with the next order.
    void GoOn(Unit& unit);
    // Ships stay on the water, and troops on land.
    qv::Vector2D PlaceFor(const Unit& unit, const qv::Vector2D& place) const;
    // The nearest free one at which it can stand: ships that are sent ashore would all come to one place.
    qv::Vector2D FindPlace(const Unit& unit, const qv::Vector2D& goal,
                           const std::function<bool(const qv::Vector2D&)>& isFree) const;
    // Where no other of its owner stands or is sent.
    qv::Vector2D PlaceBesideOthers(const Unit& unit, const qv::Vector2D& goal) const;
    // From where such a unit can go.
    bool CanReach(const Unit& unit, const Unit& foe) const;
    // It can hurt it, too.
    bool CanFight(const Unit& unit, const Unit& foe) const;

    std::function<void(Unit& unit, const qv::ExecuteListBean& order)> onArrival;
    // Its earlier orders count no more.
    std::function<void(const Unit& unit)> onRecall;

private:
    void KeepTogether(const Unit& unit);
    void SetSpeed(Unit& unit, float speed);
    void SetUsualSpeed(Unit& unit);
    void TellOrders(const Unit& unit) const;
    // Where boats of the ship come for it: not at the other bank, as near as that may be.
    qv::Vector2D ShoreFor(const Unit& troop, const Unit& ship) const;
    std::vector<qv::Vector2D> FindWay(const Unit& unit, qv::Vector2D from,
                                      const std::vector<qv::Vector2D>& places) const;

    Forces& forces;
    const Ground& ground;
    const Diplomacy& diplomacy;
    const Borders& borders;
    Bases& bases;
    Works& works;
};

}
