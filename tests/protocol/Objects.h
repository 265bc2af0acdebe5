#pragma once

#include "protocol/codec/Registry.h"

#include <random>

// Messages and records of any type, for tests that go over all of them.

// Every type that a message holds, by name. Types that stand in no message are added by hand.
const qvio::Type* FindType(std::string_view name);

// An object of any type with defaults.
qvio::Body New(const qvio::Type& type);

// path: "curpos.x"
void SetField(const qvio::Type& type, void* object, std::string_view path, std::string_view value);

void FillAtRandom(const qvio::Type& type, void* object, std::mt19937& random);

qvio::Octets Encoded(const qvio::Type& type, const void* object);
