#pragma once

#include <cstdint>
#include <string>

// What the actions of a push message need. It comes as JSON; a text that is none leaves the defaults.
struct PushParams {
    int64_t fromRoleId = 0;
    std::string fromRoleName;
    int64_t toGangId = 0; // the alliance that invites
    std::string toGangName;
    int64_t battleInstanceId = 0;
    int32_t battlePrototypeId = 0;    // the battlefield of a room
    int32_t personalRelationType = 0; // of ResponseRelation
    int64_t relationReqToken = 0;

    static PushParams Parse(const std::string& text);
};
