#pragma once

#include "client/battle/select/PickInfo.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"

// What is being done to a building: built, upgraded, pulled down. The player is asked before it ends early.
class BuildingWork : public Component {
public:
    static Ref<BuildingWork> Instance() { return _instance; }

    // At once, for crystals. Asks the server for the price.
    void FinishQuickly(const PickInfo& building);
    // One of MapObjState's, of several the one that began last; -1 when nothing is being done.
    static int32_t Find(int32_t state);
    static void Cancel(const PickInfo& building);
    // Work was finished or given up, or the server refuses to: it is no longer as the player knows it.
    Signal<> OnChange;

protected:
    void OnCreate() override;

private:
    void Offer(const PickInfo& building, int32_t price);
    void OnAnswered();

    static Ref<BuildingWork> _instance;
};
