#pragma once

#include "client/session/PlayerInfo.h"
#include "engine/object/Component.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/ls/role.h"

class SkeinPanel;

// Keeps the player's state on the battlefield as the servers tell it.
class PlayerManager : public Component {
public:
    static Ref<PlayerManager> Instance() { return _instance; }
    // The state of the current battle, empty before its first message. The object of the last battle when there is none.
    static PlayerInfo& MainPlayer();

    // The role's state has arrived for the first time.
    Event<> OnInitialized;
    Event<> OnSynMainPlayer;
    void SynMainPlayer() { OnSynMainPlayer.Raise(); }
    // Reports when no city list follows the entry.
    void StartCheckSynCityList();

    bool IsCapital(const MapObjId& id) const;
    bool HasCapital() const;
    // None when the role has no such city.
    Shared<CityAttr> GetCapitalCityAttr() const;
    Shared<CityAttr> GetCityAttr(const MapObjId& id) const;
    // The city to which a building belongs, the player's own or the alliance's.
    Shared<CityInfo> GetOwnerCityInfo(const MapObjId& buildingId) const;

    int32_t FirstWinID = 0;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnSynRoleInfo(const SynRoleInfo::Data& role);
    void OnSynRoleInfoDynamic(const SynRoleInfoDynamic::Data& changes);
    void OnSynCityList(const SynCityList::Data& list);
    void OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data& reply);
    void KeepCities(const SynCityList::Data& list);
    void AskWhereToStart(bool born);
    Routine CheckSynCityList();

    static Ref<PlayerManager> _instance;
    bool _initialized = false;
    bool _isShowSituation = true;
    Ref<Component> _panelSelectArea;
    Ref<Component> _panelAreaJoinAuto;
    Routine cityListWatch;
};
