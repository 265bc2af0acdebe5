/*
 * Makes a wreck explode at once, or after a fall when _crashDown is set. Start notes the height
 * and the axis for Fall, which moves the wreck in each frame until it is near the ground. The zoom
 * layer rescales it only when it is not falling, as Fall sets the scale itself.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/view/ChipManager.h"
#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/model/Renderer.h"
#include "engine/object/Tween.h"

namespace {

// What is left of a unit: it explodes, an aircraft once it has come down.
class Corpse : public Component {
public:
    bool _crashDown = false;
    std::shared_ptr<Prefab> _groundExplo;

    void Update() override
    {
        if (_crashDown) Fall(Clock::FrameTime());
    }

protected:
    void Start() override
    {
        if (TerrainCamera::Instance()) TerrainCamera::Instance()->OnLayerChange.Add(this, &Corpse::OnLayerChange);
        _startY = Owner().Position().y;
        // Taken once: the roll changes the object's own right side from frame to frame.
        _axis = Owner().Right();
        if (!_crashDown) ShowExplore();
    }

private:
    static constexpr float PivotHeight = -50, DegreesASecond = 20, RollASecond = 180;

    // On a wide curve, rolling over and over, and smaller on the way.
    void Fall(float seconds)
    {
        const Vector3 place = Owner().Position(), below = Owner().Parent()->Position();
        const Vector3 pivot(below.x, PivotHeight, below.z);
        const Quaternion turn = glm::angleAxis(glm::radians(DegreesASecond * seconds), _axis);
        // The distance to the pivot stays the same. From 30 straight above the parent it is 80,
        // and height 1 comes after about 50 degrees, or two and a half seconds.
        Owner().SetPosition(pivot + turn * (place - pivot));
        Owner().SetRotation(turn * Owner().Rotation() * FromEuler({0, 0, RollASecond * seconds}));
        const float height = Owner().Position().y;
        // Full size at the start, 0.75 at half the height, and little more than 0.5 near the
        // ground.
        if (height >= 1) return Owner().SetLocalScale(Vector3(height / _startY / 2 + 0.5f));
        _crashDown = false;
        // Comes before ShowExplore, so that the explosion's own renderers are not switched off
        // with the wreck's.
        for (const auto& renderer : Owner().GetAllBelow<Renderer>(true))
            renderer->enabled = false;
        Owner().SetLocalScale(Vector3(1));
        ShowExplore();
    }

    void ShowExplore()
    {
        if (_groundExplo) _groundExplo->Make(&Owner())->SetRotation(NoRotation);
    }

    void OnLayerChange(int32_t, int32_t)
    {
        if (_crashDown) return;
        Tween::Run(&Owner(), "scale", Owner().LocalScale(), ChipManager::ModelScale(), 0.5f,
                   [this](Vector3 scale) { Owner().SetLocalScale(scale); });
    }

    Vector3 _axis{1, 0, 0};
    float _startY = 1;
};

COMPONENT(Corpse, _crashDown, _groundExplo);

}
