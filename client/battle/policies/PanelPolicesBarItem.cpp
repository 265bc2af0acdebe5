/*
 * Shows one policy with its cost, cooldown and remaining time, and calls the release action on a
 * click once the cooldown is over. SetData turns the server's figures into two moments, _readyAt
 * on the local clock and _expiresAt on the server's, and Update counts down to both. ResetTime
 * starts a new cooldown without waiting for fresh data.
 */
#include "client/battle/policies/PanelPolicesBarItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/policy.h"
#include "engine/Clock.h"
#include "toolkit/design/Format.h"

#include <algorithm>
#include <cmath>
#include <limits>

PANEL(PanelPolicesBarItem, nodes(IconLoader, CDImage, NameText, PointsText, CDTimeText, ExpiresTimeText),
      controllers(IsExpires, PointValue_IsRed, IsCooldown));

static constexpr int64_t Grace = 3; // seconds after the end of a policy

void PanelPolicesBarItem::SetData(const Policy& policy, const LCPolicyBean& bean, std::function<void()> release)
{
    _policy = &policy;
    _state = bean;
    _releaseAction = std::move(release);
    // lastUseTime is added to the present, so it counts as seconds still to wait, not as a past
    // moment.
    _readyAt = Clock::Now() + static_cast<double>(_state.lastUseTime);
    // The largest int64 means no end. Other times are milliseconds: 10500 gives 10 + 3 = 13
    // seconds.
    const bool ends = _state.timeType == Limited && _state.time != std::numeric_limits<int64_t>::max();
    _shownLeft = {};
    _expiresAt = ends ? std::optional(_state.time / 1000 + Grace) : std::nullopt;
    SkeinPanel::SetData();
}

void PanelPolicesBarItem::Start()
{
    Panel->onClick.Add(this, &PanelPolicesBarItem::OnItemClick);
    SetStart();
}

void PanelPolicesBarItem::UpdateView()
{
    ShowIcon(IconLoader, _policy->icon());
    NameText->SetText(_policy->name());
    PointsText->SetText(std::to_string(_state.policyNum > 0 ? _state.policyNum : _policy->battleCostPoint));
    SetPage("IsExpires", !_expiresAt);
    Update();
}

void PanelPolicesBarItem::SetPolicyPointColor(int32_t points)
{
    // Having exactly the cost is enough: with 5 points a policy for 5 isn't red, one for 6 is.
    SetPage("PointValue_IsRed", points < _policy->battleCostPoint);
}

void PanelPolicesBarItem::ResetTime()
{
    _readyAt = Clock::Now() + _policy->coolingTime;
}

void PanelPolicesBarItem::Update()
{
    if (!_policy) return;
    const double left = std::ceil(_readyAt - Clock::Now());
    SetPage("IsCooldown", left > 0);
    if (left > 0) {
        // 15 seconds left of 60 fill a quarter; the lower bound of 1 avoids a division by zero.
        CDImage->SetFill(left / std::max(_policy->coolingTime, 1));
        CDTimeText->SetText(Utility::SecondsToTimeLeftString(left));
    }
    if (_expiresAt) ShowExpiry();
}

void PanelPolicesBarItem::ShowExpiry()
{
    const int64_t left = std::max<int64_t>(*_expiresAt - ServerClock::Now() / 1000, 0);
    if (_shownLeft == left) return;
    ExpiresTimeText->SetText(
        ui::Format(Localization::Get("POLICY_TITLE_COUNTTIMES"), {UtilityTools::SetTimeText(left)}));
    // Sent once, on the step down to 0. An item that is already over when first shown sends
    // nothing; otherwise each reply that still lists it would provoke the next request.
    if (_shownLeft && left == 0) SocketWorker::Instance()->SendProtocol<UpdatePolicyMapReq>({});
    _shownLeft = left;
}

void PanelPolicesBarItem::OnItemClick(ui::Event&)
{
    if (Clock::HasCome(_readyAt)) _releaseAction();
}
