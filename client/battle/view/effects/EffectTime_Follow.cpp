#include "client/names.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"

namespace {

// Several effects, one after the other.
class EffectTime_Follow : public Component {
public:
    // Whether they go along with the objects at which they begin.
    bool followTheTarget = false;
    std::vector<std::shared_ptr<Prefab>> effect;
    // Seconds after the one before.
    std::vector<float> effectTime;
    std::vector<Ref<Object>> effectPosition;
    // None for their own size.
    std::vector<float> scale;

protected:
    void Start() override { StartRoutine(Play()); }

private:
    Routine Play()
    {
        for (size_t i = 0; i < std::min({effect.size(), effectTime.size(), effectPosition.size()}); i++) {
            if (effectTime[i] > 0) co_await Seconds(effectTime[i]);
            const Ref<Object> place = effectPosition[i];
            if (!effect[i] || !place) continue;
            const Ref<Object> made = effect[i]->Make(followTheTarget ? place : Ref<Object>());
            made->SetPosition(place->Position());
            made->SetRotation(place->Rotation());
            if (i < scale.size()) made->SetLocalScale(Vector3(scale[i]));
        }
    }
};

COMPONENT(EffectTime_Follow, followTheTarget, effect, effectTime, effectPosition, scale);

}
