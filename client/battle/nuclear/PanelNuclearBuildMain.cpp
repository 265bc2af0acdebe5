/*
 * Shows how far the collection for the bomb has come, for each kind of goods and as a whole, and
 * ranks those who gave. Start asks for the state, and one reply fills the resource list, the bar
 * and the ranking.
 */
#include "client/battle/nuclear/PanelNuclearBuildMain.h"

#include "client/battle/nuclear/NuclearResources.h"
#include "client/battle/nuclear/PanelNuclearBuildResItem.h"
#include "client/battle/nuclear/PanelNuclearDonateRankingItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelNuclearBuildMain, nodes(GNuclearSlider, GArrowSlider, GResourceItemList, GRankingItemList),
      clicks(OnCloseClick, OnOpenDescClick), controllers(ranking));

void PanelNuclearBuildMain::Start()
{
    AskToShow<LogicNuclearInfoReq, LogicNuclearInfoRes>(this, {}, &PanelNuclearBuildMain::OnLogicNuclearInfoRes);
    SetStart();
}

void PanelNuclearBuildMain::OnLogicNuclearInfoRes(const LogicNuclearInfoRes::Data& reply)
{
    SkeinTools::SetGListData<PanelNuclearBuildResItem>(
        GResourceItemList, NuclearResources::Needed(), [&](auto& item, const config::GoodsCount& needed, int32_t) {
            // Goods nobody has given yet are missing from the reply and count as 0. The rows
            // follow the needed goods, so each of these has a row.
            const int64_t* collected = reply.resourceProcessList.Get(needed.goodsId);
            item.SetData(needed.goodsId, collected ? *collected : 0, needed.count);
        });
    const int64_t total = NuclearResources::Total();
    NuclearResources::Show(NuclearResources::Collected(reply.resourceProcessList), GNuclearSlider, GArrowSlider);

    // A copy, because the reply is constant and sorting works in place.
    auto ranking = reply.rankingBeanList;
    // Highest share first, and equals keep the order of the reply: 30, 50, 30 become 50, 30, 30.
    // Ranks are counted from the index, so these get 1, 2 and 3 and equals don't share one.
    std::ranges::stable_sort(ranking, std::greater(), [](const auto& each) { return each->donatePercent; });
    SetPage("ranking", !ranking.empty());
    SkeinTools::SetGListData<PanelNuclearDonateRankingItem>(
        GRankingItemList, ranking,
        [total](auto& item, const auto& each, int32_t index) { item.SetData(index + 1, *each, total); });
}

void PanelNuclearBuildMain::OnOpenDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(Localization::Get("BATTLE_NUCLEAR_BUILD_EXPLAIN"));
}
