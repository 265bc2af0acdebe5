/*
 * Numbers the kinds of push messages. The values matter beyond this enum: the type in a message is
 * cast to it, and the config table is looked up by it, so existing numbers must not shift. New
 * kinds belong at the end or in a gap, with their number written out.
 */
#pragma once

#include <cstdint>

// What a push message tells, or asks.
enum class PushMsgType : int32_t {
    None,
    PromoteToRoomLeader, BattleUpdated, CenterBuildingDestroyed, DeclaredWar, ReinforceApply, AllocateWarAwards,
    GangProduceFinished, AgreeWar, GangGift, CanEnterBattle, BeChallenged, JoinChallengedBattle, GangBattleOpened,
    BeInvitedToRoom, FriendRequest, GangRequest, GangAddPoint, GangUpdatePoint, GangDeletePoint, RefuseFriend,
    // BuildUnderAttack is 27 and opens the range that IsBattleEvent tests; ArmySupplyDown, 44,
    // closes it.
    RefuseGang, RefuseChallenged, AgreeFriend, AgreeGang, BattleKickOff, RoomKickOff, BuildUnderAttack,
    GangBuildUnderAttack, ArmyUnderAttack, EnemyEnterTerritory, EnemyEnterGangTerritory, BuildComplete, BuildLevelUp,
    GangBuildComplete, GangBuildLevelUp, ArmsComplete, TransportComplete, TransportReceive, TransportFailed,
    MiracleRefresh, RebuildGangCityComplete, RebuildGangRelicComplete, CitySupplyDown, ArmySupplyDown,
    PlayerOwnNoneCity, ReinforceTime, GangKickOff, GangDissolve, ReceiveSpoils, BattleClose, GangStoreRefresh,
    BattleDipAllianceReq, BattleDipNeutralityReq, GangMemberPrivateChat, GangMail, SpecialBossAppear,
    PlayerGetSpecialReward, TowardWinMoveOn, CleanOutSoon, PersonalDiplomaticRequest, PersonalRelationWar,
    // Counting gives PersonalRelationMiddle 64, then jumps to 68. Numbers in the gaps can still be
    // cast, but have no name.
    AgreePersonalRelation, RefusePersonalRelation, PersonalRelationMiddle, SendBirdInviteIntoGroup = 68,
    BuildUnderAttackByNpc = 70, ArmyUnderAttackByNpc, GangEnemyLog, CityBuildIsComplete = 83, ArmyTroopIsComplete,
    WeaponProduceIsComplete, SupplyProduceIsComplete, GangWeaponProduceIsComplete, GangCityBuildIsComplete
};
