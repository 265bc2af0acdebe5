/*
 * Puts a price in gems before the player in the consume dialog, next to the gems he owns, and
 * passes on his yes.
 */
#include "client/ui/boxes/BuyForGems.h"

#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"

void BuyForGems(Component* owner, const std::string& title, const ui::Argument& text, int32_t gems,
                std::function<void()> yes)
{
    // At a price of 50 with 30 owned, IsLacking marks the cost red. The yes still comes through,
    // so the callback must cope with too few gems.
    UIManager::Instance()->ShowConsumeDialog(title.empty() ? title : Localization::Get(title), text,
                                             {{GT_DIAMOND, gems, GameUtils::GemNum()}}, EShowStyle::e_buy, {}, {},
                                             [owner = Ref<Component>(owner), yes = std::move(yes)] {
                                                 if (owner) yes();
                                             });
}
