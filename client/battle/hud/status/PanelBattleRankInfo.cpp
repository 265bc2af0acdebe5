/*
 * Shows the player's rank and the gang's rank on two buttons that lead to the ranking panels. The
 * view is redrawn when new rank data or new data of the main player arrives.
 */
#include "client/battle/hud/status/PanelBattleRankInfo.h"

#include "client/battle/situation/PanelBattleRank.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/core/Session.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/scenes/GameManager.h"

PANEL(PanelBattleRankInfo, nodes(GMyRankBtn, GGangRankBtn), clicks(OnMyRankClick, OnGangRankClick));

Ref<PanelBattleRankInfo> PanelBattleRankInfo::_instance;

void PanelBattleRankInfo::Start()
{
    _instance = this;
    // Ranks and gang membership come from different sources, and UpdateView reads both, so either
    // change has to redraw.
    GameManager::Instance()->OnSynLogicRankData.Add(this, &PanelBattleRankInfo::UpdatePanel);
    PlayerManager::Instance()->OnSynMainPlayer.Add(this, &PanelBattleRankInfo::UpdatePanel);
    SetStart();
    SetData();
}

static std::string TextOf(int32_t rank)
{
    // A rank of 3 gives "#3"; 0 or less means no rank and gives "--".
    return rank > 0 ? "#" + std::to_string(rank) : "--";
}

// In this battle, or outside it.
static bool IsMember()
{
    return GameUtils::HaveGang() || Session::EnterBattleData->gangId > 0;
}

void PanelBattleRankInfo::UpdateView()
{
    const LogicRankRep::Data& ranks = GameManager::Instance()->RankData();
    GMyRankBtn->SetText(TextOf(ranks.roleRank));
    // The rank needs a gang in this battle, while the badge below also appears for a gang known
    // from the battle's entry data. So a badge can stand beside "--".
    GGangRankBtn->SetText(TextOf(GameUtils::HaveGang() ? ranks.gangRank : 0));
    GGangRankBtn->SetIcon(GameUtils::BadgeIcon(IsMember() ? Session::EnterBattleData->_badgeId : ""));
}

void PanelBattleRankInfo::OnMyRankClick(ui::Event&)
{
    SitutationManager::Instance()->ShowPanel(PanelSituationMain::TabName::PanelBattleRank);
}

void PanelBattleRankInfo::OnGangRankClick(ui::Event&)
{
    // Without a gang there is no ranking to point to, so the click opens the gang panel instead.
    if (!IsMember()) return GameUtils::OpenGangManagePanel();
    SitutationManager::Instance()->ShowPanel(PanelSituationMain::TabName::PanelBattleRank,
                                             PanelBattleRank::PanelWarNews_Rank_Gang);
}
