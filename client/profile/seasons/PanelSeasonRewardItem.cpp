/*
 * Draws one level of the pass: its number, whether it is reached, and the free, normal and epic
 * rewards. The state of each reward comes from SeasonPass::GetReward, and a claimable one passes
 * its click to the callback.
 */
#include "client/profile/seasons/PanelSeasonRewardItem.h"

#include "client/profile/seasons/SeasonPass.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/season.h"

PANEL(PanelSeasonRewardItem, nodes(GLevelText, GFreeItemLoader, GNormmalBuyLoader, GEpicBuyLoader),
      controllers(free, pay, epic, reached));

void PanelSeasonRewardItem::SetData(const BattlepassReward& at, const SeasonPass& pass, std::function<void()> claim)
{
    GLevelText->SetText(std::to_string(at.battlepassLv));
    SetPage("reached", pass.Level() >= at.battlepassLv);
    // Indexed by track, so the order must follow EBattlepassBuyState.
    const std::pair<Ref<ui::Loader>, const char*> places[] = {
        {GFreeItemLoader, "free"}, {GNormmalBuyLoader, "pay"}, {GEpicBuyLoader, "epic"}};
    for (const auto track : SeasonPass::Tracks) {
        const auto& [loader, page] = places[track];
        const auto reward = pass.GetReward(at, track);
        // SetData can run again on the same item; without this, handlers would pile up and one
        // click would claim several times.
        loader->onClick.Clear();
        loader->SetVisible(reward.has_value());
        if (!reward) {
            SetPage(page, "none");
            continue;
        }
        const bool isClaimable = reward->state == SeasonPass::Reward::Claimable;
        SetPage(page, reward->state);
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(loader)->SetData(reward->goods, reward->count, !isClaimable);
        // The callback is copied into the handler, which outlives this call.
        if (isClaimable) loader->onClick.Add(this, [claim](ui::Event&) { claim(); });
    }
}
