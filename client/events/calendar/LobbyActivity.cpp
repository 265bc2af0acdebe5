/*
 * Picks the calendar's rows that touch a range of days and finds their titles. Between first
 * filters by date, then thins out teams of rows down to the one for the player's level.
 */
#include "client/events/calendar/LobbyActivity.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"

#include <map>

static bool FitsLevel(const ActivityLobbyCalendar& row)
{
    // Both ends count: 10,20 fits levels 10 to 20. A text with fewer than two numbers fits nobody.
    const auto levels = config::ReadInts(row.lobbyRoleLevel(), ',');
    const int32_t level = Session::RoleData->level;
    return levels.size() >= 2 && levels[0] <= level && level <= levels[1];
}

std::vector<LobbyActivity> LobbyActivity::Between(const ServerDate& first, const ServerDate& last)
{
    std::vector<LobbyActivity> found;
    // A row whose times can't be read is left out.
    for (const auto& row : Config<TActivityLobbyCalendar>()._data)
        if (const auto span = Span::Read(row.startTime(), row.endTime()); span && span->Touches(first, last))
            found.push_back({&row, *span});

    struct Team {
        int members = 0;
        const ActivityLobbyCalendar* own = nullptr; // the first that fits
    };
    // Teams are counted among the found rows only, so a row whose teammates lie outside these days
    // stands alone and stays.
    std::map<int32_t, Team> teams;
    for (const LobbyActivity& each : found) {
        Team& team = teams[each.row->teamId];
        team.members++;
        if (!team.own && FitsLevel(*each.row)) team.own = each.row;
    }
    // One that stands alone is for everybody.
    std::erase_if(found, [&teams](const LobbyActivity& each) {
        const Team& team = teams[each.row->teamId];
        // If a team has rows for 1,20 and 21,40, a player of level 25 keeps the second and one of
        // level 50 keeps neither. Rows with a teamId of 0 or less are never thinned out.
        return each.row->teamId > 0 && team.members > 1 && team.own != each.row;
    });
    return found;
}

std::string LobbyActivity::GetTitle(bool isShort) const
{
    // An unknown type or a queryId without a row gives an empty title.
    switch (row->type) {
    case e_activity:
        if (const ActivityInfo* activity = Config<TActivityInfo>().Get(row->queryId)) return activity->title();
        break;
    case e_gift:
        if (const LobbyGiftbag* gift = Config<TLobbyGiftbag>().Get(row->queryId)) return gift->name();
        break;
    case e_randomCard:
        if (const RandomActivity* draw = Config<TRandomActivity>().Get(row->queryId))
            return isShort ? draw->tabTitle() : draw->title();
        break;
    }
    return {};
}
