/*
 * Shows the work under way on one building, with its countdown, its price for finishing at once
 * and a way to cancel it. UpdateView starts a countdown that gets its text from ShowTime, which
 * also moves the mask and renews the price. A null building means an empty place, and both buttons
 * then do nothing.
 */
#include "client/battle/affairs/PanelAffarisBuildQueueItem.h"

#include "client/battle/affairs/PanelAffarisBuildItem.h"
#include "client/battle/construction/BuildingWork.h"
#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/Countdown.h"
#include "client/ui/Utility.h"
#include "config/tables/battlefield.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/map_object.h"

PANEL(PanelAffarisBuildQueueItem, nodes(Icon, Mask, Time, State, Cost), clicks(OnCancelClick, OnQuickClick),
      controllers(IsWorking, FinishBtn_State));

void PanelAffarisBuildQueueItem::SetData(const Shared<CurrBuildInfo>& building, int32_t specialRule)
{
    _info = building;
    _ruleId = specialRule;
    SkeinPanel::SetData();
}

void PanelAffarisBuildQueueItem::UpdateView()
{
    SetPage("IsWorking", bool(_info));
    // The countdown of an earlier building must stop here, because ShowTime reads _info, which is
    // now null.
    if (!_info) return Countdown::Stop(Time);
    // What the alliance owns can't be hurried.
    SetPage("FinishBtn_State", !ActorKind::IsMyGangId(_info->mapObjId.owner));
    PanelAffarisBuildItem::ShowIconOf(Icon, _info->weapType, _ruleId);
    State->SetText(_info->name() + "\n" + CentreBuildings::WorkText(_info->currState.type, _info->weapType));
    Countdown::Show(Time, _info->currState.restTime, {}, [this](int64_t left) { return ShowTime(left); });
}

std::string PanelAffarisBuildQueueItem::ShowTime(int64_t secondsLeft)
{
    constexpr int64_t ForFree = 60;
    // The total comes in milliseconds and the countdown in seconds. Of 200000 with 50 seconds
    // left, whole is 200 and the mask stands at 25. A total under one second gives 0, which must
    // not be divided by.
    const int64_t whole = _info->currState.tatalTime / 1000;
    Mask->SetValue(whole > 0 ? 100.0 * static_cast<double>(secondsLeft) / static_cast<double>(whole) : 0);
    const auto* rules = Config<TInitGConfig>().Get(CurrentBattle::Id());
    // The last 60 seconds are free, so the price is first asked for at 61. Without rules for this
    // battle the text also says free.
    Cost->SetText(secondsLeft <= ForFree || !rules
                      ? Localization::Get("LobbyOfficerRecruit_Free")
                      : std::to_string(rules->QuickBuildPrice(static_cast<int32_t>(secondsLeft))));
    return Utility::SecondsToTimeLeftString(static_cast<double>(secondsLeft));
}

PickInfo PanelAffarisBuildQueueItem::Picked() const
{
    // Needs a building; both click handlers check for one before they call this.
    return PickInfo::OfRecord(_info->mapObjId, _info->name(), _info->weapType, _info->state, _info->pos);
}

void PanelAffarisBuildQueueItem::OnCancelClick(ui::Event&)
{
    if (_info) BuildingWork::Cancel(Picked());
}

void PanelAffarisBuildQueueItem::OnQuickClick(ui::Event&)
{
    if (_info) BuildingWork::Instance()->FinishQuickly(Picked());
}
