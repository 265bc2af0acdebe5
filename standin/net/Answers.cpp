#include "standin/net/Answers.h"

namespace standin {

void Answers::Give(int32_t pid, qvio::ByteView body, Peer& client) const
{
    const auto* item = qvio::ProtocolConfig::Find(pid);
    if (!item) return;
    // Not from the pools: they are the client's, which may run in the same process.
    const qvio::Body request(*item->_p, item->_p->make(false));
    qvio::OctetsStream os(body);
    item->_p->unmarshal(request.Get(), os);
    if (const auto answer = answers.find(pid); answer != answers.end())
        answer->second(request, client);
    else if (others)
        others(*item, request, client);
}

}
