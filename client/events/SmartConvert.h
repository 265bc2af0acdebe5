#pragma once

#include "protocol/codec/Octets.h"
#include "protocol/codec/Type.h"

#include <algorithm>

// A reply with several parts repeats other replies as records. This reads one as the body of the message that has the
// same fields, for whoever knows what to do with it.
//     DeadlineMissionManager::Instance()->OnLobbyRoleActivityListRep(SmartConvert<LobbyRoleActivityListRep>(page.activity));
template <class Message, class Record>
typename Message::Data SmartConvert(const Record& record)
{
    const qvio::Octets bytes = qvio::ToBytes(record);
    const qvio::ByteView fields = bytes.View().subspan(sizeof(int32_t)); // behind its length
    qvio::OctetsStream message;
    const uint32_t length = message.BeginLength();
    message.Marshal(int32_t{1}); // the check field, which a record lacks
    std::ranges::copy(fields, message.Append(static_cast<uint32_t>(fields.size())));
    message.EndLength(length);
    qvio::OctetsStream reading(message.Written());
    typename Message::Data body;
    body.Unmarshal(reading);
    return body;
}
