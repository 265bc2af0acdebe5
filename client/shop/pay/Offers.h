#pragma once

#include "client/names.h"
#include "engine/object/Ref.h"
#include "engine/object/Routine.h"

#include <cstdint>
#include <string>

namespace qv {
struct LobbyGiftbag;
struct LobbyShop;
}
namespace ui {
class Node;
}

// What the lobby offers for a limited time, and which of its entries show. Times left are milliseconds.
namespace GameUtils {

// Always true for what is sold without a limit.
bool IsGiftBagBetweenLimiteTime(const LobbyGiftbag& gift);
bool IsGameStoreBetweenLimiteTime(const LobbyShop& item);
// The first limited one that is on offer now, or none.
const LobbyGiftbag* GetFirstValidLimitGiftBag();
const LobbyShop* GetFirstValidLimitGameStore();
// 0 when there is none.
int64_t GetLimitGiftBagLeftTime();
int64_t GetLimitGameStoreLeftTime();
// Below 0 once it has ended.
int64_t GetGiftLimiteTime(const LobbyGiftbag& gift);
// The gift shop, or the window of special offers, shows it as an advert.
bool GetShowAd();
bool GetShowAdt();

bool IsSeasonTask(int32_t activityType);
// Every store channel has all activities.
constexpr bool IsChannelOpenActivity(int32_t)
{
    return true;
}

// Gifts for the first seven days: whether the role still has some before it, and can take one now.
bool IsShowSevendaysEntry();
bool IsHaveCanGetSevendays();
// The sign-in by the calendar has taken the place of the old one.
bool IsShowDailySignInNew();

// Counts down, or up, in a text until the caller stops it: `format` has {0} for the time. Run it on the panel. The
// first ends by itself, and stands still while the text is hidden.
Routine ProcessSeasonTimeLeft(Ref<ui::Node> text, int64_t seconds, std::string format);
Routine ProcessSeasonTimeAdd(Ref<ui::Node> text, int64_t seconds, std::string format);

}
