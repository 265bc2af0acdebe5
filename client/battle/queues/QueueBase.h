#pragma once

#include "client/battle/queues/QueueItemData.h"
#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/waiting/Waiting.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class PanelQueueBaseItemWorking;
namespace qv {
struct QuickFunction;
}

// Base of the windows with a building's queue: the entry in work with its progress, those that wait, and how to pay for
// finishing them at once or to cancel them. The server's state comes with SetData; between two of them time runs here.
class QueueBase : public SkeinPanel {
public:
    Ref<ui::List> QueueList;
    Ref<ui::Text> CountValueLabel; // "{0}/{1}"
    Ref<ui::Text> TotalTimeValueLabel;
    Ref<ui::Loader> WorkingLoader;
    void OnAllQuickBtnClick(ui::Event& event);

    struct State {
        MapObjId buildId;
        QuickType quickType = QuickType::Armament;
        std::vector<QueueItemData> entries;
        float passTime = 0;  // seconds that the first one has been in work
        float totalTime = 0; // seconds left for all
        int32_t maxQueueSize = 10;
        bool connected = true; // else nothing goes on
    };
    void SetData(State state);

    // Seconds that the first entry has been in work by now.
    float PassTime() const;
    // 1D1H1M1S, without the parts that are 0.
    static std::string GetDurationStr(int32_t seconds);

    // The player taps an entry, and its cancel button.
    void OnItemClick(const QueueItemData& entry);
    void OnItemCancelBtnClick(const QueueItemData& entry);

    void Update() override;

protected:
    void OnCreate() override;
    void UpdateView() override;

    // The first entry should be ready, and something was paid for: asks the server for the queue.
    virtual void RequestQueue() = 0;
    // Asks the server to take an entry out.
    virtual void RequestCancel(const QueueItemData& entry) = 0;

    // The first entry should be ready.
    virtual void OnProgressFinished();

    // The page that says how the work goes on.
    virtual int32_t WorkPage() const { return !_state.entries.empty(); }

    // To make something, or to take it out. The server has no answer of its own for that: the player waits until it
    // sends the queue, or a general result, after which the queue is asked for.
    template <class Request>
    void SendOrder(const typename Request::Data& order)
    {
        _order = Waiting(UIWaitingEndType::Close);
        SocketWorker::Instance()->SendProtocol<Request>(order);
    }
    bool IsOrdering() const { return bool(_order); }

    // What belongs to an alliance can't be hurried.
    bool CanQuick() const;

private:
    void KeepTime(const State& state);
    void ShowEntries();
    void ShowTimes();
    void ShowMoreHint();
    std::string GetDiamondCostText(const QueueItemData* entry) const;
    QuickFunction Function() const;
    // For one entry, or for all.
    void ShowCost(const QueueItemData* entry, int32_t price, void (QueueBase::*confirm)());
    void OnSingleQuickConfirm();
    void OnAllQuickConfirm();
    void OnPaid();

    State _state;
    double _stateTime = 0;        // when it came
    Timer _finish;                // of the first entry
    int32_t _lastFinishedId = -1; // ran out here, and the server has not said so yet
    static constexpr int32_t None = -1;
    int32_t _quickIdx = None; // whose price the player is asked
    Waiting _order;
    Ref<PanelQueueBaseItemWorking> _csWorking;
    int32_t _shownTotal = -1; // seconds
};
