#pragma once

#include "client/battle/production/FactoryQueue.h"
#include "client/ui/boxes/ConsumeData.h"
#include "protocol/messages/ls/army_production.h"

#include <map>

// A factory makes weapons: what it can make for the land, the air and the sea, what stands in the way, and its queue.
class PanelProductMain : public FactoryQueue {
public:
    Ref<ui::Container> TabCom, TitleResourceCom;
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    const ManufactureInfoRes::Data& Data() const { return *_data; }
    int32_t curSelectedTab() const;
    // Whether a condition of this kind (UnLockType) isn't met.
    static bool Lacks(const CreateUnitInfo& unit, int32_t kind);
    void OnBuild(const CreateUnitInfo& unit);
    // Shows first what that costs.
    void ShowUnlockConfirmPanel(const CreateUnitInfo& unit);
    std::vector<ConsumeData> CostsOf(const CreateUnitInfo& unit) const;
    std::vector<ConsumeData> GetUnlockCost(int32_t weaponId) const;

    PanelProductMain() : FactoryQueue(GoodsType::Armament) {}

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;
    void RequestQueue() override;

private:
    void OnManufactureInfoRes(const Shared<ManufactureInfoRes::Data>& reply);
    void CreateItemList();
    void UpdateQueue();
    void SendUnlockReq(int32_t weapon);
    ConsumeData CostOf(int32_t goods, int32_t count) const;
    // Of the factory, from which it makes the weapon.
    int32_t GetNeedFactoryLevel(int32_t weaponId);

    Shared<ManufactureInfoRes::Data> _data;
    std::map<int32_t, int32_t> _needFactoryLevelDic;
    int32_t _factoryType = 0; // of the combat weapons
};
