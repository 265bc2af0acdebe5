#pragma once

#include "client/events/ActivityPage.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "protocol/messages/lobby/pay.h"

#include <functional>
#include <vector>

// Base of the pages of what is bought once, and then gives more for each level that is reached: passes and funds.
class PassPage : public ActivityPage {
protected:
    void Start() override;

    // What the store sells as this one; none while that isn't known.
    Shared<GemItemBean> FindItem() const;
    void Buy(std::function<void()> bought = {});
    // Takes the rewards of these levels.
    void ClaimLevels(const std::vector<int32_t>& taskIds);

private:
    void OnClaimed(const ActivityPassGetRewardRes::Data& reply);
};
