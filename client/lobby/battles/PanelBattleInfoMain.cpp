#include "client/lobby/battles/PanelBattleInfoMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/lobby/battles/BattleFacts.h"
#include "client/lobby/battles/PanelRewardDialog.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/weapon.h"
#include "toolkit/widgets/Button.h"

PANEL(PanelBattleInfoMain,
      nodes(GBgLoader, GBattlefieldName, DescriptionText, GConditionText, FirstWinText, GBattleTime, VoteTime,
            GPlayerNumText, GGangPeopleNumText, GNormalRewardList, GDayRewardList, TroopList, NormalRewardBtn,
            DayRewardBtn, GDescBtn, TitleResourceCom),
      clicks(OnShowDescClick, OnOpenNormalRewardClick, OnOpenDayRewardClick, OnCloseClick),
      controllers(rewards, dayRewards, rewardTimes_show));

static constexpr const char* Maps = "局势图";

void PanelBattleInfoMain::SetData(int32_t battleId, int32_t firstWinID)
{
    _battleId = battleId;
    _firstWinID = firstWinID;
    SkeinPanel::SetData();
}

void PanelBattleInfoMain::Start()
{
    SkeinManager::LoadPackage(Maps);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}

// What each rank brings, the first rank first.
template <class Table>
static std::vector<PanelRewardDialog::Rank> RewardsOf(int32_t battlefield)
{
    std::vector<PanelRewardDialog::Rank> ranks;
    for (const auto& row : Config<Table>()._data)
        if (row.id == battlefield) ranks.push_back({row.rank(), row.Goods()});
    return ranks;
}

static void ShowFirst(Ref<ui::Controller> isThere, Ref<ui::List> list, Ref<ui::Button> more,
                      const std::vector<PanelRewardDialog::Rank>& ranks)
{
    isThere->SetSelectedIndex(!ranks.empty());
    ShowRewards(list, ranks.empty() ? std::vector<config::GoodsCount>() : ranks.front().goods);
    more->SetVisible(ranks.size() > 1);
}

void PanelBattleInfoMain::UpdateView()
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(_battleId);
    if (!battlefield) return;
    ShowFacts(*battlefield);
    ShowTroops(*battlefield);
    ShowFirst(Panel->GetController("rewards"), GNormalRewardList, NormalRewardBtn,
              RewardsOf<TBattlefieldReward>(_battleId));
    ShowFirst(Panel->GetController("dayRewards"), GDayRewardList, DayRewardBtn,
              RewardsOf<TBattlefieldDayReward>(_battleId));
    const BattlefieldFirstWin* win = Config<TBattlefieldFirstWin>().Get(_firstWinID);
    Panel->GetController("rewardTimes_show")->SetSelectedIndex(win != nullptr);
    if (!win) return;
    FirstWinText->Fill({win->multiple});
    GDescBtn->SetTooltip(ui::Format(Localization::Get("FIRST_VICTORY_REWARD_TIPS"), {win->multiple}));
}

void PanelBattleInfoMain::ShowFacts(const Battlefield& battlefield)
{
    const std::string condition = battlefield.winDescription();
    GBgLoader->SetUrl(SkeinManager::GetLocalUrl(Maps, battlefield.mapFile()));
    GBattlefieldName->SetText(battlefield.name());
    DescriptionText->SetText(battlefield.description());
    GConditionText->SetText(ui::Marked{condition.size() > 1 ? condition : ""});
    GBattleTime->SetText(BattleFacts::Minutes(battlefield.timeLimit));
    VoteTime->SetText(BattleFacts::Minutes(battlefield.canVoteTime));
    GPlayerNumText->SetText(std::to_string(battlefield.playerLimit));
    GGangPeopleNumText->SetText(BattleFacts::Range(battlefield));
}

void PanelBattleInfoMain::ShowTroops(const Battlefield& battlefield)
{
    TroopList->ReturnItems();
    for (const std::string& list :
         {battlefield.armyProduceList(), battlefield.airProduceList(), battlefield.navyProduceList()})
        for (int32_t id : config::ReadInts(list, ',')) {
            const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(id);
            if (!weapon) continue;
            const Ref<ui::Container> item = TroopList->AddItem();
            item->GetController("markdisplay")->SetSelectedIndex(weapon->flag == 1);
            item->SetText(weapon->name());
            item->SetIcon(SkeinManager::GetLocalUrl(SkeinManager::Icons, weapon->artPrefix()));
        }
}

void PanelBattleInfoMain::OnShowDescClick(ui::Event&)
{
    if (const Battlefield* battlefield = Config<TBattlefield>().Get(_battleId))
        UIManager::Instance()->ShowTextDialog(battlefield->description(), battlefield->name());
}

void PanelBattleInfoMain::OnOpenNormalRewardClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelRewardDialog>()->SetData("BATTLE_INFO_REWARDS",
                                                                       RewardsOf<TBattlefieldReward>(_battleId));
}

void PanelBattleInfoMain::OnOpenDayRewardClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelRewardDialog>()->SetData("BATTLE_INFO_DAY_REWARDS",
                                                                       RewardsOf<TBattlefieldDayReward>(_battleId));
}
