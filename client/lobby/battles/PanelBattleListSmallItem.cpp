/*
 * Draws the card of a battlefield that is not for alliances, where a role queues alone or goes
 * through a room. UpdateView writes the common facts, then the bonus, the schedule, the rank
 * limits and what keeps the role out, and last the buttons. NeedsRoom decides both the text of the
 * main button and the way a quick start takes. Schedule and Obstacle return an empty text when
 * they have nothing to say, and UpdateView hides their labels by that.
 */
#include "client/lobby/battles/PanelBattleListSmallItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/lobby/battles/PanelBattleList.h"
#include "client/lobby/strip/PanelGameLobbyBattleState.h"
#include "client/profile/ladder/PanelTiantiMain.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/LobbyScreen.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/season.h"

PANEL(PanelBattleListSmallItem,
      nodes(BattleIcon, NameLabel, BattleTime, VoteTime, MaxPlayerNum, GangNumRange, FirstWinText, DescriptionText,
            ScheduleText, ServerTip, RankIcon1, RankIcon2, SingleBattle, GangTeam, Rule, RankBtn),
      clicks(OnBattleInfoClick, OnQuickInClick, OnJoinRoomClick, OnOpenRankClick));

void PanelBattleListSmallItem::UpdateView()
{
    BattleCard::UpdateView();
    const BattlefieldFirstWin* win = Config<TBattlefieldFirstWin>().Get(_data->lobbyBattles->firstWinId);
    // Written either way, as a pooled card may still show the bonus of another battle.
    FirstWinText->SetVisible(win != nullptr);
    if (win) FirstWinText->Fill({win->multiple});
    const std::string schedule = Schedule();
    ScheduleText->SetText(schedule);
    ScheduleText->SetVisible(!schedule.empty());
    // A rule text of one byte counts as none.
    Rule->SetVisible(_data->bf->matchRuleDesc().size() > 1);
    Rule->SetTooltip(_data->bf->matchRuleDesc());

    const BattleFacts::Levels levels = BattleFacts::LevelsOf(*_data->bf);
    BattleFacts::ShowLevels(levels, RankIcon1, RankIcon2);
    const std::string obstacle = Obstacle(levels);
    ServerTip->SetText(obstacle);
    ServerTip->SetVisible(!obstacle.empty());
    // There is room for one of them.
    DescriptionText->SetText(_data->bf->description());
    DescriptionText->SetVisible(schedule.empty() && obstacle.empty());
    ShowButtons();
}

bool PanelBattleListSmallItem::IsLadder() const
{
    return BattleKinds::TabOf(_data->bf->id) == BattleTab::Ladder;
}

bool PanelBattleListSmallItem::NeedsRoom() const
{
    // Ladder battles go through a room in any case, those of the events tab just with a
    // newMemberType of 1.
    return IsLadder() || (BattleKinds::TabOf(_data->bf->id) == BattleTab::Events && _data->bf->newMemberType == 1);
}

void PanelBattleListSmallItem::ShowButtons()
{
    const bool needsRoom = NeedsRoom();
    SingleBattle->SetText(needsRoom ? RoomText() : Localization::Get("BATTLE_LIST_START_NOW"));
    GangTeam->SetText(RoomText());
    // Where SingleBattle already leads to a room, this button would offer the same twice.
    // Elsewhere it needs a role with a gang.
    GangTeam->SetVisible(!needsRoom && Session::EnterBattleData->gangId > 0);
    RankBtn->SetVisible(IsLadder());
    for (const Ref<ui::Button>& button : {SingleBattle, GangTeam})
        button->SetEnabled(_data->lobbyBattles->canEnter);
}

// Of those by the beginning of their registration, the first whose fight lies ahead, and the last one when none does.
static const DanMatchActive* FindRankedMatch(int32_t battlefield)
{
    const int64_t now = ServerClock::Calendar();
    std::vector<const DanMatchActive*> matches;
    for (const DanMatchActive& match : Config<TDanMatchActive>()._data)
        if (match.battlefieldId == battlefield) matches.push_back(&match);
    // The search below takes the first hit, so the order matters. Matches that begin their
    // registration together keep their order from the table.
    std::ranges::stable_sort(
        matches, {}, [](const DanMatchActive* match) { return UtilityTools::ReadDate(match->startRegisterTime()); });
    const auto next = std::ranges::find_if(
        matches, [now](const DanMatchActive* match) { return UtilityTools::ReadDate(match->startFightTime()) > now; });
    if (next != matches.end()) return *next;
    // With fights on day 3 and day 8, day 5 finds the second match, and so does day 9, because the
    // last one stays when both are over. A battlefield without matches gives null.
    return matches.empty() ? nullptr : matches.back();
}

// Of the ladder its season, too.
std::string PanelBattleListSmallItem::Schedule() const
{
    const int64_t now = ServerClock::Calendar();
    const std::string season =
        IsLadder() ? _list->Strip()->GetData(LobbyScreen::BattleButton::TiantiBattle)->tiantiName : "";
    // The first window in table order that has not closed wins over the ranked times. It need not
    // have opened yet, as just its end is compared.
    for (const BattlefieldActivity& window : Config<TBattlefieldActivity>()._data)
        if (window.battlefieldId == _data->bf->id && UtilityTools::ReadDate(window.stopMatchTime()) > now)
            return season + (season.empty() ? "" : "\n") +
                   ui::Format(Localization::Get("BATTLE_LIST_OPEN_FROM"),
                              {window.startMatchTime(), window.stopMatchTime()});
    const DanMatchActive* match = _data->bf->newMemberType == 1 ? FindRankedMatch(_data->bf->id) : nullptr;
    // The ladder stops at its season's name, even where a match was found. For other battles the
    // season is empty, so no match means an empty schedule.
    if (IsLadder() || !match) return season;
    return ui::Format(Localization::Get("BATTLE_LIST_RANKED_TIMES"),
                      {match->startRegisterTime(), match->endRegisterTime(), match->startFightTime()});
}

// What a reason says without the numbers that some servers put behind it in brackets.
static std::string WithoutBrackets(std::string reason)
{
    const size_t from = reason.find('['), to = reason.rfind(']');
    // Cuts from the first opening to the last closing bracket: "Too low [3] [5]" becomes "Too low"
    // once the space left at the end is dropped. Brackets that are missing or in the wrong order
    // leave the text as it is.
    if (from == reason.npos || to == reason.npos || to < from) return reason;
    reason.erase(from, to - from + 1);
    while (reason.ends_with(' '))
        reason.pop_back();
    return reason;
}

std::string PanelBattleListSmallItem::Obstacle(const BattleFacts::Levels& levels) const
{
    const LobbyBattles& battle = *_data->lobbyBattles;
    // The lobby's own reason goes first, and of several just the front one is shown. Then comes
    // the strip's lock, then the rank: with a lowest level of 5, rank 4 gets the text and rank 5
    // does not. The buttons do not depend on this text but on canEnter.
    if (!battle.whyCantEnter.empty()) return WithoutBrackets(Localization::TryParse(battle.whyCantEnter.front()));
    if (_list->Strip()->CheckLockState()) return Localization::Get("BATTLE_LIST_BUSY");
    return Session::RoleData->rankLevel < levels.lowest ? Localization::Get("BATTLE_LIST_LEVEL_TOO_LOW") : "";
}

void PanelBattleListSmallItem::OnQuickInClick(ui::Event&)
{
    // The same test picks the text of SingleBattle in ShowButtons, so the two have to change
    // together.
    if (NeedsRoom())
        _list->OnJoinRoomClick(_data);
    else
        _list->OnQuickInClick(_data);
}

void PanelBattleListSmallItem::OnOpenRankClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelTiantiMain>()->SetData(PanelTiantiMain::e_MMRRank);
}
