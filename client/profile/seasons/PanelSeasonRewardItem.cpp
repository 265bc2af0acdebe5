#include "client/profile/seasons/PanelSeasonRewardItem.h"

#include "client/ui/PanelPartGoods.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/season.h"

PANEL(PanelSeasonRewardItem, nodes(GLevelText, GFreeItemLoader, GNormmalBuyLoader, GEpicBuyLoader),
      controllers(free, pay, epic, reached));

static std::vector<int32_t> RewardOf(const BattlepassReward& reward, int32_t track)
{
    const std::vector<int32_t> goods = config::ReadInts(track == 0   ? reward.rewardFree()
                                                        : track == 1 ? reward.rewardPay()
                                                                     : reward.rewardEpic(),
                                                        '|');
    return goods.size() == 2 ? goods : std::vector<int32_t>();
}

PanelSeasonRewardItem::RewardState PanelSeasonRewardItem::GetRewardState(const BattlepassReward& reward, int32_t track,
                                                                         const Progress& progress)
{
    if (RewardOf(reward, track).empty()) return None;
    if (progress.level < reward.battlepassLv || progress.buyState < track) return Locked;
    return progress.receivedState < track ? Claimable : Claimed;
}

bool PanelSeasonRewardItem::HasClaimable(const BattlepassReward& reward, const Progress& progress)
{
    for (const int32_t track : {0, 1, 2})
        if (GetRewardState(reward, track, progress) == Claimable) return true;
    return false;
}

void PanelSeasonRewardItem::SetData(const BattlepassReward& reward, const Progress& progress,
                                    std::function<void()> claim)
{
    GLevelText->SetText(std::to_string(reward.battlepassLv));
    SetPage("reached", progress.level >= reward.battlepassLv);
    int32_t track = 0;
    for (const auto& [loader, page] :
         {std::pair(GFreeItemLoader, "free"), std::pair(GNormmalBuyLoader, "pay"), std::pair(GEpicBuyLoader, "epic")}) {
        const RewardState state = GetRewardState(reward, track, progress);
        SetPage(page, state);
        loader->onClick.Clear();
        if (state != None) {
            const std::vector<int32_t> goods = RewardOf(reward, track);
            SkeinManager::CreateGLoaderObject<PanelPartGoods>(loader)->SetData(goods[0], goods[1], state != Claimable);
        }
        if (state == Claimable) loader->onClick.Add(this, [claim](ui::Event&) { claim(); });
        track++;
    }
}
