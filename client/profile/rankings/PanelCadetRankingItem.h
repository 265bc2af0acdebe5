#pragma once

#include "client/profile/rankings/RoleRankingItem.h"

// A newcomer, and how long he still is one.
class PanelCadetRankingItem : public RoleRankingItem {
public:
    Ref<ui::Text> GPersonalScore, GTimeText;

    // `days`: how long a role counts as a newcomer.
    void SetData(int32_t place, const Shared<RoleRankListBean>& bean, int32_t days);

    static bool IsRunning(const RoleRankListBean& role) { return role.falg == 0; }
    // "5D"
    static std::string DaysLeft(const RoleRankListBean& role, int32_t days);

protected:
    void UpdateView() override;

private:
    int32_t _days = 0;
};
