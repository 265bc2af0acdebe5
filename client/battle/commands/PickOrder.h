#pragma once

#include "client/battle/commands/Order.h"
#include "client/battle/select/MapTap.h"
#include "client/battle/select/Selector.h"
#include "client/battle/select/TapTaker.h"
#include "client/battle/view/ArrowCreator.h"

#include <string>

// An order that waits for a tap on the map:
//
//     class CmdHold : public PickOrder {
//     public:
//         CmdHold() : PickOrder("HOLD") {}
//
//     protected:
//         void OnPick(MapTap& tap) override
//         {
//             for (const PickInfo& unit : Attackers())
//                 Send<MapObjHoldReq>({.id = unit._id, .dest = tap.Spread()});
//             Finish();
//         }
//     };
//     COMPONENT(CmdHold);
//
// It waits on when OnPick does not finish it.
class PickOrder : public Order {
public:
    void Run() override;
    void Stop() override { _taker = {}; }

protected:
    // The player reads the texts GAMEUNITFUNC_WORD_TIP and GAMEUNITFUNC_WORD_DETAIL.
    explicit PickOrder(std::string word) : _word(std::move(word)) {}

    virtual void OnPick(MapTap& tap) = 0;
    // Instead the player has picked an object in a list.
    virtual void OnMissed() {}
    // From now on it waits.
    virtual void OnArmed() {}
    // Of several objects under the finger the tap means one of these.
    virtual bool IsFor(const PickInfo& /*pick*/) const { return false; }
    // Stands behind both keys when the texts differ by what is selected.
    virtual std::string Variant() const { return ""; }

    // Where the first unit stands, and an arrow from there to the tap, at the unit's height.
    static Vector3 StartOfWay();
    static void ShowWay(const MapTap& tap, ArrowCreator::ArrowType type);
    // The same down to the ground, and only from afar.
    static void ShowWayToGround(const MapTap& tap, ArrowCreator::ArrowType type);

private:
    const std::string _word;
    TapTaker _taker;
};
