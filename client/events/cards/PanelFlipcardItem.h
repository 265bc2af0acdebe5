#pragma once

#include "client/ui/effects/Card.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

// A card of the board, face down until the player flips it.
class PanelFlipcardItem : public Card {
public:
    Ref<ui::Container> GCardBack, GCardFront;
    Ref<ui::Loader> GGoodsLabel;
    void DoClipCard(ui::Event&) { _flip(); }

    // What it has brought; none while it lies face down.
    void SetData(const FlipcardBean* bean, std::function<void()> flipped);
    void Reveal(const FlipcardBean& bean, std::function<void()> finished);

private:
    void ShowGoods(const FlipcardBean& bean);

    std::function<void()> _flip;
};
