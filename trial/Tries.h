#pragma once

#include "trial/Road.h"
#include "trial/Watch.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

// Plays a road in a process of its own. Before a step in which something is to be tried the process is copied: the copy
// plays that step, tells what a player shouldn't meet then, and ends.
class Tries {
public:
    struct Place {
        std::filesystem::path content, data;
        int report = -1; // a file for all that is found out, a line each
        int turns[2]{};  // a pipe with a byte for each copy that may play at once
    };
    // Without any it tells what can be tried.
    Tries(const Place& place, std::string name, std::vector<Try> tries);

    void Play();

private:
    // False ends the road there.
    bool OnStep(const std::string& line);
    // True in the copy that plays on.
    bool StartCopy(const Try& what);
    void Tell(Try what) const;

    const Place place;
    const std::string name;
    const std::vector<Try> tries;
    int number = 0, copies = 0;
    std::string step, deed;
    std::unique_ptr<Road> road;
    // Of a copy.
    std::unique_ptr<Watch> watch;
    Try what;
};
