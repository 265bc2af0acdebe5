/*
 * Draws the card of an alliance battlefield: leader, cup, round, room button, dates and a
 * countdown. UpdateView fills all of it after the base class has written the common facts, while a
 * timer set up in OnCreate repeats the countdown alone. The league's times come from the strip
 * that the list hands out, the dates of the rounds from a config table.
 */
#include "client/lobby/battles/PanelBattleListBigItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/lobby/battles/PanelBattleList.h"
#include "client/lobby/strip/PanelGameLobbyBattleState.h"
#include "client/profile/rankings/PanelTournamentRankMain.h"
#include "client/session/battlefield/LeagueCup.h"
#include "client/session/player/LobbyScreen.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/season.h"

PANEL(PanelBattleListBigItem,
      nodes(BattleIcon, NameLabel, BattleTime, VoteTime, MaxPlayerNum, GangNumRange, FirstGangName, Round, SeasonTimeLb,
            SeasonTimeValueLb, StartRegisterTime, EndRegisterTime, StartFightTime, GangMatch),
      clicks(OnBattleInfoClick, OnJoinRoomClick, OnOpenRankClick),
      controllers(Champion_IsHave, Cup_Change, CupName_Color, Next_IsShow));

using BtnType = LobbyScreen::BattleButton;

void PanelBattleListBigItem::OnCreate()
{
    Every(1, 1, [this] {
        // The timer is set up on creation, when there may be no data yet, and a pooled card may be
        // idle, so both are checked first.
        if (IsActive() && _data) ShowSeasonTime();
    });
}

void PanelBattleListBigItem::UpdateView()
{
    BattleCard::UpdateView();
    const LobbyBattles& battle = *_data->lobbyBattles;
    const std::string first = battle.curFirstRankGangName();
    // An empty name or "--" means that nobody leads. Page 1 needs a real name and a cup type of at
    // least 1.
    Panel->GetController("Champion_IsHave")->SetSelectedIndex(!first.empty() && first != "--" && battle.cupType >= 1);
    FirstGangName->SetText(first);
    ShowCup();
    const int32_t round = _list->Strip()->GetData(BtnType::GangBattle)->curRound;
    Round->Fill({round});
    Round->SetVisible(round > 0);
    GangMatch->SetText(RoomText());
    GangMatch->SetEnabled(battle.canEnter);
    ShowSchedule();
    ShowSeasonTime();
}

// What the alliances fight for here. It stands out while the battle is one for another cup.
void PanelBattleListBigItem::ShowCup()
{
    const int32_t level = LeagueCup::LevelOf(_data->bf->id);
    Panel->GetController("Cup_Change")->SetSelectedIndex(level);
    // With level 2 here and a cupType of 1 in the lobby's entry this goes to page 1; equal numbers
    // give page 0.
    Panel->GetController("CupName_Color")->SetSelectedIndex(level != _data->lobbyBattles->cupType);
}

// The round whose fight lies ahead, or the last one until it ends.
static const LeagueMatchActive* FindRound()
{
    const std::vector<LeagueMatchActive>& rounds = Config<TLeagueMatchActive>()._data;
    const int64_t now = ServerClock::Now();
    for (size_t i = 0; i < rounds.size(); i++) {
        const bool isLast = i + 1 == rounds.size();
        // Expects the rows in order of time. If round 1 fights at 10:00 and round 2, the last, at
        // 20:00 with its end at 22:00, then 12:00 finds round 2, and so does 21:00. From 22:00 on,
        // or with an empty table, there is none.
        if (UtilityTools::ReadDate(isLast ? rounds[i].endRoundTime() : rounds[i].startFightTime()) > now)
            return &rounds[i];
    }
    return nullptr;
}

void PanelBattleListBigItem::ShowSchedule()
{
    const LeagueMatchActive* round = FindRound();
    StartRegisterTime->SetText(round ? round->startRegisterTime() : "--");
    EndRegisterTime->SetText(round ? round->endRegisterTime() : "--");
    StartFightTime->SetText(round ? round->startFightTime() : "--");
}

// Once a time of the league has passed, the lobby is asked until it names the next one.
void PanelBattleListBigItem::ShowSeasonTime()
{
    const Ref<PanelGameLobbyBattleState>& strip = _list->Strip();
    const PanelGameLobbyBattleStateData& league = *strip->GetData(BtnType::GangBattle);
    const int64_t next = league.NextTime();
    Panel->GetController("Next_IsShow")->SetSelectedIndex(next > 0);
    // The test for next > 0 keeps two times of zero from passing as a round.
    const bool isRound = next > 0 && next == league.startNextRoundTime;
    SeasonTimeLb->SetText(Localization::Get(isRound ? "PanelSeason_After_Start" : "PanelSeason_After_End"));
    // Rounds up to whole seconds: 1500 left gives 2, and the countdown stays at 1 until the time
    // has come.
    SeasonTimeValueLb->SetText(UtilityTools::SetTimeText((next - ServerClock::Now() + 999) / 1000));
    // Without the second test a strip that has no season data would be asked on each tick.
    if (next == 0 && strip->HasSeasonData()) strip->RequestDoingBattleCopy();
}

void PanelBattleListBigItem::OnOpenRankClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelTournamentRankMain>()->SetData(_data->bf->id);
}
