#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"

// An alliance's flag: its badge, a ground that tells its rank, and stars for its results in battle.
class PanelGangFlag : public SkeinPanel {
public:
    Ref<ui::Loader> GangIcon;
    Ref<ui::Loader> BgBadage;
    Ref<ui::List> StartList;

    // A tap can open the window of the player's own alliance.
    void SetData(const GangFlagBean& flag, bool isNeedClick = false);
    // Without an alliance.
    void SetData();

    // Three stars in a list that has three items. Gives the level's name.
    static std::string UpdateScoreLevelView(const Ref<ui::List>& stars, int32_t scoreLevel);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowGangPanel();

    GangFlagBean _bean;
    bool _isNeedClick = false;
};
