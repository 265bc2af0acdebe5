#pragma once

#include "client/battle/view/DynamicLeader.h"

#include <vector>

namespace qv {
struct FacilityBuildQueue;
}

// Shows where the selected engineers will build next: a flag on each place, and the ways there. That to the first place
// shows like any other way of a troop.
class PathArrows : public Component {
public:
    // None takes all of it away.
    void SetData(const FacilityBuildQueue* queue);

private:
    std::vector<Ref<DynamicLeader>> _ways;
    bool _hasFlags = false;
};
