/*
 * Gives three requests of the battle's screen their replies with every field left at its default.
 * Nothing about the player is read or changed, so a setting that the client asks to save is
 * acknowledged but not kept.
 */
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/role.h"
#include "standin/BattleServer.h"

namespace standin {

using namespace qv;

// What the battle's screen asks of its own accord.
void BattleServer::AnswerHud(Answers& answers)
{
    On<ChooseTechTreesDiamondReq>(
        answers, [](const auto&, Player&, Peer& client) { client.Send<ChooseTechTreesDiamondRep>({}); });
    On<CheckMyVoteBoxStateReq>(answers,
                               [](const auto&, Player&, Peer& client) { client.Send<CheckMyVoteBoxStateRep>({}); });
    On<LogicSaveSettingReq>(answers, [](const auto&, Player&, Peer& client) { client.Send<LogicSaveSettingRep>({}); });
}

}
