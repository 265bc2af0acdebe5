/*
 * Tells all selected units in one message to stop attacking, once the player has agreed to drop
 * any building queue.
 */
#include "client/battle/commands/Order.h"
#include "client/battle/select/SelectHandler.h"
#include "protocol/messages/client/attack.h"

// Ceases fire at once.
class CmdStop : public Order {
public:
    void Run() override
    {
        ConfirmClearQueue([this] {
            StopAttackBatch::Data stop;
            // Gathered after the answer, so the list holds whoever is selected by then.
            for (const PickInfo& unit : Executors())
                stop.attackerIds.push_back(unit._id);
            if (!stop.attackerIds.empty()) Send<StopAttackBatch>(stop);
            SelectHandler::Instance()->ClearFlagTarget();
            Finish();
        });
    }
};
COMPONENT(CmdStop);
