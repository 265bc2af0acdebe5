#include "tests/lobby/LobbyTest.h"

class MainScreenTest : public LobbyTest {};

TEST_F(MainScreenTest, ShowsTheRoleAndItsBattles)
{
    RoleDoingBattlecopyListRep::Data battles{.endRegisterTime = Morning, .startNextRoundTime = Morning + 7200000, .serverCurTime = Morning, .hasReward = false};
    battles.battlecopyList.push_back(Battle(2));
    server.Answer<RoleDoingBattlecopyListReq>(battles);
    const Ref<PanelGameLobby> lobby = OpenLobby();
    EXPECT_EQ(Text(lobby->RoleName), "Ann Morgan");
    Picture("lobby.png");
}
