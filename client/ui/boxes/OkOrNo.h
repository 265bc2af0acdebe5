#pragma once

#include "client/ui/boxes/Confirm.h"

// For questions to which "Cancel" could mean either.
inline constexpr ButtonKeys OkOrNo{"MESSAGEBOX_YES", "MESSAGEBOX_NO"};
