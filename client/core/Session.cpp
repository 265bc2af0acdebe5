/*
 * Defines the login state, which lives as long as the process; CurrentAccount instead asks the
 * device's preferences at each call.
 */
#include "client/core/Session.h"

#include "engine/device/Preferences.h"

std::string Session::SessionId;
int32_t Session::ServerTimeOffsetHours = 0;
Shared<LobbyLoginRep::Data> Session::RoleData;
Shared<EnterBattleFromLobbyReq::Data> Session::EnterBattleData;
bool Session::IsTeachBattle = false;
Ref<Component> Session::Lobby;
Ref<Component> Session::Battle;

std::string Session::CurrentAccount()
{
    return Preferences::GetText("CurAccount");
}
