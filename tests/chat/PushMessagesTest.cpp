#include "client/chat/PanelPushMessageListMain.h"
#include "client/core/Session.h"
#include "protocol/messages/ls/relation.h"
#include "tests/lobby/LobbyTest.h"

class PushMessagesTest : public LobbyTest {};

// An answer to a role in a battle that the player has left can't arrive any more: the player is told.
TEST_F(PushMessagesTest, OffersAreAnswered)
{
    OpenLobby();
    LobbyPushInfoRep::Data list;
    list.lobbyPushInfoList = {
        Share(LobbyPushInfo{.id = 5, .type = 60, ._paramObj = R"({"personalRelationType":3,"battleInstanceId":77})"}),
        Share(LobbyPushInfo{.id = 6, .type = 60, ._paramObj = "no JSON", ._content = "Broken"})};
    server.Answer<LobbyPushInfoReq>(list);
    const auto panel = Open<PanelPushMessageListMain>();
    EXPECT_EQ(Texts(panel->GItemList).size(), 2u);
    EXPECT_THAT(Texts(panel->GItemList)[0], testing::HasSubstr("Offer of neutrality"));
    Picture("messages.png");
}
