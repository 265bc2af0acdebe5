/*
 * Draws one area of the city list: its title, its icon and the idle places of three queues.
 * SetData keeps the area, and UpdateView goes through its centres once for each of these.
 * ShowQueue serves all three queues through a pointer to the member it should add up.
 */
#include "client/battle/affairs/PanelAffarisBuildTab1Item.h"

#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/ArmyType.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelAffarisBuildTab1Item, nodes(BuildNum, WeaponNum, ArmyNum, CityName),
      controllers(CapitalIcon_State, BuildingGrp_State, ProductionGrp_State, TrainingGrp_State));

static int32_t ArmyTypeOf(const CityAreaCenter& centre)
{
    const auto* kind = Config<TCombatWeaponInfo>().Get(centre.weapType);
    // A kind without a config row counts as 0.
    return kind ? kind->armyType : 0;
}

void PanelAffarisBuildTab1Item::SetData(const Shared<CityList>& area)
{
    _info = area;
    SkeinPanel::SetData();
}

void PanelAffarisBuildTab1Item::UpdateView()
{
    enum { Plain, Capital, GangCentre };
    const auto isGangCentre = [](const auto& centre) { return ArmyTypeOf(*centre) == ArmyType::GangCityArea; };
    CityName->SetText(Title());
    // A gang centre outranks a capital when the area has both.
    SetPage("CapitalIcon_State", std::ranges::any_of(_info->centers, isGangCentre)                 ? GangCentre
                                 : std::ranges::any_of(_info->centers, &CityAreaCenter::isCapital) ? Capital
                                                                                                   : Plain);
    ShowQueue(&CityAreaCenter::buildQueue, "BuildingGrp_State", BuildNum);
    ShowQueue(&CityAreaCenter::armamentQueue, "ProductionGrp_State", WeaponNum);
    ShowQueue(&CityAreaCenter::armyQueue, "TrainingGrp_State", ArmyNum);
}

void PanelAffarisBuildTab1Item::ShowQueue(QueueState CityAreaCenter::*queue, const char* group,
                                          const Ref<ui::Text>& number)
{
    enum { None, Idle, Busy };
    int32_t idle = 0;
    bool isOpen = false;
    for (const auto& centre : _info->centers) {
        // Idle places are added up even for centres whose queue isn't open; one open queue is
        // enough to open the whole group.
        idle += ((*centre).*queue).idleNum;
        isOpen |= ((*centre).*queue).state == 0;
    }
    number->SetText(std::to_string(idle));
    // With one queue open, idle counts of 2 and 0 show "2" and Idle, while 0 and 0 show Busy. A
    // special gang area shows None whatever its queues hold.
    SetPage(group, !isOpen || _info->type == CityList::SpecialGangArea ? None : idle < 1 ? Busy : Idle);
}

// After its city, or else after another centre.
std::string PanelAffarisBuildTab1Item::Title() const
{
    // Indexed by the area's type, so the order must follow the constants of CityList.
    constexpr const char* kinds[] = {"", "CityList_CityArea1", "CityList_GangCity", "CityList_NoOwnerArea",
                                     "CITYLIST_SPECIALCITY_TITLE"};
    const bool isKnown = _info->type >= CityList::CityArea && _info->type <= CityList::SpecialGangArea;
    const std::string kind = isKnown ? Localization::Get(kinds[_info->type]) : "";
    // This title tells how many centres there are instead of naming one.
    if (_info->type == CityList::SpecialGangArea) return ui::Format(kind, {_info->centers.size()});
    std::string title;
    for (const auto& centre : _info->centers) {
        const int32_t type = ArmyTypeOf(*centre);
        // Each match here replaces the title, so the last such centre names the area.
        if (type == ArmyType::GangCityArea || _info->type == CityList::NoOwnerArea)
            title = ui::Format(kind, {centre->name()});
        else if (ActorKind::IsCity(type) || (title.empty() && ActorKind::IsCenterBuildingTp(type)))
            title = WithValue(kinds[_info->type], centre->name());
    }
    return title;
}
