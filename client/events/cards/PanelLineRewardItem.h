#pragma once

#include "client/events/cards/PanelFlipcardManager.h"
#include "client/ui/effects/Card.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

// The reward of a full row or column, or of the whole board. On some boards it is a secret until it is taken.
class PanelLineRewardItem : public Card {
public:
    Ref<ui::Container> GCardBack, GCardFront;
    Ref<ui::Loader> GGoodsLabel;
    void DoClipCard(ui::Event&) { _claim(); }

    void SetData(const PanelFlipcardManager& board, PanelFlipcardManager::Place place, std::function<void()> claimed);
    // A secret that was just taken.
    void Reveal(std::function<void()> finished);

private:
    std::function<void()> _claim;
};
