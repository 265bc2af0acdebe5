#pragma once

#include "client/names.h"
#include "toolkit/stage/Container.h"

#include <functional>
#include <string>

namespace qv {
struct Battlefield;
}

// The picture of a battlefield's areas, of which the player taps one. It stands on the picture itself, whose controller
// "select" shows the chosen area.
//
//     Map->SetUrl(PanelSelectMapArea::UrlOf(battlefield));
//     Map->GetComponent()->Owner().Add<PanelSelectMapArea>()->SetData(area, [this](int32_t chosen) { ... });
class PanelSelectMapArea : public Component {
public:
    static std::string UrlOf(const qv::Battlefield& battlefield);

    void SetData(int32_t area, std::function<void(int32_t area)> select);

protected:
    void OnCreate() override;

private:
    void OnClick(ui::Event& event);
    // 0 where there is none.
    int32_t AreaAt(Vector2 stagePlace) const;

    Ref<ui::Container> _picture;
    std::function<void(int32_t area)> _select;
};
