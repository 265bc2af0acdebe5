/*
 * Shows a group of policies under one rank, with the group's progress and an item for each policy.
 * What is learned is looked up in the shared tree each time, so a change to the tree shows at the
 * next update. Clicks go from the items straight to the owner's callback, and the owner's choice
 * comes back through OnSelected.
 */
#include "client/technology/policies/PanelGenernalPolicyListItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/policy.h"
#include "config/tables/role.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelGenernalPolicyListItem, nodes(LevelText, ProgressText, LevelIconLoader, ItemList), clicks(),
      controllers(Contr_Tactic_Progress));

void PanelGenernalPolicyListItem::SetData(int32_t roleLevel, std::vector<const Policy*> policies,
                                          const Shared<Tree>& tree, PanelGenernalItem::Clicked clicked)
{
    _roleLevel = roleLevel;
    _policyDataArr = std::move(policies);
    _tree = tree;
    _SelectedActionCallback = std::move(clicked);
    SkeinPanel::SetData();
}

bool PanelGenernalPolicyListItem::IsKnown(const Tree& tree, int32_t policy)
{
    return std::ranges::any_of(tree.knownPolicies, [policy](const auto& known) { return known->policyId == policy; });
}

bool PanelGenernalPolicyListItem::Holds(int32_t policy) const
{
    return std::ranges::count(_policyDataArr, policy, &Policy::id) > 0;
}

bool PanelGenernalPolicyListItem::AllFalse() const
{
    // A known policy above the role's level doesn't count here, so it leaves the group open. An
    // empty group is open too.
    return std::ranges::none_of(_policyDataArr, [this](const Policy* policy) {
        return policy->level <= _roleLevel && IsKnown(*_tree, policy->id);
    });
}

void PanelGenernalPolicyListItem::UpdateView()
{
    // The first policy's level gives the rank for the whole group, so the group must not be empty.
    if (const auto* rank = Config<TLobbyRoleLevel>().Get(_policyDataArr.front()->level)) {
        LevelText->SetText(rank->name());
        ShowIcon(LevelIconLoader, rank->icon());
    }
    enum { Learned, NoneLearned, Locked };
    // One policy out of reach locks the group's progress: at role level 4, levels 3, 3 and 5 show
    // as locked, though the first two items do not.
    const bool isLocked =
        std::ranges::any_of(_policyDataArr, [this](const Policy* policy) { return policy->level > _roleLevel; });
    const auto known = static_cast<int32_t>(
        std::ranges::count_if(_policyDataArr, [this](const Policy* policy) { return IsKnown(*_tree, policy->id); }));
    SetPage("Contr_Tactic_Progress", isLocked ? Locked : known == 0 ? NoneLearned : Learned);
    // None known gives 0 and 1, one known gives 1 and 1; the second number is never 0.
    ProgressText->SetText(isLocked
                              ? Localization::Get("POLICY_TREE_LOCKED")
                              : ui::Format(Localization::Get("POLICY_TREE_PROGRESS"), {known, std::max(1, known)}));
    // Cleared first, because the callback below appends and old items would otherwise stay in the
    // list.
    _csItemList.clear();
    SkeinTools::SetGListData<PanelGenernalItem>(
        ItemList, _policyDataArr, [this](auto& item, const Policy* policy, int32_t) {
            item.SetData(*policy, policy->level > _roleLevel, IsKnown(*_tree, policy->id), _SelectedActionCallback);
            // Hands on the last selection, which would otherwise be lost when the items are set up
            // again.
            item.OnSelected(_selected);
            _csItemList.push_back(Ref(&item));
        });
}

void PanelGenernalPolicyListItem::OnSelected(int32_t policy)
{
    // Kept for items that are set up after this call.
    _selected = policy;
    for (const auto& item : _csItemList)
        item->OnSelected(policy);
}
