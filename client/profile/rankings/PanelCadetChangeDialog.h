#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A newcomer's place has changed since his last visit.
class PanelCadetChangeDialog : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GRankText, GNumText, GOverText;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const LobbyNoobRankChangeRep::Data& change);

protected:
    void UpdateView() override;

private:
    // Counts up to the share of newcomers who stand behind him.
    Routine UpdateProcess();

    LobbyNoobRankChangeRep::Data _change;
    Routine _counting;
};
