/*
 * Reads the settings of the extra queue's offer from the client config, and keeps on the device
 * when the player was last told of it.
 */
#include "client/shop/offers/QueueOffer.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "engine/device/Preferences.h"

#include <algorithm>

std::vector<std::string> QueueOffer::GetQueueShopIds()
{
    return config::Split(Config<TClientConfig>().Text("eBuildingWaitingQueueID", "gem_07"), ',');
}

bool QueueOffer::GetIsQueueShopItem(const std::string& icon)
{
    return std::ranges::count(GetQueueShopIds(), icon) > 0;
}

float QueueOffer::GetQueueYuanjia()
{
    const ClientConfig* price = Config<TClientConfig>().Get("equeueYuanjiaPrice");
    // A missing row gives 1.99, but a row whose text can't be read as a number gives 0.
    return price ? config::ReadFloat(price->value()).value_or(0) : 1.99f;
}

bool QueueOffer::GetShowDrop()
{
    return Config<TClientConfig>().Int("eshowDrop", 0) == 1;
}

static std::string PushKey()
{
    // The role is part of the key, so roles on one device don't share the day: role 42 uses
    // "PushDay42".
    return "PushDay" + std::to_string(Session::RoleId());
}

void QueueOffer::PlayerPrefsSetShopPush(const std::string& day)
{
    Preferences::SetText(PushKey(), day);
}

std::string QueueOffer::PlayerPrefsGetShopPush()
{
    return Preferences::GetText(PushKey(), "-1");
}
