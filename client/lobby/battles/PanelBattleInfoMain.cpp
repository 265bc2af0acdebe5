/*
 * Shows one battlefield in a popup and opens further dialogs from it. SetData keeps two ids, Start
 * loads the package with the maps, and UpdateView looks the rows up and fills the facts, the
 * rewards of the first rank and the bonus for a first win. Update keeps the hints beside the two
 * reward lists in step with their scrolling. The click handlers look up the battlefield or its
 * rewards again by the kept id, so no row pointer is stored.
 */
#include "client/lobby/battles/PanelBattleInfoMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/lobby/battles/BattleFacts.h"
#include "client/lobby/battles/PanelAvailableTroopDialog.h"
#include "client/lobby/battles/PanelRewardDialog.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>

PANEL(PanelBattleInfoMain,
      nodes(GBgLoader, GBattlefieldName, DescriptionText, GConditionText, FirstWinText, GBattleTime, VoteTime,
            GPlayerNumText, GGangPeopleNumText, GNormalRewardList, GDayRewardList, NormalRewardBtn, DayRewardBtn,
            GDescBtn, TitleResourceCom),
      clicks(OnShowDescClick, OnOpenAvailableTroopClick, OnOpenNormalRewardClick, OnOpenDayRewardClick, OnCloseClick),
      controllers(rewards, dayRewards, rewardTimes_show, MoreIcon1, MoreIcon2));

static constexpr const char* Maps = "局势图";

void PanelBattleInfoMain::SetData(int32_t battleId, int32_t firstWinID)
{
    _battleId = battleId;
    _firstWinID = firstWinID;
    SkeinPanel::SetData();
}

void PanelBattleInfoMain::Start()
{
    // ShowFacts takes its background from this package, so it has to be loaded before that picture
    // is asked for.
    SkeinManager::LoadPackage(Maps);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}

// What each rank brings, the first rank first.
template <class Table>
static std::vector<PanelRewardDialog::Rank> RewardsOf(int32_t battlefield)
{
    // Rows are taken in the order of the table without sorting, so the table must list a
    // battlefield's first rank first: ShowFirst shows the front entry.
    std::vector<PanelRewardDialog::Rank> ranks;
    for (const auto& row : Config<Table>()._data)
        if (row.id == battlefield) ranks.push_back({row.rank(), row.Goods()});
    return ranks;
}

static void ShowFirst(Ref<ui::Controller> isThere, Ref<ui::List> list, Ref<ui::Button> more,
                      const std::vector<PanelRewardDialog::Rank>& ranks)
{
    isThere->SetSelectedIndex(!ranks.empty());
    // front() may not be called on an empty vector, so a battlefield without ranks passes an empty
    // list of goods instead.
    ShowRewards(list, ranks.empty() ? std::vector<config::GoodsCount>() : ranks.front().goods);
    more->SetVisible(!ranks.empty());
}

void PanelBattleInfoMain::UpdateView()
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(_battleId);
    // An unknown id leaves the panel as it was.
    if (!battlefield) return;
    ShowFacts(*battlefield);
    ShowFirst(Panel->GetController("rewards"), GNormalRewardList, NormalRewardBtn,
              RewardsOf<TBattlefieldReward>(_battleId));
    ShowFirst(Panel->GetController("dayRewards"), GDayRewardList, DayRewardBtn,
              RewardsOf<TBattlefieldDayReward>(_battleId));
    const BattlefieldFirstWin* win = Config<TBattlefieldFirstWin>().Get(_firstWinID);
    // Written before the return, so that a battlefield without a first win goes to page 0 instead
    // of keeping the page of an earlier one.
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
    // A text of one byte stands for no condition and is shown as empty.
    GConditionText->SetText(ui::Marked{condition.size() > 1 ? condition : ""});
    GBattleTime->SetText(BattleFacts::Minutes(battlefield.timeLimit));
    VoteTime->SetText(BattleFacts::Minutes(battlefield.canVoteTime));
    GPlayerNumText->SetText(ui::Format(Localization::Get("BATTLE_INFO_PLAYER_NUM"), {battlefield.playerLimit}));
    GGangPeopleNumText->SetText(BattleFacts::Range(battlefield));
}

// Whether there is more to the right, to the left or on both sides.
void PanelBattleInfoMain::ShowMore(const char* controller, const Ref<ui::List>& list)
{
    enum { Nothing, Right, Left, Both };
    const ui::Scroll& scroll = *list->GetScroll();
    const float share = scroll.GetPercent().x;
    // CanMove is asked first, because a list that fits has nothing more to show, whatever its
    // share says. Otherwise a share of 0 gives Right, 0.4 gives Both and 1 gives Left. The enum's
    // values are page numbers, so their order has to match the controller's pages.
    SetPage(controller, !scroll.CanMove(0) ? Nothing : share <= 0 ? Right : share >= 1 ? Left : Both);
}

void PanelBattleInfoMain::Update()
{
    // Asked again on each update, so the hints follow both dragging and a new set of rewards.
    ShowMore("MoreIcon1", GNormalRewardList);
    ShowMore("MoreIcon2", GDayRewardList);
}

void PanelBattleInfoMain::OnShowDescClick(ui::Event&)
{
    if (const Battlefield* battlefield = Config<TBattlefield>().Get(_battleId))
        UIManager::Instance()->ShowTextDialog(battlefield->description());
}

void PanelBattleInfoMain::OnOpenAvailableTroopClick(ui::Event&)
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(_battleId);
    if (!battlefield) return;
    std::vector<int32_t> troops;
    // The three lists become one in the order army, air, navy. Nothing removes a unit that is
    // named in two of them.
    for (const std::string& list :
         {battlefield->armyProduceList(), battlefield->airProduceList(), battlefield->navyProduceList()})
        std::ranges::copy(config::ReadInts(list, ','), std::back_inserter(troops));
    UIManager::Instance()->AddPopupPanel<PanelAvailableTroopDialog>()->SetData(troops);
}

void PanelBattleInfoMain::OnOpenNormalRewardClick(ui::Event&)
{
    // Hands over the ranks in full, where the panel itself shows just the first.
    UIManager::Instance()->AddPopupPanel<PanelRewardDialog>()->SetData("BATTLE_INFO_REWARDS",
                                                                       RewardsOf<TBattlefieldReward>(_battleId));
}

void PanelBattleInfoMain::OnOpenDayRewardClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelRewardDialog>()->SetData("BATTLE_INFO_DAY_REWARDS",
                                                                       RewardsOf<TBattlefieldDayReward>(_battleId));
}
