#pragma once

#include "protocol/codec/Type.h"

namespace qvio {

// The message class behind a type id. The high half of an id is the server's group.
struct ProtocolItem {
    int32_t _id;
    int32_t _size; // the definition's maximum, which nobody enforces
    const char* _name;
    const Type* _p;
    bool pooled;

    Octets Marshal(const Body& body) const;

    // Reads one body; bytes behind its end are ignored. Throws MarshalException when they contradict themselves.
    Body Unmarshal(ByteView payload) const;
};

struct ProtocolConfig {
    static std::span<const ProtocolItem> LoadPrococols(); // by ascending id
    static const ProtocolItem* Find(int32_t id);
};

// Stamps the definitions: caches that were written under another stamp are not taken as current.
struct ProtocolAndConfigVersion {
    static constexpr const char* Version = "2026031915335668";
};

}
