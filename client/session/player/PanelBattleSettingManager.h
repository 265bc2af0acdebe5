#pragma once

#include "client/core/Manager.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/ls/role.h"

// What a role has chosen for its battles. The servers keep it, by the numbers of EBattleSettingType.
class PanelBattleSettingManager : public Component {
public:
    static Ref<PanelBattleSettingManager> Instance();

    // 0 for what was never chosen.
    int32_t GetSettingValueById(int32_t id) const;
    // Only what has changed. It counts once the server has agreed.
    void SendSaveSetting(const Map<int32_t, int32_t>& changes);
    // In a battle.
    Signal<> BattleSettingChangedEvent;

protected:
    void OnCreate() override;

private:
    void OnLobbyLoginRep(const LobbyLoginRep::Data& reply);
    void OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data& reply);
    void OnLobbySaveSettingRep(const LobbySaveSettingRep::Data& reply) { Take(reply.code); }
    void OnLogicSaveSettingRep(const LogicSaveSettingRep::Data& reply);
    void Take(int32_t code);

    Map<int32_t, int32_t> _settingMap, _toSaveSettingMap;
};
