#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct Battlefield;
}

// A battle of the player's alliance: the way into its room, or into the battle itself.
class PanelGangBattleItem : public SkeinPanel {
public:
    Ref<ui::Text> Name, People, State;
    Ref<ui::Loader> Icon;
    void OnShowPlayersClick(ui::Event& event);
    void OnJoinBattleClick(ui::Event& event);
    void OnOpenBattleClick(ui::Event& event);

    void SetData(const Shared<GangBattleBean>& bean);

protected:
    void UpdateView() override;

private:
    void ShowState();
    void EnterBattle();
    void EnterRoom();

    Shared<GangBattleBean> _battleBean;
};
