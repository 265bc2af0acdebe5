#pragma once

#include "client/lobby/main/PanelGameLobby.h"
#include "client/session/GameLobbyManager.h"
#include "config/tables/battlefield.h"
#include "tests/ui/fixtures/ClientTest.h"
#include "tests/ui/fixtures/Content.h"

// The lobby of a role that is logged in.
class LobbyTest : public ClientTest {
protected:
    static constexpr int64_t Role = 7;

    LobbyTest()
    {
        LobbyLoginRep::Data role{._roleName = "Ann Morgan", .level = 6, .curXp = 1500, .maxXp = 2400, .money = 128400,
                                 .gem = 2150, .crystal = 40, ._sessionId = "S", .rankLevel = 6, .firstJoinGang = 1};
        role.activeMedals = {{1, 101}, {2, 102}};
        role.serverTimeWithTimeZone = Morning;
        Session::RoleData = Share(role);
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = Role});
        GameLobbyManager::InitLobbyData(role);
        // It does not log in by itself: its object is not active.
        session = Object::Make("GameLobbyManager", {}, false)->Add<GameLobbyManager>();
    }

    // The battlefields of the tests: one for roles alone, one for alliances, one that is ranked.
    static constexpr int32_t River = 1, League = 20, Ranked = 30;

    Ref<PanelGameLobby> OpenLobby()
    {
        const Ref<PanelGameLobby> lobby = UIManager::Instance()->AddSceneUI<PanelGameLobby>();
        Settle();
        return lobby;
    }

    static Shared<LobbyBattlecopyBean> Battle(int32_t state, int32_t battlefield = River)
    {
        return Share(LobbyBattlecopyBean{.id = 55, .battleId = battlefield, ._ip = "127.0.0.1", ._port = "9", .state = state});
    }

    static constexpr int64_t Morning = 1767254400000;
    Ref<GameLobbyManager> session;
};
