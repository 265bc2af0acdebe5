/*
 * Fills the window of a building from the server's answer: owner and base values, function, attack
 * and defence, and bonuses against certain opponents. UpdateView lets the base class draw the
 * common part and then fills the lists. A later answer renews the texts, but lists that already
 * have rows keep them.
 */
#include "client/battle/detail/PanelBuildingMain.h"

#include "config/tables/weapon.h"

PANEL(PanelBuildingMain,
      nodes(NameText, LevelText, IconLoader, BuffList, GDescBtn, OwnerText, FunctionContentText, BaseInfoList,
            FunctionList, AtkAndDefList, SpecialInfoList),
      clicks(OnCloseClick), controllers(Contro_tab, Contro_IsBuff, Contro_SpecialInfo, Function_State));

void PanelBuildingMain::UpdateView()
{
    DetailPanelBase::UpdateView();
    // The list holds the common values in its first entry, or is empty; then owner and base rows
    // are left out.
    if (!_data->commonBuildingInfo.empty()) {
        OwnerText->SetText(_data->commonBuildingInfo.front()->attributionName());
        CreateRowInfo(BaseInfoList, BaseRows());
    }
    SetFunctionInfo();
    CreateRowInfo(AtkAndDefList, AttackRows() + DefenceRows());
    CreateRowInfo(SpecialInfoList, SpecialRows());
    SetPage("Contro_SpecialInfo", !_data->attackMap.empty());
}

RowInfos PanelBuildingMain::BaseRows() const
{
    // Needs at least one entry, which UpdateView checks before the call.
    const PCommonBuildingInfo& info = *_data->commonBuildingInfo.front();
    return {RowInfo::OfMost("ACTOR_DETAIL_DURABILITY", info.curDurability, info.maxDurability, info.extDurability),
            RowInfo::OfMost("ACTOR_DETAIL_LEVEL", _data->level, _data->maxLevel, 0),
            RowInfo::Of("ACTOR_DETAIL_VIEW", info.viewRadius, info.viewRadiusExt),
            RowInfo::Of("ACTOR_DETAIL_RANGE", info.range, info.rangeExt),
            RowInfo::Seconds("ACTOR_DETAIL_BUILD_TIME", info.buildTime, info.buildTimeExt),
            RowInfo::Seconds("ACTOR_DETAIL_UPGRADE_TIME", info.upgradeTime, info.upgradeTimeExt)};
}

// What it produces, or else what it is for in words.
void PanelBuildingMain::SetFunctionInfo()
{
    // An entry here means that the building produces something. The same answer picks the page and
    // what is filled in, so the two can't disagree.
    const bool produces = !_data->resBuildingInfo.empty();
    SetPage("Function_State", produces);
    if (produces) {
        const PExtProduceBuildingInfo& info = *_data->resBuildingInfo.front();
        CreateRowInfo(FunctionList, {RowInfo::PerHour("ACTOR_DETAIL_PRODUCT", info.product, info.productExt)});
    } else if (const CombatWeaponInfo* weapon = GetWeapon()) {
        FunctionContentText->SetText(ui::Marked{weapon->description()});
    }
}
