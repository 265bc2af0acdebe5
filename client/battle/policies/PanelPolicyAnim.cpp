/*
 * Shows a policy's name and icon and closes itself 1.5 seconds after its start; it keeps only a
 * pointer, so the policy must outlive the panel.
 */
#include "client/battle/policies/PanelPolicyAnim.h"

#include "client/ui/panels/ShowIcon.h"
#include "config/tables/policy.h"

PANEL(PanelPolicyAnim, nodes(GNameText, GIconLoader));

static constexpr double ShownSeconds = 1.5;

void PanelPolicyAnim::SetData(const Policy& policy)
{
    _shown = &policy;
    SkeinPanel::SetData();
}

void PanelPolicyAnim::Start()
{
    After(ShownSeconds, [this] { Close(); });
    SetStart();
}

void PanelPolicyAnim::UpdateView()
{
    GNameText->SetText(_shown->name());
    ShowIcon(GIconLoader, _shown->icon());
}
