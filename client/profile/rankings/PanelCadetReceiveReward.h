#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A newcomer has claimed the reward of his level by opening it.
class PanelCadetReceiveReward : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GLevelNameText;
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t rank, std::function<void()> claimed);

protected:
    void UpdateView() override;

private:
    int32_t _rank = 0;
};
