#include "standin/net/Answers.h"

#include "protocol/codec/Registry.h"

namespace standin {

void Answers::Give(int32_t pid, qvio::ByteView body, Peer& client) const
{
    const auto answer = answers.find(pid);
    const auto* item = qvio::ProtocolConfig::Find(pid);
    if (answer == answers.end() || !item) return;
    // Not from the pools: they are the client's, which may run in the same process.
    const qvio::Body request(*item->_p, item->_p->make(false));
    qvio::OctetsStream os(body);
    item->_p->unmarshal(request.Get(), os);
    answer->second(request, client);
}

}
