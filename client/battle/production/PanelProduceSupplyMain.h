/*
 * Declares the supply window: FactoryQueue knows the building, and this class adds the catalog and
 * the reply that it is drawn from.
 */
#pragma once

#include "client/battle/production/FactoryQueue.h"
#include "protocol/messages/ls/view_supply.h"

// A factory makes food, fuel and ammunition.
class PanelProduceSupplyMain : public FactoryQueue {
public:
    Ref<ui::Container> TitleResourceCom;
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    PanelProduceSupplyMain() : FactoryQueue(GoodsType::Supply) {}

protected:
    void OnCreate() override;
    void UpdateView() override;
    void RequestQueue() override;

private:
    void OnSupplyProductListRes(const Shared<SupplyProductListRes::Data>& reply);
    void UpdateCatalog();
    void UpdateQueue();

    // Null until the first reply for this factory.
    Shared<SupplyProductListRes::Data> _data;
};
