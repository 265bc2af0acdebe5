#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/common.h"
#include "toolkit/widgets/Text.h"

// Takes the role, or its room, out of the queue for a battle.
class PanelBattleMessageBox : public SkeinPanel {
public:
    Ref<ui::Text> Context, MyTimeLabel;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // Who queues alone leaves alone. What was called for a room or an alliance ends for everybody.
    enum class BoxType : int32_t { CancelQueue, CancelPrepare };

    // `cancelled` comes when the lobby has done it.
    void SetData(const Shared<LobbyBattlecopyBean>& battle, BoxType boxType, std::function<void()> cancelled);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<LobbyBattlecopyBean> _battle;
    BoxType _boxType = BoxType::CancelQueue;
    // Seconds. Counted here, as the lobby's next list brings a new record of the battle.
    int64_t waited = 0;
    std::function<void()> _callback;
};
