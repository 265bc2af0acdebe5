/*
 * Picks and sorts rows of the officer table by the player's ticks and hands them to a host through
 * its callback. Two sets of ticks exist: the confirmed one decides who matches, the cache takes
 * the changes while the panel is open. Opening copies confirmed to cache, the groups of choices
 * write to the cache, and confirming copies it back and filters again. The host has to call
 * SetData before SetOfficerInfo, which already uses the button and the callback.
 */
#include "client/officers/PanelOfficerSelectCondition.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/officers/PanelOfficerSelectConditionList.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/officer.h"

#include <algorithm>

PANEL(PanelOfficerSelectCondition, nodes(ConditionList), clicks(OnClick, OnResetClick, OnConfirmClick));

void PanelOfficerSelectCondition::SetData(Found refreshCallBack, Ref<ui::Button> SelectConditionButton,
                                          Ref<ui::Controller> controller, bool needLocked)
{
    _refreshCallBack = std::move(refreshCallBack);
    GSelectConditionButton = SelectConditionButton;
    GSelectConditionButton->SetText(Localization::Get("OFFICER_CONDITION"));
    showSelectCondition = controller;
    _needLocked = needLocked;
    SkeinPanel::SetData();
}

void PanelOfficerSelectCondition::SetOfficerInfo(OwnedOfficers officers, int32_t gangOfficerId)
{
    _haveOfficerList = std::move(officers);
    _gangOfficerId = gangOfficerId;
    UpdateCondition();
}

// --- What the player ticks

void PanelOfficerSelectCondition::OnSelectConditionClick()
{
    // Index 0 means closed, so a click on the host's button turns 0 into 1 and anything else into
    // 0.
    RefreshCache(showSelectCondition->GetSelectedIndex() == 0);
}

void PanelOfficerSelectCondition::RefreshCache(bool isOpen)
{
    // Copied on closing too, which drops ticks that were not confirmed.
    _selectConditionsCache = _selectConditions;
    showSelectCondition->SetSelectedIndex(isOpen);
    GSelectConditionButton->SetSelected(false);
    if (isOpen) TryUpdateView();
}

void PanelOfficerSelectCondition::UpdateView()
{
    SkeinTools::SetGListData<PanelOfficerSelectConditionList>(
        ConditionList, std::vector{Type::IsUnlock, Type::Quality, Type::MainTag, Type::SubTag},
        [this](auto& group, Type type, int32_t) {
            // The index operator adds an empty set for a type without ticks. Such a set counts as
            // no condition when officers are matched.
            group.SetData(type, _selectConditionsCache[type], _needLocked,
                          [this, type](int32_t id, bool active) { OnConditionChange(type, id, active); });
        });
}

void PanelOfficerSelectCondition::OnConditionChange(Type type, int32_t id, bool active)
{
    if (active)
        _selectConditionsCache[type].insert(id);
    else
        _selectConditionsCache[type].erase(id);
}

void PanelOfficerSelectCondition::OnResetClick(ui::Event&)
{
    // The confirmed ticks stay, so the host's list keeps its filter until the player confirms the
    // empty cache.
    _selectConditionsCache.clear();
    UpdateView();
}

void PanelOfficerSelectCondition::OnConfirmClick(ui::Event&)
{
    // Must come before RefreshCache, which overwrites the cache with the confirmed ticks.
    _selectConditions = _selectConditionsCache;
    RefreshCache(false);
    UpdateCondition();
}

// --- Who matches

void PanelOfficerSelectCondition::UpdateCondition()
{
    std::vector<const OfficerInfoNew*> found;
    for (const OfficerInfoNew& officer : Config<TOfficerInfoNew>()._data)
        if (Matches(officer)) found.push_back(&officer);
    std::ranges::sort(found, [this](const auto* x, const auto* y) { return ComesBefore(*x, *y); });
    // Unticking leaves an empty set behind, so the sets are looked at and not the size of the map.
    const bool hasCondition =
        std::ranges::any_of(_selectConditions, [](const auto& each) { return !each.second.empty(); });
    GSelectConditionButton->GetController("HasCondition")->SetSelectedIndex(hasCondition);
    _refreshCallBack(found);
}

OwnedOfficers PanelOfficerSelectCondition::OwnedAmong(const std::vector<const OfficerInfoNew*>& officers) const
{
    OwnedOfficers owned;
    for (const OfficerInfoNew* each : officers)
        if (const auto found = FindOfficer(_haveOfficerList, each->id)) owned.push_back(found);
    return owned;
}

bool PanelOfficerSelectCondition::Matches(const OfficerInfoNew& officer) const
{
    // Types are joined by "and", ids within a type by "or". With Quality {3, 4} and MainTag {7},
    // an officer of quality 4 with tag 7 passes, while one of quality 5 fails whatever his tags.
    // Without ticks everybody passes, owned or not.
    return std::ranges::all_of(_selectConditions, [&](const auto& condition) {
        const auto& [type, ids] = condition;
        return ids.empty() || std::ranges::any_of(ids, [&](int32_t id) { return Matches(officer, type, id); });
    });
}

bool PanelOfficerSelectCondition::Matches(const OfficerInfoNew& officer, Type type, int32_t id) const
{
    switch (type) {
    case Type::IsUnlock: {
        const bool isOwned = bool(FindOfficer(_haveOfficerList, officer.id));
        // With locked officers listed, id 1 asks for owned ones and id 0 for the others. Without
        // them either id asks for owned ones.
        return _needLocked ? isOwned == (id == 1) : isOwned;
    }
    case Type::Quality:
        return officer.qualityAssets == id;
    default:
        // Main and sub tags are searched in the same list: "3|12" matches 3 and 12, but not 1.
        return std::ranges::count(config::ReadInts(officer.tag(), '|'), id) > 0;
    }
}

// First those that the player can do something with.
bool PanelOfficerSelectCondition::ComesBefore(const OfficerInfoNew& x, const OfficerInfoNew& y) const
{
    const auto rank = [this](const OfficerInfoNew& officer) {
        const Ref<PanelOfficerMain>& window = PanelOfficerMain::Instance;
        const Shared<OfficerInfo> owned = FindOfficer(_haveOfficerList, officer.id);
        // Compared from left to right, with false before true. The negated numbers put high values
        // first: quality 5 at level 1 comes before quality 4 at level 30, as -5 < -4. Officers in
        // use and the alliance's one move back among their equals. The id settles what is still
        // equal.
        return std::tuple(!window || !window->CanBeUnlockedOfficer(officer.id), !owned,
                          owned && !_needLocked && owned->use, _gangOfficerId != 0 && officer.id == _gangOfficerId,
                          -officer.qualityAssets, owned ? -owned->level : 0, officer.id);
    };
    return rank(x) < rank(y);
}
