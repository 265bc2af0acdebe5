#pragma once

#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/waiting/Waiting.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/common/map.h"
#include "protocol/messages/gate/gate.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/ls/area.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/gang_relation.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/relation.h"
#include "protocol/messages/ls/role.h"

#include <optional>

class LogoGateway;

// The battlefield that the player is in: enters its world, keeps the lobby's session, comes back after a lost
// connection, and leads back to the lobby.
class Game : public Component {
public:
    static Ref<Game> Instance() { return _instance; }

    static int64_t FirstPlayerCreateCityTime() { return CurrentBattle::FirstPlayerCreateCityTime(); }
    static void SetFirstPlayerCreateCityTime(int64_t time) { CurrentBattle::SetFirstPlayerCreateCityTime(time); }

    // Known as soon as the server has told the player's view.
    bool IsMapKnown() const { return _mapId.has_value(); }
    MapId CurrentMapId() const { return _mapId.value_or(MapId()); }
    bool ShowTopLayer() const { return _showTopLayer; }
    bool IsEnterWorld = false;
    // At each entry, also after a reconnect.
    static Signal<> OnEnterWorld;

    // Opens the battle's screen if it isn't open.
    void CreateMainUI();
    static void ReturnLobby();
    // Tells on the loading screen how far the entry is: from 0 to 1.
    static void ShowEntry(float done);
    // Back into the world within half a minute, or back to the start.
    Routine ReLogin();

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

private:
    void Listen();
    Routine Connect();
    Routine LobbySyncPoolData();
    static void UseWeaponsOf(int32_t battlefield);
    void OnChallenge(const Challenge::Data& challenge);
    void OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data& reply);
    void OnSynRoleInfo();
    void OnSynRelationship(const SynRelationship::Data& relations);
    void OnSynGangRelationship(const SynGangRelationship::Data& relations);
    void OnSynRoleView(const SynRoleView::Data& view);
    Routine CheckSynRoleView();
    void TryEnterWorld();
    void OnAreaCheckAndJoinRep(const AreaCheckAndJoinRep::Data& reply);
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnLobbyRequestRes(const LobbyRequestRes::Data& result);
    void OnLobbyLoginRep(const Shared<LobbyLoginRep::Data>& reply);
    void OnNotifyBattlefieldClose(const Shared<NotifyBattlefieldClose::Data>& notice);
    Routine WaitAndShowBattleResult(Shared<NotifyBattlefieldClose::Data> notice);

    static Ref<Game> _instance;
    // What the server has told: without any of it there is no entry.
    bool _synRoleInfoOk = false;
    bool _synRoleViewOk = false;
    bool _synRelationsOk = false; // to other roles
    bool _synGangRelationsOk = false;
    bool _showTopLayer = true;
    std::optional<MapId> _mapId;
    Routine _viewing; // until the ground of the player's view is there
    Ref<LogoGateway> _logoGateway;
    Shared<LobbyLoginRep::Data> _data; // of the login on the way back
    Timer _tooLate;                    // the server, with the player's view
    Waiting _waiting;                  // on the way back
    Routine _lobbySyncPool;
    Ref<Component> _hud;
};
