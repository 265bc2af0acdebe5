/*
 * Asks the lobby for the pushed messages and lists them, one row each. SendProtocol sends the
 * request, OnPushInfoRes keeps the reply, and UpdateView builds the rows from it.
 */
#include "client/chat/PanelPushMessageListMain.h"

#include "client/chat/PanelPushMessageItem.h"
#include "client/session/LobbyRequest.h"
#include "client/ui/FitHeight.h"
#include "client/ui/SkeinManager.h"

PANEL(PanelPushMessageListMain, nodes(GItemList), clicks(OnCloseClick), controllers(Tips));

void PanelPushMessageListMain::Start()
{
    // Taken before FitHeight first runs, which gets it as the limit on every redraw.
    highest = Panel->GetHeight();
    Listen<LobbyPushInfoRep>(&PanelPushMessageListMain::OnPushInfoRes);
    SkeinPanel::SetData();
    SetProtocol();
    SetStart();
}

void PanelPushMessageListMain::SendProtocol()
{
    SkeinPanel::SendProtocol();
    LobbyRequest<LobbyPushInfoReq>();
}

void PanelPushMessageListMain::OnPushInfoRes(const Shared<LobbyPushInfoRep::Data>& reply)
{
    _data = reply;
    UpdateAfterProtocol();
}

void PanelPushMessageListMain::UpdateView()
{
    GItemList->ReturnItems();
    for (const Shared<LobbyPushInfo>& message : _data->lobbyPushInfoList)
        SkeinManager::GListAddItemFromPool<PanelPushMessageItem>(GItemList)->SetData(message);
    // Page 0 stands for an empty list, page 1 for one with messages.
    Panel->GetController("Tips")->SetSelectedIndex(!_data->lobbyPushInfoList.empty());
    FitHeight(Panel, GItemList, highest);
}
