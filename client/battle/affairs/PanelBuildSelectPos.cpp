/*
 * Lets the player pick a free place around a centre and reports the choice through a callback.
 * SlotsOf joins the places from the terrain with the buildings and the waiting work, and
 * UpdateView lays them out to scale. A click only marks a place; OnConfirmClick sends it. The
 * callback is taken out of _sureFunc before use, so it runs at most once.
 */
#include "client/battle/affairs/PanelBuildSelectPos.h"

#include "client/battle/affairs/PanelAffarisBuildItem.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/map.h"
#include "protocol/messages/common/map_object.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>
#include <cmath>

PANEL(PanelBuildSelectPos, nodes(Icon, Name, Level, Slots), clicks(OnConfirmClick, OnCancelClick),
      controllers(Selected));

void PanelBuildSelectPos::OpenUI(const CentreBuildings& buildings, Answer answer)
{
    UIManager::Instance()->AddPopupPanel<PanelBuildSelectPos>()->SetData(buildings, std::move(answer));
}

void PanelBuildSelectPos::SetData(const CentreBuildings& buildings, Answer answer)
{
    _buildings = buildings;
    _slots = SlotsOf(buildings);
    _sureFunc = std::move(answer);
    SkeinPanel::SetData();
}

std::vector<PanelBuildSelectPos::Slot> PanelBuildSelectPos::SlotsOf(const CentreBuildings& buildings)
{
    std::vector<Slot> slots;
    // The centre must exist, since its position is the key to the places.
    const auto* places = TerrainDatabase::TryGetBuildingSlot(buildings.Centre()->pos);
    if (!places) return slots;
    for (const auto& [place, direction] : *places) {
        const Vector2D position{static_cast<float>(place.x), static_cast<float>(place.y)};
        const auto isThere = [&](const Vector2D& other) {
            // Less than one unit apart counts as the same place: a building at (10.4, 12.3) takes
            // the place (10, 12).
            return std::hypot(other.x - position.x, other.y - position.y) < 1;
        };
        int32_t taken = 0;
        for (const auto& building : buildings.All())
            if (isThere(building->pos)) taken = building->weapType;
        // Waiting construction also takes a place, and is read last, so its kind wins over a
        // building found there.
        for (const auto& work : buildings.List().waitQueue)
            if (work->type == MapObjState::Buiding && isThere(work->pos)) taken = work->weapType;
        slots.push_back({position, taken});
    }
    return slots;
}

void PanelBuildSelectPos::UpdateView()
{
    const CurrBuildInfo& centre = *_buildings.Centre();
    Name->SetText(centre.name());
    Level->Fill({centre.level});
    PanelAffarisBuildItem::ShowIconOf(Icon, centre.weapType, _buildings.SpecialCityRuleId);

    float reach = 1;
    // The farthest place on either axis sets the scale. Starting at 1 keeps the division below
    // from meeting 0.
    for (const Slot& slot : _slots)
        reach = std::max({reach, std::abs(slot.place.x - centre.pos.x), std::abs(slot.place.y - centre.pos.y)});
    Slots->ReturnItems();
    for (size_t i = 0; i < _slots.size(); i++) {
        const Slot& slot = _slots[i];
        const Ref<ui::Container> item = Slots->AddItem();
        item->SetName(std::to_string(i));
        const Vector2 room = (Slots->GetSize() - item->GetSize()) / 2.f;
        ui::Placing placing = item->GetPlacing();
        // The vertical axis is turned round, as the map counts upwards and the screen downwards.
        // With the centre at (10, 10), a reach of 4 and 120 of room each way, the place (14, 8) is
        // moved 120 right and 60 down.
        placing.offset = room * Vector2(slot.place.x - centre.pos.x, centre.pos.y - slot.place.y) / reach;
        item->SetPlacing(placing);
        item->GetController("Building_State")->SetSelectedIndex(slot.taken != 0);
        item->SetTouchable(slot.taken == 0);
        item.As<ui::Button>()->SetSelected(false);
        PanelAffarisBuildItem::ShowIconOf(item->GetChild<ui::Loader>("icon"), slot.taken, -1);
        item->onClick.Add(this, [this, i](ui::Event&) { OnItemClicked(i); });
    }
}

void PanelBuildSelectPos::OnItemClicked(size_t index)
{
    _curSelectItem = index;
    SetPage("Selected", 1);
}

void PanelBuildSelectPos::OnConfirmClick(ui::Event&)
{
    // Without a choice the panel stays open.
    if (!_curSelectItem) return;
    // Taken out before Close, so that OnDestroy finds no callback and doesn't report a second,
    // empty answer.
    const Answer answer = std::exchange(_sureFunc, nullptr);
    // Copied before Close, so the answer no longer depends on the panel. The pointer given to the
    // callback is good only during the call.
    const Vector2D place = _slots[*_curSelectItem].place;
    Close();
    if (answer) answer(&place);
}

// Closed in any other way, it says so.
void PanelBuildSelectPos::OnDestroy()
{
    if (const Answer answer = std::exchange(_sureFunc, nullptr)) answer(nullptr);
}
