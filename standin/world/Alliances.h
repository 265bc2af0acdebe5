#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace standin {

struct Alliance {
    int64_t id;
    std::string name, badge;
    std::map<int64_t, int32_t> members; // their duties, by the constants of GangDuty
    int32_t money = 20000;
};

// Lobby and battles know the same ones.
class Alliances {
public:
    static constexpr int64_t First = int64_t{2} << 60; // as MapObjId tells alliances from roles

    // None when the role is in no alliance.
    Alliance* Of(int64_t role);
    Alliance* Find(int64_t id);
    Alliance* Find(const std::string& name);
    bool IsTaken(const std::string& name); // by players or by the computer
    Alliance& Found(const std::string& name, const std::string& badge);
    // Leaves the one before. The first member is the chief.
    void Join(int64_t role, Alliance& alliance);
    // An alliance that nobody is in ends.
    void Leave(int64_t role);
    std::map<int64_t, Alliance>& All() { return all; }

private:
    std::map<int64_t, Alliance> all;
    int64_t last = First;
};

}
