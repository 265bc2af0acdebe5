#pragma once

#include "client/shop/pay/PayManager.h"
#include "client/ui/boxes/ConsumeData.h"

namespace qv {
struct OfficerInfoNew;
}

// Officers for real money. The window in which one was bought may be gone when the store answers.
class OfficerStore : public Component {
public:
    static Ref<OfficerStore> Instance();

    void Buy(Shared<GemItemBean> item, const OfficerInfoNew& officer, std::function<void()> bought);
    // What he costs without it, beside what the player has of that.
    static ConsumeData Price(const OfficerInfoNew& officer, bool isForGems);
    // The player has a new officer, whatever he paid with.
    static void ShowAcquired(const OfficerInfoNew& officer);
};
