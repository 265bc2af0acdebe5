#pragma once

#include "client/names.h"
#include "engine/object/Object.h"
#include "protocol/messages/ls/nuclearcity.h"

// Shows where a nuclear missile comes down.
class NuclearStrike : public Component {
public:
    // A missile is on its way.
    static bool IsUnderWay();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnLogicNuclearBombAttackRes(const LogicNuclearBombAttackRes::Data& strike);
    Routine PlayNuclearEffect(Vector3 position, int32_t area);

    static Ref<NuclearStrike> _instance;
    double _impact = 0; // of the last one
};
