#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <deque>

// Researches that have ended, one after the other.
class PanelUpSucessDialog : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GLevelText, GDescText;
    Ref<ui::Loader> GIconLoader;
    void OnCloseClick(ui::Event& event);

    // At once, or after those that wait already.
    static void Tell(int32_t techId, int32_t level);

protected:
    void UpdateView() override;

private:
    struct Research {
        int32_t tech, level;
    };
    std::deque<Research> _queueSuccessTips; // the first one shows
};
