/*
 * Plays one road with pictures, or tries faults on many roads and prints what went wrong. TryAll
 * calls Play up to twice: the first pass gathers the requests and deeds of the roads, Choose picks
 * from them, and the second pass replays the roads concerned with their tries. The processes share
 * the report and the pipe of turns, so both must be open before the first fork. The exit status is
 * 0 when nothing failed, 1 for findings, and 2 for a wrong call or a failed setup.
 */
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "tools/folders/Folders.h"
#include "trial/Tries.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <set>
#include <sstream>
#include <thread>
#include <tuple>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

static constexpr const char* Usage = R"(trial play CONTENT ROAD PICTURES
trial try CONTENT [ROAD [STEP REQUEST FAULT]]
    See .ci/road and .ci/trial.
)";

// With its pictures. Tells each step.
static int PlayRoad(const std::filesystem::path& content, const std::string& name,
                    const std::filesystem::path& pictures)
{
    std::string folder = std::filesystem::temp_directory_path() / "road-XXXXXX";
    const std::filesystem::path data = mkdtemp(folder.data());
    bool hasFailed = true;
    {
        // The road has to be gone before its folder is removed, hence the block.
        Road road(content, data, name, pictures);
        while (!Device::IsQuitting())
            road.PassFrame();
        hasFailed = road.GetSteps().HasFailed();
    }
    std::filesystem::remove_all(data);
    return hasFailed;
}

// Those of a single player without a window: there is one client in a process.
static std::vector<std::string> FindRoads()
{
    std::vector<std::string> roads;
    for (const auto& entry : std::filesystem::directory_iterator(InSource(".ci/roads"))) {
        const std::string text = Files::Read(entry.path()).value_or("");
        const bool isOnLines = text.find("\n# Screen:") != text.npos || text.find("\n# With:") != text.npos;
        if (text.starts_with("# Start:") && !isOnLines) roads.push_back(entry.path().stem());
    }
    std::ranges::sort(roads);
    return roads;
}

// Each in a process of its own, as many at once as there are processors. Gives all that they have found out.
static std::vector<Try> Play(const Tries::Place& place, const std::vector<std::string>& roads,
                             const std::vector<Try>& tries)
{
    std::vector<Try> found;
    std::map<pid_t, std::string> running;
    const auto await = [&] {
        int status = 0;
        const pid_t ended = wait(&status);
        if (status != 0) found.push_back({.road = running[ended], .found = "the road crashed or took too long"});
        running.erase(ended);
    };
    for (const std::string& road : roads) {
        std::vector<Try> own;
        std::ranges::copy_if(tries, std::back_inserter(own), [&](const Try& each) { return each.road == road; });
        // Without tries of its own the road would gather once more what can be tried.
        if (own.empty() && !tries.empty()) continue;
        if (running.size() >= std::thread::hardware_concurrency()) await();
        const pid_t player = fork();
        // Play ends the child by _exit, so only the parent goes on in this loop.
        if (player == 0) Tries(place, road, own).Play();
        running[player] = road;
    }
    while (!running.empty())
        await();
    const std::filesystem::path report = place.data / "report";
    std::istringstream lines(Files::Read(report).value_or(""));
    for (std::string line; std::getline(lines, line);)
        found.push_back(Try::Read(line));
    // Emptied for the next pass. The descriptor was opened to append, so writing goes on from the
    // new end.
    std::filesystem::resize_file(report, 0);
    // Processes report in any order. Sorted by number, the deeds of a road follow each other
    // again, on which the way in Choose rests.
    std::ranges::sort(found, {},
                      [](const Try& each) { return std::tie(each.road, each.number, each.request, each.fault); });
    return found;
}

// Whose server has no word for a refusal.
static bool IsForChat(const Try& each)
{
    return each.request.starts_with("Service");
}

// Each kind of request where it comes first, and a minute after each deed, but where another road came by the same way;
// or what is named.
static std::vector<Try> Choose(const std::vector<Try>& passed, const std::vector<std::string>& named)
{
    std::set<std::string> known;
    std::vector<Try> tries;
    const auto add = [&](Try each, const char* fault) {
        each.fault = fault;
        if (named.size() < 2 || (each.step == named[1] && each.request == named[2] && each.fault == named[3]))
            tries.push_back(each);
    };
    std::string way; // the last deed and this one
    for (const Try& each : passed) {
        // Keeps two deeds: "A\nB" and the step C give "B\nC". The first time rfind gives npos, and
        // npos + 1 is 0, so the empty way is taken whole.
        if (each.request.empty()) way = way.substr(way.rfind('\n') + 1) + '\n' + each.step;
        const bool isNew = known.insert(each.request.empty() ? way : each.request).second;
        // A named try may not be the first of its kind, so repeats are kept then and add picks
        // among them.
        if (!isNew && named.size() < 2) continue;
        if (each.fault == Try::Idle) {
            add(each, Try::Idle);
            continue;
        }
        add(each, Try::Lost);
        if (!IsForChat(each)) add(each, Try::Refused);
    }
    return tries;
}

static void Print(const Try& each)
{
    std::string text = each.found;
    // One character becomes five, so 5 leads past them: in "a\nb" from 1 to 6, where the b is now.
    for (size_t at = 0; (at = text.find('\n', at)) != text.npos; at += 5)
        text.replace(at, 1, "\n    ");
    // Road, step, request and fault stand in the order in which the command line takes them, so a
    // finding can be tried again alone.
    std::printf("%s \"%s\" \"%s\" %s\n    %s\n", each.road.c_str(), each.step.c_str(), each.request.c_str(),
                each.fault.c_str(), text.c_str());
}

static int TryAll(const std::filesystem::path& content, const std::vector<std::string>& named)
{
    std::string folder = std::filesystem::temp_directory_path() / "trial-XXXXXX";
    Tries::Place place{.content = content, .data = mkdtemp(folder.data())};
    place.report = open((place.data / "report").c_str(), O_CREAT | O_APPEND | O_WRONLY, 0600);
    if (pipe(place.turns) != 0) return 2;
    // A byte for each processor: so many copies may play at once, over all roads together.
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); i++)
        if (write(place.turns[1], "", 1) != 1) return 2;

    std::vector<Try> results = Play(place, named.empty() ? FindRoads() : std::vector{named[0]}, {});
    // Entries without a finding move to the front and keep their order, which Choose needs; broken
    // begins at the first one with a finding.
    const auto broken = std::ranges::stable_partition(results, [](const Try& each) { return each.found.empty(); });
    const std::vector<Try> tries = Choose({results.begin(), broken.begin()}, named);
    results.erase(results.begin(), broken.begin());
    std::set<std::string> roads;
    for (const Try& each : tries)
        roads.insert(each.road);
    // A road that breaks off has been told of.
    if (!tries.empty())
        std::ranges::copy_if(Play(place, {roads.begin(), roads.end()}, tries), std::back_inserter(results),
                             [](const Try& each) { return !each.fault.empty(); });
    const auto failed = std::ranges::count_if(results, [](const Try& each) { return !each.found.empty(); });
    for (const Try& each : results)
        if (!each.found.empty()) Print(each);
    // With 1 broken road and 40 tries, 3 of them with findings, this prints 37 passed, 4 failed.
    std::printf("%zu passed, %zu failed\n", results.size() - static_cast<size_t>(failed), static_cast<size_t>(failed));
    std::filesystem::remove_all(place.data);
    return failed > 0;
}

int main(int count, char** arguments)
{
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (words.size() == 4 && words[0] == "play")
        return PlayRoad(std::filesystem::absolute(words[1]), words[2], words[3]);
    // Step, request and fault come all together or not at all, so Choose may read named[3] as soon
    // as there are two words.
    if ((words.size() == 2 || words.size() == 3 || words.size() == 6) && words[0] == "try")
        return TryAll(std::filesystem::absolute(words[1]), {words.begin() + 2, words.end()});
    std::fputs(Usage, stderr);
    return 2;
}
