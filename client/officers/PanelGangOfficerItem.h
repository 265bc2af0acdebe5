#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/role_officer.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A place for an officer in a city of the alliance.
class PanelGangOfficerItem : public SkeinPanel {
public:
    // Closed: the player has sent his officer already.
    enum class State : int32_t { Free, Taken, Closed };

    Ref<ui::Loader> GIconLoader, GFrameLoader;
    Ref<ui::Text> GNameText, GLevelText;
    void OnItemClick(ui::Event& event);

    void SetData(Shared<GangOfficer> officer, State state);

private:
    Shared<GangOfficer> _officer;
};
