/*
 * Tells about one chosen place in a small window beside it on the map. SetData keeps what it's
 * given, UpdateView fills the texts and switches the parts that may be missing, and Place then
 * positions the window by the map's size and its own. A tap on the window moves the camera to the
 * territory and hides the situation.
 */
#include "client/battle/situation/PanelSituationJumpTip.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/SpecialCities.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/situation/PanelSituationMap.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/territory.h"

PANEL(PanelSituationJumpTip, nodes(CityName, RoleName, GangName, GDescText, Position),
      controllers(HaveLeague, HaveDesc, HaveOwner, type));

void PanelSituationJumpTip::SetData(const CityBelongInfoRes::Data& place, const std::string& description, int32_t type,
                                    Ref<ui::Node> map)
{
    _map = map;
    // A copy, as the caller's data may live no longer than the signal that brought it.
    _data = place;
    _tips = description;
    _type = type;
    SkeinPanel::SetData();
}

void PanelSituationJumpTip::Start()
{
    Panel->onClick.Add(this, &PanelSituationJumpTip::OnJumpClick);
    SetStart();
}

void PanelSituationJumpTip::UpdateView()
{
    SetPage("type", _type);
    CityName->SetText(_data.cityName());
    RoleName->SetText(_data.roleName());
    SetPage("HaveOwner", !_data._roleName.empty());
    GangName->SetText(_data.gangName());
    SetPage("HaveLeague", !_data._gangName.empty());
    const auto [x, y] = UIManager::LogicPosToUIPos(TerrainDatabase::MiddleOf(_data.terId));
    Position->Fill({x, y});
    const std::string description = Describe();
    SetPage("HaveDesc", !description.empty());
    GDescText->SetText(description);
    Place();
}

// To the left of the territory and above, where there is room.
void PanelSituationJumpTip::Place()
{
    constexpr float Gap = 24;
    const Vector2 share = PanelSituationMap::ShareOfTerritory(_data.terId);
    const Vector2 middle = Vector2(share.x, 1 - share.y) * _map->GetSize(), size = Panel->GetSize();
    // Reckoned for each axis by itself: with a size of 200, a middle at 500 gives 500 - 200 - 24 =
    // 276, while one at 100 has no room before it and gives 124.
    const auto beside = [](float place, float size) { return place > size + Gap ? place - size - Gap : place + Gap; };
    Panel->SetPlace(_map->GetPlace() + Vector2(beside(middle.x, size.x), beside(middle.y, size.y)));
}

std::string PanelSituationJumpTip::Describe() const
{
    // The given description comes first, then the map's own text for the territory, then the rule
    // for special cities. With none of them the result is empty and UpdateView turns HaveDesc off.
    if (!_tips.empty()) return _tips;
    const Battlefield* battlefield = CurrentBattle::Row();
    const MapDataEditor* place =
        battlefield ? Config<TMapDataEditor>().Get({battlefield->mapFile(), _data.terId}) : nullptr;
    if (place && !place->_cityInfo.empty()) return place->cityInfo();
    const auto* rule = Config<TSpecialCityRules>().Get(GameUtils::GetCityRuleId(_data.terId));
    return rule ? rule->thumbnailDes() : "";
}

void PanelSituationJumpTip::OnJumpClick(ui::Event&)
{
    const Vector2 middle = TerrainDatabase::MiddleOf(_data.terId);
    // The flat y of the territory is the z of a logic position, whose y is the height.
    TerrainCamera::Instance()->LookAtLogicPos({middle.x, 0, middle.y});
    SitutationManager::Instance()->HidePanel();
}
