/*
 * Fills one group of the filter: a title by type and one item for each choice. Choices come from
 * fixed texts for ownership and from the config tables for qualities and tags. The ticks are
 * passed in and changes go straight to the callback, so the group itself stores neither.
 */
#include "client/officers/PanelOfficerSelectConditionList.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/officers/PanelOfficerSelectConditionItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/officer.h"

#include <ranges>

PANEL(PanelOfficerSelectConditionList, nodes(Title, GConditionItemList));

using Type = OfficerSelectConditionType;

static const char* TitleOf(Type type)
{
    switch (type) {
    case Type::IsUnlock:
        return "OFFICER_CONDITION_UNLOCKED";
    case Type::Quality:
        return "OFFICER_CONDITION_QUALITY";
    case Type::MainTag:
        return "OFFICER_CONDITION_MAINTAG";
    default:
        return "OFFICER_CONDITION_SUBTAG";
    }
}

void PanelOfficerSelectConditionList::SetData(Type type, const std::set<int32_t>& selected, bool needLocked,
                                              std::function<void(int32_t, bool)> conditionCallBack)
{
    Title->SetText(Localization::Get(TitleOf(type)));
    SkeinTools::SetGListData<PanelOfficerSelectConditionItem>(
        GConditionItemList, ChoicesOf(type), [&](auto& item, const Choice& choice, int32_t) {
            item.SetData(type, choice.id, choice.name, selected.contains(choice.id), conditionCallBack);
            // Greys id 0, the locked officers, where the host doesn't list them.
            item.SetIsGrayed(type == Type::IsUnlock && choice.id == 0 && !needLocked);
        });
    SkeinPanel::SetData();
}

std::vector<PanelOfficerSelectConditionList::Choice> PanelOfficerSelectConditionList::ChoicesOf(Type type)
{
    std::vector<Choice> choices;
    // The ids 0 and 1 are those that the filter compares with ownership, so they have to change
    // together.
    if (type == Type::IsUnlock)
        return {{0, Localization::Get("OFFICER_CONDITION_IS_LOCKED")},
                {1, Localization::Get("OFFICER_CONDITION_IS_UNLOCKED")}};
    if (type == Type::Quality) {
        // The table's last quality becomes the first choice.
        for (const auto& quality : Config<TOfficerQualityEnum>()._data | std::views::reverse)
            choices.push_back({quality.id, quality.letterName()});
        return choices;
    }
    // The inner comparison gives 0 for MainTag and 1 for SubTag, so a tag of type 0 is listed
    // under the first and one of type 1 under the second.
    for (const OfficerTagEnum& tag : Config<TOfficerTagEnum>()._data)
        if (tag.type == (type == Type::SubTag)) choices.push_back({tag.tagId, tag.name()});
    return choices;
}
