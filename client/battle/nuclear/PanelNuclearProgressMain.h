#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Label.h"

// What everybody should know of the nuclear city: when it strikes, or how far its bomb is. Hidden when there is nothing
// to tell.
class PanelNuclearProgressMain : public SkeinPanel {
public:
    Ref<ui::Label> GNuclearProgress;

protected:
    void Start() override;
    void UpdateView() override;

private:
    struct News {
        std::string text; // empty: nothing to tell
        bool isStrike = false;
        bool countsDown = false;
    };
    static News GetNews();
    void Show(const News& news);

    Timer _countdown;
};
