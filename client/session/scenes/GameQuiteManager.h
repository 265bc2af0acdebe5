#pragma once

#include "engine/object/Component.h"

class PanelConsumeDialog;

// The device's back key closes the topmost window, and asks whether to quit when there is none.
class GameQuiteManager : public engine::Component {
protected:
    void OnCreate() override;

private:
    void OnBackKey();

    engine::Ref<PanelConsumeDialog> _question; // while the client loads, it is no window yet
};
