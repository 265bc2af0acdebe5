#include "trial/Road.h"

#include "app/Steps.h"
#include "client/core/CommonConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/scenes/Scenes.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/boxes/PanelErrMsgZone.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/panels/ShownData.h"
#include "config/tables/Lists.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/assets/Bundle.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"
#include "engine/maths/Random.h"
#include "protocol/codec/Registry.h"
#include "standin/StandIn.h"
#include "tools/folders/Folders.h"
#include "trial/Copy.h"

#include <fmt/format.h>

#include <cstdio>
#include <cstdlib>

#include <sys/wait.h>
#include <unistd.h>

static constexpr int64_t Morning = 1767254400000; // 1 January 2026, 8:00 UTC
static constexpr double FrameTime = 0.05;
// Seconds that a copy plays. What changes after the first of them moves by itself.
static constexpr double Length = 75, First = 13;
static constexpr unsigned LongestRoad = 500, LongestCopy = 120; // seconds of the real clock
static constexpr size_t MostTogether = 8;

static const char* const FaultNames[] = {"", "lost", "refused", "twice", Unheard};

Road::Road(const Place& place, std::string name, std::vector<Case> cases)
    : place(place), name(std::move(name)), cases(std::move(cases))
{
    wire.onMessage = [this](int32_t message, bool isRequest) {
        const auto* item = qvio::ProtocolConfig::Find(message);
        if (this->cases.empty() && item) Tell({.request = item->_name, .fault = isRequest ? "" : Unheard});
        // What is asked later follows from an answer: by then a second tap is a new one.
        if (message == tapped && Clock::RealNow() < began + 0.12) tapAgainAt = Clock::RealNow() + 0.5;
    };
}

// "# Start: chief"
static std::string WordOf(const std::string& road, const std::string& mark)
{
    const size_t place = road.find(mark);
    if (place == road.npos) return {};
    const size_t word = place + mark.size();
    return road.substr(word, road.find('\n', word) - word);
}

static std::string EndOf(const std::string& log)
{
    constexpr size_t Lines = 12;
    std::fflush(nullptr);
    const std::vector<std::string> lines = config::Split(Files::Read(log).value_or(""), '\n');
    std::string end;
    for (size_t i = lines.size() - std::min(lines.size(), Lines); i < lines.size(); i++)
        end += "\v    " + lines[i];
    return end;
}

void Road::Play()
{
    alarm(LongestRoad);
    const std::string log = place.data / (name + ".log"), file = InSource(".ci/roads/" + name + ".txt");
    if (!std::freopen(log.c_str(), "w", stdout)) std::perror("log");
    dup2(STDOUT_FILENO, STDERR_FILENO);
    const std::string text = Files::Read(file).value_or(""), language = WordOf(text, "# Language: ");
    setenv("LANG", language.empty() ? "en" : language.c_str(), 1);

    Clock::Take(Morning);
    const standin::Start start(InSource("standin/starts/" + WordOf(text, "# Start: ") + ".txt"));
    const standin::StandIn servers(place.content, start);
    std::filesystem::remove_all(place.data / name);
    Files::SetDataFolder(place.data / name);
    // Read now: copies share the folder with whoever plays on, and each goes by what it has in its memory.
    Preferences::Has({});
    Secrets::Get({});
    BuiltIn::Add(Bundle::Open(Files::Read(place.content / "builtin.zip").value_or(""), "builtin"));
    ResourceLoader::StreamFolder = place.content;
    CommonConfig::Use(BuiltIn::Get<TextAsset>("config")->bytes + "\ngateServerPath:" + servers.Gateway());
    Chance().seed(1);
    Scenes::Define();
    Scene::Load(Scenes::Start);

    const Ref<Object> player = Object::Make("Steps");
    Scene::Keep(*player);
    const Ref<Steps> steps = player->Add<Steps>();
    steps->onStep = [this](const std::string& line) { return OnStep(line); };
    steps->Play(file);
    while (answer >= 0 || !Device::IsQuitting()) {
        Clock::Pass(FrameTime);
        wire.Pass();
        steps->TakePicture();
        Loop::Frame();
        if (answer >= 0) EndCopy();
    }
    if (steps->HasFailed()) Tell({.found = "\v    the road ends here without any fault:" + EndOf(log)});
    while (wait(nullptr) > 0) {
    }
}

bool Road::OnStep(const std::string& line)
{
    if (answer >= 0) return false;
    number++;
    step = line;
    if (!cases.empty()) road.Add(Seen::Now());
    const auto now = std::ranges::stable_partition(cases, [&](const Case& each) { return each.number != number; });
    for (auto next = now.begin(); next != now.end();) {
        const auto end = next + std::min(now.end() - next, std::ptrdiff_t(MostTogether));
        char turn = 0;
        if (read(place.turns[0], &turn, 1) == 1 && CopyProcess() == 0) {
            Judge({next, end});
            return true;
        }
        next = end;
    }
    return true;
}

void Road::Judge(std::span<Case> together)
{
    const std::optional<Seen> usual = PlayCopy({}, {});
    if (!usual) return;
    for (Case& each : together) {
        const auto& all = qvio::ProtocolConfig::LoadPrococols();
        const auto request = std::ranges::find(all, each.request, &qvio::ProtocolItem::_name);
        const auto fault = static_cast<Fault::Kind>(std::ranges::find(FaultNames, each.fault) - FaultNames);
        const std::optional<Seen> seen = PlayCopy({fault, request->_id}, usual->told);
        if (!seen) return;
        for (const std::string& wrong :
             fault == Fault::Refused ? seen->FaultsAfterRefusal(*usual, road) : seen->FaultsAfterSilence(*usual))
            each.found += "\v    " + wrong;
        Tell(each);
    }
    _exit(write(place.turns[1], "", 1) != 1);
}

std::optional<Seen> Road::PlayCopy(Fault fault, std::set<std::string> usuallyTold)
{
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("there is no pipe");
    const pid_t copy = CopyProcess();
    close(ends[copy != 0]);
    if (copy == 0) {
        alarm(LongestCopy);
        answer = ends[1];
        began = Clock::RealNow();
        wire.fault = fault;
        isFaulty = fault.kind != Fault::None;
        if (fault.kind == Fault::Late) tapped = fault.message;
        isAskedAnew = fault.kind == Fault::None || fault.kind == Fault::Late;
        known = std::move(usuallyTold);
        return {};
    }
    std::string text;
    char bytes[4096];
    for (ssize_t size; (size = read(ends[0], bytes, sizeof bytes)) > 0;)
        text.append(bytes, static_cast<size_t>(size));
    close(ends[0]);
    int status = 0;
    waitpid(copy, &status, 0);
    return Seen::Read(status == 0 ? text : " Crash: the client has crashed or hangs\n");
}

void Road::ReadBoxes(bool hasTime)
{
    ui::Event tap;
    for (const Ref<PanelConsumeDialog>& box : Scene::GetAll<PanelConsumeDialog>()) {
        std::string text = box->ContentText->GetText();
        std::ranges::replace(text, '\n', ' '); // a copy tells of each in a line
        told.insert(text);
        const bool isQuestion = box->CancelBtn->IsShown();
        if (isQuestion ? isFaulty && !known.contains(text) : hasTime) box->OnConfirmClick(tap);
    }
    for (const Ref<PanelGoodsResultShowDialog>& goods : Scene::GetAll<PanelGoodsResultShowDialog>())
        if (hasTime) goods->OnRewardClick(tap);
    const Ref<PanelErrMsgZone> notice = Scene::Get<PanelErrMsgZone>();
    if (notice && !notice->Message->GetText().empty()) told.insert(notice->Message->GetText());
}

void Road::EndCopy()
{
    const double passed = Clock::RealNow() - began;
    if (tapAgainAt > 0 && Clock::RealNow() > tapAgainAt) {
        tapAgainAt = tapped = 0;
        Steps::PressAgain();
    }
    if (passed > First - 3 && std::exchange(isAskedAnew, false)) ShownData::AskAnew();
    if (Clock::FrameCount() % 20 == 0) ReadBoxes(passed > First / 2);
    if (passed > First && !earlier) earlier = Seen::Now();
    if (passed < Length) return;
    Seen seen = Seen::Now();
    seen.Compare(*earlier);
    seen.told = told;
    const std::string text = seen.Write();
    for (size_t sent = 0; sent < text.size();)
        sent += static_cast<size_t>(write(answer, text.data() + sent, text.size() - sent));
    _exit(0);
}

// --- Cases as lines

void Road::Tell(Case about) const
{
    about.road = name;
    about.number = number;
    about.step = step;
    const std::string line = about.Write();
    if (write(place.report, line.data(), line.size()) < 0) std::perror("report");
}

std::string Case::Write() const
{
    constexpr size_t Longest = 4000; // so that those of several processes don't mix
    return fmt::format("{}\t{}\t{}\t{}\t{}\t{}", road, number, step, request, fault, found).substr(0, Longest) + "\n";
}

Case Case::Read(const std::string& line)
{
    const std::vector<std::string> fields = config::Split(line, '\t');
    return {fields.at(0), std::stoi(fields.at(1)), fields.at(2), fields.at(3), fields.at(4), fields.at(5)};
}
