#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Text.h"

// What the running season is about. It is shown for some time after its end, too.
class PanelSeasonInfo : public SkeinPanel {
public:
    Ref<ui::RichText> GSeasonNameText;
    Ref<ui::Text> GTimeText;
    Ref<ui::List> GItemList;
    Ref<ui::Loader> GBkLoader;

protected:
    void Start() override;
    void UpdateView() override;
};
