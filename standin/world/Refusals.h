#pragma once

#include "protocol/messages/lobby/common.h"
#include "standin/net/Answers.h"

#include <cstdint>

namespace standin {

// Result codes that several features send. The client has a text for each.
enum Refusals : int32_t {
    QueueIsFull = 80,
    NoAlliance = 110,
    LackGem = 168,
    BattleIsOver = 292,
    UnknownCode = 702,
    NotForSale = 1301,
    LackMoney,
    NoSuchRoom,
    WithoutAlliance,
    NoEmote,
    AreaIsFull,
    NotUsable,
    TooFewParts,
    SoldOut,
    LastCity,
    LackCrystals,
    NoTeam,
    LackGoods,
    NotAllowed = 1320, // by the role's duty in its alliance
    NameIsTaken,
    AllianceIsFull,
    ChiefMustStay,
    TooFarToAttack,
    HasAlliance,
    NobodyOfThatName = 1401,
    NoPlaceForMedal = 1451,
    NothingToClaim
};

// The lobby's answer to a request that it doesn't grant.
template <class Request>
void Refuse(Peer& client, int32_t why)
{
    client.Send<qv::LobbyRequestRes>({.reqType = Request::PROTOCOL_TYPE, .ret = why});
}

}
