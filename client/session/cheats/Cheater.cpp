/*
 * Keeps the developers' switches in the device's preferences, fills them from a downloaded file,
 * and passes typed commands to the battle or the lobby. CheckCheaterData resets the switches,
 * loads them and only then starts the log listener and the frame counter, so both follow the
 * values just loaded. Replies come back through the listeners that OnCreate registers, as message
 * boxes or, for heat data, as text standing on the map.
 */
#include "client/session/cheats/Cheater.h"

#include "client/core/Archive.h"
#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "client/core/Manager.h"
#include "client/core/loading/GameDataLoadManager.h"
#include "client/core/network/Echo.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/cheats/CheatConfig.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "engine/device/Preferences.h"
#include "engine/model/TextMesh.h"
#include "engine/text/Trim.h"

Ref<Cheater> Cheater::Instance()
{
    static Ref<Cheater> instance;
    return GameUtils::AddManager(instance);
}

void Cheater::OnCreate()
{
    SocketWorker::AddProtListener<TestCommandRes>(this, &Cheater::OnTestCommandRes);
    SocketWorker::AddProtListener<LobbyTestCommandRes>(this, &Cheater::OnLobbyTestCommandRes);
    SocketWorker::AddProtListener<HeatmapDataRes>(this, &Cheater::OnHeatmapData);
}

// --- Switches

bool Cheater::GetValue(const char* key)
{
    return Preferences::GetInt(key) == 1;
}

void Cheater::SetValue(const char* key, bool isOn)
{
    Preferences::SetInt(key, isOn);
}

bool Cheater::HasValue(const char* key)
{
    return Preferences::Has(key);
}

void Cheater::CloseAllCheater()
{
    for (const char* key :
         {KEY_PASSGATEWAY, KEY_ShowFPS, KEY_ShowLog, KEY_ShowDebugLogin, KEY_IGNORESERVERSTOP, KEY_IGNOREASSETUPDATE})
        SetValue(key, false);
}

Routine Cheater::CheckCheaterData()
{
    // Comes before the gateway's switch is asked, so that what an earlier start loaded does not
    // linger. One of these keys that the new file leaves out stays off as well.
    CloseAllCheater();
    if (!GameUtils::Switch("CheckCheater", false)) co_return;
    co_await LoadCheaterData();
    if (GetValue(KEY_ShowLog)) CollectLogs();
    // The check can run more than once, and two counters would both write _fps.
    if (GetValue(KEY_ShowFPS) && !_measuring.IsRunning()) _measuring = StartRoutine(UpdateFPS());
}

// The gateway names both files by their digests: anything else is no file of the developers.
static std::string Verified(const Download& file, const char* digestSwitch)
{
    const std::string digest = GameUtils::Switch(digestSwitch, std::string());
    // Empty text stands for each way to fail: an error, an empty body or another digest. Only the
    // last is logged.
    if (!file.Error().empty() || file.Body().empty()) return {};
    if (Utils::MD5Hash(file.Body()) == digest) return file.Body();
    Log::Error("The developers' file is not the one that {} names.", digestSwitch);
    return {};
}

static std::string HostOf(const std::string& address)
{
    // Drops what stands before the double slash, then cuts at the first colon or slash:
    // "host:80/dir/" gives "host". With neither of them find_first_of gives npos, and substr keeps
    // the whole rest.
    const size_t scheme = address.find("//");
    const std::string host = scheme == address.npos ? address : address.substr(scheme + 2);
    return host.substr(0, host.find_first_of(":/"));
}

// Players don't have to wait for a server that only developers reach.
Routine Cheater::LoadCheaterData()
{
    const std::string server = CommonConfig::Instance().Get("developerAssets", "");
    if (server.empty()) co_return;
    const auto echo = Echo::Send(HostOf(server), 1);
    co_await echo;
    if (echo->GetResult() != Echo::Answered) co_return;

    // The file's name is appended as it is, so the configured address has to end with a slash.
    const auto switches = Download::Get(server + "Android/Cheater.txt");
    co_await switches;
    const std::string lines = Verified(*switches, "CheaterHash");
    // Without accepted switches the script is not fetched either.
    if (lines.empty()) co_return;
    Take(lines);

    const auto script = Download::Get(server + "hotfix.lua");
    co_await script;
    GameDataLoadManager::Instance()->LoadLuaEvent(Verified(*script, "CheaterScriptHash"));
}

// "KEY,1" in each line, up to the first that is different.
void Cheater::Take(const std::string& switches)
{
    for (const std::string& line : config::Split(switches, '\n')) {
        const std::vector<std::string> fields = config::Split(std::string(Trim(line)), ',');
        // "ShowFPS,1" turns a switch on; "ShowFPS,0" and "ShowFPS,2" both turn it off. Fields
        // after the second are ignored. An empty line has no second field and so ends the reading
        // too, while the lines before it stay applied.
        const auto value = fields.size() > 1 ? config::ReadInt(fields[1]) : std::nullopt;
        if (!value) return Log::Warning("The developers' switches end with \"{}\"", line);
        SetValue(fields[0].c_str(), *value == 1);
    }
}

// Counts frames for a little over half a second, then starts again. Until the first count is
// complete, FPS() gives 0.
Routine Cheater::UpdateFPS()
{
    constexpr double Period = 0.5;
    for (;;) {
        const double since = Clock::RealNow();
        int frames = 0;
        while (Clock::RealNow() - since <= Period) {
            co_await NextFrame();
            frames++;
        }
        // The last frame overshoots the period, so the division uses the time that really passed:
        // 31 frames in 0.52 seconds are 59.6, not 62.
        _fps = static_cast<float>(frames / (Clock::RealNow() - since));
    }
}

void Cheater::OnDestroy()
{
    // The listener holds a bare pointer to this object and must not outlive it.
    if (_logListener) Log::Unlisten(*_logListener);
}

void Cheater::CollectLogs()
{
    // A second listener would store each message twice.
    if (_logListener) return;
    _logListener = Log::Listen([this](std::string_view message, std::string_view trace, LogLevel level) {
        if (level < LogLevel::Error) return;
        const std::lock_guard lock(_lock);
        // The views are copied into strings, as their text need not last beyond this call. Each
        // error adds two entries, so a message has an even index and its trace the odd one after
        // it.
        _logs.emplace_back(message);
        _logs.emplace_back(trace);
    });
}

std::vector<std::string> Cheater::Logs() const
{
    // The copy is made under the lock, so the caller can read it while other threads go on
    // logging.
    const std::lock_guard lock(_lock);
    return _logs;
}

// --- Commands

void Cheater::SendCheatCode(const std::string& typed)
{
    const size_t blank = typed.find(' ');
    if (blank == typed.npos) return;
    const std::string command = typed.substr(blank + 1);
    // In a battle the local codes are tried first, and what they don't know goes to the battle's
    // server. The word "/dl" leads past both to the lobby. Outside a battle the first word makes
    // no difference, and text without a blank has been dropped already.
    if (GameUtils::IsInBattle() && typed.substr(0, blank) != "/dl") {
        if (!CheatConfig::Instance().SetCheatCode(command)) SendTestCommand(command);
    } else if (!SendLobbyTestCommand(command) && !GameUtils::IsInBattle())
        UIManager::Instance()->ShowErrorMessage("Error! Debug code need run in battle or lobby");
}

void Cheater::SendTestCommand(const std::string& command)
{
    SocketWorker::Instance()->SendProtocol<TestCommand>({._command = command});
}

// Not before the login.
bool Cheater::SendLobbyTestCommand(const std::string& command)
{
    if (!Session::EnterBattleData || Session::EnterBattleData->_userName.empty()) return false;
    LobbyRequest<LobbyTestCommand>({._command = command});
    return true;
}

void Cheater::OnTestCommandRes(const TestCommandRes::Data& reply)
{
    UIManager::Instance()->ShowMessageBox("Command Response", reply.content(), "Close");
}

void Cheater::OnLobbyTestCommandRes(const LobbyTestCommandRes::Data& reply)
{
    UIManager::Instance()->ShowTextDialog(reply.content(), {}, true);
    GameUtils::SynPlayerGem();
}

// --- Heat

void Cheater::SendHeatmapDataReq()
{
    SocketWorker::Instance()->SendProtocol<HeatmapDataReq>({});
}

void Cheater::OnHeatmapData(const HeatmapDataRes::Data& reply)
{
    constexpr float Height = 50, FontSize = 20;
    // The markers of the previous reply go before new ones are made, or the values would pile up.
    // The list is emptied first, and a marker that is already gone is passed over.
    for (const Ref<Object>& marker : std::exchange(_heatmapDataShow, {}))
        if (marker) marker->Destroy();
    for (const auto& block : reply.blocks) {
        const Ref<Object> marker = Object::Make(fmt::format("Heatblock_{}_{}", block->pos.x, block->pos.y));
        // The map's y is the scene's z; the scene's y is the height above the ground.
        marker->SetPosition({block->pos.x, Height, block->pos.y});
        marker->SetEuler({45, 0, 0});
        const auto text = marker->Add<TextMesh>();
        // The second line is the same on each marker, as its three values belong to the whole
        // reply.
        text->text = fmt::format("Val: {}, Lv: {}\n{},{},{}", block->battleHeatvalue, block->battleHeatlevel,
                                 reply.maxRoleLevel, reply.thresholdEnterHot, reply.thresholdLeaveHot);
        text->colour = {1, 0, 0, 1};
        text->size = FontSize;
        _heatmapDataShow.push_back(marker);
    }
}
