/*
 * Shows a battlefield's area picture in a loader and turns taps on it into area numbers. Show
 * loads the picture, attaches the picker to it and hands over the chosen area and a callback. A
 * tap is looked up in the current map's grid of areas, then marked on the picture and reported
 * through the callback.
 */
#include "client/battle/situation/PanelSelectMapArea.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"

#include <algorithm>
#include <cmath>

COMPONENT(PanelSelectMapArea);

void PanelSelectMapArea::Show(ui::Loader& place, const Battlefield& battlefield, int32_t area, Select select)
{
    constexpr const char* Maps = "局势图";
    SkeinManager::LoadPackage(Maps);
    place.SetUrl(SkeinManager::GetLocalUrl(Maps, "select_" + battlefield.mapFile()));
    const auto picture = place.GetComponent();
    if (!picture) return;
    auto picker = picture->Owner().Get<PanelSelectMapArea>();
    // Reusing a picker that is already there keeps one tap from being handled twice.
    if (!picker) picker = picture->Owner().Add<PanelSelectMapArea>();
    picker->SetData(area, std::move(select));
}

void PanelSelectMapArea::OnCreate()
{
    _picture = Owner().Get<ui::Container>();
    _picture->onClick.Add(this, &PanelSelectMapArea::OnClick);
}

void PanelSelectMapArea::SetData(int32_t area, Select select)
{
    _select = std::move(select);
    _picture->GetController("select")->SetSelectedIndex(area);
}

int32_t PanelSelectMapArea::AreaAt(Vector2 stagePlace) const
{
    const MapDataSet* map = TerrainDatabase::MapSet();
    if (!map) return 0;
    const auto& areas = map->_subarea.cutarea;
    // The grid is square and stored in one row after another, so its side is the root of the cell
    // count.
    const auto side = static_cast<int32_t>(std::sqrt(areas.size()));
    if (side < 1) return 0;
    const Vector2 part = _picture->FromStage(stagePlace) / _picture->GetSize();
    const auto cell = [side](float share) {
        // A tap on the far edge has share 1 and would land one cell outside.
        return std::clamp(static_cast<int32_t>(share * static_cast<float>(side)), 0, side - 1);
    };
    // The grid's rows run against the picture's y. With side 4, a tap at (0.6, 0.1) gives column 2
    // and row 3, hence index 2 + 3 * 4 = 14.
    return areas[static_cast<size_t>(cell(part.x) + cell(1 - part.y) * side)];
}

void PanelSelectMapArea::OnClick(ui::Event& event)
{
    const int32_t area = AreaAt(event.place);
    // A tap beside the areas leaves the earlier choice in place.
    if (area == 0) return;
    _picture->GetController("select")->SetSelectedIndex(area);
    _select(area);
}
