/*
 * Shows how a battle ended, in a header and four tabs that share one result. It opens in two ways:
 * by a battle id, whose result is asked from the lobby, or by the closing notice, which ReadResult
 * converts. Both set _data before SkeinPanel::SetData, as UpdateView dereferences it. _isEnd
 * remembers the second way and decides what closing does.
 */
#include "client/profile/results/PanelBattlefieldResultMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/profile/results/PanelBattlefieldResultOverView.h"
#include "client/profile/results/PanelBattlefieldResultRewardDetails.h"
#include "client/profile/results/PanelBattlefieldResultStatistics.h"
#include "client/profile/results/PanelBattlefieldResultTianti.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/AudioManager.h"
#include "client/ui/Utility.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"

PANEL(PanelBattlefieldResultMain,
      nodes(TabCom, Tab0, CloseBtn, BattleStateCom, RiteofPassageLabel, BattlefieldDurLabel, ChampionsLabel,
            LeagueScoreLabel, FirstWinText, GDescBtn, CloseCauseLabel, TitleResourceCom),
      clicks(OnCloseClick));

void PanelBattlefieldResultMain::Init(int32_t battleId)
{
    // Hidden until the reply has come, as there is no result to show before.
    Panel->SetVisible(false);
    AskToShow<LobbyBattlefieldHistoryDetailReq, LobbyBattlefieldHistoryDetailRes>(
        this, {.id = battleId}, [this](const BattlefieldResult& reply) {
            Panel->SetVisible(true);
            _data = Share(reply);
            SkeinPanel::SetData();
        });
}

void PanelBattlefieldResultMain::Init(const NotifyBattlefieldClose::Data& notice)
{
    // OnCloseClick then returns to the lobby instead of just closing the panel.
    _isEnd = true;
    AudioManager::Instance()->PlayMusic_WarEnd();
    _data = ReadResult(notice);
    SkeinPanel::SetData();
}

void PanelBattlefieldResultMain::Start()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    // UpdateView calls SetData on all four, so they must exist before it runs.
    _overviewWnd = AddTab<PanelBattlefieldResultOverView>(0);
    _personalWnd = AddTab<PanelBattlefieldResultRewardDetails>(1);
    _statisticsWnd = AddTab<PanelBattlefieldResultStatistics>(2);
    _tiantiWnd = AddTab<PanelBattlefieldResultTianti>(3);
    InitTabs();
    SetStart();
}

static std::string GetCloseCause(const BattlefieldResult& result)
{
    const auto* cause = Config<TBattlefieldEndDescription>().Get(result.closeCauseId());
    // An id without a row gives an empty text, for which UpdateView hides the label.
    if (!cause) return "";
    const std::vector<ui::Argument> details(result.parames.begin(), result.parames.end());
    return ui::Format(cause->description(), details);
}

void PanelBattlefieldResultMain::UpdateView()
{
    constexpr int32_t Shortest = 10;
    const Battlefield* battlefield = Config<TBattlefield>().Get(_data->originalType);
    RiteofPassageLabel->Fill({battlefield ? battlefield->name() : "", _data->id});
    // Durations below Shortest are raised to it: 4 seconds read as 10, 75 stay 75. A teaching
    // battle shows no time.
    BattlefieldDurLabel->SetText(
        Session::IsTeachBattle ? "--" : Utility::SecondsToTimeLeftString(std::max(_data->duration, Shortest)));
    enum State { Champion, Won, Lost };
    using Result = LobbyBattlefieldHistoryDetailRes;
    // The numbers of State are the pages of "state", so its order matters. Results other than
    // Champion and Lost show as Won.
    BattleStateCom->GetController("state")->SetSelectedIndex(_data->result == Result::Champion ? Champion
                                                             : _data->result == Result::Lost   ? Lost
                                                                                               : Won);

    const LobbyGangVPointDetail& champion = _data->otherGangVPointDetail;
    // An empty name stands for no gang; the score then reads "--", whatever gangScore holds.
    const bool hasChampion = !champion._gangName.empty();
    ChampionsLabel->SetText(hasChampion ? champion.gangName() : Localization::Get("BATTLE_FIELD_RESULT_NO_GANG"));
    LeagueScoreLabel->SetText(hasChampion ? std::to_string(champion.gangScore) : "--");
    // Page 1 without season scores, page 0 with them.
    TabCom->GetController("Contr_Battlefield_Tab")->SetSelectedIndex(_data->winSeasonScore.empty());
    const std::string cause = GetCloseCause(*_data);
    CloseCauseLabel->SetText(cause);
    CloseCauseLabel->SetVisible(!cause.empty());
    ShowFirstWin();

    _overviewWnd->SetData(_data);
    _personalWnd->SetData(_data);
    _statisticsWnd->SetData(_data);
    _tiantiWnd->SetData(_data);
}

void PanelBattlefieldResultMain::ShowFirstWin()
{
    const auto* bonus = Config<TBattlefieldFirstWin>().Get(_data->firstWinId);
    const bool hasWon = _data->result == LobbyBattlefieldHistoryDetailRes::Champion ||
                        _data->result == LobbyBattlefieldHistoryDetailRes::Won;
    // Page 1 needs both a bonus row and a win, and Champion counts as a win.
    BattleStateCom->GetController("rewardTimes_show")->SetSelectedIndex(bonus && hasWon);
    // Without a row there is no multiple to read. After a defeat the texts are still filled, but
    // the controller is on page 0.
    if (!bonus) return;
    FirstWinText->Fill({bonus->multiple});
    GDescBtn->SetTooltip(ui::Format(Localization::Get("FIRST_VICTORY_REWARD_TIPS"), {bonus->multiple}));
}

void PanelBattlefieldResultMain::OnCloseClick(ui::Event&)
{
    if (_isEnd) return Game::ReturnLobby();
    Close();
    // Reached only for a result opened by id; the lobby manager may be absent.
    if (const auto lobby = GameLobbyManager::Instance()) lobby->RequestSynRoleInfo();
}
