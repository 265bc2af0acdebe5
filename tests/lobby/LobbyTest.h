/*
 * Brings a logged-in role to the lobby's main screen. The constructor fills the content tables and
 * a login answer, and OpenLobby plays the login through to the tap that opens the main screen.
 * Answer decides which battles the lobby lists, before the login or later. The clock of the login
 * and that of the battle list both start at Morning, so times on the screen can be worked out from
 * it.
 */
#pragma once

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/lobby/main/PanelGameLobby.h"
#include "client/session/player/SessionPlayer.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/PanelEnterGameMain.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/battlefield.h"
#include "engine/device/Screen.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"

#include <gmock/gmock.h>

// The lobby of a role that is logged in.
class LobbyTest : public ClientTest {
protected:
    static constexpr int64_t Role = 7;
    static constexpr int64_t Morning = 1767254400000; // 1 January 2026, 8:00 UTC
    // Battlefields: one for roles alone, a ranked one, one of the alliances and one for assemblies.
    enum { River = 1, Ranked = 2, League = 3, Assembly = 4 };

    LobbyTest()
    {
        SkeinManager::LoadPackage(SkeinManager::Icons);
        Object::Make("SessionPlayer")->Add<SessionPlayer>();
        // All four rows start from the table's own row, so they differ only in the fields set
        // below.
        Battlefield river = *Config<TBattlefield>().Get(River);
        Battlefield ranked = river, league = river, assembly = river;
        ranked.id = Ranked, ranked.newMemberType = 1, ranked._level = "7,9";
        league.id = League, league.memberType = 2, league._player = "3,40";
        assembly.id = Assembly, assembly._level = "5,9";
        Content::SetRows<TBattlefield>({river, ranked, league, assembly});
        Content::SetRows<TInitGConfig>({{.battlefieldId = River, .lable = 1},
                                        {.battlefieldId = Ranked, .lable = 3},
                                        {.battlefieldId = League, .lable = 4},
                                        {.battlefieldId = Assembly, .lable = 5}});

        role = {._roleName = "Ann Morgan",
                .level = 6,
                .curXp = 1500,
                .maxXp = 2400,
                .money = 128400,
                .gem = 2150,
                .crystal = 40,
                ._sessionId = "S",
                .rankLevel = 6,
                .firstJoinGang = 1};
        role.serverTimeWithTimeZone = Morning;
    }

    // OpenLobby sends this as it stands, so a test that needs another role changes it before that
    // call.
    LobbyLoginRep::Data role;

    // The main screen of a role that takes part in these battles.
    Ref<PanelGameLobby> OpenLobby(std::vector<Shared<LobbyBattlecopyBean>> battles = {})
    {
        // The list is set before the login begins, so the buttons already show these battles when
        // OpenLobby returns.
        Answer(std::move(battles));
        const auto session = Object::Make("GameLobbyManager")->Add<GameLobbyManager>();
        Settle();
        Session::EnterBattleData->roleId = Role;
        server.Send(role);
        Settle();
        Click(Opened<PanelEnterGameMain>(), "OnEnterGameClick");
        return session->PanelGameLobby().As<PanelGameLobby>();
    }
    // Only sets what the next request gets. A screen that is already open shows the change after
    // RequestDoingBattleCopy or a request of its own.
    void Answer(std::vector<Shared<LobbyBattlecopyBean>> battles)
    {
        // The next round is 7200000 ms after Morning, so the league's countdown starts at two
        // hours.
        RoleDoingBattlecopyListRep::Data list{
            .startNextRoundTime = Morning + 7200000, .serverCurTime = Morning, .hasReward = false};
        for (const auto& battle : battles)
            list.battlecopyList.push_back(battle);
        server.Answer<RoleDoingBattlecopyListReq>(list);
    }

    // Each battle gets id 55, so a test that must tell two of them apart sets the ids itself.
    static Shared<LobbyBattlecopyBean> Battle(int32_t state, int32_t battlefield = River)
    {
        return Share(LobbyBattlecopyBean{.id = 55, .battleId = battlefield, .state = state});
    }
};
