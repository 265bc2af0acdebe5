/*
 * Turns bodies into bytes and back through the functions of their type, and looks up the entry for
 * a type id by binary search.
 */
#include "protocol/codec/Registry.h"

#include "protocol/codec/MemoryBound.h"

#include <algorithm>

namespace qvio {

Octets ProtocolItem::Marshal(const Body& body) const
{
    // Types are compared by address, so each must exist only once.
    if (!body || &body.GetType() != _p) throw MarshalException(std::string("no body of ") + _name);
    OctetsStream os;
    _p->marshal(body.Get(), os);
    return os.TakeWritten();
}

Body ProtocolItem::Unmarshal(ByteView payload) const
{
    // Stands before the body is made, so that it covers making and reading alike.
    const MemoryBound bound(payload.size());
    OctetsStream os(payload);
    os.pooled = pooled;
    Body body(*_p, _p->make(pooled));
    _p->unmarshal(body.Get(), os);
    return body;
}

const ProtocolItem* ProtocolConfig::Find(int32_t id)
{
    const auto items = LoadPrococols();
    const auto found = std::lower_bound(items.begin(), items.end(), id,
                                        [](const ProtocolItem& item, int32_t wanted) { return item._id < wanted; });
    return found != items.end() && found->_id == id ? &*found : nullptr;
}

}
