/*
 * Shows one thing that could be built: its name, count, icon, state and unmet conditions. A click
 * only calls the callback given to SetData, so the owner decides what selecting means. StateOf and
 * GetConditionDesc are static because PanelConstructs uses them too, for sorting and for its
 * details.
 */
#include "client/battle/construction/PanelConstructsItem.h"

#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

PANEL(PanelConstructsItem, nodes(NameText, NumText, ConditionText, IconLoader), controllers(Contr_ConstructState));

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

// The server's state outranks the count: a locked entry with 3 of 3 is Locked, not Full. Only when
// building is allowed does the count choose between Can and Full.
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
    const auto* weapon = Config<TCombatWeaponInfo>().Get(_itemData->type);
    ShowIcon(IconLoader, weapon ? weapon->artPrefix() : "");
    SetPage("Contr_ConstructState", StateOf(*_itemData));
    ConditionText->SetText(ui::Marked{GetConditionDesc(_itemData->conditions)});
}

// Empty when the building or tech isn't in the config; GetConditionDesc then skips the condition.
static std::string LineOf(const UnLockCondition& condition)
{
    const auto line = [&](const char* key, const std::string& name) {
        return ui::Format(Localization::Get(key), {name, condition.level});
    };
    switch (condition.type.value) {
    case UnLockType::roleRank: {
        // With a place for the level, or the name of what has one.
        const std::string text = Localization::Get("BATTLE_LEVEL");
        // A text with "{0" takes the level directly; without it the text serves as the name in the
        // line used for buildings.
        return text.find("{0") == text.npos ? line("UNITINFO_NEED_BUILD", text) : ui::Format(text, {condition.level});
    }
    case UnLockType::build: {
        const auto* building = Config<TCombatWeaponInfo>().Get(condition.id);
        return building ? line("UNITINFO_NEED_BUILD", building->name()) : "";
    }
    default: {
        const auto* tech = Config<Tech>().secondTechTypes.Get(condition.id);
        return tech ? line("UNITINFO_NEED_TECH", tech->name()) : "";
    }
    }
}

std::string PanelConstructsItem::GetConditionDesc(const std::vector<Shared<UnLockCondition>>& conditions)
{
    std::string text;
    for (const Shared<UnLockCondition>& condition : conditions) {
        if (condition->state) continue;
        const std::string line = LineOf(*condition);
        // The search covers the whole text so far, so a repeated line is shown once.
        if (line.empty() || text.find(line) != text.npos) continue;
        // The first line gets the "need" prefix and later ones are joined by "or". A rank ends the
        // list, but lines before it stay.
        text += text.empty() ? Localization::Get("UNITINFO_NEED") : Localization::Get("UNITINFO_OR");
        text += line;
        if (condition->type.value == UnLockType::roleRank) break; // without the rank nothing else matters
    }
    return text;
}
