#include "client/session/player/PanelBattleSettingManager.h"

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"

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

int32_t PanelBattleSettingManager::GetChosen(int32_t id) const
{
    const int32_t* sent = _toSaveSettingMap.Get(id);
    return sent ? *sent : GetSettingValueById(id);
}

// Nobody waits for it. But whoever has switched something believes that it is so.
void PanelBattleSettingManager::OnFailed(int32_t refusal)
{
    _toSaveSettingMap = {};
    if (refusal == 0)
        UIManager::Instance()->OnSilence(true);
    else
        ErrCodeManager::ShowServerError(refusal);
}

void PanelBattleSettingManager::SendSaveSetting(const Map<int32_t, int32_t>& changes)
{
    _toSaveSettingMap = changes;
    const auto failed = [this](int32_t refusal) { OnFailed(refusal); };
    if (GameUtils::IsInBattle())
        Ask<LogicSaveSettingReq, LogicSaveSettingRep>(this, {.roleId = Session::RoleId(), .saveMap = changes},
                                                      ForWhoListens(), failed, NetChannelType::Battle, Asking::Quietly);
    else
        Ask<LobbySaveSettingReq, LobbySaveSettingRep>(this, {.saveMap = changes}, ForWhoListens(), failed,
                                                      NetChannelType::Lobby, Asking::Quietly);
}

void PanelBattleSettingManager::OnLogicSaveSettingRep(const LogicSaveSettingRep::Data& reply)
{
    Take(reply.code);
    if (reply.code == 0) BattleSettingChangedEvent.Raise();
}

void PanelBattleSettingManager::Take(int32_t code)
{
    const auto changes = std::exchange(_toSaveSettingMap, {});
    if (code != 0) return;
    for (const auto& [id, value] : changes)
        _settingMap[id] = value;
}
