#pragma once

#include "client/events/entries/PanelActivityEntry.h"

// The button of the gift packs that are on offer: until when the first of them is, and whether there is a new one. Some
// offers open their window by themselves.
class PanelConditionGiftEnterBtn : public PanelActivityEntry {
protected:
    void Jump() override;
    void Start() override;
    void UpdateView() override;
    Dot GetDot() const override;
    int64_t GetEndTime() const override;
    Countdown::Format GetTimeFormat() const override;

private:
    static void Open(int32_t giftId);
};
