#pragma once

#include "client/session/guide/GuidePointer.h"

// A hand on the next button of a mission's guide. Every tap is for what lies there.
class PanelGuide : public GuidePointer {
public:
    void OnHandClick(ui::Event& event);

    // Told when the player taps it, before it is clicked, or when it has gone.
    void SetData(Ref<ui::Node> target, std::function<void()> callback);

    void Update() override;

protected:
    void OnDestroy() override;

private:
    Ref<ui::Node> _target;
    std::function<void()> _callback;
};
