/*
 * Shows one line about the nuclear city and hides the panel when there is none. GetNews works out
 * the text and its flags from the announcement manager's state, and Show puts them on the panel.
 * While the time runs, a one-second timer repeats both.
 */
#include "client/battle/nuclear/PanelNuclearProgressMain.h"

#include "client/battle/nuclear/NuclearAnnouncementManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/PlayerState.h"
#include "toolkit/design/Format.h"

PANEL(PanelNuclearProgressMain, nodes(GNuclearProgress), controllers(icon));

static constexpr int64_t Second = 1000;
static constexpr int64_t LastSeconds = 10;

void PanelNuclearProgressMain::Start()
{
    NuclearAnnouncementManager::Instance()->nuclearCityInfoChangeEvent.Add(this,
                                                                           &PanelNuclearProgressMain::TryUpdateView);
    Selector::Instance()->OnSelectionChange.Add(this, &PanelNuclearProgressMain::TryUpdateView);
    SetStart();
    SetData();
}

void PanelNuclearProgressMain::UpdateView()
{
    Show(GetNews());
}

void PanelNuclearProgressMain::Show(const News& news)
{
    Panel->SetVisible(!news.text.empty());
    SetPage("icon", news.isStrike);
    GNuclearProgress->SetText(news.text);
    // News may come in the middle of a second; stopping the old timer first keeps a single
    // countdown running.
    _countdown.Stop();
    if (!news.countsDown) return;
    // What it comes to is told by the next news, or when the player has looked at something.
    _countdown = After(1, [this] {
        // The time left is asked for anew each second, not counted down here, so a late timer adds
        // no error.
        const News next = GetNews();
        Show(next.countsDown ? next : News());
    });
}

// The time left is in milliseconds: -1000 or less is the strike itself, 1000 or more the wait for
// it. All between, such as 500, falls through to the bomb's progress.
PanelNuclearProgressMain::News PanelNuclearProgressMain::GetNews()
{
    const auto& city = NuclearAnnouncementManager::Instance()->NuclearCityInfo();
    const int64_t left = NuclearAnnouncementManager::Instance()->UntilStrike();
    if (left <= -Second) return {Localization::Get("BATTLE_NUCLEARCITY__UNDER_ATTACK"), true};
    if (left >= Second) {
        const int64_t seconds = left / Second;
        // Seconds are rounded down, so the red text begins at 10999 milliseconds, which count as
        // 10.
        const bool countsDown = city.timeType == NuclearAnnouncementManager::Runs;
        const char* key = countsDown && seconds <= LastSeconds ? "BATTLE_NUCLEARCITY_ATTACK_LEFTTIME_RED"
                                                               : "BATTLE_NUCLEARCITY_ATTACK_LEFTTIME";
        std::string text = ui::Format(Localization::Get(key), {UtilityTools::TimeParseToHmOrMs(seconds)});
        if (city.areaIndex > 0)
            text = ui::Format(Localization::Get("BATTLE_NUCLEARCITY_ATTACK_AREA"), {city.areaIndex, text});
        return {text, true, countsDown};
    }
    if (city.resource < 1) return {};
    return {ui::Format(Localization::Get("BATTLE_NUCLEAR_BATTLEMAIN_RESOURCE_PROCESS"), {city.resource})};
}
