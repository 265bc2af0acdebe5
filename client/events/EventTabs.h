#pragma once

#include "client/events/PanelEvents.h"

// Where the tabs of the events come from.
namespace EventTabs {

using Tabs = std::vector<PanelEvents::Tab>;

Tabs Always(); // following the game, and the calendars
Tabs Draws();
PanelEvents::Tab SignIn();
Tabs GiftBags(); // one for each type
Tabs DailyDeal();
Tabs Activities();
Tabs Notices(const LobbyVersionNoticeRes::Data& reply); // the newest first
Tabs MonthCards(const GetMonthcardListRep::Data& reply);

// The group of a tab that a row puts there by its number. None when that is no number.
PanelEvents::Tab1Type GroupOf(const std::string& tab);

}
