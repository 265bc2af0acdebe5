/*
 * Shows one laboratory as for sale, empty or at work, and asks for crystals to open the second one
 * or to end a research at once. Both requests leave their reply handler empty, because the answer
 * is a BattleTechTreesRep, which PanelBattleTechTreeMain listens for.
 */
#include "client/battle/techs/PanelBattleTechLabItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/tech.h"

PANEL(PanelBattleTechLabItem, nodes(GIconLoader, GTimeText, GTimeBar), clicks(OnFinishedClick, OnPurchaseClick),
      controllers(ClassTree_Type, Contro_State));

void PanelBattleTechLabItem::SetData(int32_t index, const BattleTechs& techs, std::function<void()> researchFinished)
{
    _index = index;
    // Only the address is kept, so techs has to live as long as the item uses it.
    _data = &techs;
    _onResearchFinishedCallback = std::move(researchFinished);
    SkeinPanel::SetData();
}

void PanelBattleTechLabItem::UpdateView()
{
    enum { ToBuy, Empty, AtWork };
    const BattleTechs::Lab& lab = _data->GetLab(_index);
    const bool isAtWork = lab.isOpen && lab.tech > 0;
    ShowIdle();
    SetPage("Contro_State", isAtWork ? AtWork : lab.isOpen ? Empty : ToBuy);
    if (!isAtWork) return;
    const auto* tech = Config<TBattleTechTreesInfo>().Get(lab.tech);
    const auto* cost = Config<TBattleTechTreesCost>().Get(lab.tech);
    SetPage("ClassTree_Type", static_cast<int32_t>(_data->GetTechTreeType(lab.tech)));
    ShowWork(tech ? tech->icon() : "", cost ? cost->costTime : 1, lab.end, _onResearchFinishedCallback);
}

void PanelBattleTechLabItem::OfferFinish(Ref<Component> window, const BattleTechs& techs, int32_t tech)
{
    // A technology that is in no laboratory brings up no box.
    if (const BattleTechs::Lab* lab = techs.FindLab(tech))
        UIManager::Instance()->ShowCrystalCostBox(
            Localization::Get("PanelBattlefieldTech_ConfirmQuickResearch"), lab->crystals, [window, tech] {
                // The player answers the box some time later, when the window may be gone, hence
                // the test.
                if (window)
                    Ask<QuickBattleTechTreesReq, BattleTechTreesRep>(window.Get(), {.id = tech}, [](const auto&) {});
            });
}

void PanelBattleTechLabItem::OnPurchaseClick(ui::Event&)
{
    // Told() needs a reply. ToBuy shows only after one, since a laboratory counts as open until
    // Take says otherwise.
    UIManager::Instance()->ShowCrystalCostBox(
        Localization::Get("PanelBattlefieldTech_OpenSecondLabTip"), _data->Told().openSlot, [self = Ref(this)] {
            if (self) Ask<OpenSecondLableReq, BattleTechTreesRep>(self.Get(), {}, [](const auto&) {});
        });
}
