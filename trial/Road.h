#pragma once

#include "trial/Seen.h"
#include "trial/Wire.h"

#include <filesystem>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

// The fault of what nobody asks for.
constexpr const char* Unheard = "unheard";

// One thing that goes wrong in one step of a road.
struct Case {
    std::string road;
    int number = 0;                   // of the step
    std::string step, request, fault; // the fault as it is named: "lost"
    std::string found{};              // what is wrong then, a line each; nothing is best

    std::string Write() const;
    static Case Read(const std::string& line);
};

// A road of .ci/roads, played by the real client against the stand-in servers in this process, on a clock of its own.
// Before a step in which something is to go wrong the process is copied, and the copy plays on with that fault.
class Road {
public:
    struct Place {
        std::filesystem::path content, data;
        int report = -1; // a file for all that is found out, a line each
        int turns[2]{};  // a pipe with a byte for each copy that may play at once
    };
    // Without cases it tells which step asks for what.
    Road(const Place& place, std::string name, std::vector<Case> cases);

    void Play();

private:
    void Start();
    bool OnStep(const std::string& line);
    // Ends the process, but for the copies that it makes: they play on.
    void Judge(std::span<Case> together);
    // What the player sees some time after the next step; nothing in the copy that plays it.
    std::optional<Seen> PlayCopy(Fault fault, std::set<std::string> usuallyTold);
    // The player closes what tells him something, and agrees to what he is asked only because of the fault.
    void ReadBoxes(bool hasTime);
    void EndCopy();
    void Tell(Case about) const;

    const Place place;
    const std::string name;
    std::vector<Case> cases;
    int number = 0;
    std::string step;
    Seen road; // all so far
    Wire wire;

    // Of a copy.
    int answer = -1; // where it tells what it has seen
    double began = 0;
    bool isFaulty = false;
    bool isAskedAnew = false; // all that is shown, as the client does it after silence: no fault if that changes it
    int32_t tapped = 0;       // a request whose button is tapped again while its answer is under way
    double tapAgainAt = 0;
    std::set<std::string> known, told;
    std::optional<Seen> earlier;
};
