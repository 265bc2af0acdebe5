/*
 * Gives the shared windows the player's purse, put together from the lobby's role and, in a
 * battle, from the battle's player. RequestPurse asks whichever server is in charge. The lobby's
 * answer comes back through OnLobbySynRoleInfoRep, is stored by Take and then announced by
 * PurseChanged. While a battle's connection stands, its own messages decide the battle's amounts,
 * and the lobby's answer leaves them alone.
 */
#include "client/session/player/SessionPlayer.h"

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/RoleProgress.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/common/map.h"
#include "protocol/messages/ls/market.h"

void SessionPlayer::OnCreate()
{
    // Makes this the current PlayerState until OnDestroy withdraws it.
    Set(this);
    SocketWorker::AddProtListener<LobbySynRoleInfoRep>(this, &SessionPlayer::OnLobbySynRoleInfoRep);
}

void SessionPlayer::OnDestroy()
{
    Set(nullptr);
}

// Starts with the lobby's amounts and lays the battle's over them. With 20 gems and 500 money in
// the lobby, and 30 diamonds and 70 money in the battle, the purse has diamond 30, gold 500 and
// money 70. maxCrystal stays the lobby's as well.
PlayerState::Purse SessionPlayer::GetPurse()
{
    Purse purse;
    if (const auto& role = Session::RoleData)
        purse = {.diamond = role->gem, .gold = role->money, .crystal = role->crystal, .maxCrystal = role->maxCrystal};
    if (!Session::Battle) return purse;
    const PlayerInfo& player = PlayerManager::MainPlayer();
    purse.diamond = player.diamond();
    purse.crystal = player._crystal;
    purse.money = player._money;
    // The teaching battle shows no gold, whatever the lobby's role owns.
    if (Session::IsTeachBattle) purse.gold = 0;
    return purse;
}

// One that is over has hung up, and its player can still receive his reward.
static bool DoesBattleTell()
{
    return Session::Battle && SocketWorker::Instance()->BattleConnected();
}

void SessionPlayer::RequestPurse()
{
    // A battle that has hung up can't answer, so the lobby is asked instead, even if the battle's
    // session is still there.
    if (DoesBattleTell())
        SocketWorker::Instance()->SendProtocol<UpdateGemReq>({});
    else if (Session::Lobby || Session::Battle)
        LobbyRequest<LobbySynRoleInfoReq>();
}

void SessionPlayer::LookAt(Vector2 position)
{
    BattleScene::Current().LookAtLogicPos({.x = position.x, .y = position.y});
}

void SessionPlayer::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& role)
{
    constexpr int32_t ByOthers = 1;
    // A battle that the player is in may have told already.
    const bool was = Session::RoleData && Session::RoleData->gangId > 0, is = role.gangId > 0;
    if (role.retCode == 0) Take(role);
    // Raised for a failed answer too, when the stored amounts are unchanged.
    PurseChanged().Raise();
    // Tells the player of a joining or a leaving that others have decided. From alliance 0 to 12
    // it passes true, from 12 to 0 false; from 12 to 15 both sides are true and nothing is told.
    if (role.retCode == 0 && role.state == ByOthers && was != is) Membership::TellDecision(is);
}

void SessionPlayer::Take(const LobbySynRoleInfoRep::Data& role)
{
    const auto& known = Session::RoleData;
    // Nothing is stored before the login has made the role. SetRank below relies on this check.
    if (!known) return;
    known->gem = role.gem;
    known->money = role.money;
    known->crystal = role.crystal;
    known->contribution = role.contribution;
    RoleProgress::SetRank(role.level);
    known->policyPoint = role.policyPoint;
    known->curXp = role.curExp;
    known->maxXp = role.maxExp;
    known->canReceiveAchievement = role.canReceiveAchievement;
    known->honorInfo = role.honorInfoBean;
    if (const auto& entry = Session::EnterBattleData) {
        entry->contribution = role.contribution;
        entry->lobbyRoleLevel = role.level;
        Membership::Set(role.gangId, role._gangName, role._gangBadge);
    }
    // A connected battle keeps its own count, which the lobby's amounts must not overwrite.
    // Without one, the battle's player takes them, so that GetPurse shows a reward received after
    // the end.
    if (DoesBattleTell()) return;
    PlayerInfo& player = PlayerManager::MainPlayer();
    player.setDiamond(role.gem);
    player._crystal = role.crystal;
}
