#pragma once

#include "client/core/network/SocketWorker.h"
#include "protocol/messages/client/common.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/protocol.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/role.h"

// Tells the player why a server refused something. Every reply carries a result code, 0 for success. What the general
// replies and those to orders say it shows by itself.
class ErrCodeManager : public Component {
public:
    static constexpr int32_t BattleOver = 292, NoSuchBattle = 326;
    static void ShowServerError(int32_t code);
    // Whether it shows by itself what such a reply says.
    static bool TellsOf(const qvio::Body& reply);

protected:
    void Start() override;

private:
    template <class Message, int32_t Message::Data::*code = &Message::Data::retCode>
    void Watch();
    template <class Reply, int32_t Reply::*code>
    void OnReply(const Reply& reply)
    {
        ShowServerError(reply.*code);
    }
    static void ShowRequestError(int32_t code);
    template <class Result>
    void OnResult(const Result& reply)
    {
        ShowRequestError(reply.ret);
    }
    void OnRequestPosResBatch(const RequestPosResBatch::Data& reply);
    void OnOccupyOnArrival(const MoveToTargetThenActionStateOfOccupy::Data& reply);
    void OnEnterBattle(const EnterBattleFromLobbyRep::Data& reply);
    void LeaveBattleThatIsOver();
};
