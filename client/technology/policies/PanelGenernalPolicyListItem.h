/*
 * Declares the row for one group of policies, which also answers questions about its group for the
 * panel that owns the row.
 */
#pragma once

#include "client/technology/policies/PanelGenernalItem.h"
#include "protocol/messages/lobby/policy.h"
#include "toolkit/widgets/List.h"

#include <vector>

// Up to three policies, of which the player learns one.
class PanelGenernalPolicyListItem : public SkeinPanel {
public:
    Ref<ui::Text> LevelText, ProgressText;
    Ref<ui::Loader> LevelIconLoader;
    Ref<ui::List> ItemList;

    using Tree = LobbyShowPolicyTreeRep::Data;
    // The tree is shared with the caller and not copied, and the policies are only pointed to, so
    // they must outlive the row.
    void SetData(int32_t roleLevel, std::vector<const Policy*> policies, const Shared<Tree>& tree,
                 PanelGenernalItem::Clicked clicked);
    // An id from another group clears the marks here.
    void OnSelected(int32_t policy);
    bool Holds(int32_t policy) const;
    // The player can still learn one.
    bool AllFalse() const;

    static bool IsKnown(const Tree& tree, int32_t policy);

protected:
    void UpdateView() override;

private:
    int32_t _roleLevel = 0;
    std::vector<const Policy*> _policyDataArr;
    // Must be set before the view is drawn or AllFalse is asked, as both read it unchecked.
    Shared<Tree> _tree;
    PanelGenernalItem::Clicked _SelectedActionCallback;
    int32_t _selected = 0;
    // The items of the last update, in the order of _policyDataArr.
    std::vector<Ref<PanelGenernalItem>> _csItemList;
};
