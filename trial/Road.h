#pragma once

#include "app/Steps.h"
#include "standin/StandIn.h"
#include "standin/net/Wire.h"

#include <filesystem>
#include <string>

// A road of .ci/roads, played by the real client against the stand-in servers in this process, on a clock of its own.
class Road {
public:
    // `data` is for what the client keeps. Without a folder for pictures none are made.
    Road(const std::filesystem::path& content, const std::filesystem::path& data, const std::string& name,
         std::filesystem::path pictures = {});
    ~Road();

    void PassFrame(double seconds = 0.05);
    Steps& GetSteps() { return *steps; }
    standin::Wire& GetWire() { return wire; }

private:
    standin::Wire wire{0.05};
    const std::filesystem::path pictures;
    std::unique_ptr<standin::StandIn> servers;
    Ref<Steps> steps;
};
