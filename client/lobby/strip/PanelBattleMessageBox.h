#pragma once

#include "client/lobby/strip/PanelGameLobbyBattleStateData.h"
#include "client/ui/panels/SkeinPanel.h"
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
    void SetData(const Shared<PanelGameLobbyBattleStateData>& battle, BoxType boxType, std::function<void()> cancelled);

protected:
    void UpdateView() override;

private:
    template <class Request>
    void Cancel(typename Request::Data body);

    Shared<LobbyBattlecopyBean> _battle;
    BoxType _boxType = BoxType::CancelQueue;
    int64_t _queuedSince = 0;
    std::function<void()> _callback;
};
