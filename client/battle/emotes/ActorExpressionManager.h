#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/client/effect.h"

namespace qv {
struct CombatExpression;
}
class Actor;

// Emotes that players show over their objects on the map. The settings can leave those of others out.
class ActorExpressionManager : public Component {
protected:
    void OnCreate() override;

private:
    void OnSysExpressionRep(const SysExpressionRep::Data& emote);
    static Routine Show(Ref<Actor> actor, const CombatExpression& emote);
};
