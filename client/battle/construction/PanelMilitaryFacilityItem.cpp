/*
 * Shows one facility that could be built and works out the first thing that prevents it. SetData
 * does the deciding, from the facility, the stock and the points left, and keeps the obstacle and
 * the unlock text for UpdateView and for the window around it. CostsOf and CountOf are static, so
 * that window can show costs by the same figures that decide here.
 */
#include "client/battle/construction/PanelMilitaryFacilityItem.h"

#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/GoodType.h"
#include "config/tables/building.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

#include <algorithm>
#include <cmath>

PANEL(PanelMilitaryFacilityItem,
      nodes(GBuildNameText, GPointText, GNumText, GUnlockedText, GBuildIconLoader, GTypeIconLoader),
      controllers(Contr_ConstructState, type));

void PanelMilitaryFacilityItem::Start()
{
    // The member is read at the click, so a row that SetData has filled again calls its newest
    // callback.
    Panel->onClick.Add(this, [this](ui::Event&) { _selectedCallback(); });
    SetStart();
}

static std::string UnlockText(const CreateUnitInfo& facility)
{
    std::string text;
    for (const Shared<UnLockCondition>& condition : facility.conditions) {
        // Conditions already met are left out, and so are those without a config row, which add
        // skips.
        if (condition->state) continue;
        const auto add = [&](const std::string& wording, const auto* row) {
            if (row) text += ui::Format(wording, {row->name(), condition->level});
        };
        if (condition->type.value == UnLockType::build)
            add(Localization::Get("PanelMilitaryInstallationsItem_Condition"),
                Config<TCombatWeaponInfo>().Get(condition->id));
        else
            add(Localization::Get("UNITINFO_NEED") + Localization::Get("UNITINFO_NEED_TECH"),
                Config<Tech>().secondTechTypes.Get(condition->id));
    }
    return text;
}

void PanelMilitaryFacilityItem::SetData(const Shared<CreateUnitInfo>& facility, const Stock& stock, Points left,
                                        std::function<void()> select)
{
    _unitInfo = facility;
    // FindObstacle reads _unitInfo, so that must be set first.
    _unBuild = FindObstacle(*stock, left);
    _unlocked = _unBuild == UnBuildType::Condition ? UnlockText(*facility) : "";
    _selectedCallback = std::move(select);
    SkeinPanel::SetData();
}

std::map<int32_t, float> PanelMilitaryFacilityItem::CostsOf(const CreateUnitInfo& facility)
{
    std::map<int32_t, float> costs;
    // The extra amounts go on top: 100 money and 12.5 extra make 112.5. Goods that occur only in
    // extRess start from 0, and money of 0 gets no entry at all.
    const float money = static_cast<float>(facility.money) + facility.extMoney;
    if (money > 0) costs[GT_MONEY] = money;
    for (const auto& [goods, count] : facility.ress)
        costs[goods] = static_cast<float>(count);
    for (const auto& [goods, count] : facility.extRess)
        costs[goods] += count;
    return costs;
}

int32_t PanelMilitaryFacilityItem::CountOf(const BuildingListRes::Data& stock, int32_t goods)
{
    if (goods == GT_MONEY) return stock.money;
    const int32_t* count = stock.ress.Get(goods);
    return count ? *count : 0;
}

PanelMilitaryFacilityItem::UnBuildType PanelMilitaryFacilityItem::FindObstacle(const BuildingListRes::Data& stock,
                                                                               Points left) const
{
    const CreateUnitInfo& facility = *_unitInfo;
    // The first obstacle found wins: a locked facility counts as locked even if goods are short
    // too, and missing goods hide missing points.
    if (facility.state.value == ToBuildState::locked) return UnBuildType::Condition;
    if (facility.state.value == ToBuildState::cannot && facility.currnum >= facility.maxnum) return UnBuildType::Full;
    // The stock is in whole numbers, so a cost of 10.2 needs 11: with 10 in stock it is short.
    const auto isShort = [&](const auto& cost) { return std::ceil(cost.second) > float(CountOf(stock, cost.first)); };
    if (std::ranges::any_of(CostsOf(facility), isShort)) return UnBuildType::Res;
    // Both limits apply, so the smaller one decides. With 3 points left for the kind and 1 for
    // all, a cost of 2 gives Point.
    const bool hasPoints = facility.costFacilityPoint <= std::min(left.ofType, left.ofAll);
    return hasPoints ? UnBuildType::Default : UnBuildType::Point;
}

void PanelMilitaryFacilityItem::UpdateView()
{
    GBuildNameText->SetText(ActorKind::GetArmyTypeString(_unitInfo->type));
    GNumText->Fill({_unitInfo->currnum, _unitInfo->maxnum});
    GPointText->SetText(std::to_string(_unitInfo->costFacilityPoint));
    GUnlockedText->SetText(ui::Marked{_unlocked});
    const auto* weapon = Config<TCombatWeaponInfo>().Get(_unitInfo->type);
    ShowIcon(GBuildIconLoader, weapon ? weapon->artPrefix() : "");
    const auto* kind = Config<TFacilitiesClassifiedLabels>().ClassOf(_unitInfo->type);
    if (kind) SetPage("type", kind->id - 1);
    ShowIcon(GTypeIconLoader, kind ? kind->facilityPointIcon() : "", "基础包");
    // In the order of UnBuildType; a new obstacle needs its page at the same position.
    constexpr const char* pages[] = {"can", "lacking", "locked", "points", "full"}; // by the obstacle
    SetPage("Contr_ConstructState", pages[static_cast<int>(_unBuild)]);
}
