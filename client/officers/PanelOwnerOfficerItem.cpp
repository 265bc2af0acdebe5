/*
 * Draws one officer's cell from his table row and, if the role has him, his owned data, and opens
 * his details with the same data on a click. SetData stores these before the view reads them.
 */
#include "client/officers/PanelOwnerOfficerItem.h"

#include "client/officers/OwnedOfficers.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/ui/PlayerState.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/officer.h"

PANEL(PanelOwnerOfficerItem, nodes(GIconLoader, GFrameLoader, GLetterIconLoader, GNameText, GLevelText, GExpProgress),
      clicks(OnItemClick), controllers(class, Level_show, Is_grayed, red));

void PanelOwnerOfficerItem::SetData(const OfficerInfoNew& officer, Shared<OfficerInfo> owned, bool isOther)
{
    // Kept as a pointer, so the row has to outlive the cell. A temporary must not be passed.
    _officer = &officer;
    _owned = std::move(owned);
    _isOther = isOther;
    SkeinPanel::SetData();
}

void PanelOwnerOfficerItem::UpdateView()
{
    // Levels appear just for the player's own officers during a battle.
    const bool showsLevel = _owned && !_isOther && GameUtils::IsInBattle();
    SetPage("Level_show", showsLevel);
    SetPage("Is_grayed", !_owned);
    GNameText->SetText(_officer->name());
    PanelPartOfficer::Show(*_officer, GIconLoader, GFrameLoader, GLetterIconLoader);
    // Reads the owned data, which showsLevel has already found to be there.
    if (showsLevel) SetPage("class", ShowLevel(*_officer, *_owned, GLevelText, GExpProgress));
    const Ref<PanelOfficerMain>& window = PanelOfficerMain::Instance;
    // Without the officers' window nothing is marked.
    SetPage("red", window && window->CanBeUnlockedOfficer(_officer->id));
}

void PanelOwnerOfficerItem::OnItemClick(ui::Event&)
{
    PanelOfficerDetailMain::Open(*_officer, _owned, _isOther);
}
