#pragma once

#include "client/events/ActivityPage.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

class PanelRankActiveItem;

// A race between players, as a page of the events: who is ahead, and what each place earns once it is over.
class PanelRankActive : public ActivityPage {
public:
    Ref<ui::Text> Title, TimeLabel, RewardTimeLabel;
    Ref<ui::Button> DesBtn;
    Ref<ui::List> ItemList;
    Ref<ui::Container> MyItem;
    void OnGetRewardClick(ui::Event& event);

    void SetData(Shared<DeadlineActiveInfo> info) override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Request();
    void ShowList();
    void OnGetActivityRankRewardtRep(const GetActivityRankRewardtRep::Data& reply);

    Ref<PanelRankActiveItem> _myItem;
    Shared<ActivityRoleRanklistRep::Data> _data;
    std::vector<Shared<RoleRankListBean>> _ranking;
};
