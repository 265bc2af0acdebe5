/*
 * Draws an officer's icon, then the frame and letter that belong to its quality, both looked up in
 * tables by id.
 */
#include "client/ui/PanelPartOfficer.h"

#include "client/core/ResourceLoader.h"
#include "client/ui/ShowIcon.h"
#include "config/tables/officer.h"

PANEL(PanelPartOfficer, nodes(GIconLoader, GFrameLoader, GLetterIconLoader), controllers(letter_show));

void PanelPartOfficer::SetData(int32_t officerId, bool letterShow)
{
    _officerId = officerId;
    _letterShow = letterShow;
    SkeinPanel::SetData();
}

void PanelPartOfficer::UpdateView()
{
    const OfficerInfoNew* officer = ResourceLoader::GetConfig<TOfficerInfoNew>().Get(_officerId);
    // An unknown officer leaves the pictures as they were.
    if (!officer) return;
    ShowIcon(GIconLoader, officer->icon());
    // The flag serves as the page number: false is 0, true is 1.
    Panel->GetController("letter_show")->SetSelectedIndex(_letterShow);
    const auto* quality = ResourceLoader::GetConfig<TOfficerQualityEnum>().Get(officer->qualityAssets);
    // Without a quality row the icon is already new, but frame and letter stay unchanged.
    if (!quality) return;
    ShowIcon(GFrameLoader, quality->frame(), "基础包");
    ShowIcon(GLetterIconLoader, quality->letterIcon(), "基础包");
}
