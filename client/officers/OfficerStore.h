#pragma once

#include "client/shop/pay/PayManager.h"

namespace qv {
struct OfficerInfoNew;
}

// Officers for real money. The window in which one was bought may be gone when the store answers.
class OfficerStore : public Component {
public:
    static Ref<OfficerStore> Instance();

    void Buy(Shared<GemItemBean> item, const OfficerInfoNew& officer, std::function<void()> bought);
    // The player has a new officer, whatever he paid with.
    static void ShowAcquired(const OfficerInfoNew& officer);
};
