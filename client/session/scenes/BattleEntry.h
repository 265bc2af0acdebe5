#pragma once

#include "client/names.h"
#include "client/ui/waiting/Waiting.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "protocol/messages/ls/login.h"

// The way from the lobby into a battlefield: by the number of its instance, or with all that is known of it.
class BattleEntry : public Component {
public:
    // Of the lobby's scene; none in a battle.
    static Ref<BattleEntry> Instance() { return _instance; }

    void RequestEnterBattle(int32_t id);
    void EnterBattleScene(const LobbyBattlecopyBean& bean);
    // Entered by the next EnterBattlecopyRep in place of what that reply says.
    Shared<LobbyBattlecopyBean> BattleCopyBean;
    // Two alliances have agreed to meet there.
    void HandleMeetBattle(bool isAccept, int64_t battleInstanceId);
    // Into the battle in which the client was stopped.
    void GoBack();
    // The role plays in it or may go on there.
    static bool CheckIsInBattle(const LobbyBattlecopyBean& bean);

    // The player leaves the lobby, or has to stay after all.
    Signal<> OnLeave;
    Signal<> OnStay;

protected:
    void OnCreate() override;

private:
    void OnEnterBattlecopyRep(const EnterBattlecopyRep::Data& reply);
    void OnLobbyHandleMeetBattleRep(const LobbyHandleMeetBattleRep::Data& reply);
    void OfferToLeaveBattle();
    Routine RequestMapData();
    void OnMapDataURLRep(const MapDataURLRep::Data& reply);

    static Ref<BattleEntry> _instance;
    Waiting _step;       // until the battle server has told where its map is
    int32_t _wanted = 0; // the instance that the lobby was asked for
};
