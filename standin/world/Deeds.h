#pragma once

#include "config/MissionTargetType.h"

#include <cstdint>
#include <map>
#include <tuple>

namespace standin {

using DeedKind = qv::MissionTargetType;

struct Deed {
    DeedKind kind;
    int32_t what = 0, times = 1;
};

// What a row of a table asks for: most kinds say of what and how often, some only how often.
struct Goal {
    DeedKind kind;
    int32_t what, number;

    int32_t What() const { return number == 0 ? 0 : what; }
    int32_t Times() const
    {
        // A building names its level.
        return number == 0 ? what : kind == DeedKind::BuildingLevelUp ? 1 : number;
    }
};

// How often something was done, on which battlefield, and with what: a weapon, goods ...
class Tally {
public:
    void Add(int32_t battlefield, DeedKind kind, int32_t what, int32_t times)
    {
        counts[{battlefield, kind, what}] += times;
    }
    // With 0 for all battlefields, or with whatever it was.
    int32_t Of(DeedKind kind, int32_t what = 0, int32_t battlefield = 0) const
    {
        int32_t all = 0;
        for (const auto& [deed, times] : counts) {
            const auto& [where, how, with] = deed;
            const bool isMeant =
                how == kind && (what == 0 || what == with) && (battlefield == 0 || battlefield == where);
            if (isMeant) all += times;
        }
        return all;
    }

    bool IsEmpty() const { return counts.empty(); }

private:
    std::map<std::tuple<int32_t, DeedKind, int32_t>, int32_t> counts;
};

// What a role has done: role.Kept<Deeds>(). Missions, tasks, merits, achievements and the profile all count with it.
struct Deeds {
    Tally past; // before this game began
    Tally now;  // since then

    void Count(DeedKind kind, int32_t what = 0, int32_t times = 1, int32_t battlefield = 0)
    {
        now.Add(battlefield, kind, what, times);
        Today().Add(battlefield, kind, what, times);
    }
    int32_t Ever(DeedKind kind, int32_t what = 0) const { return past.Of(kind, what) + now.Of(kind, what); }
    Tally& Today();
    // Has played before this game began, as the start of that name says.
    bool IsVeteran() const { return !past.IsEmpty(); }

private:
    Tally today;
    int64_t day = 0;
};

}
