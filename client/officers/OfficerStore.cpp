/*
 * Sells officers and shows the result: Buy hands the item to PayManager, and on success the
 * acquired officer is shown before the caller's callback runs. Price pairs an officer's cost with
 * what the player holds of that currency.
 */
#include "client/officers/OfficerStore.h"

#include "client/core/RoleManager.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelAcquireOfficerDialog.h"
#include "config/GoodType.h"
#include "config/tables/officer.h"

Ref<OfficerStore> OfficerStore::Instance()
{
    static Ref<OfficerStore> instance;
    return GameUtils::AddRoleManager(instance);
}

void OfficerStore::Buy(Shared<GemItemBean> item, const OfficerInfoNew& officer, std::function<void()> bought)
{
    // The callback keeps a reference to officer, so that object must outlive the payment. A code
    // other than Success ends here without calling bought.
    PayManager::Instance()->CheckPay(item, 1, Ref(this),
                                     [&officer, bought = std::move(bought)](const PayFinishedEventArgs& paid) {
                                         if (paid.code != PayCode::Success) return;
                                         ShowAcquired(officer);
                                         bought();
                                     });
}

ConsumeData OfficerStore::Price(const OfficerInfoNew& officer, bool isForGems)
{
    const PlayerState::Purse purse = PlayerState::Current().GetPurse();
    return isForGems ? ConsumeData{GT_DIAMOND, officer.diamond, purse.diamond}
                     : ConsumeData{GT_GOLD, officer.gold, purse.gold};
}

void OfficerStore::ShowAcquired(const OfficerInfoNew& officer)
{
    GameUtils::SynPlayerGem();
    UIManager::Instance()->AddPopupPanel<PanelAcquireOfficerDialog>()->SetData(officer);
    PanelOfficerMain::Refresh();
}
