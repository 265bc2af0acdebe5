#pragma once

#include "client/names.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

namespace qv {
struct Battlefield;
}

// The picture of a battlefield's areas, of which the player taps one. It stands on the picture itself, whose controller
// "select" shows the chosen area.
class PanelSelectMapArea : public Component {
public:
    using Select = std::function<void(int32_t area)>;
    static void Show(ui::Loader& place, const qv::Battlefield& battlefield, int32_t area, Select select);

protected:
    void OnCreate() override;

private:
    void SetData(int32_t area, Select select);
    void OnClick(ui::Event& event);
    // 0 where there is none.
    int32_t AreaAt(Vector2 stagePlace) const;

    Ref<ui::Container> _picture;
    Select _select;
};
