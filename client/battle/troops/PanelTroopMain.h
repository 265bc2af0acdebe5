#pragma once

#include "client/battle/detail/DetailPanelBase.h"

// All about a troop: what it is good at, its values and supplies, what it carries. Of an enemy's one learns little. Of
// a facility it also tells what that does.
class PanelTroopMain : public DetailPanelBase {
public:
    Ref<ui::List> PropItemList;
    Ref<ui::List> BaseInfoList, OtherInfoList, SupplyInfoList, SpecialInfoList, GTransportList, GLoaderList;
    Ref<ui::RichText> MilitaryInfoText, GroupInfoText;

protected:
    void UpdateView() override;

private:
    void DrawProperties(const CombatWeaponInfo& weapon);
    void DrawForces(const PArmedForcesInfo& info, DiplomacyType relation);
    void DrawBuilding(const PCommonBuildingInfo& info);
    RowInfos BaseRows(const PArmedForcesInfo& info, bool isEnemy) const;
    RowInfos OtherRows(const PArmedForcesInfo& info) const;
    static RowInfos SupplyRows(const PArmedForcesInfo& info);
    static RowInfos LoadRows(const PArmedForcesInfo& info);
    void DrawCargo(const PArmedForcesInfo& info);
    std::string FacilityText() const;
    std::string TechText() const;
    // None when the card doesn't know it.
    const PostBoy* FindAttribute(int32_t key) const;
};
