#pragma once

#include "engine/object/Component.h"
#include "toolkit/design/Format.h"

#include <functional>
#include <string>

// Asks the player whether something is worth so many gems, and shows whether he has them. Title, text and call are
// those of Confirm.
//
//     BuyForGems(this, "", Localization::Get("InternalAffairs_UnlockBuyTips"), offer->originalPrice, [this] { Buy();
//     });
void BuyForGems(engine::Component* owner, const std::string& title, const ui::Argument& text, int32_t gems,
                std::function<void()> yes);
