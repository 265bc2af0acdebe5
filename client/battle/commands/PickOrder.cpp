#include "client/battle/commands/PickOrder.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandManager.h"
#include "client/core/Localization.h"
#include "engine/Log.h"

#include <algorithm>

void PickOrder::Run()
{
    // The selection may have changed its state since the button was drawn.
    if (Executors().empty()) {
        Log::Error("cmd error,no executor,but exist the command,{}", Executors().size());
        return Finish();
    }
    Selector::Instance()->OnSelecting.Add(this, &PickOrder::OnSelecting);
    CommandManager::Instance()->EnableCancel(Localization::Get("GAMEUNITFUNC_" + word + "_TIP" + Variant()),
                                             Localization::Get("GAMEUNITFUNC_" + word + "_DETAIL" + Variant()));
}

void PickOrder::Stop()
{
    if (Selector::Instance()) Selector::Instance()->OnSelecting.Remove(this, &PickOrder::OnSelecting);
}

void PickOrder::OnSelecting(const std::vector<PickInfo>& picks, Selector::EventBroadcast& event)
{
    event.SkipEvent();
    // Lists and panels select too, but then there is no place.
    if (!std::ranges::any_of(picks, &PickInfo::_pickedInScene)) return;
    MapTap tap(picks);
    OnPick(tap);
}

Vector3 PickOrder::StartOfWay()
{
    const PickInfo& first = Executors().front();
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(first._id);
    return actor ? actor->TransformPosLogic() : first._logicPos;
}

void PickOrder::ShowWay(const MapTap& tap, ArrowCreator::ArrowType type, int32_t layers)
{
    const Vector3 start = StartOfWay();
    // Near by it stays at the unit's height; from afar it leads to the ground.
    const float height = layers == ArrowCreator::AllLayers ? start.y : tap.Point().y;
    ArrowCreator::PlayArrow(start, {tap.Point().x, height, tap.Point().z}, type, layers);
}
