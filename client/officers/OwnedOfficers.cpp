/*
 * Finds an owned officer by his id, and draws his level and experience bar for the rows of the
 * officer lists.
 */
#include "client/officers/OwnedOfficers.h"

#include "client/core/ConfigSets.h"
#include "client/officers/PanelOfficerMain.h"
#include "config/tables/officer.h"

#include <algorithm>

Shared<OfficerInfo> FindOfficer(const OwnedOfficers& officers, int32_t id)
{
    const auto found = std::ranges::find(officers, id, &OfficerInfo::id);
    return found == officers.end() ? Shared<OfficerInfo>() : *found;
}

bool ShowLevel(const OfficerInfoNew& officer, const OfficerInfo& owned, const Ref<ui::Text>& level,
               const Ref<ui::ProgressBar>& progress)
{
    // A level above the highest counts as the highest too.
    const bool isHighest = owned.level >= PanelOfficerMain::GetMaxLevel(officer.expType);
    const OfficerLevelNew* row = Config<TOfficerLevelNew>().Get({.expType = officer.expType, .level = owned.level});
    level->SetText(std::to_string(owned.level));
    // With 40 gained of 100 the bar stands at 40 of 100. At the highest level it is 1 of 1, and
    // without a config row 0 of 1.
    progress->SetMax(row && !isHighest ? row->exp : 1);
    progress->SetValue(isHighest ? 1 : row ? owned.exp : 0);
    return isHighest;
}
