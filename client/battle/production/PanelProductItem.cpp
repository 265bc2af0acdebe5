/*
 * Shows one weapon of the factory's list and turns a tap into a build order or an unlock question.
 * The conditions in the server's reply and the stocks known to PanelProductMain decide:
 * RefreshCost works out which cost applies, whether it can be paid and what is missing, and leaves
 * the result in _canBuild and _canUnlock. OnItemClick reads just these two flags, so the tap does
 * what the last refresh showed.
 */
#include "client/battle/production/PanelProductItem.h"

#include "client/battle/production/PanelProductMain.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/technology/units/PanelTechnology.h"
#include "client/technology/units/PanelTechnologyDetailTip.h"
#include "client/ui/goods/Costs.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/goods.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

PANEL(PanelProductItem, nodes(GNameText, GConditionText, GOwnNumberText, GIconLoader, GCostList),
      clicks(OnShowDetailClick, OnBtTechClick), controllers(IsLeague, ErrorText_Change, Jump_IsShow));

// The conditions that aren't met, but for the lock: technologies first.
static std::vector<std::string> ListMissing(const CreateUnitInfo& unit)
{
    std::vector<std::string> missing;
    for (const Shared<UnLockCondition>& condition : unit.conditions) {
        if (condition->state) continue;
        if (condition->type.value == UnLockType::science) {
            missing.insert(missing.begin(), Localization::Get("MESSAGEBOX_NEED_SCIENCE"));
        } else if (condition->type.value == UnLockType::build) {
            // An unknown building leaves the name empty but keeps the line, so the condition still
            // shows as missing.
            const auto* building = Config<TCombatWeaponInfo>().Get(condition->id);
            missing.push_back(ui::Format(Localization::Get("MESSAGEBOX_NEED_BUILD"),
                                         {building ? building->name() : "", condition->level}));
        }
    }
    return missing;
}

void PanelProductItem::Start()
{
    Panel->onClick.Add(this, &PanelProductItem::OnItemClick);
    SetStart();
}

void PanelProductItem::SetData(const Shared<CreateUnitInfo>& info, const Ref<PanelProductMain>& parent)
{
    // UpdateView needs both, so they are stored before the base's SetData.
    _info = info;
    _csProductMain = parent;
    Panel->SetName(std::to_string(info->goodsId)); // for the tutorial
    SkeinPanel::SetData();
}

void PanelProductItem::UpdateView()
{
    const Goods* row = GoodsManager::GetGoods(_info->goodsId);
    GNameText->SetText(row ? row->name() : "");
    ShowIcon(GIconLoader, row ? row->icon() : "");
    SetPage("IsLeague", row && row->flag == 1);
    // A weapon without an entry in the stocks counts as 0 owned.
    const int32_t* owned = _csProductMain->Data().ress.Get(_info->goodsId);
    GOwnNumberText->SetText(std::to_string(owned ? *owned : 0));
    RefreshCost();
}

void PanelProductItem::RefreshCost()
{
    const bool isLocked = PanelProductMain::Lacks(*_info, UnLockType::armamentLock);
    const bool needsTech = PanelProductMain::Lacks(*_info, UnLockType::science);
    const bool isReady = !needsTech && !PanelProductMain::Lacks(*_info, UnLockType::build);
    std::vector<ConsumeData> costs;
    // The lock comes first: a locked weapon shows the price of unlocking even when its other
    // conditions are met. One that isn't locked but waits for science or a building shows no
    // price.
    if (isLocked)
        costs = _csProductMain->GetUnlockCost(_info->goodsId);
    else if (isReady)
        costs = _csProductMain->CostsOf(*_info);
    const bool canPay = IsEnough(costs);
    // At most one of the two flags is set, since they disagree on isLocked.
    _canUnlock = isLocked && canPay;
    _canBuild = !isLocked && isReady && canPay;

    std::vector<std::string> missing = ListMissing(*_info);
    // Resources are named only when no other condition is listed: a locked weapon that lacks a
    // building and the money to unlock it names just the building.
    if (missing.empty() && !canPay) missing.push_back(Localization::Get("MESSAGEBOX_NEED_RECOURCES"));
    if (_canUnlock) missing.push_back(Localization::Get("PRODUCT_LOCKED"));
    GConditionText->SetText(fmt::format("{}", fmt::join(missing, "\n")));
    ShowCosts(GCostList, costs);
    GCostList->SetVisible(GCostList->CountChildren() > 0);
    SetPage("Jump_IsShow", needsTech);
    SetPage("ErrorText_Change", !_canBuild);
}

void PanelProductItem::OnItemClick(ui::Event&)
{
    if (_canBuild)
        _csProductMain->OnBuild(*_info);
    else if (_canUnlock)
        _csProductMain->ShowUnlockConfirmPanel(*_info);
}

void PanelProductItem::OnShowDetailClick(ui::Event& event)
{
    // Keeps the tap from reaching the panel, whose click would order or unlock.
    event.Stop();
    constexpr int32_t Level = 1;
    UIManager::Instance()->AddPopupPanel<PanelTechnologyDetailTip>()->SetData(Level, _info->goodsId);
}

// The pages there, from the ground on, stand in the order of the factory's tabs.
void PanelProductItem::OnBtTechClick(ui::Event& event)
{
    event.Stop();
    UIManager::Instance()->OpenPanel("PanelTechnology", e_ground + _csProductMain->curSelectedTab());
}
