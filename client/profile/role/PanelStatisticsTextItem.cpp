/*
 * Shows figures as rows of a name beside a value. Fill makes one row for each figure and looks up
 * the name by its key, while a row's SetData takes both texts ready to show.
 */
#include "client/profile/role/PanelStatisticsTextItem.h"

#include "client/core/texts/Localization.h"

PANEL(PanelStatisticsTextItem, nodes(TitleText, ValueText));

void PanelStatisticsTextItem::SetData(const std::string& title, const std::string& value)
{
    TitleText->SetText(title);
    ValueText->SetText(value);
}

void PanelStatisticsTextItem::Fill(const Ref<ui::List>& list, const Figures& figures)
{
    SkeinTools::SetGListData<PanelStatisticsTextItem>(list, figures, [](auto& item, const auto& figure, int32_t) {
        item.SetData(Localization::Get(figure.first), figure.second);
    });
}
