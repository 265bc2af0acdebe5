/*
 * Asks for the whole army list, keeps the armies that the derived window lets through in CanGo,
 * and shows them in the order of Sort. Drawing waits until both the reply and whatever HasAll
 * stands for are there. Armies aboard another unit are taken out after sorting; if that leaves
 * none, the window closes and a message says why. The first army is chosen through the same Choose
 * as a tap on a row, so the derived window hears of both in OnChosen.
 */
#include "client/battle/troops/ArmyPicker.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/weapon.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>
#include <cmath>

void ArmyPicker::SetTarget(const PickInfo& target)
{
    _target = target;
    SkeinPanel::SetData();
}

float ArmyPicker::DistanceTo(const GroupArmy& army) const
{
    const Vector2D target = _target.LogicPos2D();
    return std::hypot(army.pos.x - target.x, army.pos.y - target.y);
}

void ArmyPicker::Start()
{
    Listen<ArmyListGroupArmyListRes>(&ArmyPicker::OnArmyListGroupArmyListRes);
    SetProtocol();
    SetStart();
}

void ArmyPicker::SendProtocol()
{
    AskToShow<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(this, {.id = PanelSelectTroopList::ALL_INDEX});
}

// The list of troops asks for single groups.
void ArmyPicker::OnArmyListGroupArmyListRes(const Shared<ArmyListGroupArmyListRes::Data>& reply)
{
    if (reply->id != PanelSelectTroopList::ALL_INDEX) return;
    _data = reply;
    TryDraw();
}

// The reply and the derived window's own data may come in either order; the call that finds both
// present draws.
void ArmyPicker::TryDraw()
{
    if (_data && HasAll()) UpdateAfterProtocol();
}

void ArmyPicker::Sort(std::vector<Army>& armies) const
{
    // Stable, so armies equally far away stay in the order of the reply.
    std::ranges::stable_sort(armies, {}, [this](const Army& army) { return DistanceTo(*army); });
}

void ArmyPicker::UpdateView()
{
    std::vector<Army> armies;
    for (const Army& army : _data->armies) {
        const auto* weapon = Config<TCombatWeaponInfo>().Get(army->weapType);
        if (weapon && CanGo(*army, *weapon)) armies.push_back(army);
    }
    // Sorting comes before the search, so the first army found aboard is also the best one by
    // Sort.
    Sort(armies);
    const auto isAboard = [](const Army& army) { return army->armyState.show.type == ArmyShowInfo::BeLoading; };
    const auto aboard = std::ranges::find_if(armies, isAboard);
    // Empty when none is aboard; by that Refuse tells its two reasons apart.
    const Army nearestAboard = aboard == armies.end() ? Army() : *aboard;
    std::erase_if(armies, isAboard);
    if (armies.empty()) return Refuse(nearestAboard);

    GItemList->ReturnItems();
    for (const Army& army : armies) {
        const Ref<ArmyPickerItem> row = AddRow(army);
        row->SetData(army, _target.LogicPos2D(), [this, army] { Choose(army); });
        row->Panel.As<ui::Button>()->SetSelected(army == armies.front());
    }
    Choose(armies.front());
}

void ArmyPicker::Choose(const Army& army)
{
    _chosen = army;
    OnChosen();
}

void ArmyPicker::Refuse(const Army& aboard)
{
    const Refusal why = aboard ? AllAreAboard() : NobodyCan();
    Close();
    // Captures the army by value, since the window is already closed when this runs.
    Tell(why.title, Localization::Get(why.text), why.button, [aboard] {
        if (const auto camera = TerrainCamera::Instance(); aboard && camera)
            camera->LookAtLogicPos({aboard->pos.x, 0, aboard->pos.y});
    });
}
