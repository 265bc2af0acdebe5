#pragma once

#include "client/session/guide/GuidePointer.h"

// A hand on the next button of a mission's guide. Only that button can be tapped.
class PanelGuide : public GuidePointer {
public:
    void OnHandClick(ui::Event& event);

    // Told whether the player has tapped it; false when it has gone.
    void SetData(Ref<ui::Node> target, std::function<void(bool)> callback);

    void Update() override;

protected:
    void OnDestroy() override;

private:
    Ref<ui::Node> _target;
    std::function<void(bool)> _callback;
};
