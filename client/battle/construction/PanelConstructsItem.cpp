#include "client/battle/construction/PanelConstructsItem.h"

#include "client/battle/objects/ActorKind.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/ui/ShowIcon.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "toolkit/Format.h"

PANEL(PanelConstructsItem, nodes(NameText, NumText, IconLoader), controllers(Contr_ConstructState));

void PanelConstructsItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _selectedCallback(); });
    SetStart();
}

void PanelConstructsItem::SetData(const Shared<CreateUnitInfo>& building, std::function<void()> select)
{
    _itemData = building;
    _selectedCallback = std::move(select);
    SkeinPanel::SetData();
}

PanelConstructsItem::State PanelConstructsItem::StateOf(const CreateUnitInfo& building)
{
    if (building.state.value == ToBuildState::locked) return Locked;
    if (building.state.value != ToBuildState::can) return Cannot;
    return building.currnum < building.maxnum ? Can : Full;
}

void PanelConstructsItem::UpdateView()
{
    NameText->SetText(ActorKind::GetArmyTypeString(_itemData->type));
    NumText->Fill({_itemData->currnum, _itemData->maxnum});
    const auto* weapon = ResourceLoader::GetConfig<TCombatWeaponInfo>().Get(_itemData->type);
    if (weapon) ShowIcon(IconLoader, weapon->artPrefix());
    Panel->GetController("Contr_ConstructState")->SetSelectedIndex(StateOf(*_itemData));
}

std::string PanelConstructsItem::GetConditionDesc(const std::vector<Shared<UnLockCondition>>& conditions)
{
    std::string text;
    for (const Shared<UnLockCondition>& condition : conditions) {
        if (condition->state) continue;
        const auto* building = ResourceLoader::GetConfig<TCombatWeaponInfo>().Get(condition->id);
        const bool isRank = condition->type.value == UnLockType::roleRank;
        const std::string name = isRank ? Localization::Get("BATTLE_LEVEL") : building ? building->name() : "";
        if (name.empty()) continue;
        const std::string line = ui::Format(Localization::Get("UNITINFO_NEED_BUILD"), {name, condition->level});
        if (text.find(line) != text.npos) continue;
        text += text.empty() ? Localization::Get("UNITINFO_NEED") : Localization::Get("UNITINFO_OR");
        text += line;
    }
    return text;
}
