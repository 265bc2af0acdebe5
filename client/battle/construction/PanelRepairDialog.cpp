/*
 * Asks before a repair, naming its durability and cost, and offers a switch for automatic repair.
 * SetData keeps the callback, UpdateView fills in the numbers for the current battle, and both
 * click handlers end in SaveAndClose, which hands the state of the switch to the battle settings.
 */
#include "client/battle/construction/PanelRepairDialog.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PanelBattleSettingManager.h"
#include "config/tables/battlefield.h"
#include "protocol/messages/common/kinds.h"

PANEL(PanelRepairDialog, nodes(GDurabilityText, GCostText, GAutoBtn, GTipsBtn), clicks(OnRepairClick, OnCloseClick),
      controllers(type));

static bool IsAutomatic()
{
    return PanelBattleSettingManager::Instance()->GetSettingValueById(EBattleSettingType::AutoRepair) == 1;
}

void PanelRepairDialog::SetData(std::function<void()> repair, bool isGang)
{
    _repairCallback = std::move(repair);
    _isGang = isGang;
    SkeinPanel::SetData();
}

void PanelRepairDialog::UpdateView()
{
    const int32_t battle = CurrentBattle::Id();
    // A row with durability 200 and cost 3 shows 200 and 200 * 3 = 600. Without a row for this
    // battle both texts stay as they are.
    if (const InitGConfig* settings = Config<TInitGConfig>().Get(battle)) {
        GDurabilityText->Fill({settings->eRepairHp});
        GCostText->Fill({settings->eRepairHp * settings->eRepairCost});
    }
    GTipsBtn->SetTooltip(Localization::Get("AUTOREPAIR_TIPS"));
    GAutoBtn->SetSelected(IsAutomatic());
    SetPage("type", _isGang);
}

void PanelRepairDialog::OnRepairClick(ui::Event&)
{
    // Without a callback the click does nothing and the dialog stays open.
    if (!_repairCallback) return;
    _repairCallback();
    SaveAndClose();
}

void PanelRepairDialog::OnCloseClick(ui::Event&)
{
    SaveAndClose();
}

void PanelRepairDialog::SaveAndClose()
{
    // Compared with the setting as it is now, not as it was on opening, so an unchanged switch
    // sends nothing.
    if (const bool chosen = GAutoBtn->IsSelected(); chosen != IsAutomatic())
        PanelBattleSettingManager::Instance()->SendSaveSetting({{EBattleSettingType::AutoRepair, chosen}});
    Close();
}
