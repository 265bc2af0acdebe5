/*
 * Writes one row of details into its three texts and colours it by the sign of the extra value.
 */
#include "client/battle/detail/PanelRowContent.h"

#include "client/battle/detail/RowInfo.h"

PANEL(PanelRowContent, nodes(TitleText, NormalValueText, ExtraValueText), controllers(Text3_ColorChange));

void PanelRowContent::SetData(const RowInfo& row)
{
    // The order matters, as these are the page numbers of the controller: "+5%" gives 1, "-3"
    // gives 2, an empty text 0.
    enum { Plain, Better, Worse };
    TitleText->SetText(row.Title);
    NormalValueText->SetText(row.NormalValue);
    ExtraValueText->SetText(row.ExtraValue);
    const auto has = [&](char sign) { return row.ExtraValue.find(sign) != std::string::npos; };
    SetPage("Text3_ColorChange", has('+') ? Better : has('-') ? Worse : Plain);
}
