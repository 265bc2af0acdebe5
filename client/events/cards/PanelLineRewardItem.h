#pragma once

#include "client/events/cards/PanelFlipcardManager.h"
#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"

#include <functional>

// The reward of a full row or column, or of the whole board. On some boards it is a secret until it is taken.
class PanelLineRewardItem : public SkeinPanel {
public:
    Ref<ui::Loader> GGoodsLabel;
    void DoClipCard(ui::Event&) { claim(); }

    void SetData(const PanelFlipcardManager& board, PanelFlipcardManager::Place place, std::function<void()> claimed);

private:
    std::function<void()> claim;
};
