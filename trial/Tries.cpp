/*
 * Runs a road frame by frame and splits off processes on its way. Without tries, the requests and
 * deeds that come up go into the report. With them, OnStep has StartCopy split off a copy at each
 * step whose number matches, and the copy goes on in the same loop of Play, but with a watch set,
 * which is what tells it from the road itself. Both the road and its copies leave by _exit.
 */
#include "trial/Tries.h"

#include "config/tables/Lists.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"
#include "protocol/codec/Registry.h"
#include "trial/Copy.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>

#include <sys/wait.h>
#include <unistd.h>

static constexpr unsigned LongestRoad = 600, LongestCopy = 120; // seconds of the real clock

Tries::Tries(const Place& place, std::string name, std::vector<Try> tries)
    : place(place), name(std::move(name)), tries(std::move(tries))
{
}

static std::string EndOf(const std::string& log)
{
    constexpr size_t Lines = 12;
    // The log is this process's own output, part of which may still be in a buffer.
    std::fflush(nullptr);
    const std::vector<std::string> lines = config::Split(Files::Read(log).value_or(""), '\n');
    // The smaller count is taken away, so that a short log doesn't wrap below zero: 30 lines start
    // at 18, 5 lines at 0.
    std::string end;
    for (size_t i = lines.size() - std::min(lines.size(), Lines); i < lines.size(); i++)
        end += "\n" + lines[i];
    return end;
}

void Tries::Play()
{
    alarm(LongestRoad);
    const std::string log = place.data / (name + ".log");
    if (!std::freopen(log.c_str(), "w", stdout)) std::perror("log");
    dup2(STDOUT_FILENO, STDERR_FILENO);

    std::filesystem::remove_all(place.data / name);
    road = std::make_unique<Road>(place.content, place.data / name, name);
    road->GetSteps().onStep = [this](const std::string& line) { return OnStep(line); };
    if (tries.empty())
        road->GetWire().onRequest = [this](int32_t request) {
            const auto* item = qvio::ProtocolConfig::Find(request);
            if (item) Tell({.step = step, .request = item->_name});
        };
    // A copy goes on after its road has ended, until its watch is over.
    while (watch || !Device::IsQuitting()) {
        road->PassFrame();
        if (!watch) continue;
        watch->Look();
        if (!watch->IsOver()) continue;
        what.found = watch->Judge();
        Tell(what);
        _exit(0);
    }
    if (road->GetSteps().HasFailed()) Tell({.step = step, .found = "the road ends here:" + EndOf(log)});
    while (wait(nullptr) > 0) {
    }
    // Play must not return: the caller's loop would go on in this child and start the other roads.
    _exit(0);
}

bool Tries::OnStep(const std::string& line)
{
    if (watch) return false;
    number++;
    // By now all has come that the last deed has brought.
    const bool isDeed = Steps::IsDeed(line);
    // The number is already that of the new deed: after a deed at step 3 and the next at 7, the
    // line names the first but has 7, so that the copy starts when the first has run its course.
    if (isDeed && tries.empty() && !deed.empty()) Tell({.step = deed, .fault = Try::Idle});
    if (isDeed) deed = line;
    step = line;
    // An idle copy ends the road before this step; with the other faults it still plays it.
    for (const Try& each : tries)
        if (each.number == number && StartCopy(each)) return each.fault != Try::Idle;
    return true;
}

bool Tries::StartCopy(const Try& each)
{
    char turn = 0;
    if (read(place.turns[0], &turn, 1) != 1) return false;
    // One of its own: what a copy removes, another may be about to read.
    const auto folder = place.data / fmt::format("{}-{}", name, ++copies);
    Preferences::Save();
    Secrets::Save();
    constexpr auto Links = std::filesystem::copy_options::create_hard_links;
    std::filesystem::copy(Files::DataFolder(), folder, std::filesystem::copy_options::recursive | Links);
    // The road itself goes on at once with its next try or step.
    if (CopyProcess() != 0) return false;
    // This one waits for the copy, which may crash.
    const pid_t player = CopyProcess();
    if (player == 0) {
        Files::SetDataFolder(folder);
        alarm(LongestCopy);
        what = each;
        watch = std::make_unique<Watch>(each, road->GetWire());
        return true;
    }
    int status = 0;
    waitpid(player, &status, 0);
    if (status != 0) {
        Try crashed = each;
        crashed.found = "the client has crashed or hangs";
        Tell(crashed);
    }
    std::filesystem::remove_all(folder);
    _exit(write(place.turns[1], "", 1) != 1);
}

void Tries::Tell(Try about) const
{
    about.road = name;
    about.number = about.number ? about.number : number;
    const std::string line = about.Write();
    if (write(place.report, line.data(), line.size()) < 0) std::perror("report");
}
