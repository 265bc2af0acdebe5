/*
 * Lets the player enter a new name and has the lobby server save it. OnConfirmClick first checks
 * the text here; only the server's reply sets off TakeOver, then the caller's callback, and at
 * last closes the panel.
 */
#include "client/profile/role/PanelChangeRoleName.h"

#include "client/chat/ChatManager.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/Session.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/ls/role.h"

PANEL(PanelChangeRoleName, nodes(Input), clicks(OnConfirmClick, OnCloseClick), controllers(Enter_IsEmpty));

void PanelChangeRoleName::SetData(ChangeNameCallBack callback)
{
    _callback = std::move(callback);
    Input->SetText(Session::EnterBattleData->_userName);
}

void PanelChangeRoleName::Start()
{
    Input->onChange.Add(this, [this](ui::Event&) { SetPage("Enter_IsEmpty", Input->GetText().empty()); });
    Input->onSubmit.Add(this, &PanelChangeRoleName::OnConfirmClick);
    SetStart();
}

static void TakeOver(const std::string& name)
{
    // Run before the callback, so whoever opened the panel finds the session and the chat already
    // under the new name.
    if (const auto lobby = GameLobbyManager::Instance()) lobby->ChangeRoleName(name);
    Session::RoleData->_roleName = name; // a battle has no lobby that does it
    ChatManager::OnRoleNameChanged(name);
    LobbyRequest<LobbySynRoleInfoReq>();
}

void PanelChangeRoleName::OnConfirmClick(ui::Event&)
{
    const std::string name = Input->GetText();
    // A name with forbidden phrases is put back without them and not sent: the player sees what is
    // left and has to confirm again.
    if (name.empty() || ForbidenPhaseManager::CheckHasForbidenPhase(name, true))
        return Input->SetText(ForbidenPhaseManager::RemoveForbidenPhase(name));
    // The name he already has costs no request, and the panel stays open.
    if (name == Session::EnterBattleData->_userName) return;
    Ask<LobbySaveNameReq, LobbySaveNameRep>(this, {._name = name}, [this](const LobbySaveNameRep::Data& reply) {
        // In a battle its server has to be told as well, and only once the lobby has saved the
        // name.
        if (GameUtils::IsInBattle()) Ask<NotifyChangeNameReq, NotifyChangeNameRep>(this, {}, [](const auto&) {});
        // The name in the reply counts from here on, not the text that was typed.
        TakeOver(reply._name);
        if (_callback) _callback(reply._name);
        Close();
    });
    Monitor::ChangeName();
}
