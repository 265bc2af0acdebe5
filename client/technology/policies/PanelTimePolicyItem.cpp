/*
 * Draws one policy tile with its icon, points and time, and hands clicks to a callback. EndOf
 * turns the server's policy tree into an end time, in which ForEver and NotOwned are special
 * values. SetData stores such a time, and UpdateView shows it through ShowTime, which is static
 * and so also works on a text outside this panel.
 */
#include "client/technology/policies/PanelTimePolicyItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/policy.h"

PANEL(PanelTimePolicyItem, nodes(IconLoader, PointsText, TimeText), clicks(),
      controllers(Contr_SpecialTactic_ItemState, Contr_SpecialTactic_Selected));

// Takes the first entry of time type 1 that still has a second or more to run. With the clock at
// 10000, an end of 10999 is passed over and 11000 gives 14000.
int64_t PanelTimePolicyItem::EndOf(const LobbyShowPolicyTreeRep::Data& tree, int32_t policy)
{
    constexpr int64_t Least = 1000, Grace = 3000; // what is over in a moment counts as over
    for (const auto& known : tree.knownPolicies) {
        if (known->policyId != policy || known->timeType != 1) continue;
        // Must come before the sum below, as adding Grace to the largest int64_t would overflow.
        if (known->time == ForEver) return ForEver;
        if (known->time - ServerClock::Now() >= Least) return known->time + Grace;
    }
    return NotOwned;
}

void PanelTimePolicyItem::ShowTime(const Ref<ui::Text>& text, int64_t end, std::function<void()> over)
{
    // The two special values start no countdown of their own, so an earlier one has to be ended
    // here.
    Countdown::Stop(text);
    text->SetText(end == ForEver ? Localization::Get("POLICY_TITLE_COUNTTIMES_ALWAYS") : "");
    if (end != ForEver && end != NotOwned) Countdown::Show(text, end, std::move(over));
}

void PanelTimePolicyItem::SetData(const Policy& policy, int64_t endTime, std::function<void()> over, Clicked clicked)
{
    // Only the address is kept, so the policy must outlive its use here.
    TimePolicyData = &policy;
    _endTime = endTime;
    _EndCallback = std::move(over);
    _SelectedActionCallback = std::move(clicked);
    SkeinPanel::SetData();
}

void PanelTimePolicyItem::Start()
{
    Panel->onClick.Add(this, &PanelTimePolicyItem::OnClick);
    SetStart();
}

void PanelTimePolicyItem::UpdateView()
{
    PointsText->SetText(std::to_string(TimePolicyData->battleCostPoint));
    ShowIcon(IconLoader, TimePolicyData->icon());
    SetPage("Contr_SpecialTactic_ItemState", _endTime != NotOwned);
    ShowTime(TimeText, _endTime, _EndCallback);
}

void PanelTimePolicyItem::OnSelected(int32_t policy)
{
    SetPage("Contr_SpecialTactic_Selected", TimePolicyData->id == policy);
}

void PanelTimePolicyItem::OnClick(ui::Event&)
{
    _SelectedActionCallback(TimePolicyData->id);
}
