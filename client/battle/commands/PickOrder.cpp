#include "client/battle/commands/PickOrder.h"

#include "client/battle/select/CommandManager.h"
#include "client/core/texts/Localization.h"
#include "engine/Log.h"

#include <algorithm>

void PickOrder::Run()
{
    // The selection may have changed its state since the button was drawn.
    if (Executors().empty()) {
        engine::Log::Error("cmd error,no executor,but exist the command,{}", Executors().size());
        return Finish();
    }
    Selector::Instance()->OnSelecting.Add(this, &PickOrder::OnSelecting);
    Selector::Instance()->SetSelectSortor([this](std::vector<PickInfo>& picks) {
        std::ranges::stable_partition(picks, [this](const PickInfo& pick) { return IsFor(pick); });
    });
    CommandManager::Instance()->EnableCancel(Localization::Get("GAMEUNITFUNC_" + word + "_TIP" + Variant()),
                                             Localization::Get("GAMEUNITFUNC_" + word + "_DETAIL" + Variant()));
    OnArmed();
}

void PickOrder::Stop()
{
    const Ref<Selector> selector = Selector::Instance();
    if (!selector) return;
    selector->OnSelecting.Remove(this, &PickOrder::OnSelecting);
    selector->SetSelectSortor({});
}

void PickOrder::OnSelecting(const std::vector<PickInfo>& picks, SelectedBy by, Selector::EventBroadcast& event)
{
    event.SkipEvent();
    if (by != SelectedBy::Tap) return;
    MapTap tap(picks);
    OnPick(tap);
}

Vector3 PickOrder::StartOfWay()
{
    return Executors().front().LogicPos();
}

void PickOrder::ShowWay(const MapTap& tap, ArrowCreator::ArrowType type)
{
    const Vector3 start = StartOfWay();
    ArrowCreator::PlayArrow(start, {tap.Point().x, start.y, tap.Point().z}, type, ArrowCreator::AllLayers);
}

void PickOrder::ShowWayToGround(const MapTap& tap, ArrowCreator::ArrowType type)
{
    ArrowCreator::PlayArrow(StartOfWay(), tap.Point(), type, ArrowCreator::FarLayers);
}
