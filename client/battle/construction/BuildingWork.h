#pragma once

#include "client/battle/select/PickInfo.h"
#include "engine/object/Component.h"
#include "protocol/messages/ls/quick.h"

// What is being done to a building: built, upgraded, pulled down. The player is asked before it ends early.
class BuildingWork : public Component {
public:
    static Ref<BuildingWork> Instance() { return _instance; }

    // At once, for crystals. Asks the server for the price.
    void FinishQuickly(const PickInfo& building);
    // One of MapObjState's, of several the one that began last; -1 when nothing is being done.
    static int32_t Find(int32_t state);
    static void Cancel(const PickInfo& building);

protected:
    void OnCreate() override;

private:
    void OnQuickProgressDiamondRes(const QuickProgressDiamondRes::Data& price);
    void Offer(int32_t price);

    static Ref<BuildingWork> _instance;
    PickInfo asked; // its price
};
