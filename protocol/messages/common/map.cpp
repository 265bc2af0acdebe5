/*
 * Tells what kind of owner a map object has from the top four bits of its owner id. The static
 * tests take an id, and the const ones pass on the object's own, so both answer alike.
 */
#include "protocol/messages/common/map.h"

namespace qv {

namespace {

enum class OwnerKind : uint64_t { Role = 0, Npc = 1, Gang = 2, OtherGang = 3, Faction = 4, FactionGang = 5 };

OwnerKind Kind(int64_t owner)
{
    // Cast before the shift, so that no sign bits are drawn in: -1 gives 15, which is none of the
    // kinds.
    return static_cast<OwnerKind>(static_cast<uint64_t>(owner) >> 60);
}

} // namespace

bool MapObjId::isRole(int64_t owner)
{
    // A faction passes as a role too, so ask isFaction first where the two differ.
    return Kind(owner) == OwnerKind::Role || isFaction(owner);
}

bool MapObjId::isGang(int64_t owner)
{
    return Kind(owner) == OwnerKind::Gang || Kind(owner) == OwnerKind::OtherGang || isFactionGang(owner);
}

bool MapObjId::isNpc(int64_t owner)
{
    return Kind(owner) == OwnerKind::Npc;
}

bool MapObjId::isFaction(int64_t owner)
{
    return Kind(owner) == OwnerKind::Faction;
}

bool MapObjId::isFactionGang(int64_t owner)
{
    return Kind(owner) == OwnerKind::FactionGang;
}

bool MapObjId::isRole() const
{
    return isRole(owner);
}

bool MapObjId::isGang() const
{
    return isGang(owner);
}

bool MapObjId::isNpc() const
{
    return isNpc(owner);
}

bool MapObjId::isFaction() const
{
    return isFaction(owner);
}

bool MapObjId::isFactionGang() const
{
    return isFactionGang(owner);
}

} // namespace qv
