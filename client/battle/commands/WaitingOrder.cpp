/*
 * Keeps an order running until an answer, a failure or the time limit ends it. The timer is the
 * only record of the wait: BeginWaiting starts it, IsWaiting reads it, and each ending takes down
 * the waiting indicator before it finishes the order.
 */
#include "client/battle/commands/WaitingOrder.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"

void WaitingOrder::OnCreate()
{
    SocketWorker::AddProtListener<RequestRes>(this, &WaitingOrder::OnRequestRes);
}

void WaitingOrder::BeginWaiting()
{
    constexpr double Longest = 5;
    if (IsWaiting()) return;
    UIManager::Instance()->BeginWaiting(UIWaitingEndType::Never);
    limit = After(Longest, [this] {
        UIManager::Instance()->EndWaiting();
        UIManager::Instance()->ShowErrorMessage(Localization::Get("CONNECTING_BUSY"));
        Finish();
    });
}

void WaitingOrder::EndWaiting()
{
    // A further answer finds no running timer, so the indicator is not ended twice, nor the order
    // finished twice.
    if (!IsWaiting()) return;
    limit.Stop();
    UIManager::Instance()->EndWaiting();
    Finish();
}

void WaitingOrder::EndWaiting(int32_t result, const char* done)
{
    EndWaiting();
    if (result == 0)
        UIManager::Instance()->ShowErrorMessage(Localization::Get(done));
    else
        ErrCodeManager::ShowServerError(result);
}

// The player is told the reason by whoever hears all general results.
void WaitingOrder::OnRequestRes(const RequestRes::Data& result)
{
    // Success is left to the order's own answer; only a failure of its own request ends the wait
    // here.
    if (!IsWaiting() || result.reqType != Request() || result.ret == 0) return;
    // Runs before the wait ends, so a subclass still finds IsWaiting true.
    HasFailed();
    EndWaiting();
}
