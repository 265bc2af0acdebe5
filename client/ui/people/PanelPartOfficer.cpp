/*
 * Draws an officer's picture, the frame of its quality and, if wanted, the quality's letter. The
 * panel looks the officer up by number and leaves the drawing to the static Show, which other
 * items call with their own nodes.
 */
#include "client/ui/people/PanelPartOfficer.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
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
    const OfficerInfoNew* officer = Config<TOfficerInfoNew>().Get(_officerId);
    // An unknown number leaves the nodes and the page as they were.
    if (!officer) return;
    SetPage("letter_show", _letterShow);
    Show(*officer, GIconLoader, GFrameLoader, GLetterIconLoader);
}

void PanelPartOfficer::Show(const OfficerInfoNew& officer, const Ref<ui::Node>& icon, const Ref<ui::Node>& frame,
                            const Ref<ui::Node>& letter)
{
    constexpr const char* Basics = "基础包";
    ShowIcon(icon, officer.icon());
    // Frame and letter come from the quality's row, not the officer's; without that row only the
    // officer's picture is set.
    const auto* quality = Config<TOfficerQualityEnum>().Get(officer.qualityAssets);
    ShowIcon(frame, quality ? quality->frame() : "", Basics);
    ShowIcon(letter, quality ? quality->letterIcon() : "", Basics);
}
