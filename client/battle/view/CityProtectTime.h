#pragma once

#include "client/names.h"
#include "engine/object/Component.h"

#include <cstdint>

// Counts down on the text of its model how long a city is still protected.
class CityProtectTime : public Component {
public:
    // Seconds that were left when the server told so, by our clock: an old message changes nothing.
    void ResetTime(int64_t t, double lastUpdateTime);

private:
    void SetTimeText();

    double _end = 0, _lastUpdateTime = -1;
    Timer _next;
};
