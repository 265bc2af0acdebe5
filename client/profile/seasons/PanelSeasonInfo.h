#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/List.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

// What the running season is about. It is shown for some time after its end, too.
class PanelSeasonInfo : public SkeinPanel {
public:
    Ref<ui::Text> GSeasonNameText, GTimeText;
    Ref<ui::List> GItemList;
    Ref<ui::Loader> GBkLoader;

protected:
    void Start() override;
    void UpdateView() override;
};
