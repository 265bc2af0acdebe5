/*
 * Asks whether to leave a battle queue and sends the matching cancel request. UpdateView shows the
 * battle's name and the waiting time, and OnConfirmClick picks the request that Cancel sends.
 * Success runs the caller's callback and closes the box; a refusal with a reason asks for the
 * battle list anew and closes it too.
 */
#include "client/lobby/strip/PanelBattleMessageBox.h"

#include "client/core/ConfigSets.h"
#include "client/session/player/LobbyScreen.h"
#include "client/ui/Countdown.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"

PANEL(PanelBattleMessageBox, nodes(Context, MyTimeLabel), clicks(OnConfirmClick, OnCloseClick),
      controllers(Box_Change));

void PanelBattleMessageBox::SetData(const Shared<PanelGameLobbyBattleStateData>& battle, BoxType boxType,
                                    std::function<void()> cancelled)
{
    // The box keeps the battle itself, not the button's data, whose battle pointer may be replaced
    // while the box is open.
    _battle = battle->battle;
    _queuedSince = battle->queuedSince;
    _boxType = boxType;
    _callback = std::move(cancelled);
    SkeinPanel::SetData();
}

void PanelBattleMessageBox::UpdateView()
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(_battle->battleId);
    SetPage("Box_Change", static_cast<int32_t>(_boxType));
    Context->Fill({battlefield ? battlefield->name() : ""});
    Countdown::ShowSince(MyTimeLabel, _queuedSince);
}

void PanelBattleMessageBox::OnConfirmClick(ui::Event&)
{
    // A roomId below 1 means no room, so the request names the battlefield instead.
    if (_battle->roomId < 1)
        Cancel<LobbyRoleCancelQueueReq>({.battlefieldPrototypeId = _battle->battleId});
    else
        Cancel<LobbyRoomCancelQueueReq>({.roomId = _battle->roomId});
}

// When it can't be done, the battle may have begun.
template <class Request>
void PanelBattleMessageBox::Cancel(typename Request::Data body)
{
    const auto done = [this](const auto&) {
        _callback();
        Close();
    };
    Ask<Request, LobbyRequestRes>(this, std::move(body), done, [this](int32_t reason) {
        if (reason == 0) return; // silence: he can try again
        if (const auto lobby = LobbyScreen::Current()) lobby->RequestDoingBattleCopy();
        Close();
    });
}
