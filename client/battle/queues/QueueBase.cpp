/*
 * Keeps and times a production queue between the server's replies, and handles paying to finish it
 * and cancelling. A subclass answers RequestQueue and passes the result to SetData; KeepTime then
 * notes the moment and sets a timer for the end of the first entry, which asks for the queue
 * again. Between replies Update reckons the time on from that moment. Paying and cancelling don't
 * edit the entries here: they send a request, and the next SetData brings the result.
 */
#include "client/battle/queues/QueueBase.h"

#include "client/battle/queues/PanelQueueBaseItemWorking.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/TimeText.h"
#include "client/ui/AudioManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "engine/Clock.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/quick.h"

#include <algorithm>
#include <cmath>

void QueueBase::OnCreate()
{
    SocketWorker::Listeners(RequestRes::PROTOCOL_TYPE).Add(this, [this](const auto&) {
        // A pending order is answered, so the queue is asked for once. Taking _order out in the
        // same step keeps later RequestRes messages from asking again.
        if (std::exchange(_order, {})) RequestQueue();
    });
}

void QueueBase::SetData(State state)
{
    // The fresh queue makes the request after an order needless.
    _order = {};
    // Entries that are done leave at the front, and what the player is asked about moves up.
    const auto done = static_cast<int32_t>(_state.entries.size()) - static_cast<int32_t>(state.entries.size());
    // From 4 entries to 3 one is done, so index 2 becomes 1. A queue that grew gives a negative
    // number, which counts as 0.
    if (_quickIdx != None) _quickIdx = std::max(None, _quickIdx - std::max(0, done));
    // Before the move, which would leave no entries to read.
    KeepTime(state);
    _state = std::move(state);
    SkeinPanel::SetData();
}

// --- Time

void QueueBase::KeepTime(const State& state)
{
    const QueueItemData* first = state.entries.empty() ? nullptr : &state.entries.front();
    // Set when the timer ran out. With id 7 taking 60 seconds, a reply with 7 in front and
    // passTime 60 is the same entry, so there is no sound and no timer; with passTime 0 it is the
    // next 7, and the sound plays.
    if (_lastFinishedId != -1) {
        // The server has not moved on yet, as while the army has no room: the same entry is not made again.
        if (first && first->id == _lastFinishedId && state.passTime >= first->costTime) return _finish.Stop();
        AudioManager::Instance()->PlayEffect("menu_progress_end");
        _lastFinishedId = -1;
    }
    _stateTime = Clock::Now();
    _finish.Stop();
    // 60 seconds with 45 passed leave 15. No timer runs for an empty or unconnected queue.
    if (first && state.connected) _finish = After(first->costTime - state.passTime, [this] { OnProgressFinished(); });
}

void QueueBase::OnProgressFinished()
{
    _lastFinishedId = _state.entries.front().id;
    RequestQueue();
}

float QueueBase::PassTime() const
{
    if (_state.entries.empty()) return 0;
    const float sinceThen = _state.connected ? static_cast<float>(Clock::Now() - _stateTime) : 0;
    // The local count stops at the cost time: 50 passed of 60, 20 seconds later, give 60 and not
    // 70. If the server itself reports more than the cost, its number stands.
    return std::min(_state.passTime + sinceThen, std::max(_state.entries.front().costTime, _state.passTime));
}

std::string QueueBase::GetDurationStr(int32_t seconds)
{
    // Without this 0 would give an empty text, as the loop leaves out zero parts.
    if (seconds == 0) return "0" + TimeUnit('S');
    std::string text;
    // Days are not capped, the others wrap: 90061 gives 1 day, 1 hour, 1 minute and 1 second, and
    // 3605 just 1 hour and 5 seconds.
    const std::pair<int32_t, char> parts[] = {
        {seconds / 86400, 'D'}, {seconds / 3600 % 24, 'H'}, {seconds / 60 % 60, 'M'}, {seconds % 60, 'S'}};
    for (const auto& [count, unit] : parts)
        if (count > 0) text += std::to_string(count) + TimeUnit(unit);
    return text;
}

// --- What is shown

void QueueBase::UpdateView()
{
    ShowEntries();
    SetPage("Queue_IsShow", !_state.entries.empty());
    SetPage("WorkState_Change", WorkPage());
    CountValueLabel->Fill({_state.entries.size(), _state.maxQueueSize});
    TotalTimeValueLabel->SetColour(_state.connected ? Colour(1, 1, 1, 1) : Colour(1, 0, 0, 1));
    ShowTimes();
}

void QueueBase::ShowEntries()
{
    if (!_csWorking) _csWorking = SkeinManager::CreateGLoaderObject<PanelQueueBaseItemWorking>(WorkingLoader);
    const std::vector<QueueItemData>& entries = _state.entries;
    if (_csWorking)
        _csWorking->SetData(entries.empty() ? QueueItemData{.quickType = _state.quickType} : entries[0], this);
    // The bool counts as 1 or 0, so the first entry is skipped and an empty queue isn't stepped
    // past its end.
    const std::vector<QueueItemData> waiting(entries.begin() + !entries.empty(), entries.end());
    SkeinTools::SetGListData<PanelQueueBaseItem>(
        QueueList, waiting, [this](auto& item, const auto& entry, int32_t) { item.SetData(entry, this); });
}

void QueueBase::ShowTimes()
{
    // totalTime was already what remained when the state came, so only the time since then is
    // taken off: 100, with 15 passed then and 20 now, gives 95.
    const float exact = _state.totalTime - (PassTime() - _state.passTime);
    const int32_t left = std::max(0, ToInt(std::ceil(exact)));
    if (std::exchange(_shownTotal, left) != left) TotalTimeValueLabel->SetText(GetDurationStr(left));
    if (_csWorking) _csWorking->ShowProgress(PassTime());
}

void QueueBase::Update()
{
    if (!IsStart()) return;
    ShowTimes();
    ShowMoreHint();
}

// Whether there is more to the left, to the right or on both sides.
void QueueBase::ShowMoreHint()
{
    enum { Nothing, Right, Left, Both };
    const ui::Scroll* scroll = QueueList->GetScroll();
    int page = Nothing;
    if (scroll && scroll->CanMove(0)) {
        const float share = scroll->GetPercent().x;
        page = share <= 0 ? Right : share >= 1 ? Left : Both;
    }
    Panel->GetController("MoreIcon_State")->SetSelectedIndex(page);
}

// --- Finishing at once

bool QueueBase::CanQuick() const
{
    // False only for weapons made in a building whose id is a gang's.
    return _state.quickType != QuickType::Armament || !_state.buildId.isGang();
}

QuickFunction QueueBase::Function() const
{
    return {.type = static_cast<int32_t>(_state.quickType)};
}

std::string QueueBase::GetDiamondCostText(const QueueItemData* entry) const
{
    struct Texts {
        QuickType type;
        const char *all, *single;
    };
    static constexpr Texts texts[] = {
        {QuickType::ArmyForm, "FORM_TROOP_ALL_QUICK_DIAMOND_COST", "FORM_TROOP_SINGLE_QUICK_DIAMOND_COST"},
        {QuickType::ArmySupply, "TROOP_INFO_FILL_UP_ALL_QUICK", "TROOP_INFO_FILL_UP_DIAMOND_COST"},
        {QuickType::ArmyAugment, "TROOP_INFO_LEVEL_UP_ALL_QUICK", "TROOP_INFO_LEVEL_UP_DIAMOND_COST"},
        {QuickType::Armament, "MANUFACTURE_ALL_QUICK_DIAMOND", "MANUFACTURE_SINGLE_QUICK_DIAMOND"},
        {QuickType::Supplies, "MAKE_SUPPLY_ALL_QUICK_DIAMOND", "MAKE_SUPPLY_SINGLE_QUICK_DIAMOND"}};
    // The first battle uses the texts for ArmyForm whatever the queue's kind.
    const QuickType type = Session::IsTeachBattle ? QuickType::ArmyForm : _state.quickType;
    const auto* found = std::ranges::find(texts, type, &Texts::type);
    if (found == std::end(texts)) return {};
    return entry ? ui::Format(Localization::Get(found->single), {entry->name}) : Localization::Get(found->all);
}

void QueueBase::ShowCost(const QueueItemData* entry, int32_t price, void (QueueBase::*confirm)())
{
    // The panel can be gone by the time the player confirms, so the Ref is checked first.
    UIManager::Instance()->ShowCrystalCostBox(GetDiamondCostText(entry), price, [self = Ref(this), confirm] {
        if (self) ((*self).*confirm)();
    });
}

void QueueBase::OnItemClick(const QueueItemData& entry)
{
    if (entry.id <= 0 || Session::IsTeachBattle) return;
    Ask<QuickQueueSingleDiamondReq, QuickQueueSingleDiamondRes>(
        this, {.buildId = _state.buildId, .index = entry.index, .id = entry.id, .qucickFunction = Function()},
        [this](const auto& reply) {
            // The queue may have become shorter while the server answered.
            if (reply.index < 0 || reply.index >= std::ssize(_state.entries)) return;
            _quickIdx = reply.index;
            ShowCost(&_state.entries[_quickIdx], reply.diamond, &QueueBase::OnSingleQuickConfirm);
        });
}

void QueueBase::OnSingleQuickConfirm()
{
    // Cleared as it is read, so one answer pays once. SetData has moved it along with the queue
    // since the price was shown.
    const int32_t index = std::exchange(_quickIdx, None);
    if (index == None) return; // it is ready by now
    Ask<QuickQueueSingleReq, QuickQueueSingleRes>(
        this, {.buildId = _state.buildId, .index = index, .id = _state.entries[index].id, .qucickFunction = Function()},
        [this](const auto&) { OnPaid(); });
}

// In the first battle it costs nothing.
void QueueBase::OnAllQuickBtnClick(ui::Event&)
{
    if (_state.entries.empty()) return;
    if (Session::IsTeachBattle) return ShowCost(nullptr, 0, &QueueBase::OnAllQuickConfirm);
    Ask<QuickQueueAllDiamondReq, QuickQueueAllDiamondRes>(
        this, {.buildId = _state.buildId, .qucickFunction = Function()},
        [this](const auto& reply) { ShowCost(nullptr, reply.diamond, &QueueBase::OnAllQuickConfirm); });
}

void QueueBase::OnAllQuickConfirm()
{
    Ask<QuickQueueAllReq, QuickQueueAllRes>(this, {.buildId = _state.buildId, .qucickFunction = Function()},
                                            [this](const auto&) { OnPaid(); });
}

void QueueBase::OnPaid()
{
    AudioManager::Instance()->PlayEffect("menu_pay");
    RequestQueue();
}

// --- Cancelling

static const char* CancelText(QuickType type)
{
    switch (type) {
    case QuickType::ArmyForm:
        return "FORM_TROOP_CANCEL_QUEUE_CONFIRM";
    case QuickType::ArmySupply:
        return "TROOP_INFO_FILL_UP_CANCEL_QUEUE_CONFIRM";
    case QuickType::ArmyAugment:
        return "TROOP_INFO_LEVEL_UP_CANCEL_QUEUE_CONFIRM";
    default:
        return "MANUFACTURE_CANCEL_QUEUE_CONFIRM";
    }
}

// What is in work already has cost time, so the player is asked. Meanwhile the queue may have moved on.
void QueueBase::OnItemCancelBtnClick(const QueueItemData& entry)
{
    if (Session::IsTeachBattle) return;
    if (entry.index != 0) return RequestCancel(entry);
    Confirm(
        this, "MESSAGE_BOX_TITLE", ui::Format(Localization::Get(CancelText(entry.quickType)), {entry.name}),
        [this, length = _state.entries.size(), entry] {
            // A queue of 3 that has shrunk to 2 drops the cancel, since index 0 then stands for
            // another entry.
            if (_state.entries.size() == length) RequestCancel(entry);
        },
        OkOrNo);
}
