/*
 * Draws a laboratory of the lobby from the shared TechTrees and offers to buy it or to end its
 * research early. UpdateView picks the page and starts the countdown, whose end is passed to the
 * owner's callback. Purchases and quick finishes go out through Change, which ignores the reply
 * itself.
 */
#include "client/technology/trees/PanelLabItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/technology/trees/TechTrees.h"
#include "client/ui/boxes/BuyForGems.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/tech.h"
#include "toolkit/design/Format.h"

PANEL(PanelLabItem, nodes(GIconLoader, GTimeText, GTimeBar), clicks(OnFinishedClick, OnPurchaseClick),
      controllers(Contro_Type, Contro_State));

void PanelLabItem::SetData(int32_t index, const TechTrees& trees, std::function<void(int32_t)> researchFinished)
{
    _index = index;
    _treeData = &trees;
    _onResearchFinishedCallback = std::move(researchFinished);
    SkeinPanel::SetData();
}

void PanelLabItem::UpdateView()
{
    enum { ToBuy, Empty, AtWork, AtWorkWithFreeTime };
    const TechTrees::Lab lab = _treeData->GetLab(_index);
    const TechTreesInfo* tech = Config<TTechTreesInfo>().Get(lab.tech);
    // Laboratories open in order: with a researchNum of 1, index 0 is open and index 1 is still to
    // be bought.
    const bool isOpen = _index < _treeData->Told().researchNum;
    const bool isAtWork = isOpen && lab.tech > 0;
    // Clears the countdown of an earlier draw first, since the early return below would leave it
    // running.
    ShowIdle();
    SetPage("Contro_State", !isOpen                            ? ToBuy
                            : !isAtWork                        ? Empty
                            : _treeData->GetLastFreeTime() > 0 ? AtWorkWithFreeTime
                                                               : AtWork);
    if (!isAtWork) return;
    // Types count from 1 and pages from 0, so Airman (1) shows page 0.
    if (tech) SetPage("Contro_Type", tech->type - 1);
    const TechTreesCost* cost = tech ? _treeData->PriceOfNext(static_cast<ETechTreeType>(tech->type)) : nullptr;
    // Without a price the bar gets a maximum of 1, not 0. The id is captured by value, because the
    // local lab is gone when the countdown ends.
    ShowWork(tech ? tech->icon() : "", cost ? cost->costTime : 1, lab.end,
             [this, id = lab.tech] { _onResearchFinishedCallback(id); });
}

void PanelLabItem::OnFinishedClick(ui::Event&)
{
    // The remaining time is taken anew from the clock, as it has run on since the last draw.
    const TechTrees::Lab& lab = _treeData->GetLab(_index);
    OfferQuickFinish(Ref(this), *_treeData, lab, lab.end - ServerClock::Now());
}

// The window listens for the trees as each change leaves them.
template <class Request>
static void Change(const Ref<Component>& asker, typename Request::Data body)
{
    // The player may confirm after the window has gone; then nothing is sent.
    if (asker) Ask<Request, LobbyTechTreesRep>(asker.Get(), std::move(body), [](const auto&) {});
}

void PanelLabItem::OfferQuickFinish(Ref<Component> window, const TechTrees& trees, const TechTrees::Lab& lab,
                                    int64_t paid)
{
    // Milliseconds become whole seconds, and a research already past its end counts as 0: 90500 ms
    // left gives 90.
    const int64_t seconds = std::max<int64_t>(0, (lab.end - ServerClock::Now()) / 1000);
    // Takes the id, not the reference to the lab, because it runs after this method has returned.
    const auto finish = [window, tech = lab.tech] { Change<LobbyTechTreesQuickReq>(window, {.techId = tech}); };
    // Free time goes before diamonds. The title names the smaller of the two times: with 90
    // seconds left and 60 free it shows 60.
    if (const int64_t free = trees.GetLastFreeTime(); free > 0)
        return Confirm(window.Get(), "",
                       ui::Format(Localization::Get("PanelTechTreeNewLab_FinishResearchTitle_FREE"),
                                  {UtilityTools::TimeParseToHmOrMs(std::min(seconds, free))}),
                       finish);
    BuyForGems(window.Get(), "", Localization::Get("PanelTechTreeNewLab_FinishResearchTitle"),
               TechTrees::GetQuickFinishDiamondCost(paid / 1000), finish);
}

void PanelLabItem::OnPurchaseClick(ui::Event&)
{
    BuyForGems(this, "", Localization::Get("PanelTechTreeNewLab_FinishUnlockTitle"), _treeData->Told().openSlot,
               [this] { Change<LobbyTechTreesSlotReq>(Ref<Component>(this), {}); });
}
