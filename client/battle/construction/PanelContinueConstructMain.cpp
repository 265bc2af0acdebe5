/*
 * Offers engineers for going on with, upgrading or repairing a facility, on top of
 * EngineersPicker. SetData turns the panel's own command type into the picker's work type, which
 * then decides the page and the tip.
 */
#include "client/battle/construction/PanelContinueConstructMain.h"

#include "client/battle/construction/PanelContinueConstructItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinManager.h"
#include "toolkit/design/Format.h"

PANEL(PanelContinueConstructMain, nodes(GItemList, GTipsText), clicks(OnOperateClick, OnCloseClick),
      controllers(State));
PANEL(PanelContinueConstructItem, nodes(GNameText, GLevelText, GIconLoader, GDistanceText, GArrLoader),
      controllers(State, SkinMirage_Show));

using enum FacilityBuildChooseType;

void PanelContinueConstructMain::SetData(const PickInfo& facility, CommondType type)
{
    // Indexed by CommondType, which starts at 1, so e_none only fills slot 0: e_repair is 4 and
    // picks the last entry. A new command needs its entry at the same place.
    constexpr FacilityBuildChooseType works[] = {e_none, e_continueConstruct, e_upgrade, e_continueUpgrade, e_repair};
    EngineersPicker::SetData(facility, works[static_cast<int>(type)]);
}

void PanelContinueConstructMain::UpdateView()
{
    // Pages count from e_continueConstruct, which gives page 0.
    SetPage("State", static_cast<int>(Type()) - static_cast<int>(e_continueConstruct));
    EngineersPicker::UpdateView();
}

Ref<ArmyPickerItem> PanelContinueConstructMain::AddRow(const Army&)
{
    return SkeinManager::GListAddItemFromPool<PanelContinueConstructItem>(GItemList);
}

void PanelContinueConstructItem::UpdateView()
{
    ArmyPickerItem::UpdateView();
    SetPage("State", Army().workState);
}

void PanelContinueConstructMain::RefreshTips()
{
    // Repair has a tip of its own without a time; the others put the action's name and the time
    // into a shared one.
    if (Type() == e_repair) return GTipsText->SetText(Localization::Get("PanelContinueConstruct_Tips3"));
    const char* action = IsUpgrade() ? "PanelContinueConstruct_Btn_Title2" : "PanelContinueConstruct_Btn_Title5";
    GTipsText->SetText(
        ui::Format(Localization::Get("PanelContinueConstruct_Tips4"), {Localization::Get(action), GetCommondTime()}));
}

void PanelContinueConstructMain::OnOperateClick(ui::Event&)
{
    // Without a choice the panel stays open and nothing is sent.
    if (!Chosen()) return;
    SendCommond(false);
    Close();
}
