#include "client/battle/hud/status/PanelBattleRankInfo.h"

#include "client/core/Session.h"
#include "client/session/GameManager.h"
#include "client/session/PlayerManager.h"
#include "client/session/PlayerShortcuts.h"
#include "client/ui/NotOpenYet.h"
#include "client/ui/SkeinManager.h"

PANEL(PanelBattleRankInfo, nodes(GMyRankBtn, GGangRankBtn), clicks(OnMyRankClick, OnGangRankClick));

Ref<PanelBattleRankInfo> PanelBattleRankInfo::_instance;

void PanelBattleRankInfo::Start()
{
    _instance = this;
    _noHaveGangUrl = GGangRankBtn->GetIcon();
    GameManager::Instance()->OnSynLogicRankData.Add(this, &PanelBattleRankInfo::UpdatePanel);
    SetStart();
    SetData();
}

static std::string TextOf(int32_t rank)
{
    return rank > 0 ? "#" + std::to_string(rank) : "--";
}

void PanelBattleRankInfo::UpdateView()
{
    const LogicRankRep::Data& ranks = GameManager::Instance()->RankData();
    GMyRankBtn->SetText(TextOf(ranks.roleRank));
    GGangRankBtn->SetText(TextOf(GameUtils::HaveGang() ? ranks.gangRank : 0));
    const auto& entry = Session::EnterBattleData;
    const bool hasBadge = entry && (GameUtils::HaveGang() || entry->gangId > 0);
    GGangRankBtn->SetIcon(hasBadge ? SkeinManager::GetLocalUrl(SkeinManager::Icons, entry->badgeId()) : _noHaveGangUrl);
}

void PanelBattleRankInfo::OnMyRankClick(ui::Event&)
{
    ShowNotOpenYet();
}

void PanelBattleRankInfo::OnGangRankClick(ui::Event&)
{
    ShowNotOpenYet();
}
