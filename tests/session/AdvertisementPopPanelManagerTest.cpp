/*
 * Follows the advert windows of AdvertisementPopPanelManager from the login to the lobby's later
 * requests. It is one continuous story: each step relies on the windows the step before has left
 * open or closed.
 */
#include "client/session/notices/AdvertisementPopPanelManager.h"

#include "client/core/Session.h"
#include "client/session/notices/PanelActivityGuide.h"
#include "client/session/notices/PanelSeasonGuide.h"
#include "config/tables/entry.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

TEST_F(LoggedIn, AdvertsComeInTheirTimeAndWhenTheLobbyAsks)
{
    Session::SessionId = "one";
    // The login brings only row 2: row 1 is out of date and row 3 waits until the lobby names its
    // id. Those two share a template, so an open PanelSeasonGuide would betray either.
    Content::SetRows<TPromptWindow>({{.id = 1,
                                      ._startTime = "2000-01-01",
                                      ._endTime = "2001-01-01",
                                      ._template = "panelActiviteGuide1",
                                      .inspireType = 1},
                                     {.id = 2, ._template = "panelActiviteGuide2", .inspireType = 1},
                                     {.id = 3, ._template = "panelActiviteGuide1", .inspireType = 2}});
    Object::Make("Lobby")->Add<AdvertisementPopPanelManager>();
    // These milliseconds lie in January 2026, long after the end of row 1.
    server.Send(LobbyLoginRep::Data{.serverTimeWithTimeZone = 1767254400000});
    Pass(1.5);
    EXPECT_TRUE(IsOpen<PanelActivityGuide>());
    EXPECT_FALSE(IsOpen<PanelSeasonGuide>());

    // The prompt carries another session's id and must be ignored.
    server.Send(LobbySynPoolRep::Data{._sessionId = "another", .promptIds = {3}}, NetChannelType::LobbySync);
    Settle();
    EXPECT_FALSE(IsOpen<PanelSeasonGuide>());
    server.Send(LobbySynPoolRep::Data{._sessionId = "one", .promptIds = {3}}, NetChannelType::LobbySync);
    Pass(1);
    EXPECT_FALSE(IsOpen<PanelSeasonGuide>()) << "one after the other";
    Click(Opened<PanelActivityGuide>(), "OnCloseClick");
    Pass(1);
    Click(Opened<PanelSeasonGuide>(), "OnCloseClick");

    UIManager::Instance()->Init();
    server.Send(LobbyLoginRep::Data{.serverTimeWithTimeZone = 1767254400000});
    server.Send(LobbySynPoolRep::Data{._sessionId = "one", .promptIds = {3}}, NetChannelType::LobbySync);
    Pass(1.5);
    EXPECT_FALSE(IsOpen<PanelSeasonGuide>()) << "the player is still on his way";
    // The prompt isn't sent again: it has to be kept while the loading screen is up and shown once
    // that is gone.
    UIManager::Instance()->HideLoadingBkg();
    Pass(1);
    EXPECT_TRUE(IsOpen<PanelSeasonGuide>());
}
