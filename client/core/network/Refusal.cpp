#include "client/core/network/Refusal.h"

#include "protocol/messages/lobby/battle_history.h"

int32_t RefusalIn(const qvio::Body& reply)
{
    // Its result is who has won.
    if (!reply || reply.As<qv::LobbyBattlefieldHistoryDetailRes>()) return 0;
    for (const char* name : {"ret", "retCode", "resCode", "resultCode", "code", "result"}) {
        const qvio::Field* field = reply.GetType().Find(name);
        if (field && field->kind == qvio::Kind::Int) return *static_cast<const int32_t*>(field->In(reply.Get()));
    }
    return 0;
}
