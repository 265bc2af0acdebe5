#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/RichText.h"

// What an enemy of the alliance has done, and in which battle.
class PanelEnemyLogItem : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText, GIdText, GTimeText;
    Ref<ui::RichText> GContentText;

    void SetData(const Shared<LobbyPushInfo>& info);

protected:
    void UpdateView() override;

private:
    Shared<LobbyPushInfo> _pubshInfo;
};
