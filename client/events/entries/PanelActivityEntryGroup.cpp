/*
 * Shows the entries of a group as pages of a scrolling list with a point for each, and turns the
 * pages by itself. _entries is what SetData was given, while _shown is what the present items were
 * built for; buttons are reused as long as both agree. Scrolling and automatic turning both reset
 * _turnedAt, from which the wait for the next turn is counted.
 */
#include "client/events/entries/PanelActivityEntryGroup.h"

#include "client/core/GameSwitches.h"
#include "client/events/entries/EntryRules.h"
#include "client/events/offers/PanelConditionGiftEnterBtn.h"
#include "client/ui/panels/SkeinManager.h"
#include "engine/Clock.h"

PANEL(PanelActivityEntryGroup, nodes(GEntryList, GPointList), controllers(hidePageDots));

void PanelActivityEntryGroup::Start()
{
    constexpr double LookEvery = 3;
    GEntryList->GetScroll()->onScroll.Add(this, [this](ui::Event&) { OnTurned(); });
    // Only checks whether the wait is over, so a turn can come up to about 3 seconds after it.
    Every(LookEvery, LookEvery, [this] { Turn(); });
    SetStart();
}

void PanelActivityEntryGroup::SetData(const ActiviteButtonManager::Entries& group)
{
    _entries = group;
    SkeinPanel::SetData();
}

Ref<PanelActivityEntry> PanelActivityEntryGroup::Add(const EntryIndex& entry)
{
    if (EntryRules::HasLink(entry, EntryRules::ConditionGift))
        return SkeinManager::GListAddItemFromPool<PanelConditionGiftEnterBtn>(GEntryList);
    return SkeinManager::GListAddItemFromPool<PanelActivityEntry>(GEntryList);
}

void PanelActivityEntryGroup::UpdateView()
{
    const bool isSame = _entries == _shown;
    _shown = _entries;
    if (!isSame) {
        GEntryList->ReturnItems();
        GPointList->ReturnItems();
    }
    for (size_t i = 0; i < _entries.size(); i++) {
        if (!isSame) GPointList->AddItem();
        const auto button = isSame ? GetButton(int(i)) : Add(*_entries[i]);
        button->SetData(*_entries[i]);
    }
    SetPage("hidePageDots", _entries.size() < 2);
    if (isSame) return;
    // New items start at the first page, and OnTurned is called directly to mark its point and
    // restart the wait.
    GEntryList->GetScroll()->SetPage(0, false);
    OnTurned();
}

Ref<PanelActivityEntry> PanelActivityEntryGroup::GetButton(int index) const
{
    return GEntryList->GetChild(index)->Owner().Get<PanelActivityEntry>();
}

void PanelActivityEntryGroup::OnTurned()
{
    _turnedAt = Clock::Now();
    const int page = GEntryList->GetScroll()->GetPage();
    for (int i = 0; i < GPointList->CountChildren(); i++)
        GPointList->GetChild(i).As<ui::Container>()->GetController("isNow")->SetSelectedIndex(i == page);
}

void PanelActivityEntryGroup::Turn()
{
    const int count = static_cast<int>(_shown.size());
    if (count < 2 || !Panel->IsShown() || Clock::Now() - _turnedAt < GameUtils::Switch("EntryGroupWaitTime", 15.0F))
        return;
    ui::Scroll& scroll = *GEntryList->GetScroll();
    // The remainder wraps around: with 3 entries, page 2 is followed by (2 + 1) % 3 = 0.
    scroll.SetPage((scroll.GetPage() + 1) % count, true);
    _turnedAt = Clock::Now();
}
