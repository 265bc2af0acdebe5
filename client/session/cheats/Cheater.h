#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/lobby/gametest.h"
#include "protocol/messages/ls/gametest.h"

#include <mutex>
#include <optional>
#include <string>
#include <vector>

// The developers' switches, which a device keeps, and the commands with which they test the servers.
class Cheater : public Component {
public:
    static Ref<Cheater> Instance();

    static constexpr const char* KEY_PASSGATEWAY = "PassGateway"; // the player chooses a lobby from a list
    static constexpr const char* KEY_IGNORESERVERSTOP = "IgnoreServerStop";
    static constexpr const char* KEY_IGNOREASSETUPDATE = "IgnoreAssetUpdate";
    static constexpr const char* KEY_ShowDebugLogin = "ShowDebugPwsdLogin";
    static constexpr const char* KEY_ShowFPS = "ShowFPS";
    static constexpr const char* KEY_ShowLog = "ShowLog";
    // These two outlive a start.
    static constexpr const char* KEY_UseMonitor = "UseMonitor";
    static constexpr const char* KEY_DoubleTapUpgrade = "DoubleTapUpgrade";

    static bool GetValue(const char* key);
    static void SetValue(const char* key, bool isOn);
    static bool HasValue(const char* key);
    // Each start begins without.
    static void Init() { CloseAllCheater(); }
    static void CloseAllCheater();
    // Takes the switches that the developers' server names for this device, when the gateway says so.
    Routine CheckCheaterData();

    float FPS() const { return _fps; }
    // What has gone wrong since the switch "ShowLog" was found on: each message and its trace.
    std::vector<std::string> Logs() const;

    // "/debug addexp 100": the first word only says whose the rest is.
    void SendCheatCode(const std::string& typed);
    void SendTestCommand(const std::string& command);
    bool SendLobbyTestCommand(const std::string& command);
    // Where on the battlefield much is going on.
    void SendHeatmapDataReq();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine LoadCheaterData();
    static void Take(const std::string& switches);
    Routine UpdateFPS();
    void CollectLogs();
    void OnTestCommandRes(const TestCommandRes::Data& reply);
    void OnLobbyTestCommandRes(const LobbyTestCommandRes::Data& reply);
    void OnHeatmapData(const HeatmapDataRes::Data& reply);

    Routine _measuring;
    float _fps = 0;
    mutable std::mutex _lock;
    std::vector<std::string> _logs; // written on any thread
    std::optional<int> _logListener;
    std::vector<Ref<Object>> _heatmapDataShow;
};
