#pragma once

#include "client/session/guide/GuidePointer.h"

// A hand on the next button of a mission's guide.
class PanelGuide : public GuidePointer {
public:
    enum class End {
        Tapped,
        Gone, // the button
        Left, // by a tap beside it
    };

    void OnHandClick(ui::Event& event);

    void SetData(Ref<ui::Node> target, std::function<void(End)> callback);

    void Update() override;

protected:
    void OnDestroy() override;

private:
    Ref<ui::Node> _target;
    std::function<void(End)> _callback;
};
