#pragma once

// How many volleys may be shown: in a crowded view most are left out.
class PresenterPerfomanceHelper {
public:
    // Counts the volley when it may begin.
    static bool CanShoot();
};
