#pragma once

#include "protocol/codec/Octets.h"

namespace Utils {

// Unpacks one zlib stream into a buffer that all calls share: the bytes are there until the next call. Throws when the
// stream is cut or broken, or holds more than 32 MiB.
qvio::ByteView BrindleDecompressWithCache(qvio::ByteView packed);

}
