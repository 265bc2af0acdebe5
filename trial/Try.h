#pragma once

#include <string>

// One thing that is tried on a road: a request is "lost" or "refused" once, or all stand "idle" for a minute.
struct Try {
    static constexpr const char* Lost = "lost";
    static constexpr const char* Refused = "refused";
    static constexpr const char* Idle = "idle";

    std::string road;
    int number = 0; // of the step before which the road is copied
    std::string step, request, fault;
    std::string found{}; // what is wrong then, a line each; nothing is best

    // In one line.
    std::string Write() const;
    static Try Read(const std::string& line);
};
