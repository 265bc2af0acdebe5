/*
 * Fetches the achievements of one tab from the lobby and lists them by how they can be claimed,
 * with a progress count. SetData sends the request, OnList keeps the reply in _states and
 * _summary, and UpdateView draws from these two alone. A claim goes through Claim to OnClaimed,
 * which replaces one entry and the summary and refreshes the view without asking for the whole
 * list again.
 */
#include "client/profile/achievements/PanelPersonalAndLeagueMain.h"

#include "client/core/texts/Localization.h"
#include "client/profile/achievements/PanelPersonalAndLeagueItem.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelPersonalAndLeagueMain, nodes(GItemList, GProgressText), controllers(IsEmpty));

void PanelPersonalAndLeagueMain::SetData(TabType tab)
{
    // Set before the request, because OnList and SummaryOf read it to interpret the reply.
    // Categories count from 1, so tab 0 asks for category 1.
    _tabType = tab;
    AskToShow<LobbyAchievementCategorizedReq, LobbyAchievementCategorizedRep>(this, {.category = tab + 1},
                                                                              &PanelPersonalAndLeagueMain::OnList);
}

// A template because the replies to the list request and to a claim both carry the three summaries
// under the same names.
template <class Reply>
CategorizedAchievementsSummary PanelPersonalAndLeagueMain::SummaryOf(const Reply& reply) const
{
    return _tabType == PanelAchievementsMain::e_personalTab ? reply.roleAchievementsSummary
           : _tabType == PanelAchievementsMain::e_gangTab   ? reply.gangAchievementsSummary
                                                            : reply.seasonAchievementsSummary;
}

// Of a season only what the player has begun.
void PanelPersonalAndLeagueMain::OnList(const LobbyAchievementCategorizedRep::Data& reply)
{
    // A reply stands for a whole tab; without this, entries of the tab shown before would stay.
    _states.clear();
    for (const auto& [id, state] : reply.categorizedAchievements)
        if (_tabType != PanelAchievementsMain::e_seasonTab || state->isFinished || state->progress > 0)
            _states[id] = state;
    _summary = SummaryOf(reply);
    SkeinPanel::SetData();
}

PanelPersonalAndLeagueMain::States PanelPersonalAndLeagueMain::InOrder() const
{
    constexpr PanelPersonalAndLeagueItem::ClaimState Order[] = {PanelPersonalAndLeagueItem::Claimable,
                                                                PanelPersonalAndLeagueItem::InProgress,
                                                                PanelPersonalAndLeagueItem::Finished};
    States sorted, inOrder;
    for (const auto& [id, state] : _states)
        sorted.push_back(state);
    std::ranges::sort(sorted, {}, [](const auto& state) { return state->achievementId; });
    // One pass per state over a list sorted by id keeps the ids ascending within each group: 3 in
    // progress, 5 and 7 claimable and 9 finished come out as 5, 7, 3, 9.
    for (const auto wanted : Order)
        std::ranges::copy_if(sorted, std::back_inserter(inOrder), [wanted](const auto& state) {
            return PanelPersonalAndLeagueItem::StateOf(*state) == wanted;
        });
    return inOrder;
}

void PanelPersonalAndLeagueMain::UpdateView()
{
    const States inOrder = InOrder();
    SetPage("IsEmpty", !inOrder.empty());
    SkeinTools::SetGListData<PanelPersonalAndLeagueItem>(
        GItemList, inOrder, [this](auto& item, const auto& state, int32_t) {
            // The id is captured by value, as inOrder is gone by the time of a click.
            item.SetData(state, [this, id = state->achievementId] { Claim(id); });
        });
    // Taken from the summary, not counted from _states, which lacks the season's untouched
    // entries.
    GProgressText->Fill({_summary.finishedAchievementsCount, _summary.achievementsTotal});
}

void PanelPersonalAndLeagueMain::Claim(int32_t achievementId)
{
    Ask<LobbyAchievementReceiveReq, LobbyAchievementReceiveRep>(this, {.achievementId = achievementId},
                                                                &PanelPersonalAndLeagueMain::OnClaimed);
    Monitor::CompleteAchievement(achievementId);
}

void PanelPersonalAndLeagueMain::OnClaimed(const LobbyAchievementReceiveRep::Data& reply)
{
    _states[reply.achievementState.achievementId] = Share(reply.achievementState);
    _summary = SummaryOf(reply);
    GameUtils::SynPlayerGem();
    TryUpdateView();
}
