#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// A row of a ranking, or the player's own below the list. Its design has the blocks "rank" and "trend".
class RankingItem : public SkeinPanel {
protected:
    // A medal for the first three, then the number; "--" below 1.
    void ShowPlace(int32_t place, const Ref<ui::Text>& text, const char* controller = "rank");
    // Where it has gone since the last ranking, as all beans of rankings tell it.
    void ShowChange(int32_t fluctuate);
};
