/*
 * Fills the building page and the planned facility page of the selection panel. DrawBuilding
 * splits by owner: what is the player's or the alliance's gets its city and resources, the rest an
 * owner text. The special city rules are looked up once and handed to the product and leadership
 * parts. GetCurrCityInfo reads the active selection and not the building passed to DrawBuilding,
 * so both have to be the same object.
 */
#include "client/battle/detail/ObjectLook.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/map/SpecialCities.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/ArmyType.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/building.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "engine/text/Trim.h"

#include <fmt/format.h>

#include <algorithm>

// The page of a building or a city, and that of a planned facility.

void PanelSelectInfoMain::DrawBuilding(const PickInfo& building, const CombatWeaponInfo& weapon)
{
    ToogleTheSingleRoot(Building);
    // What belongs to the player's alliance is the player's, too.
    const bool isOurs = ActorKind::IsMyId(building._id.owner) || ActorKind::IsMyGangId(building._id.owner);
    const DiplomacyType relation = isOurs ? DiplomacyType::Owner : building.GetDiplomacy();
    SetPage("Contro_BuildingOwner", static_cast<int>(relation));

    // Two pointers to one set of rules: product is null when goods are not to be shown, while
    // DrawLeadership still gets the rules.
    const SpecialCityRules* rules = ObjectLook::RulesOf(building);
    const SpecialCityRules* product = GameUtils::IsShowProduceGoods() ? rules : nullptr;
    const bool hasIcon = product && !product->iconId().empty();
    BuildIconLoader->SetUrl(hasIcon ? ObjectLook::IconUrl(product->iconId()) : ObjectLook::IconUrl(building, weapon));
    DrawProduct(product);
    BuildNameText->SetText(
        ObjectLook::CityName(_shortCutInfoData->name(), building._armyType, building._id, building.LogicPos2D()));
    DrawLeadership(building, rules);
    if (isOurs)
        DrawOwnerCity(building);
    else
        BuildOwner->SetText(OwnerText(relation, GameUtils::IsHideSurrender() ? "VictoryQuit" : "Surrender"));
    DrawSpecialCityInfo(building);
}

void PanelSelectInfoMain::DrawProduct(const SpecialCityRules* rules)
{
    const auto product = ProductOf(rules);
    SetPage("ProduceItem_show", product.has_value());
    if (!product) return;
    ShowGoods(ProductGoodsIcon, product->goodsId);
    ProductGoodsNum->SetText(fmt::format("+{}", product->count));
}

// To take a city costs leadership: the player's own, or for some special cities that of the alliance.
void PanelSelectInfoMain::DrawLeadership(const PickInfo& building, const SpecialCityRules* rules)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(building._id);
    // Without an actor there is no weapon type and level to look the cost up by, so nothing is
    // shown.
    const bool isShown = actor && building.GetDiplomacy() != DiplomacyType::Owner && actor->IsCenterBuilding() &&
                         actor->ArmyType() != ArmyType::GangMiracleBuilding &&
                         actor->ArmyType() != ArmyType::GangCityArea;
    SetPage("Contro_Leadership", isShown);
    if (!isShown) return;

    const PlayerInfo& player = PlayerManager::MainPlayer();
    const int32_t gangPoints = GameUtils::GetGangTotalLeaderPoint();
    // The alliance pays only if all three hold. The check of rules also lets the cost below use
    // them without another one.
    const bool isGangs = rules && gangPoints > 0 && GameUtils::IsSpecialCity(building.LogicPos2D());
    const int32_t battle = CurrentBattle::Id();
    // The player's own cost depends on the battle, the weapon type and the level; a missing row
    // leaves rate null and the cost Unknown.
    const CityProductRate* rate = Config<TCityProductRate>().Get({battle, actor->WeaponType(), actor->InstLevel()});
    const int32_t cost = isGangs ? rules->gangLeaderPoint : rate ? rate->costLeaderShip : 0;
    // The alliance's current points are subtracted from its total: 10 - 7 leaves 3, which is not
    // enough for a cost of 4.
    const int32_t left = isGangs ? gangPoints - player._curGangLeaderPoint : player._curLeaderPower;
    const bool isKnown = isGangs ? cost > 0 : rate != nullptr;
    BuildConsume->SetText(isKnown ? std::to_string(cost) : Unknown);
    SetPage("Contro_LeagueLeadership", isGangs);
    SetPage("Contro_LeadershipEnough", left >= cost);
}

void PanelSelectInfoMain::DrawOwnerCity(const PickInfo& building)
{
    const Shared<CityInfo> city = GetCurrCityInfo();
    // The alliance's name goes first. The city's name is used only when the building isn't the
    // alliance's, and city may be null even then.
    const std::string name = ActorKind::IsMyGangId(building._id.owner) ? Trim(_shortCutInfoData->gangName())
                             : city                                    ? city->name()
                                                                       : Unknown;
    BuildOwnerCity->SetText(fmt::format("{}: {}", Localization::Get("SITUATION_GUISHU"), name));
    SetPage("Contro_CityOrBuild", building._armyType != ArmyType::CityArea);
    DrawResources(city);
}

void PanelSelectInfoMain::DrawResources(const Shared<CityInfo>& city)
{
    SetPage("Resources_show", bool(city));
    if (!city) return;
    // Pairs each resource with its two widgets, so that one loop draws them all; another resource
    // needs a row here.
    const struct {
        eGoodType type;
        Ref<ui::Label> stock;
        Ref<ui::Text> growth;
    } resources[] = {{GT_PEOPLE, BuildPeople, BuildPeopleSpeed},
                     {GT_STEEL, BuildSteel, BuildSteelSpeed},
                     {GT_OIL, BuildOil, BuildOilSpeed},
                     {GT_RUBBER, BuildRubber, BuildRubberSpeed}};
    constexpr int32_t Longest = 5; // digits: the four stand side by side
    // Negative numbers become 0 here, which is why signedBrief passes the positive amount and
    // writes the sign itself: -1500 becomes a minus and brief(1500).
    const auto brief = [](int32_t number) { return UIManager::ChangeNumToFormatText(std::max(number, 0), Longest); };
    const auto signedBrief = [&](int32_t number) { return number < 0 ? "-" + brief(-number) : brief(number); };
    for (const auto& [type, stock, growth] : resources) {
        // Null when the city has no entry for the type; then both texts become Unknown rather than
        // 0.
        const Shared<ResInfo>* known = city->resMap.Get(type);
        stock->SetText(known ? fmt::format("{}/{}", brief((*known)->num), brief((*known)->max)) : Unknown);
        if (known)
            growth->Fill({signedBrief((*known)->rate)});
        else
            growth->SetText(Unknown);
    }
}

void PanelSelectInfoMain::DrawSpecialCityInfo(const PickInfo& building)
{
    const MapDataEditor* territory = GameUtils::FindTerritory(building.LogicPos2D());
    // The text belongs to the territory at the building's place, not to the building; a territory
    // without text gets no button.
    const bool isShown = territory && !territory->cityInfo().empty();
    SetPage("specialCityBTN_info", isShown);
    if (!isShown) return;
    GSpecialCityInfoBtn->SetIcon(SkeinManager::GetLocalUrl(ObjectLook::Territories, territory->cityIcon()));
    GSpecialCityInfoBtn->SetTooltip(territory->cityInfo());
}

void PanelSelectInfoMain::UpdateFacilityView()
{
    ToogleTheSingleRoot(Facility);
    // To be called only while there is an active selection.
    const PickInfo& place = *Selector::Instance()->ActiveSelection();
    if (const auto* weapon = Config<TCombatWeaponInfo>().Get(place._weaponType)) {
        FacilityIconLoader->SetUrl(ObjectLook::IconUrl(weapon->artPrefix()));
        FacilityName->SetText(weapon->name());
    }
    // The owner comes from the plan, not from the pick; without a plan the owner's page and text
    // stay as they are.
    const Ref<FacilityTempItem> plan = Selector::Instance()->curFacilityItem();
    if (!plan) return;
    SetPage("Contro_BuildingOwner",
            static_cast<int>(DiplomacyManager::Instance()->GetDiplomacy(plan->_roleId, plan->_gangId)));
    // Gives the player's name with the alliance in brackets, or the name alone when there is no
    // alliance.
    const std::string owner =
        plan->_gangName.empty() ? plan->_roleName : fmt::format("{} ({})", plan->_roleName, plan->_gangName);
    FacilityOwner->SetText(Localization::Get("ACTOR_DETAIL_ATTRIBUTION") + owner);
}

Shared<CityInfo> PanelSelectInfoMain::GetCurrCityInfo()
{
    const Ref<Selector> selector = Selector::Instance();
    const PickInfo* pick = selector ? selector->ActiveSelection() : nullptr;
    // What is no object has no city, so the result is empty; DrawOwnerCity then writes Unknown or
    // the alliance's name, and DrawResources hides the resources.
    if (!pick || !pick->IsObject()) return {};
    const PlayerInfo& player = PlayerManager::MainPlayer();
    if (ActorKind::IsFacilitiyBuildingTp(pick->_armyType)) // they belong to no city; the capital pays for them
        return player.TryGetCityInfo({.owner = pick->_id.owner, .instance = player._capitalId});
    return PlayerManager::Instance()->GetOwnerCityInfo(pick->_id);
}
