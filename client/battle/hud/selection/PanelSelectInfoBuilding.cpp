#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/select/DiplomacyManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/Trim.h"
#include "client/session/PlayerManager.h"
#include "config/GoodType.h"
#include "config/tables/weapon.h"

#include <fmt/format.h>

#include <algorithm>

// The page of a building or a city.

void PanelSelectInfoMain::DrawBuilding(const PickInfo& building, const CombatWeaponInfo& weapon)
{
    ToogleTheSingleRoot(Building);
    const DiplomacyType relation = building.GetDiplomacy();
    Panel->GetController("Contro_BuildingOwner")->SetSelectedIndex(static_cast<int>(relation));
    ShowIcon(BuildIconLoader, weapon.artPrefix());
    BuildNameText->SetText(Trim(_shortCutInfoData->name()));

    const Shared<CityInfo> city = GetCurrCityInfo();
    std::string belongsTo;
    if (relation != DiplomacyType::Owner)
        belongsTo = OwnerText(relation);
    else if (city && city->id != building._id)
        belongsTo = Trim(city->name());
    BuildOwner->SetText(belongsTo);
    BuildOwner->SetVisible(!belongsTo.empty());
    DrawResources(city);
}

void PanelSelectInfoMain::DrawResources(const Shared<CityInfo>& city)
{
    const struct {
        eGoodType type;
        Ref<ui::Label> stock;
        Ref<ui::Text> growth;
    } resources[] = {{GT_PEOPLE, BuildPeople, BuildPeopleSpeed},
                     {GT_STEEL, BuildSteel, BuildSteelSpeed},
                     {GT_OIL, BuildOil, BuildOilSpeed},
                     {GT_RUBBER, BuildRubber, BuildRubberSpeed}};
    for (const auto& [type, stock, growth] : resources) {
        const Shared<ResInfo>* known = city ? city->resMap.Get(type) : nullptr;
        stock->SetText(known ? fmt::format("{}/{}", std::max((*known)->num, 0), (*known)->max) : "--");
        if (known)
            growth->Fill({(*known)->rate});
        else
            growth->SetText("--");
    }
}

Shared<CityInfo> PanelSelectInfoMain::GetCurrCityInfo()
{
    const Ref<Selector> selector = Selector::Instance();
    const PickInfo* pick = selector ? selector->ActiveSelection() : nullptr;
    if (!pick || !pick->IsObject()) return {};
    const PlayerInfo& player = PlayerManager::MainPlayer();
    if (ActorKind::IsFacilitiyBuildingTp(pick->_armyType)) // they belong to no city; the capital pays for them
        return player.TryGetCityInfo({.owner = pick->_id.owner, .instance = player._capitalId});
    return PlayerManager::Instance()->GetOwnerCityInfo(pick->_id);
}
