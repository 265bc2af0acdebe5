#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// What the player has reached in a season that has ended. Shown once.
class PanelSeasonendPop : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText, GRatingNameText;
    Ref<ui::Text> GPersonalRankText, GGangRankText, GPersonalAddupScoreText, GGangAddupScoreText;
    Ref<ui::Loader> GRatingLoader;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const LobbySeasonEndRankRep::Data& data, int32_t season);

    // The season whose end the player has to be told of, or 0.
    static int32_t FindSeason();

protected:
    void UpdateView() override;

private:
    LobbySeasonEndRankRep::Data _data;
    int32_t _seasonId = 0;
};
