#pragma once

#include "client/events/entries/ActiviteButtonManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

class PanelActivityEntry;

// Buttons that take turns in one place, or a single one. The player can swipe to the next.
class PanelActivityEntryGroup : public SkeinPanel {
public:
    Ref<ui::List> GEntryList, GPointList;

    void SetData(const ActiviteButtonManager::Entries& group);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Ref<PanelActivityEntry> Add(const EntryIndex& entry);
    Ref<PanelActivityEntry> GetButton(int index) const;
    void Turn();
    void OnTurned();

    ActiviteButtonManager::Entries _entries, _shown;
    double _turnedAt = 0;
};
