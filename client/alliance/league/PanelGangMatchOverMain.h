#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle_season.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// How a season of the league has ended for the player's alliance, and the reward for it.
class PanelGangMatchOverMain : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText, GGangText, GRankText, GGlodText, GDiamondText, GMedalText;
    Ref<ui::Loader> GGangIconLoader;
    void OnGetRewardClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnMatchOverRep(const LobbyAnimationMatchOverRep::Data& reply);
    void OnGetMatchOverRewardRep(const LobbyGainLeagueMatchRewardRep::Data& reply);

    Shared<LobbyAnimationMatchOverRep::Data> _data; // none before the lobby has told
};
