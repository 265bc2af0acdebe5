#pragma once

#include "client/events/entries/ActiviteButtonManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// A button that leads to an event: how long that lasts, and whether something waits there.
class PanelActivityEntry : public SkeinPanel {
public:
    Ref<ui::Text> GTimeText;
    void OnJumpClick(ui::Event&) { Jump(); }

    void SetData(const EntryIndex& row);

protected:
    void UpdateView() override;
    virtual void Jump();

    using Dot = ActiviteButtonManager::Dot;
    virtual Dot GetDot() const;
    // In the servers' milliseconds; 0 for what tells no time.
    virtual int64_t GetEndTime() const;
    virtual Countdown::Format GetTimeFormat() const { return {}; }

    const EntryIndex* _entry = nullptr;
};
