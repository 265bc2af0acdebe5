/*
 * Draws one of the places on the page of fighting officers and passes taps on to that page. An
 * officer in the place goes before the lock, both in what is shown and in what a tap does.
 */
#include "client/officers/PanelFightOfficerItem.h"

#include "client/core/ConfigSets.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/officer.h"

PANEL(PanelFightOfficerItem, nodes(GIconLoader, GFrameLoader, GLevelText, GExpProgress),
      clicks(OnItemClick, OnDelClick), controllers(Officer_status, Lv_max, tab_state));

void PanelFightOfficerItem::SetData(Shared<OfficerInfo> officerInfo, bool isLock, bool isPlan,
                                    std::function<void()> unlockedCallback,
                                    std::function<void(int32_t)> delSelectedCallback)
{
    _officerInfo = std::move(officerInfo);
    _isLock = isLock;
    _isPlan = isPlan;
    _unlockedCallback = std::move(unlockedCallback);
    _delSelectedCallback = std::move(delSelectedCallback);
    SkeinPanel::SetData();
}

void PanelFightOfficerItem::UpdateView()
{
    const OfficerInfoNew* officer = _officerInfo ? Config<TOfficerInfoNew>().Get(_officerInfo->id) : nullptr;
    // A plan may fill places that are still locked in the battle, so the officer is checked first.
    // One without a config row is drawn as if the place had nobody.
    SetPage("Officer_status", officer ? "taken" : _isLock ? "locked" : "empty");
    SetPage("tab_state", _isLock && _isPlan);
    if (!officer) return;
    PanelPartOfficer::Show(*officer, GIconLoader, GFrameLoader);
    SetPage("Lv_max", ShowLevel(*officer, *_officerInfo, GLevelText, GExpProgress));
}

void PanelFightOfficerItem::OnItemClick(ui::Event&)
{
    if (_officerInfo) return PanelOfficerDetailMain::Open(_officerInfo);
    // Only a locked place of the battle offers to be unlocked. An empty open place and a locked
    // place of a plan ignore the tap.
    if (_isLock && !_isPlan) _unlockedCallback();
}

void PanelFightOfficerItem::OnDelClick(ui::Event& event)
{
    event.Stop();
    // The call ends in SetData on the rows, which replaces _delSelectedCallback while it would
    // still be running. The copy keeps it alive until it returns.
    const auto remove = _delSelectedCallback; // which gives the row new data
    if (_officerInfo) remove(_officerInfo->id);
}
