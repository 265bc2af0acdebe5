/*
 * Finds the number by which a reply refuses a request, looking through its fields by name. An
 * empty reply, a listed type or one without such a field counts as no refusal.
 */
#include "client/core/network/Refusal.h"

#include <algorithm>
#include <string_view>

// Their number says something else, or nothing: what comes with it counts all the same.
static constexpr std::string_view WithoutVerdict[] = {
    "BuildListRes",
    "CancelProcessRes",
    "LobbyAccountBindInfoRep",
    "LobbyBattlefieldHistoryDetailRes",
    "LobbyChangeDutyPrivilegeRep",
    "LobbyDefaultDutyPrivilegeRep",
    "LobbyGangApprovalInfoRep",
    "LobbyGangPrivilegeRep",
    "LobbyTechInfoTreeRep",
    "LogicGangMembersRep",
    "LogicSycOfficerRep",
    "ProtectSystemInfoRep",
    "StockInfoRep",
    "SupplyArmyListRep",
    "TransportListRes",
};

int32_t RefusalIn(const qvio::Body& reply)
{
    if (!reply || std::ranges::count(WithoutVerdict, reply.GetType().name) > 0) return 0;
    // The order matters: the first integer field found decides, even if it is 0 and a later one
    // isn't.
    for (const char* name : {"ret", "retCode", "resCode", "resultCode", "code", "result"}) {
        const qvio::Field* field = reply.GetType().Find(name);
        if (field && field->kind == qvio::Kind::Int) return *static_cast<const int32_t*>(field->In(reply.Get()));
    }
    return 0;
}
