#pragma once

#include "client/names.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <vector>

namespace qv {
struct OfficerInfoNew;
}

// The officers that a role owns, as servers tell them.
using OwnedOfficers = std::vector<Shared<OfficerInfo>>;

// None when he isn't there.
Shared<OfficerInfo> FindOfficer(const OwnedOfficers& officers, int32_t id);

// An officer's level, and how far the next one is. True at the highest one, where the bar is full.
bool ShowLevel(const OfficerInfoNew& officer, const OfficerInfo& owned, const Ref<ui::Text>& level,
               const Ref<ui::ProgressBar>& progress);
