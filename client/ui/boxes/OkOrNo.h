#pragma once

#include "client/ui/boxes/Confirm.h"

// For a question about giving something up: "Cancel" could mean either.
inline constexpr ButtonKeys OkOrNo{"MESSAGEBOX_YES", "MESSAGEBOX_NO"};
