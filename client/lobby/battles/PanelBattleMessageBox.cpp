#include "client/lobby/battles/PanelBattleMessageBox.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/player/LobbyScreen.h"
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
    Listen<LobbyRequestRes>(&PanelBattleMessageBox::OnLobbyRequestRes);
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
    if (_battle->roomId < 1)
        LobbyRequestAndWait<LobbyRoleCancelQueueReq>({.battlefieldPrototypeId = _battle->battleId});
    else
        LobbyRequestAndWait<LobbyRoomCancelQueueReq>({.roomId = _battle->roomId});
}

void PanelBattleMessageBox::OnLobbyRequestRes(const LobbyRequestRes::Data& result)
{
    if (result.reqType != LobbyRoleCancelQueueReq::PROTOCOL_TYPE &&
        result.reqType != LobbyRoomCancelQueueReq::PROTOCOL_TYPE)
        return;
    UIManager::Instance()->EndWaiting();
    if (result.ret == 0)
        _callback();
    else if (const Ref<LobbyScreen> screen = LobbyScreen::Current())
        screen->RequestDoingBattleCopy();
    Close();
}
