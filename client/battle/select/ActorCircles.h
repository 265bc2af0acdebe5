#pragma once

#include "engine/object/Object.h"

// For developers: how far the selected object shoots, sees and notices.
class ActorCircles : public engine::Component {
protected:
    void Start() override;

private:
    void DrawActorCircle();
};
