#pragma once

#include "client/battle/queues/QueueBase.h"
#include "protocol/messages/ls/supplyArmy.h"

#include <map>

class PanelTroopsMain;
namespace qv {
struct ArmyBuildingProduct;
}

// What refilling and expanding have in common: troops that are in a building, and its queue for them.
class TroopQueuePage : public QueueBase {
public:
    void SetParent(const Ref<PanelTroopsMain>& window) { _parent = window; }
    // The player has come to this page.
    virtual void Init() = 0;
    void RequestQueue() override;

protected:
    using Troops = std::vector<Shared<SupplyBean>>;

    // As SupplyArmyListReq names it.
    TroopQueuePage(int32_t listType, QuickType quickType) : _listType(listType), _quickType(quickType) {}
    void OnCreate() override;
    void OnProgressFinished() override;

    // A list of the other kind has come while this page is shown.
    virtual void OnOtherList() {}
    // In the order in which the player sees them.
    virtual void Sort(Troops& troops) const = 0;
    virtual void ShowTroops() = 0;
    // How long the queue can get in such a building.
    virtual int32_t QueueOf(const ArmyBuildingProduct& product) const = 0;
    // Pays for what the server has offered.
    virtual void FinishAtOnce(const SupplyBean& troop) = 0;

    MapObjId FactoryId() const;
    int32_t FindQueueSize();
    int32_t FreeSlots() const { return _queueSize - static_cast<int32_t>(_data->supplyQueue.size()); }
    // Tells the player when there is none.
    bool HasFreeSlot() const;
    // What there is of the goods that troops are made of.
    std::map<int32_t, int32_t> Materials() const;

    enum ExistPage { Exists, NotOpen, Nobody };
    Ref<PanelTroopsMain> _parent;
    Shared<SupplyArmyListRep::Data> _data;

private:
    void OnSupplyArmyListRep(const Shared<SupplyArmyListRep::Data>& reply);
    void OnArmyQuickCostRep(const ArmyQuickCostRep::Data& offer);
    void ShowQueue();

    const int32_t _listType;
    const QuickType _quickType;
    int32_t _queueSize = State().maxQueueSize;
};
