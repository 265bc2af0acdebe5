#pragma once

#include "protocol/codec/Type.h"

namespace qvio {

// Sets a number, a bool or a text as a person writes it. Throws when the text is no such value.
void SetFromText(Kind kind, const std::string& text, void* to);

}
