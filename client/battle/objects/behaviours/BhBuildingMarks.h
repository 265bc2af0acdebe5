#pragma once

#include "client/battle/objects/Actor.h"

class PanelBuildingStateShown;
namespace qv {
struct BuildingCost;
struct CityInfo;
}

// Tells the player what there is to do at a building: it can grow, needs repair, has new offers, or is idle.
class BhBuildingMarks : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    // Of an own market, since its window was last open.
    static bool HasNewOffers(const MapObjId& market);

    void Begin() override { CheckBuildingState(); }
    void HandleOnChanged() override { CheckBuildingState(); }
    void HandleOnDiplomacyChange() override { CheckBuildingState(); }
    void HandleOnVisible(bool) override { CheckBuildingState(); }
    void OnLayerChange(int32_t, int32_t) override { CheckBuildingState(); }
    void OnModelChanged() override { CheckBuildingState(); }
    void HandleOnDie() override { ShowState(false); }
    void RefreshBuildingStateShown(const BuildingStateShown& state) override;

private:
    void CheckBuildingState() const;
    bool IsOurs() const { return _actor.IsMy() || _actor.IsMyGang(); }
    bool HasAnyState(std::initializer_list<int32_t> states) const;
    bool CheckBuildingCanLevelUp() const;
    bool CanPay(const BuildingCost& cost, const CityInfo& city) const;
    bool HasFreeQueue(const MapObjId& city) const;
    bool AllowsCentre(const BuildingCost& cost, const CityInfo& city) const;
    bool NeedsRepair() const;
    bool OffersAnything() const;
    void TakeQueue(const BuildingStateShown& state);
    void ShowState(bool shows);

    // Of a centre: how many buildings grow, how many may wait for that, and which do.
    int32_t _queueNum = 0, WaitQueueNum = 0;
    std::vector<MapObjId> WaitQueueIds;
    Ref<PanelBuildingStateShown> _panelBuildingStateShown;
};
