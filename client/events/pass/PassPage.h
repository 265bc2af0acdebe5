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
    // Comes back with the one that was bought: the page may show another by then.
    void Buy(std::function<void(const DeadlineActiveInfo& pass)> bought = {});
    // Takes the rewards of these levels.
    void ClaimLevels(const std::vector<int32_t>& taskIds);

private:
    static void OnClaimed(const DeadlineActiveInfo& pass, const ActivityPassGetRewardRes::Data& reply);
};
