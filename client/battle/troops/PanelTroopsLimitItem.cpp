/*
 * Fills the row of one city: its name, its level, the level required and the troops it adds.
 */
#include "client/battle/troops/PanelTroopsLimitItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"

PANEL(PanelTroopsLimitItem, nodes(GCityNameText, GCurLevelText, GLevelText, GNumberText), clicks(OnGoClick),
      controllers(color));

void PanelTroopsLimitItem::SetData(const Shared<TroopsCityInfo>& city, const Shared<TroopsMaxLimitRep::Data>& data,
                                   std::function<void(const Vector2D&)> go)
{
    _cityInfo = city;
    _data = data;
    _goCllback = std::move(go);
    SkeinPanel::SetData();
}

void PanelTroopsLimitItem::UpdateView()
{
    // A city exactly at the required level counts. With limitLevel 5 and step 2, level 4 shows
    // "+0" and "<5", level 5 shows "+2" and "≥5".
    const bool isBelow = _cityInfo->level < _data->limitLevel;
    SetPage("color", isBelow);
    GCityNameText->SetText(Localization::Get(_cityInfo->name()));
    GNumberText->SetText("+" + std::to_string(isBelow ? 0 : _data->step));
    GCurLevelText->SetText(LevelText(_cityInfo->level));
    GLevelText->SetText((isBelow ? "<" : "≥") + std::to_string(_data->limitLevel));
}
