#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// The places that the player has marked on the map, and below them those of the alliance. A tap goes there.
class PanelMarkPointsMain : public SkeinPanel {
public:
    Ref<ui::List> ItemList;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void DrawSection(bool isGang);

    // The player has folded it; first his own, then the alliance's.
    bool _isFolded[2]{};
};
