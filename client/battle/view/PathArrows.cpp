/*
 * Rebuilds the flags and arrow ways for a build queue from nothing on each call. The old ways are
 * destroyed first; then each queue item may give a flag, and all but the front one give a way.
 * Only whether flags were shown is remembered from one call to the next.
 */
#include "client/battle/view/PathArrows.h"

#include "client/battle/select/CommandId.h"
#include "client/battle/select/SelectHandler.h"
#include "client/battle/view/ArrowCreator.h"
#include "client/core/loading/ResourceLoader.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/facilities.h"

// The command that it comes from; none for what has no flag.
static int32_t CommandOf(int32_t work)
{
    switch (work) {
    case FacilityWorkType::Create:
    case FacilityWorkType::ContinueCreate:
        return CommandId::ContinueConstruct;
    case FacilityWorkType::Repair:
        return CommandId::Repair;
    case FacilityWorkType::Upgrade:
    case FacilityWorkType::ContinueUpgrad:
        return CommandId::UpgradeBuilding;
    default:
        return CommandId::None;
    }
}

void PathArrows::SetData(const FacilityBuildQueue* queue)
{
    for (const Ref<DynamicLeader>& way : _ways)
        way->Owner().Destroy();
    _ways.clear();
    std::vector<SelectHandler::DestPoint> places;
    // Without a queue an empty list is walked, so that nothing new is made.
    for (const auto& item : queue ? queue->queueItem : decltype(queue->queueItem)()) {
        // Relies on CommandId::None being zero: such an item gets no flag, but may still get a
        // way.
        if (const int32_t command = CommandOf(item->type)) places.push_back({command, item->pos});
        // Three items give up to three flags, but only two ways.
        if (item == queue->queueItem.front()) continue;
        _ways.push_back(Object::Make("Path", &Owner())->Add<DynamicLeader>());
        _ways.back()->material = ResourceLoader::LoadFromKernelBundle<Material>("ui", "GroundArrow.mat");
        // The map's y becomes the z of the scene; the height is the same for all points.
        for (const Vector2D& point : item->pathPreviewInfo.pathList)
            _ways.back()->_path.push_back({point.x, ArrowCreator::Height, point.y});
    }
    // What is selected now may have flags of its own, and so do engineers who have been sent elsewhere.
    const bool hadFlags = std::exchange(_hasFlags, !places.empty());
    // The list of flags is handed over whole. A refresh is asked for only when a queue without
    // flags follows one that had some.
    if (_hasFlags)
        SelectHandler::Instance()->ShowFlagOnTargetPos(places);
    else if (queue && hadFlags)
        SelectHandler::Instance()->RefreshFlagTargetOnChange();
}
