/*
 * Opens the windows in which buildings and ships produce or hand out things. CanRun refuses by the
 * state of the selected building, and the Run methods differ mainly in when they finish: at once,
 * through a timer after opening, or when the window calls back.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/supply/PanelTroopSupplyMain.h"
#include "client/battle/troops/PanelTroopsMain.h"
#include "client/ui/panels/UIManager.h"

// What bases, factories and ships make and hand out, each in a window of its own.

namespace {

// Offered for buildings that are whole.
class ProductionOrder : public BuildingOrder {
public:
    bool CanRun() override
    {
        // Without a selected building there is no state to object to, so the order passes.
        const PickInfo* building = Selected();
        return !building || !IsOneOf(*building, {MapObjState::Buiding, MapObjState::Destroying, MapObjState::RUIN});
    }
    void Run() override
    {
        UIManager::Instance()->OpenPanel(_window);
        FinishSoon();
    }

protected:
    explicit ProductionOrder(const char* window) : _window(window) {}
    // The window takes what is selected when it starts.
    void FinishSoon()
    {
        // Finishing goes through a timer of zero length instead of happening inside Run, so that
        // the order does not end before the window has read the selection.
        After(0, [this] { Finish(); });
    }

    // Only the pointer is kept, so the text must outlive the order, as the literals passed below
    // do.
    const char* const _window;
};

}

class CmdManufacture : public ProductionOrder {
public:
    CmdManufacture() : ProductionOrder("PanelProductMain") {}
};
COMPONENT(CmdManufacture);

class CmdMakeSupply : public ProductionOrder {
public:
    CmdMakeSupply() : ProductionOrder("PanelProduceSupplyMain") {}
};
COMPONENT(CmdMakeSupply);

class CmdFormTroop : public ProductionOrder {
public:
    CmdFormTroop() : ProductionOrder("PanelTroopsMain") {}
    void Run() override
    {
        // Without a selection, or with one that is no sub-building, no window opens. The order
        // finishes all the same, so it cannot stay running with nothing to show.
        const PickInfo* base = Selector::Instance()->ActiveSelection();
        if (base && ActorKind::IsSubBuildingTp(base->_armyType))
            UIManager::Instance()->AddPopupPanel<PanelTroopsMain>()->SetData(e_train);
        FinishSoon();
    }
};
COMPONENT(CmdFormTroop);

class CmdShipSupply : public Order {
public:
    void Run() override
    {
        // The window gets the ship's id directly and does not depend on the selection, so this
        // order can finish at once.
        if (const PickInfo* ship = Selector::Instance()->ActiveSelection())
            UIManager::Instance()->AddPopupPanel<PanelTroopSupplyMain>()->SetData(ship->_id,
                                                                                  PanelTroopSupplyMain::Ship);
        Finish();
    }
};
COMPONENT(CmdShipSupply);

// Runs for as long as its window is open.
class CmdMorale : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* city = Selected();
        return !city || !IsOneOf(*city, {MapObjState::RUIN, MapObjState::Buiding, MapObjState::Destroying,
                                         MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity});
    }
    void Run() override
    {
        const PickInfo* city = Selector::Instance()->ActiveSelection();
        // No window would open to call Finish later, so the order has to end here.
        if (!city) return Finish();
        // The window may close after the order is gone, so the callback tests its reference before
        // it calls Finish.
        UIManager::Instance()->OpenPanel("PanelMoraleMain", city->_id, std::function<void()>([self = Ref(this)] {
                                             if (self) self->Finish();
                                         }));
    }
};
COMPONENT(CmdMorale);

// There is nothing to it: what buildings yield comes by itself.
class CmdCollect : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* building = Selected();
        // Leveluping is refused here too, while CmdMorale lets it pass.
        return !building || !IsOneOf(*building, {MapObjState::RUIN, MapObjState::Buiding, MapObjState::Leveluping,
                                                 MapObjState::Destroying, MapObjState::RebuildingToCity,
                                                 MapObjState::RebuildingToDistrict});
    }
    void Run() override { Finish(); }
};
COMPONENT(CmdCollect);
