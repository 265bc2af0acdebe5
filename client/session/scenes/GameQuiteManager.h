#pragma once

#include "engine/object/Component.h"

class PanelConsumeDialog;

// The device's back key closes the topmost window. Where there is none it presses the "Cancel", the "go on" or the
// cross that stands on the screen, and asks whether to quit when there is none either.
class GameQuiteManager : public engine::Component {
protected:
    void OnCreate() override;

private:
    void OnBackKey();

    engine::Ref<PanelConsumeDialog> _question; // while the client loads, it is no window yet
};
