/*
 * Holds the role's battle settings as the servers last confirmed them. Login and entering a battle
 * replace the whole map; a change is sent to the battle server or the lobby, depending on where
 * the player is. It waits in _toSaveSettingMap until the reply, when Take moves it into
 * _settingMap or drops it.
 */
#include "client/session/player/PanelBattleSettingManager.h"

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/Ask.h"

Ref<PanelBattleSettingManager> PanelBattleSettingManager::Instance()
{
    static Ref<PanelBattleSettingManager> instance;
    return GameUtils::AddManager(instance);
}

void PanelBattleSettingManager::OnCreate()
{
    using This = PanelBattleSettingManager;
    SocketWorker::AddProtListener<LobbyLoginRep>(this, &This::OnLobbyLoginRep);
    SocketWorker::AddProtListener<EnterBattleFromLobbyRep>(this, &This::OnEnterBattleFromLobbyRep);
    SocketWorker::AddProtListener<LobbySaveSettingRep>(this, &This::OnLobbySaveSettingRep);
    SocketWorker::AddProtListener<LogicSaveSettingRep>(this, &This::OnLogicSaveSettingRep);
}

void PanelBattleSettingManager::OnLobbyLoginRep(const LobbyLoginRep::Data& reply)
{
    // A failed login leaves the known settings as they are.
    if (reply.retCode == LobbyLoginRep::SUCCESS) _settingMap = reply.battleSetting;
}

void PanelBattleSettingManager::OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data& reply)
{
    _settingMap = reply.battleSetting;
}

int32_t PanelBattleSettingManager::GetSettingValueById(int32_t id) const
{
    const int32_t* value = _settingMap.Get(id);
    return value ? *value : 0;
}

void PanelBattleSettingManager::SendSaveSetting(const Map<int32_t, int32_t>& changes)
{
    // Kept here because the reply handlers use only the code of the answer, not the values.
    _toSaveSettingMap = changes;
    if (GameUtils::IsInBattle())
        SocketWorker::Instance()->SendProtocol<LogicSaveSettingReq>({.roleId = Session::RoleId(), .saveMap = changes});
    else
        LobbyRequest<LobbySaveSettingReq>({.saveMap = changes});
}

void PanelBattleSettingManager::OnLogicSaveSettingRep(const LogicSaveSettingRep::Data& reply)
{
    // Take goes first, so that listeners who ask GetSettingValueById already get the new values.
    Take(reply.code);
    if (reply.code == 0) BattleSettingChangedEvent.Raise();
}

void PanelBattleSettingManager::Take(int32_t code)
{
    // Emptied on failure too, so a refused change cannot slip in with a later reply. With {3: 1}
    // and code 0, setting 3 becomes 1 and the others stay.
    const auto changes = std::exchange(_toSaveSettingMap, {});
    if (code != 0) return;
    for (const auto& [id, value] : changes)
        _settingMap[id] = value;
}
