#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/map.h"

// Over a building in ruins: what the player can do with it now.
class PanelCityHeadState : public SkeinPanel {
public:
    void OnClickPanel(ui::Event& event);

    // By the command table's ids.
    enum Command { CMD_CAPTURE = 10, CMD_Pacify = 65, CMD_Rebuild = 85 };
    void SetData(const MapObjId& id, Command command);

protected:
    void UpdateView() override;

private:
    MapObjId _actorId;
    Command _CommandType = CMD_CAPTURE;
};
