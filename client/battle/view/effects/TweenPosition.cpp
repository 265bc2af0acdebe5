#include "client/names.h"
#include "engine/object/Object.h"
#include "engine/object/Tween.h"

namespace {

// Rises or sinks to a height each time when it is shown.
class TweenPosition : public Component {
public:
    Vector3 _to{0}; // only the height counts
    float _time = 1;
    Ease _easeType = Ease::Linear;
    // It goes when it is there.
    bool _isOnce = false;

protected:
    void OnEnable() override
    {
        Tween::Run(&Owner(), "height", Owner().Position().y, _to.y, _time,
                   [this](float height) {
                       const Vector3 place = Owner().Position();
                       Owner().SetPosition({place.x, height, place.z});
                   })
            .SetEase(_easeType)
            .OnEnd([this] {
                if (_isOnce) Owner().Destroy();
            });
    }
};

COMPONENT(TweenPosition, _to, _time, _easeType, _isOnce);

}
