#pragma once

class Actor;

// How long a troop is still on its way.
class TravelTime {
public:
    // In seconds; 0 when it goes nowhere.
    static double Of(const Actor& actor);
};
