#pragma once

#include "client/names.h"
#include "client/ui/SkeinPanel.h"
#include "protocol/messages/common/map.h"

class Actor;

// Over a building in ruins: what the player can do with it now.
class PanelCityHeadState : public SkeinPanel {
public:
    void OnClickPanel(ui::Event& event);

    // By the numbers of the commands that do the same.
    enum Command { CMD_CAPTURE = 10, CMD_Pacify = 65, CMD_Rebuild = 85 };
    void SetData(const MapObjId& id, Command command);
    // Shows what it costs to build a ruin up again.
    static void AskWhetherToRebuild(const Actor& actor);

protected:
    void Start() override { SetStart(); }
    void UpdateView() override;

private:
    static void StartPacify(const MapObjId& id);

    MapObjId _actorId;
    Command _CommandType = CMD_CAPTURE;
};
