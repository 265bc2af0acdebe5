/*
 * Shows how long a battle has been queued for and, on confirmation, asks the lobby to end that
 * queue. SetData takes the seconds from the battle's record, the timer set in Start counts on from
 * there and redraws, and the caller's callback runs once the lobby has agreed.
 */
#include "client/lobby/battles/PanelBattleMessageBox.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/player/LobbyScreen.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "toolkit/widgets/Text.h"

PANEL(PanelBattleMessageBox, nodes(Context, MyTimeLabel), clicks(OnConfirmClick, OnCloseClick),
      controllers(Box_Change));

void PanelBattleMessageBox::SetData(const Shared<LobbyBattlecopyBean>& battle, BoxType boxType,
                                    std::function<void()> cancelled)
{
    _battle = battle;
    _boxType = boxType;
    waited = battle->inQueueTime;
    _callback = std::move(cancelled);
    SkeinPanel::SetData();
}

void PanelBattleMessageBox::Start()
{
    Every(1, 1, [this] {
        waited++;
        TryUpdateView();
    });
    SetStart();
}

void PanelBattleMessageBox::UpdateView()
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(_battle->battleId);
    SetPage("Box_Change", static_cast<int32_t>(_boxType));
    Context->Fill({battlefield ? battlefield->name() : ""});
    MyTimeLabel->SetText(UtilityTools::SetTimeText(waited));
}

void PanelBattleMessageBox::OnConfirmClick(ui::Event&)
{
    const auto left = [this](const auto&) {
        _callback();
        Close();
    };
    // A refusal doesn't run the callback, so the caller's state stays as it was, and the list is
    // requested instead to learn how the battle stands.
    const auto failed = [this] {
        if (const Ref<LobbyScreen> screen = LobbyScreen::Current()) screen->RequestDoingBattleCopy();
        Close();
    };
    // A room id below 1 means the role queued without a room, so the battle names the queue to
    // leave.
    if (_battle->roomId < 1)
        Ask<LobbyRoleCancelQueueReq, LobbyRequestRes>(this, {.battlefieldPrototypeId = _battle->battleId}, left,
                                                      failed);
    else
        Ask<LobbyRoomCancelQueueReq, LobbyRequestRes>(this, {.roomId = _battle->roomId}, left, failed);
}
