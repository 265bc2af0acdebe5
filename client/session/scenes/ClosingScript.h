#pragma once

#include "engine/object/Component.h"

// When the client ends, it leaves the screen's settings behind in ScreenSelectorPrefs.txt.
class ClosingScript : public engine::Component {
protected:
    void OnCreate() override;

private:
    void Quit();
};
