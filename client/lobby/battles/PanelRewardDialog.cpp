/*
 * Shows a titled list of rewards by rank: SetData keeps the title's key and takes over the ranks,
 * and UpdateView translates the key and gives each rank a PanelRewardItem of its own.
 */
#include "client/lobby/battles/PanelRewardDialog.h"

#include "client/core/texts/Localization.h"
#include "client/lobby/battles/PanelRewardItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "toolkit/widgets/Text.h"

PANEL(PanelRewardDialog, nodes(TitleText, GItemList), clicks(OnCloseClick));

void PanelRewardDialog::SetData(const std::string& key, std::vector<Rank> given)
{
    _title = key;
    _ranks = std::move(given);
    SkeinPanel::SetData();
}

void PanelRewardDialog::UpdateView()
{
    TitleText->SetText(Localization::Get(_title));
    SkeinTools::SetGListData<PanelRewardItem>(
        GItemList, _ranks, [](auto& item, const Rank& rank, int32_t) { item.SetData(rank.rank, rank.goods); });
}
