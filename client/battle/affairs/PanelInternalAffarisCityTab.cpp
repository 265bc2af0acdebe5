/*
 * Shows one city as a row that can be selected or jumped to on the map. SetData keeps the city,
 * the selected state and the callback, and UpdateView draws from those fields. A click on the row
 * runs the callback, so the owner decides what selecting means, while the jump button goes
 * straight to the map.
 */
#include "client/battle/affairs/PanelInternalAffarisCityTab.h"

#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/core/texts/NumberText.h"
#include "client/session/battlefield/Centres.h"
#include "toolkit/widgets/Button.h"

#include <fmt/format.h>

PANEL(PanelInternalAffarisCityTab, nodes(GNameText, GLevelText), clicks(OnJumpClick),
      controllers(CapitalIcon_State, Protected));

void PanelInternalAffarisCityTab::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _selectedCallback(); });
    SetStart();
}

void PanelInternalAffarisCityTab::SetData(const Shared<CityBean>& city, bool isSelected, std::function<void()> select)
{
    _cityBean = city;
    _isSelected = isSelected;
    _selectedCallback = std::move(select);
    SkeinPanel::SetData();
}

void PanelInternalAffarisCityTab::UpdateView()
{
    enum { City, Capital, Other };
    Panel.As<ui::Button>()->SetSelected(_isSelected);
    GNameText->SetText(_cityBean->name());
    GLevelText->SetText(LevelText(_cityBean->level));
    // Being a capital is tested before the type, so a capital whose type is City still gets page
    // 1. Other cities get page 0, and the rest page 2.
    SetPage("CapitalIcon_State", _cityBean->isCapital == 1 ? Capital : _cityBean->type == Centre::City ? City : Other);
    SetPage("Protected", _cityBean->isInProtection == 1);
}

void PanelInternalAffarisCityTab::OnJumpClick(ui::Event& event)
{
    // Ends the click here, so that jumping to the map doesn't also run the row's select callback.
    event.Stop();
    PanelInternalAffaris::ShowOnMap(
        PickInfo::OfRecord(_cityBean->id, _cityBean->name(), _cityBean->type, _cityBean->state, _cityBean->pos));
}
