#pragma once

#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

// One thing that the player has received, which appears with a flash in the colour of its quality.
class PanelGoodsResultShowItem : public SkeinPanel {
public:
    Ref<ui::Loader> GGoodsLoader;

    void SetData(const ShowInfo& showInfo);

protected:
    void UpdateView() override;

private:
    Timer _effect;
    ShowInfo _showInfo;
};
