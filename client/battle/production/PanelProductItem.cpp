#include "client/battle/production/PanelProductItem.h"

#include "client/battle/production/PanelProductMain.h"
#include "client/battle/queues/PanelTroopsRowInfo.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/Utility.h"
#include "client/technology/units/PanelTechnologyDetailTip.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/goods.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

#include <cmath>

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
    std::string missing;
    bool isLocked = false, needsTech = false, needsBuilding = false;
    for (const Shared<UnLockCondition>& condition : _info->conditions) {
        if (condition->state) continue;
        if (condition->type.value == UnLockType::science) {
            needsTech = true;
            missing.insert(0, Localization::Get("MESSAGEBOX_NEED_SCIENCE") + "\n");
        } else if (condition->type.value == UnLockType::build) {
            needsBuilding = true;
            const auto* building = Config<TCombatWeaponInfo>().Get(condition->id);
            missing += ui::Format(Localization::Get("MESSAGEBOX_NEED_BUILD"),
                                  {building ? building->name() : "", condition->level}) +
                       "\n";
        } else if (condition->type.value == UnLockType::armamentLock) {
            isLocked = true;
        }
    }
    GCostList->ReturnItems();
    _canBuild = _canUnlock = false;
    if (isLocked) {
        missing += Localization::Get("PRODUCT_LOCKED");
        _canUnlock = SetRes(0, PanelProductMain::GetUnlockCost(_info->goodsId)) && !needsTech && !needsBuilding;
    } else if (!needsTech && !needsBuilding) {
        std::map<int32_t, int32_t> costs{{GT_MONEY, _info->money}};
        for (const auto& [goods, count] : _info->ress)
            costs[goods] = count;
        constexpr float Inexact = 0.1f;
        _canBuild = SetRes(static_cast<int32_t>(std::floor(_info->time + Inexact)), costs);
        if (!_canBuild) missing = Localization::Get("MESSAGEBOX_NEED_RECOURCES");
    }
    GCostList->SetVisible(GCostList->CountChildren() > 0);
    GConditionText->SetText(missing);
    SetPage("Jump_IsShow", needsTech);
    SetPage("ErrorText_Change", !_canBuild);
}

bool PanelProductItem::SetRes(int32_t seconds, const std::map<int32_t, int32_t>& ress)
{
    const auto add = [this](const std::string& icon, const PanelTroopsRowInfo::Values& values) {
        SkeinManager::GListAddItemFromPool<PanelTroopsRowInfo>(GCostList)->InitData(icon, values);
    };
    if (seconds > 0) add("gTime", {.text = Utility::SecondsToTimeLeftString(seconds)});
    const ManufactureInfoRes::Data& stock = _csProductMain->Data();
    bool hasAll = true;
    for (const auto& [goods, count] : ress) {
        const int32_t* owned = stock.ress.Get(goods);
        const bool isEnough = (goods == GT_MONEY ? stock.money : owned ? *owned : 0) >= count;
        const Goods* row = GoodsManager::GetGoods(goods);
        add(row ? row->icon() : "", {.current = count, .isEnough = isEnough});
        hasAll &= isEnough;
    }
    return hasAll;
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
