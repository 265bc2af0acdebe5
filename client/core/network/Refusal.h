#pragma once

#include "protocol/codec/Type.h"

// Why a server refuses, 0 when it does what it was asked. Replies say it in one of a few fields.
int32_t RefusalIn(const qvio::Body& reply);
