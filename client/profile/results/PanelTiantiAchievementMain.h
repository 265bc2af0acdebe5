#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/List.h"

// What the player has reached in past seasons of the ladder, the latest first: a page of the achievements.
class PanelTiantiAchievementMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnLobbySeasonAchievementRep(const LobbySeasonAchievementRep::Data& reply);

    std::vector<Shared<SeasonAchievement>> _tiantiData;
};
