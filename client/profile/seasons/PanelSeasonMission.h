#pragma once

#include "client/events/ActivityPage.h"
#include "protocol/messages/lobby/role_activity.h"
#include "toolkit/widgets/List.h"

// The tasks of the season, which bring its points: one activity at a time.
class PanelSeasonMission : public ActivityPage {
public:
    Ref<ui::Text> TitleLabel, NumInfoLabel, TimeLabel, TimeDescLabel, ContentLabel;
    Ref<ui::List> ItemList, TabList;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    void Request();
    void OnPage(const LobbyActivityPageInfoSeasonRes::Data& reply);
    void OnClaimed(const LobbyRoleActivityRewardRep::Data& reply);
    void ShowTabs();

    std::vector<Shared<DeadlineActiveInfo>> _activities; // with a tab
};
