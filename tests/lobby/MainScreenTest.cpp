#include "tests/lobby/LobbyTest.h"

#include "config/tables/season.h"
#include "protocol/messages/lobby/freefight.h"

class MainScreenTest : public LobbyTest {};

TEST_F(MainScreenTest, ShowsTheRoleAndItsBattles)
{
    Content::SetRows<TLeagueMatchTime>({{.id = 4, ._registerStartTime = "2026-01-01 06:00:00", ._registerEndTime = "2026-01-01 09:00:00", ._startBattleTime = "2026-01-01 10:00:00", .battleId = 1}});
    server.Answer<LobbyFreeFightSelectReq>(LobbyFreeFightRegisterRes::Data{.battleList = {4}});
    const Ref<PanelGameLobby> lobby = OpenLobby({Battle(2)});
    EXPECT_EQ(Text(lobby->RoleName), "Ann Morgan");
    LobbySynPoolRep::Data news{._sessionId = "S"};
    news.marquees = {"3|The 2nd division has taken Northbank. The road to the city is open, and whoever holds it holds the river."};
    server.Send(news);
    Pass(7);
    Picture("lobby.png");
    Screen::SetSize({2400, 1080});
    Picture("lobby_wide.png");
}
