/*
 * Draws a single centre with its level and the idle places of its three queues. The selected state
 * comes from the caller through SetData, and the find button shows the centre on the map without
 * going through that caller.
 */
#include "client/battle/affairs/PanelAffarisBuildTab2Item.h"

#include "client/battle/affairs/PanelInternalAffaris.h"
#include "toolkit/widgets/Button.h"

PANEL(PanelAffarisBuildTab2Item, nodes(BuildNum, WeaponNum, ArmyNum, CityName, Level), clicks(OnFindClick),
      controllers(CapitalIcon_State, BuildingGrp_State, ProductionGrp_State, TrainingGrp_State, Building_LvMax));

void PanelAffarisBuildTab2Item::SetData(const Shared<CityAreaCenter>& centre, bool isSpecial, bool isSelected)
{
    _info = centre;
    _isSpecial = isSpecial;
    _isSelected = isSelected;
    SkeinPanel::SetData();
}

void PanelAffarisBuildTab2Item::UpdateView()
{
    enum { None, Idle, Busy };
    Panel.As<ui::Button>()->SetSelected(_isSelected);
    SetPage("CapitalIcon_State", _info->isCapital);
    SetPage("Building_LvMax", _info->isMaxLevel > 0);
    CityName->SetText(_info->name());
    Level->Fill({_info->level});
    const auto show = [this](const QueueState& queue, const char* group, const Ref<ui::Text>& number) {
        number->SetText(std::to_string(queue.idleNum));
        // A queue with state 0 and 2 idle places shows Idle, with 0 places Busy. Any other state,
        // or a special area, shows None, though the number is still written.
        SetPage(group, queue.state != 0 || _isSpecial ? None : queue.idleNum < 1 ? Busy : Idle);
    };
    show(_info->buildQueue, "BuildingGrp_State", BuildNum);
    show(_info->armamentQueue, "ProductionGrp_State", WeaponNum);
    show(_info->armyQueue, "TrainingGrp_State", ArmyNum);
}

void PanelAffarisBuildTab2Item::OnFindClick(ui::Event& event)
{
    // Stopped so that the click on this button doesn't also count as a click on the row around it.
    event.Stop();
    PanelInternalAffaris::ShowOnMap(
        PickInfo::OfRecord(_info->id, _info->name(), _info->weapType, _info->state, _info->pos));
}
