#pragma once

#include "protocol/messages/lobby/common.h"
#include "protocol/messages/ls/common.h"
#include "standin/net/Answers.h"

#include <cstdint>
#include <type_traits>

namespace standin {

// Result codes that several features send. The client has a text for each.
enum Refusals : int32_t {
    QueueIsFull = 80,
    NoAlliance = 110,
    LackGem = 168,
    CarriersAreLoaded = 208,
    BlockedByThem = 221,
    BlockedByYou = 225,
    BattleIsOver = 292,
    NoSuchBattle = 326,
    UnknownCode = 702,
    OwnCode = 704,
    NotForSale = 1301,
    LackMoney,
    NoSuchRoom,
    WithoutAlliance,
    NotNow,
    AreaIsFull,
    NotUsable,
    TooFewParts,
    SoldOut,
    LastCity,
    LackCrystals,
    NoTeam,
    LackGoods,         // in the cities
    LackItems,         // in the bag
    NotAllowed = 1320, // by the role's duty in its alliance
    NameIsTaken,
    AllianceIsFull,
    ChiefMustStay,
    TooFarToAttack,
    HasAlliance,
    TooFewForVictory,
    LackGold,
    LackCoins, // of the alliance
    TooFewPrizes,
    HasSkin,
    TechIsLocked,
    NobodyAboard,
    NobodyOfThatName = 1401,
    OwnName,
    AreFriends,
    MailToNobody,
    NoPlaceForMedal = 1451,
    NothingToClaim,
    BattleGoesOn,
    RemovedFromRoom,
    LeaveAllianceFirst,
    RankTooLow,
    OthersBattle,
    OwnConquest,
    NotInRuins,
    CalledByOthers,
    PointsAreFull, // of policies
    TroopsAreFull, // as many as the player can have; leadership is for cities
    MoraleIsFull,
    OutOfRange,
    WaitsAlready,
    FoesAround,
    NoSuchAlliance,
    PlaceIsTaken,
    NobodyLacksSupplies,
    NoShore,
    OutOfReach,
    StaysThere,
    FewerPointsFit,
    RelatedSo, // already
    IsYours,
    IsShielded,
    PlayerHasLeft,
    IsLost,      // meanwhile
    RewardWaits, // from the last battle there
    SkinIsInBag  // as a whole
};

// The answer to a request that has no reply of its own, from the lobby or from a battle: 0, or why it isn't granted.
template <class Request>
void Answer(Peer& client, int32_t result = 0)
{
    constexpr bool isLobbys = Request::PROTOCOL_TYPE >> 16 == qv::LobbyRequestRes::PROTOCOL_TYPE >> 16;
    using Result = std::conditional_t<isLobbys, qv::LobbyRequestRes, qv::RequestRes>;
    client.Send<Result>({.reqType = Request::PROTOCOL_TYPE, .ret = result});
}

// Any request can be answered like that when it isn't granted.
template <class Request>
void Refuse(Peer& client, int32_t why)
{
    Answer<Request>(client, why);
}

}
