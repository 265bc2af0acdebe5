#include "client/battle/techs/PanelBattleTechLabItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/tech.h"

PANEL(PanelBattleTechLabItem, nodes(GIconLoader, GTimeText, GTimeBar), clicks(OnFinishedClick, OnPurchaseClick),
      controllers(ClassTree_Type, Contro_State));

void PanelBattleTechLabItem::SetData(int32_t index, const BattleTechs& techs, std::function<void()> researchFinished)
{
    _index = index;
    _data = &techs;
    _onResearchFinishedCallback = std::move(researchFinished);
    SkeinPanel::SetData();
}

void PanelBattleTechLabItem::UpdateView()
{
    enum { ToBuy, Empty, AtWork };
    const BattleTechs::Lab& lab = _data->GetLab(_index);
    const bool isAtWork = lab.isOpen && lab.tech > 0;
    Countdown::Stop(GTimeText);
    GTimeBar->SetValue(0);
    SetPage("Contro_State", isAtWork ? AtWork : lab.isOpen ? Empty : ToBuy);
    if (!isAtWork) return;
    const auto* tech = Config<TBattleTechTreesInfo>().Get(lab.tech);
    const auto* cost = Config<TBattleTechTreesCost>().Get(lab.tech);
    ShowIcon(GIconLoader, tech ? tech->icon() : "");
    SetPage("ClassTree_Type", static_cast<int32_t>(_data->GetTechTreeType(lab.tech)));
    GTimeBar->SetMax(cost ? cost->costTime : 1);
    Countdown::Show(GTimeText, lab.end, _onResearchFinishedCallback, [this](int64_t seconds) {
        GTimeBar->SetValue(static_cast<double>(seconds));
        return UtilityTools::TimeParseToHmOrMs(seconds);
    });
}

// The window listens for what it leads to, whichever question it answers.
static constexpr auto heard = [](const auto&) {};

void PanelBattleTechLabItem::OfferFinish(const BattleTechs& techs, int32_t tech)
{
    if (const BattleTechs::Lab* lab = techs.FindLab(tech))
        UIManager::Instance()->ShowCrystalCostBox(
            Localization::Get("PanelBattlefieldTech_ConfirmQuickResearch"), lab->crystals, [tech] {
                Ask<QuickBattleTechTreesReq, BattleTechTreesRep>(UIManager::Instance().Get(), {.id = tech}, heard);
            });
}

void PanelBattleTechLabItem::OnPurchaseClick(ui::Event&)
{
    UIManager::Instance()->ShowCrystalCostBox(
        Localization::Get("PanelBattlefieldTech_OpenSecondLabTip"), _data->Told().openSlot,
        [] { Ask<OpenSecondLableReq, BattleTechTreesRep>(UIManager::Instance().Get(), {}, heard); });
}
