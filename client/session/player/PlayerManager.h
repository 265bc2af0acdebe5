#pragma once

#include "client/session/player/PlayerInfo.h"
#include "engine/object/Component.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/ls/role.h"

#include <memory>

// Keeps the player's state on the battlefield as the servers tell it.
class PlayerManager : public Component {
public:
    static Ref<PlayerManager> Instance() { return _instance; }
    // Empty before the battle's first message.
    static PlayerInfo& MainPlayer() { return *_mainPlayer; }

    // The role's state has arrived for the first time.
    Signal<> OnInitialized;
    Signal<> OnSynMainPlayer;
    void SynMainPlayer() { OnSynMainPlayer.Raise(); }
    struct LevelUp {
        int32_t oldLevel, level;
        int32_t oldMaxArmyNum, maxArmyNum;
        int32_t oldMaxLeaderPower, maxLeaderPower;
    };
    Signal<const LevelUp&> OnLevelUp;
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

private:
    void OnSynRoleInfo(const SynRoleInfo::Data& role);
    void OnSynRoleInfoDynamic(const SynRoleInfoDynamic::Data& changes);
    void OnSynCityList(const SynCityList::Data& list);
    void OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data& reply);

    static Ref<PlayerManager> _instance;
    static std::unique_ptr<PlayerInfo> _mainPlayer;
    bool _initialized = false;
    Timer _cityListWatch;
};
