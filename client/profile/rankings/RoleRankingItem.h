#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"

// A player in a ranking. A tap on another one opens a menu of what can be done with him.
class RoleRankingItem : public RankingItem {
public:
    Ref<ui::Text> GRankText, GRoleNameText, GGangNameText;
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Label> GLevelLabel, GRatingGradeLabel;
    void OnItemClick(ui::Event& event);

protected:
    void SetRole(int32_t place, const Shared<RoleRankListBean>& bean);
    const RoleRankListBean& RankBean() const { return *_rankBean; }
    void UpdateView() override;

private:
    void RefreshSelected(bool isSelected) { SetPage("IsSelected", isSelected); }

    int32_t _id = 0; // its place
    Shared<RoleRankListBean> _rankBean;
};
