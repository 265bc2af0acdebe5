#include "client/session/player/RedPoints.h"

#include "client/core/Session.h"
#include "client/session/player/RoleProgress.h"

static void ShowOn(const Ref<ui::Button>& button, bool isNew)
{
    button->GetController("red")->SetSelectedIndex(isNew);
}

void RedPoints::Show(RemindType type, bool isNew) const
{
    switch (type) {
    case RemindType::Mail:
    case RemindType::HasBattleAccount:
    case RemindType::PushMessage:
        return ShowOn(messages, isNew);
    case RemindType::SkinCombinationTab:
    case RemindType::TechmoneyPoint:
        return ShowOn(tech, isNew);
    case RemindType::OfficerUnlockPoint:
        return ShowOn(officers, isNew);
    default:
        return;
    }
}

void RedPoints::Update() const
{
    // There is a reward for the first alliance that a role joins.
    ShowOn(alliance, Session::RoleData && Session::RoleData->firstJoinGang == 0);
    ShowOn(more, RoleProgress::TechTreeFreeTime() > 0);
}
