/*
 * Fills a title and one line for each pair of title and value. The type is appended to the text
 * key, so each value of e_probaType needs a text of its own.
 */
#include "client/officers/draw/PanelProbabilityTitleItem.h"

#include "client/core/texts/Localization.h"

PANEL(PanelProbabilityTitleItem, nodes(GTitlLabel, GItemList));

void PanelProbabilityTitleItem::SetData(int32_t probaType,
                                        const std::vector<PanelProbabilityMain::ProbaInfo>& probaInfoList)
{
    GTitlLabel->SetText(Localization::Get("DRAW_OFFICER_PREVIEW_PROBA_TITLE" + std::to_string(probaType)));
    // Lines of an earlier call go back first, or the new ones would be added below them.
    GItemList->ReturnItems();
    for (const auto& [title, value] : probaInfoList) {
        const Ref<ui::Container> line = GItemList->AddItem();
        line->GetChild("title")->SetText(title);
        line->GetChild("value")->SetText(value);
    }
    SkeinPanel::SetData();
}
