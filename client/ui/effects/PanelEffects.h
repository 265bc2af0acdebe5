#pragma once

#include "client/names.h"
#include "engine/object/Object.h"
#include "engine/space/Camera.h"
#include "toolkit/stage/Node.h"

// Effects of the engine on panels. They lie over all panels, in units of the stage, and go with the node that they are
// made for. While another window is above that one, they don't show.
class PanelEffects : public Component {
public:
    // What is made below it stands at the node's upper left corner; x is to the right, and y upwards.
    static Object& PlaceOn(Ref<ui::Node> node);
    static void Show(Object& effect);

    void LateUpdate() override;

private:
    static void Draw();

    Ref<ui::Node> _node;
};

namespace GameUtils {

// An effect of the bundle of panels, in place of the last one that was played there. Without it nothing changes.
void PlayParticleEffect(Ref<ui::Node> holder, const std::string& effectName);

}
