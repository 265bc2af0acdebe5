/*
 * Fills one row of the donors' ranking: place, icon, names and the share of the total that the
 * donor gave.
 */
#include "client/battle/nuclear/PanelNuclearDonateRankingItem.h"

#include "client/ui/panels/SkeinTools.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelNuclearDonateRankingItem, nodes(GRankingValueText, GRoleNameText, GGgangNameText, GPercentText, GRoleIcon),
      controllers(Rank));

void PanelNuclearDonateRankingItem::SetData(int32_t rank, const DonateRankingBean& bean, int64_t total)
{
    // Ranks 1 to 3 get pages 0 to 2; rank 4 and all after it share page 3.
    SetPage("Rank", std::min(rank, 4) - 1);
    GRankingValueText->SetText(std::to_string(rank));
    SkeinTools::LoadCharacterIcon(GRoleIcon, bean.roleIcon(), 0);
    GRoleNameText->SetText(bean.roleName());
    GGgangNameText->SetText(bean.gangName());
    GGgangNameText->SetVisible(!bean.gangName().empty());
    // A total of 0 gives 0 instead of a division by zero; 25 of 200 gives 12.5.
    const double share = total > 0 ? 100.0 * static_cast<double>(bean.donatePercent) / static_cast<double>(total) : 0;
    GPercentText->SetText(ui::Format("{0:F2}%", {share}));
}
