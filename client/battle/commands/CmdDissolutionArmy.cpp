#include "client/battle/commands/Order.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/client/order.h"

// Sends the soldiers home, after a question.
class CmdDissolutionArmy : public Order {
public:
    void Run() override
    {
        UIManager::Instance()->ShowMessageBox(Localization::Get("FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM_TITLE"),
                                              Localization::Get("FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM"),
                                              Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel"),
                                              [self = Ref(this)](int32_t button) {
                                                  if (self) self->OnConfirm(button == 0);
                                              });
    }

private:
    void OnConfirm(bool dissolves)
    {
        DissolveObjectReq::Data armies;
        for (const PickInfo& army : Executors())
            armies.choosedObjectsList.push_back(army._id);
        if (dissolves && !armies.choosedObjectsList.empty()) Send<DissolveObjectReq>(armies);
        Finish();
    }
};
COMPONENT(CmdDissolutionArmy);
