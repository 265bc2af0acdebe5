#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/List.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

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
