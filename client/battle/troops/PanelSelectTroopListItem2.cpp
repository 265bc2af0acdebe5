/*
 * Shows one army with its health, level and state, and turns taps into a selection, a camera move
 * or a change of group. SetData keeps the army, and both the drawing and the taps read it from
 * there. Selecting goes through PanelSelectTroopList::PickOf, the same way as for a whole group. A
 * change of group is only sent from here; the list panel handles the reply.
 */
#include "client/battle/troops/PanelSelectTroopListItem2.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/boxes/PanelPopMenu.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"

#include <fmt/format.h>

PANEL(PanelSelectTroopListItem2, nodes(Icon, Name, State, Hp), clicks(OnTroopItemClick, OnAddClick),
      controllers(SkinMirage_Show));

void PanelSelectTroopListItem2::SetData(const Shared<GroupArmy>& army)
{
    _groupArmy = army;
    SkeinPanel::SetData();
}

void PanelSelectTroopListItem2::UpdateView()
{
    Hp->SetMax(_groupArmy->maxHp);
    Hp->SetValue(_groupArmy->curHp);
    Name->SetText(_groupArmy->name());
    Icon->SetText(std::to_string(_groupArmy->level));
    const auto skins = TroopSkinManager::Instance();
    ShowIcon(Icon, skins->GetSelfWeaponIconNameUS(_groupArmy->weapType));
    SetPage("SkinMirage_Show", skins->IsDiffEffectAndShow(_groupArmy->weapType));
    const ArmyShowInfo& show = _groupArmy->armyState.show;
    // Types outside 1 to 4 have no text to show, so the field is hidden.
    State->SetVisible(show.type >= 1 && show.type <= 4);
    // A loading number stands bare, while the other states are set in brackets.
    State->SetText(show.type == ArmyShowInfo::LoadingNum ? show.value1() : fmt::format("【{}】", show.value1()));
}

void PanelSelectTroopListItem2::OnTroopItemClick(ui::Event&)
{
    const auto selector = Selector::Instance();
    if (_groupArmy->armyState.show.type == ArmyShowInfo::BeLoading) {
        // A carried army can't be picked, so the old selection is dropped and the camera still
        // goes to its place.
        selector->ClearSelection();
    } else {
        const auto pick = PanelSelectTroopList::PickOf(*_groupArmy);
        if (!pick) return;
        selector->SetMultiSelections({*pick});
        // A command that waits for its target keeps its units.
        const PickInfo* active = selector->ActiveSelection();
        // The selector may have kept its former units; the camera then stays where it is.
        if (!active || active->_id != _groupArmy->id) return;
    }
    // Since the list came, it may have marched on.
    const Ref<Actor> unit = ActorManager::Instance()->TryGetActor(_groupArmy->id);
    // The live unit's position is preferred; the one stored with the list serves when the unit
    // isn't among the actors.
    TerrainCamera::Instance()->LookAtLogicPos(unit ? unit->TransformPosLogic()
                                                   : Vector3(_groupArmy->pos.x, 0, _groupArmy->pos.y));
}

void PanelSelectTroopListItem2::OnAddClick(ui::Event& event)
{
    event.Stop();
    std::vector<std::string> groups;
    // Names are added in the order of the group ids, because the menu's answer is sent on
    // unchanged as the group.
    for (int32_t group = ArmyGroup::NoGroup; group <= ArmyGroup::Group5; group++)
        groups.push_back(PanelSelectTroopList::GroupName(group));
    UIManager::Instance()->AddPopupPanel<PanelPopMenu>()->SetData(
        event.place, groups, [army = _groupArmy->id](int32_t group) {
            SocketWorker::Instance()->SendProtocol<ArmyListArmyToGroupReq>({.id = army, .group = group});
        });
}
