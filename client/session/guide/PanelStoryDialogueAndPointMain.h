#pragma once

#include "client/session/guide/StoryDialogue.h"
#include "toolkit/widgets/Graph.h"

namespace qv {
struct GuideEffectPointDialogue;
}

// Somebody speaks of the panel below, with a frame around what the line is about.
class PanelStoryDialogueAndPointMain : public StoryDialogue {
public:
    Ref<ui::Graph> Point;

    void SetData(int32_t id, Ref<ui::Container> host, std::function<void()> closed);

protected:
    bool ShowDialogue(size_t line) override;

private:
    void Highlight(const GuideEffectPointDialogue& row);

    std::vector<const GuideEffectPointDialogue*> _showDialogueList;
    Ref<ui::Container> _showGuideComponent;
};
