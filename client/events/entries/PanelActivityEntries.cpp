/*
 * Shows one list item for each group that the manager reports, and lets the player fold or unfold
 * the groups. Start subscribes to Changed before it sends the requests, so that their answers
 * refresh the view. UpdateView rebuilds the list only when the groups differ from those on
 * display, and otherwise hands the data to the items already there.
 */
#include "client/events/entries/PanelActivityEntries.h"

#include "client/events/entries/PanelActivityEntryGroup.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/SkeinManager.h"

#include <algorithm>

PANEL(PanelActivityEntries, nodes(GGroupList, GFoldBtn), clicks(OnFoldClick), controllers(fold));

void PanelActivityEntries::Start()
{
    const Ref<ActiviteButtonManager> entries = ActiviteButtonManager::Instance();
    if (GameUtils::IsInBattle()) entries->IsUnfold = false; // the map needs the room
    entries->Changed.Add(this, &PanelActivityEntries::TryUpdateView);
    entries->Request();
    SetStart();
    SetData();
}

// Those that are there keep their place, and what a finger is on stays under it.
void PanelActivityEntries::UpdateView()
{
    const Ref<ActiviteButtonManager> entries = ActiviteButtonManager::Instance();
    // Without this first list, the first tap would store only its own id, and the other buttons
    // would then all count as new.
    entries->BeginSeen();
    auto shown = entries->GetGroups();
    const bool isSame = shown == _groups;
    _groups = std::move(shown);
    if (!isSame) GGroupList->ReturnItems();
    for (size_t i = 0; i < _groups.size(); i++) {
        const Ref<ui::Container> known =
            isSame ? GGroupList->GetChild(int(i)).As<ui::Container>() : Ref<ui::Container>();
        const auto group = known ? SkeinManager::AddComponentScript<PanelActivityEntryGroup>(known)
                                 : SkeinManager::GListAddItemFromPool<PanelActivityEntryGroup>(GGroupList);
        group->SetData(_groups[i]);
    }
    // Unfolded groups hold one entry each, so without the test of IsUnfold the button for folding
    // them again would vanish.
    const bool canFold =
        entries->IsUnfold || std::ranges::any_of(_groups, [](auto& group) { return group.size() > 1; });
    SetPage("fold", !canFold ? "none" : entries->IsUnfold ? "unfolded" : "folded");
}

void PanelActivityEntries::OnFoldClick(ui::Event&)
{
    const Ref<ActiviteButtonManager> entries = ActiviteButtonManager::Instance();
    entries->IsUnfold = !entries->IsUnfold;
    entries->Request();
    UpdateView();
}
