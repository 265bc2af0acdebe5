#pragma once

#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/Button.h"

namespace qv {
struct LobbyAchievementSteps;
}
class PanelPortraitUnlockMain;
class PanelTitleResource;

// What the player has achieved, alone, with his alliance and in seasons, and the heads that it opens.
class PanelAchievementsMain : public PanelTabs {
public:
    enum EAchievementTabType { e_personalTab, e_gangTab, e_MMRTab, e_seasonTab, e_portraitUnlockTab };

    Ref<ui::Container> TitleResourceCom;
    Ref<ui::Button> GPersonalTabBtn, GGangTabBtn, GSeasonTabBtn;
    void OnCloseClick(ui::Event& event);

    void SetData(EAchievementTabType tab, std::function<void()> callback);

    // At which progress a step is done.
    static int32_t GetTargetNum(const LobbyAchievementSteps& step);

protected:
    void Start() override;

private:
    void OnList(const LobbyAchievementCategorizedRep::Data& reply) { ShowSummary(reply); }
    void OnReceived(const LobbyAchievementReceiveRep::Data& reply) { ShowSummary(reply); }
    template <class Reply>
    void ShowSummary(const Reply& reply);

    Ref<PanelTitleResource> _resources;
    Ref<PanelPortraitUnlockMain> _heads;
    std::function<void()> _callback;
};
