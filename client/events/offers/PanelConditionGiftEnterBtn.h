#pragma once

#include "client/events/entries/PanelActivityEntry.h"

#include <set>

class PanelConditionGiftMain;

// The button of the gift packs that are on offer: until when the first of them is, and whether there is a new one. Some
// offers open their window by themselves.
class PanelConditionGiftEnterBtn : public PanelActivityEntry {
protected:
    void Jump() override;
    void Start() override;
    Dot GetDot() const override;
    int64_t GetEndTime() const override;

private:
    void ShowNotice();
    static Ref<PanelConditionGiftMain> Open(int32_t giftId);
    // Nobody has asked for it: it waits for its turn.
    static void Queue(const Ref<PanelConditionGiftMain>& window);
};
