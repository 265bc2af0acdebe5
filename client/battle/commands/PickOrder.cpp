/*
 * Arms an order that needs a place on the map, then waits for it. Run gives TapTaker its
 * callbacks, puts up the cancel texts and lets the subclass know that it is armed. A tap comes
 * back as picks, is wrapped in a MapTap and goes to OnPick, which decides whether the order
 * finishes.
 */
#include "client/battle/commands/PickOrder.h"

#include "client/battle/select/CommandManager.h"
#include "client/core/texts/Localization.h"
#include "engine/Log.h"

void PickOrder::Run()
{
    // The selection may have changed its state since the button was drawn.
    if (Executors().empty()) {
        engine::Log::Error("cmd error,no executor,but exist the command,{}", Executors().size());
        return Finish();
    }
    const auto take = [this](const std::vector<PickInfo>& picks) {
        MapTap tap(picks);
        OnPick(tap);
        return true;
    };
    _taker = TapTaker({.take = take,
                       .prefers = [this](const PickInfo& pick) { return IsFor(pick); },
                       .missed = [this] { OnMissed(); },
                       .replaced = [] { CommandManager::Instance()->StopCurrentCommand(); }});
    CommandManager::Instance()->EnableCancel(Localization::Get("GAMEUNITFUNC_" + _word + "_TIP" + Variant()),
                                             Localization::Get("GAMEUNITFUNC_" + _word + "_DETAIL" + Variant()));
    OnArmed();
}

Vector3 PickOrder::StartOfWay()
{
    // Needs at least one executor; Run ends the order before arming when there is none.
    return Executors().front().LogicPos();
}

void PickOrder::ShowWay(const MapTap& tap, ArrowCreator::ArrowType type)
{
    // The tap's own height is dropped, so the arrow runs level: from (0, 5, 0), a tap at (9, 1, 4)
    // gives an arrow to (9, 5, 4).
    const Vector3 start = StartOfWay();
    ArrowCreator::PlayArrow(start, {tap.Point().x, start.y, tap.Point().z}, type, ArrowCreator::AllLayers);
}

void PickOrder::ShowWayToGround(const MapTap& tap, ArrowCreator::ArrowType type)
{
    ArrowCreator::PlayArrow(StartOfWay(), tap.Point(), type, ArrowCreator::FarLayers);
}
