#include "client/battle/production/PanelProductItem.h"

#include "client/battle/production/PanelProductMain.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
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

void PanelProductItem::Start()
{
    Panel->onClick.Add(this, &PanelProductItem::OnItemClick);
    SetStart();
}

void PanelProductItem::SetData(const Shared<CreateUnitInfo>& info, const Ref<PanelProductMain>& parent)
{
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
    const int32_t* owned = _csProductMain->Data().ress.Get(_info->goodsId);
    GOwnNumberText->SetText(std::to_string(owned ? *owned : 0));
    RefreshCost();
}

void PanelProductItem::RefreshCost()
{
    std::vector<std::string> missing;
    bool isLocked = false, needsTech = false, needsBuilding = false;
    for (const Shared<UnLockCondition>& condition : _info->conditions) {
        if (condition->state) continue;
        if (condition->type.value == UnLockType::science) {
            needsTech = true;
            missing.insert(missing.begin(), Localization::Get("MESSAGEBOX_NEED_SCIENCE"));
        } else if (condition->type.value == UnLockType::build) {
            needsBuilding = true;
            const auto* building = Config<TCombatWeaponInfo>().Get(condition->id);
            missing.push_back(ui::Format(Localization::Get("MESSAGEBOX_NEED_BUILD"),
                                         {building ? building->name() : "", condition->level}));
        } else if (condition->type.value == UnLockType::armamentLock) {
            isLocked = true;
        }
    }
    std::vector<ConsumeData> costs;
    const bool isReady = !needsTech && !needsBuilding;
    if (isLocked) {
        missing.push_back(Localization::Get("PRODUCT_LOCKED"));
        costs = _csProductMain->GetUnlockCost(_info->goodsId);
    } else if (isReady) {
        costs = _csProductMain->CostsOf(*_info);
        if (!IsEnough(costs)) missing = {Localization::Get("MESSAGEBOX_NEED_RECOURCES")};
    }
    _canUnlock = isLocked && isReady && IsEnough(costs);
    _canBuild = !isLocked && isReady && IsEnough(costs);
    ShowCosts(GCostList, costs);
    GCostList->SetVisible(GCostList->CountChildren() > 0);
    GConditionText->SetText(fmt::format("{}", fmt::join(missing, "\n")));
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
    event.Stop();
    constexpr int32_t Level = 1;
    UIManager::Instance()->AddPopupPanel<PanelTechnologyDetailTip>()->SetData(Level, _info->goodsId);
}

// Its tabs begin with others.
void PanelProductItem::OnBtTechClick(ui::Event& event)
{
    event.Stop();
    constexpr int32_t FirstOfUnits = 2;
    UIManager::Instance()->OpenPanel("PanelTechnology", _csProductMain->curSelectedTab() + FirstOfUnits);
}
