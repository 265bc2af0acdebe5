/*
 * Declares a dialogue panel that supplies its own rows to StoryDialogue's stepping.
 */
#pragma once

#include "client/session/guide/StoryDialogue.h"

namespace qv {
struct GuideEffectDialogue;
}

// Somebody speaks before the whole screen.
class PanelStoryDialogueMain : public StoryDialogue {
public:
    void SetData(int32_t id, std::function<void()> closed);

protected:
    bool ShowDialogue(size_t line) override;

private:
    // Pointers to the config table's own rows, sorted by subStepId.
    std::vector<const GuideEffectDialogue*> _showDialogueList;
};
