#include "client/core/Session.h"

std::string Session::SessionId;
Shared<LobbyLoginRep::Data> Session::RoleData;
Shared<EnterBattleFromLobbyReq::Data> Session::EnterBattleData;
Ref<Component> Session::Lobby;
Ref<Component> Session::Battle;
