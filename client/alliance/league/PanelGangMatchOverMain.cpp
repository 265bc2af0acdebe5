/*
 * Asks the lobby for the outcome of a league season as soon as the panel starts, keeps the reply
 * in _data and fills the panel from it. The reward button sends the season back to the lobby. Once
 * that is answered, the panel closes and the final ranking of the same season and battlefield
 * opens in its place.
 */
#include "client/alliance/league/PanelGangMatchOverMain.h"

#include "client/alliance/league/PanelTournamentFinalsRank.h"
#include "client/core/ConfigSets.h"
#include "client/session/player/LobbyScreen.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/role.h"
#include "toolkit/design/Format.h"

PANEL(PanelGangMatchOverMain,
      nodes(GTitleText, GGangText, GRankText, GGlodText, GDiamondText, GMedalText, GGangIconLoader),
      clicks(OnGetRewardClick, OnCloseClick), controllers(Medal_Show, HasResult));

void PanelGangMatchOverMain::Start()
{
    SetStart();
    AskToShow<LobbyAnimationMatchOverReq, LobbyAnimationMatchOverRep>(this, {},
                                                                      &PanelGangMatchOverMain::OnMatchOverRep);
}

void PanelGangMatchOverMain::OnMatchOverRep(const LobbyAnimationMatchOverRep::Data& reply)
{
    _data = Share(reply);
    SetData();
}

void PanelGangMatchOverMain::UpdateView()
{
    SetPage("HasResult", "on");
    GGangText->SetText(_data->gangName());
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(GGangIconLoader)) flag->SetData(_data->falg);
    GTitleText->Fill({_data->season});
    GRankText->Fill({_data->rank});
    GGlodText->SetText(ui::Format("x{0}", {_data->gold}));
    GDiamondText->SetText(ui::Format("x{0}", {_data->diamond}));
    const LobbyAchievementMetal* medal = Config<TLobbyAchievementMetal>().Get(_data->medal);
    // An id of 1 or more turns the medal's page on, whether or not the table has a row for it. The
    // row is needed for the name alone, which is left empty without one.
    SetPage("Medal_Show", _data->medal >= 1);
    GMedalText->SetText(medal ? medal->name() : "");
}

void PanelGangMatchOverMain::OnGetRewardClick(ui::Event&)
{
    // A click before the reply has come does nothing, since the season to claim is not known yet.
    if (_data)
        Ask<LobbyGainLeagueMatchRewardReq, LobbyGainLeagueMatchRewardRep>(
            this, {.season = _data->season}, &PanelGangMatchOverMain::OnGetMatchOverRewardRep);
}

void PanelGangMatchOverMain::OnGetMatchOverRewardRep(const LobbyGainLeagueMatchRewardRep::Data&)
{
    Close();
    UIManager::Instance()->AddPopupPanel<PanelTournamentFinalsRank>()->SetData(_data->season, _data->battleId);
    LobbyScreen::Current()->SetHasReward(false);
}
