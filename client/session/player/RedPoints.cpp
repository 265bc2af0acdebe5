#include "client/session/player/RedPoints.h"

#include "client/core/Session.h"
#include "client/session/player/Reminders.h"
#include "client/session/player/RoleProgress.h"

#include <algorithm>

static void ShowOn(const Ref<ui::Button>& button, bool isNew)
{
    button->GetController("red")->SetSelectedIndex(isNew);
}

// For as long as any of the reasons is there. What the lobby doesn't name at all leaves the point as it is.
static void ShowOn(const Ref<ui::Button>& button, std::initializer_list<RemindType> reasons)
{
    if (std::ranges::any_of(reasons, Reminders::IsTold)) ShowOn(button, std::ranges::any_of(reasons, Reminders::Has));
}

void RedPoints::Update() const
{
    using enum RemindType;
    ShowOn(messages, {Mail, HasBattleAccount, PushMessage});
    ShowOn(tech, {SkinCombinationTab, TechmoneyPoint});
    ShowOn(officers, {OfficerUnlockPoint});
    // There is a reward for the first alliance that a role joins.
    ShowOn(alliance, Session::RoleData && Session::RoleData->firstJoinGang == 0);
    ShowOn(more, RoleProgress::TechTreeFreeTime() > 0);
}
