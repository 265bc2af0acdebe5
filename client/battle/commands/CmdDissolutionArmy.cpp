/*
 * Puts the ids of all executors into one request and sends it when the player confirms.
 */
#include "client/battle/commands/Order.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "protocol/messages/client/order.h"

// Sends the soldiers home, after a question.
class CmdDissolutionArmy : public Order {
public:
    void Run() override
    {
        DissolveObjectReq::Data armies;
        for (const PickInfo& army : Executors())
            armies.choosedObjectsList.push_back(army._id);
        // An empty list raises no question, but the order still has to finish.
        if (armies.choosedObjectsList.empty()) return Finish();
        // The list is copied, so a later change of selection doesn't alter it.
        Confirm(this, "FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM_TITLE",
                Localization::Get("FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM"), [armies] { Send<DissolveObjectReq>(armies); });
        Finish();
    }
};
COMPONENT(CmdDissolutionArmy);
