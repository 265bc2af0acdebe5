#include "config/tables/Lists.h"
#include "engine/files/Files.h"
#include "tools/folders/Folders.h"
#include "trial/Road.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>
#include <sstream>
#include <thread>
#include <tuple>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

// Those of a single player: there is one client in a process.
static std::vector<std::string> FindRoads()
{
    std::vector<std::string> roads;
    for (const auto& entry : std::filesystem::directory_iterator(InSource(".ci/roads"))) {
        const std::string text = engine::Files::Read(entry.path()).value_or("");
        const bool needsWindow = text.find("\nrun ") != text.npos, needsOthers = text.find("\n# With:") != text.npos;
        if (text.starts_with("# Start:") && !needsWindow && !needsOthers) roads.push_back(entry.path().stem());
    }
    std::ranges::sort(roads);
    return roads;
}

// Each in a process of its own, as many at once as there are processors. Gives all that they have found out.
static std::vector<Case> Play(const Road::Place& place, const std::vector<std::string>& roads,
                              const std::vector<Case>& cases)
{
    std::vector<Case> found;
    std::map<pid_t, std::string> running;
    const auto await = [&] {
        int status = 0;
        const pid_t ended = wait(&status);
        if (status != 0) found.push_back({.road = running[ended], .found = "\v    the road crashed or took too long"});
        running.erase(ended);
    };
    for (const std::string& road : roads) {
        std::vector<Case> own;
        std::ranges::copy_if(cases, std::back_inserter(own), [&](const Case& each) { return each.road == road; });
        if (own.empty() && !cases.empty()) continue;
        if (running.size() >= std::thread::hardware_concurrency()) await();
        const pid_t player = fork();
        if (player == 0) {
            Road(place, road, own).Play();
            _exit(0);
        }
        running[player] = road;
    }
    while (!running.empty())
        await();
    const std::filesystem::path report = place.data / "report";
    std::istringstream lines(engine::Files::Read(report).value_or(""));
    for (std::string line; std::getline(lines, line);)
        found.push_back(Case::Read(line));
    std::filesystem::resize_file(report, 0);
    std::ranges::sort(found, {},
                      [](const Case& each) { return std::tie(each.road, each.number, each.request, each.fault); });
    return found;
}

// What goes wrong is tried once more: on a busy machine a copy can take too long. A road that has ended is played anew
// with all its cases.
static std::vector<Case> PlayTwice(const Road::Place& place, const std::vector<std::string>& roads,
                                   const std::vector<Case>& cases)
{
    std::vector<Case> results = Play(place, roads, cases);
    std::set<std::string> ended, wrong;
    for (const Case& each : results)
        if (!each.found.empty()) (each.request.empty() ? ended : wrong).insert(each.road);
    std::vector<Case> again;
    std::ranges::copy_if(cases, std::back_inserter(again), [&](const Case& each) { return ended.contains(each.road); });
    std::erase_if(results, [&](Case& each) {
        if (ended.contains(each.road)) return true;
        if (each.found.empty()) return false;
        each.found.clear();
        again.push_back(each);
        return true;
    });
    ended.merge(wrong);
    if (!ended.empty())
        std::ranges::move(Play(place, {ended.begin(), ended.end()}, again), std::back_inserter(results));
    return results;
}

static bool IsRight(const std::string& request, const std::string& fault)
{
    static const std::string known = engine::Files::Read(InSource("trial/right.txt")).value_or("");
    std::istringstream lines(known);
    for (std::string line, first, second; std::getline(lines, line);)
        if (std::istringstream(line) >> first >> second && first == request && second == fault) return true;
    return false;
}

// Each kind of message where it comes first, or what is named. Only a tap can be done twice.
static std::vector<Case> Choose(const std::vector<Case>& passed, const std::vector<std::string>& named)
{
    const char* chosen = std::getenv("FAULTS");
    const std::string faults = named.size() > 1 ? named[3] : chosen ? chosen : "lost refused";
    std::set<std::pair<std::string, std::string>> known;
    std::vector<Case> cases;
    for (Case each : passed) {
        if (named.size() > 1 && (each.step != named[1] || each.request != named[2])) continue;
        const bool isTap = each.step.starts_with("click") || each.step.starts_with("press");
        const bool isRequest = each.fault.empty();
        std::istringstream words(faults);
        while (words >> each.fault)
            if (isRequest == (each.fault != Unheard) && (isTap || each.fault != "twice") &&
                (named.size() > 1 || !IsRight(each.request, each.fault)) &&
                known.emplace(each.request, each.fault).second)
                cases.push_back(each);
    }
    return cases;
}

static void Print(const Case& each)
{
    std::string text = each.found;
    std::ranges::replace(text, '\v', '\n');
    std::printf("%s \"%s\" %s %s%s\n", each.road.c_str(), each.step.c_str(), each.request.c_str(), each.fault.c_str(),
                text.c_str());
}

// trial CONTENT [ROAD [STEP REQUEST FAULT]]: see .ci/trial.
int main(int count, char** arguments)
{
    if (count != 2 && count != 3 && count != 6) return 2;
    const std::vector<std::string> named(arguments + 2, arguments + count);
    std::string folder = std::filesystem::temp_directory_path() / "trial-XXXXXX";
    Road::Place place{.content = std::filesystem::absolute(arguments[1]), .data = mkdtemp(folder.data())};
    place.report = open((place.data / "report").c_str(), O_CREAT | O_APPEND | O_WRONLY, 0600);
    if (pipe(place.turns) != 0) return 2;
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); i++)
        if (write(place.turns[1], "", 1) != 1) return 2;

    const std::vector<std::string> roads = named.empty() ? FindRoads() : std::vector{named[0]};
    std::vector<Case> asked = PlayTwice(place, roads, {});
    const auto broken = std::ranges::stable_partition(asked, [](const Case& each) { return each.found.empty(); });
    const std::vector<Case> ends(broken.begin(), broken.end());
    asked.erase(broken.begin(), broken.end());
    const std::vector<Case> cases = Choose(asked, named);
    std::vector<Case> results = cases.empty() ? cases : PlayTwice(place, roads, cases);
    const auto hasEnded = [&](const std::string& road) {
        return std::ranges::any_of(results,
                                   [&](const Case& each) { return each.road == road && each.request.empty(); });
    };
    for (const Case& each : ends)
        if (!hasEnded(each.road)) results.push_back(each);
    size_t failed = 0;
    for (const Case& each : results) {
        if (each.found.empty()) continue;
        failed++;
        Print(each);
    }
    std::printf("%zu passed, %zu failed\n", results.size() - failed, failed);
    std::filesystem::remove_all(place.data);
    return failed > 0;
}
