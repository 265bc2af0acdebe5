/*
 * Gathers signs of change from server messages, purchases, building work and actors, and turns
 * them into spaced OnNews signals. The sources lead to RefreshSoon, which starts one Refresh
 * routine; what comes while it waits is covered by the signal it will raise. News that comes while
 * the component is inactive is dropped, not kept for later.
 */
#include "client/battle/affairs/AffairsNews.h"

#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/construction/BuildingWork.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandManager.h"
#include "client/core/network/SocketWorker.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/Clock.h"
#include "protocol/messages/ls/globallist_build.h"

#include <algorithm>

void AffairsNews::OnCreate()
{
    SocketWorker::AddProtListener<InternalAffairsRequestRes>(this, &AffairsNews::OnAffairsDone);
    SocketWorker::AddProtListener<RequestRes>(this, &AffairsNews::OnRequestRes);
    const auto refresh = [this](const auto&...) { RefreshSoon(); };
    SocketWorker::Listeners(BuySuccessRes::PROTOCOL_TYPE).Add(this, refresh);
    BuildingWork::Instance()->OnChange.Add(this, refresh);
    CommonInfoManager::Instance()->OnAffarisBuildPadChange.Add(this, refresh);
    CommandManager::Instance()->OnCommandConfirm.Add(this, refresh);
    PayManager::PurchaseArrived().Add(this, refresh); // it may be another place in the queue
    ActorManager::Instance()->OnActorMoveToEnter.Add(this, refresh);
    ActorManager::Instance()->OnGone.Add(this, refresh);
}

void AffairsNews::RefreshSoon()
{
    if (IsActive() && !_refresh.IsRunning()) _refresh = StartRoutine(Refresh());
}

Routine AffairsNews::Refresh()
{
    constexpr double Least = 1, Delay = 0.5; // seconds
    // After a signal at 10.0, news at 10.2 waits 0.8 seconds until 11.0, while news at 10.9 waits
    // the least delay of 0.5 until 11.4.
    co_await Seconds(std::max(Delay, _lastRefresh + Least - Clock::Now()));
    co_await Until([] { return UIManager::Instance()->PopupNum() <= 1; });
    // Taken after the wait for popups, so the next second counts from the signal itself.
    _lastRefresh = Clock::Now();
    OnNews.Raise();
}

void AffairsNews::OnAffairsDone(const InternalAffairsRequestRes::Data& result)
{
    if (result.code == 0) RefreshSoon();
}

// What the question itself brings about must not lead to the next one.
void AffairsNews::OnRequestRes(const RequestRes::Data& result)
{
    // IsActive stands first so that a code that comes while inactive is not used up. After that a
    // code leads to a refresh only the first time.
    if (IsActive() && _lastErrCode.insert(result.ret).second) RefreshSoon();
}
