/*
 * Turns a swipe that starts at the selected troop into a path of evenly spaced points and sends it
 * as a move. Run subscribes to the selector's swipes and Stop unsubscribes. One gesture passes
 * through Begin, Extend and SendPath, and _footing has a value just while a path is being drawn.
 * EndDrag clears arrow, footing and path together, whether the finger is lifted, the swipe is lost
 * or the order stops.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/commands/Footing.h"
#include "client/battle/commands/Order.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/DynamicLeader.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/reports/Monitor.h"
#include "engine/assets/Prefab.h"
#include "engine/device/Screen.h"
#include "protocol/messages/client/move.h"
#include "toolkit/stage/Stage.h"

// The player draws with a finger the way that the selected unit is to go. It runs whenever no other command does.
class CmdDragPath : public Order {
public:
    void Run() override
    {
        Selector::Instance()->OnSwipe.Add(this, &CmdDragPath::HandleSelectorOnSwipe);
        Selector::Instance()->OnSwipeLost.Add(this, &CmdDragPath::EndDrag);
    }
    void Stop() override
    {
        // The selector may be gone by now; the drag is cleaned up in either case.
        if (const Ref<Selector> selector = Selector::Instance()) {
            selector->OnSwipe.Remove(this, &CmdDragPath::HandleSelectorOnSwipe);
            selector->OnSwipeLost.Remove(this, &CmdDragPath::EndDrag);
        }
        EndDrag();
    }

private:
    static constexpr float SEGMENT_LENGTH = 4;
    // The start point comes on top, so _path holds at most 76 points, a way of 75 * 4 = 300.
    static constexpr size_t MostSegments = 75;
    static constexpr float Grip = 100; // pixels around the unit

    void HandleSelectorOnSwipe(ui::Event& gesture, Selector::EventBroadcast& event);
    void Begin(Vector2 finger);
    void Extend(Vector2 finger);
    void SendPath();
    void RebuildArrow();
    void EndDrag();

    Ref<Object> _arrow;
    std::optional<Footing> _footing; // while the player draws
    std::vector<Vector3> _path;      // from the unit
};
COMPONENT(CmdDragPath);

void CmdDragPath::HandleSelectorOnSwipe(ui::Event& gesture, Selector::EventBroadcast& event)
{
    const Vector2 finger = Screen::ToScreen(gesture.place * ui::Stage::GetScale());
    if (gesture.phase == ui::Event::Phase::Begin) Begin(finger);
    // Begin leaves _footing empty when the swipe doesn't start at a fitting unit. The event is
    // then not skipped.
    if (!_footing) return;
    if (gesture.phase == ui::Event::Phase::End) {
        SendPath();
        return EndDrag();
    }
    if (gesture.phase == ui::Event::Phase::Move) Extend(finger);
    event.SkipEvent();
}

// Whoever lines up orders moves the map there: a way would replace them all.
void CmdDragPath::Begin(Vector2 finger)
{
    if (IsQueued()) return;
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const Ref<Actor> unit = active ? ActorManager::Instance()->TryGetActor(active->_id) : nullptr;
    if (!unit || !unit->IsTroop()) return;
    const Vector3 place = unit->TransformPosLogic();
    // Measured on the screen: a finger 99 pixels away takes hold of the unit, one at 100 doesn't.
    if (glm::distance(Vector2(TerrainCamera::Instance()->LogicPosToScreen(place)), finger) >= Grip) return;
    _path = {place};
    _footing.emplace(*unit);
}

// In whole steps towards the finger, as far as the ground allows.
void CmdDragPath::Extend(Vector2 finger)
{
    const Vector3 aim = TerrainCamera::Instance()->ScreenToFlatLayerPoint(finger, _path.back().y);
    float left = glm::distance(_path.back(), aim);
    // Shorter movements add nothing until the finger is more than one segment away. This also
    // keeps left above zero for the division below.
    if (left <= SEGMENT_LENGTH) return;
    const Vector3 step = (aim - _path.back()) * (SEGMENT_LENGTH / left);
    const size_t before = _path.size();
    // With 10 left, steps are taken at 10, 6 and 2: three points, the last one 2 beyond the
    // finger. A refused step ends the loop, and the points before it stay.
    for (; left > 0 && _path.size() <= MostSegments; left -= SEGMENT_LENGTH) {
        const Vector3 next = _path.back() + step;
        if (!_footing->CanStep(_path.back(), next, _path.size())) break;
        _path.push_back(next);
    }
    if (_path.size() > before) RebuildArrow();
}

void CmdDragPath::SendPath()
{
    MoveTo::Data move{.id = Selector::Instance()->ActiveSelection()->_id};
    // Starts at 1 because point 0 is where the unit stands. The height is dropped.
    for (size_t i = 1; i < _path.size(); i++)
        move.toList.push_back({_path[i].x, _path[i].z});
    if (move.toList.empty()) return;
    // The request is copied into the callback, as EndDrag empties _path right after this method.
    ConfirmClearQueue([move] {
        Send<MoveTo>(move);
        constexpr int32_t DragPath = 6;
        const Vector3 place = TerrainCamera::Instance()->ScreenToGroundPoint(Selector::Instance()->PickScreenPos());
        Monitor::SetCommandComfirmed(DragPath, 1, {place.x, place.z});
    });
}

void CmdDragPath::RebuildArrow()
{
    // The arrow is made with the first steps and reused until the drag ends. If its model can't be
    // loaded, the path is still drawn up and sent, only without an arrow.
    if (!_arrow) {
        const auto model = ResourceLoader::LoadFromKernelBundle<Prefab>("UI", "DragArrow.prefab");
        if (!model) return;
        _arrow = model->Make();
    }
    const Ref<DynamicLeader> leader = _arrow->GetBelow<DynamicLeader>(true);
    leader->_path = _path;
    leader->RebuildMesh();
}

void CmdDragPath::EndDrag()
{
    if (_arrow) _arrow->Destroy();
    _arrow = nullptr;
    _footing.reset();
    _path.clear();
}
