/*
 * Declares the level page of one unit type and the names of the figures it can read.
 * PanelTechnologyDetailMain fills the page through SetData, with or without the unit's skins, and
 * gets the arrow clicks back through two callbacks. GetLevelData is static, so
 * PanelTechnologyDetailTip reads the same figures without a page.
 */
#pragma once

#include "client/technology/UnitTechs.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <functional>

namespace qv {
struct CombatWeaponInfo;
}

// What a unit type can do at a level. The first ones are its attack, by what it attacks.
enum class TECHDEBLOCK_POWER {
    Infantry,
    Vehicle,
    Armor,
    Building,
    Ship,
    Aircraft,
    Sub,
    HP,
    Defense,
    // The order counts: GainOf in the tip multiplies all up to Defense by one factor, Load and
    // Weight by another, and gives no gain for what stands after Weight. A new value must go into
    // the right stretch.
    Load,
    Weight,
    Range,
    Move,
    Speed,
    Sight,
    Firepower
};

// The level of a unit type, what the next one brings and what it takes.
class PanelTechnologyDetail : public SkeinPanel {
public:
    Ref<ui::Text> CurLevel, MaxLevel, ArmyName, SkinName, ArmyDes, RoleRankName;
    Ref<ui::RichText> SkinDes;
    Ref<ui::Text> NeedGoodsNum, NeedTechMoneyNum, Power, PowerAdd, AttackRange, MoveSpeed;
    Ref<ui::List> BaseInfoList;
    Ref<ui::Loader> Icon2D, RoleRankIcon, NeedGoodsIcon, NeedTechMoneyIcon;
    Ref<ui::Container> GUpLevelBtn;
    void OnOnlyButtonClick(ui::Event& event);
    void OnTipClick(ui::Event& event);
    // An empty std::function throws when called, so SetData has to come before a click.
    void OnNextClick(ui::Event&) { _nextClickCallback(); }
    void OnPreClick(ui::Event&) { _preClickCallback(); }

    // The window passes its ArrowState as arrowBtnState: 0 no arrow, 1 only next, 2 only previous,
    // 3 both.
    void SetData(const Shared<UnitTechs::List>& data, const LobbyTechInfo& info,
                 const Shared<LobbyTechSkinInfoRep::Data>& skinData, std::function<void()> preClickCallback,
                 std::function<void()> nextClickCallback, int32_t arrowBtnState);

    static float GetLevelData(int32_t level, TECHDEBLOCK_POWER power, const CombatWeaponInfo& weapon);
    static int32_t GetPower(int32_t level, const CombatWeaponInfo& weapon);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void SendLobbyTechInfoUnLockReq();
    void SendLobbyTechInfoUnLockConfirm();
    void RequestUpgrade();
    void OnUnlockRep(const LobbyTechInfoUnLockRep::Data& reply);
    void OnUpgradeRet(const LobbyTechInfoLevelUpRep::Data& reply);
    void Pay(const UnitTechs::Price& price, const Map<int32_t, Shared<GoodBean>>& left);
    void OnTroopSkinChange(int32_t troopID, int32_t skinID);

    void ShowFigures(const CombatWeaponInfo& weapon, int32_t level);
    void ShowPrice(const UnitTechs::Price& price);
    void ShowNeededRank(bool isUnlocked);
    void ShowSkin(const CombatWeaponInfo& weapon);

    Shared<UnitTechs::List> _data;
    // Not owned: what SetData is given must outlive the page's use of it.
    const LobbyTechInfo* _info = nullptr;
    Shared<LobbyTechSkinInfoRep::Data> _skinData; // none while it is on its way
    std::function<void()> _preClickCallback, _nextClickCallback;
    int32_t _arrowBtnState = 0;
    float _effectPlayTime = 0; // for the next view
};
