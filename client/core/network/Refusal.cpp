#include "client/core/network/Refusal.h"

#include "protocol/messages/lobby/battle_history.h"
#include "protocol/messages/ls/army_transport.h"
#include "protocol/messages/ls/role_officer.h"
#include "protocol/messages/ls/view_protect.h"

int32_t RefusalIn(const qvio::Body& reply)
{
    if (!reply) return 0;
    // One tells who has won, the next why a city can't transport, and in the last two it means nothing.
    if (reply.As<qv::LobbyBattlefieldHistoryDetailRes>() || reply.As<qv::TransportListRes>() ||
        reply.As<qv::ProtectSystemInfoRep>() || reply.As<qv::LogicSycOfficerRep>())
        return 0;
    for (const char* name : {"ret", "retCode", "resCode", "resultCode", "code", "result"}) {
        const qvio::Field* field = reply.GetType().Find(name);
        if (field && field->kind == qvio::Kind::Int) return *static_cast<const int32_t*>(field->In(reply.Get()));
    }
    return 0;
}
