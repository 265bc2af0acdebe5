/*
 * Holds what the window remembers between two replies: the state last told, the tree shown and the
 * technology selected. The click methods act on that selection, while the Show methods redraw
 * their part from the state.
 */
#pragma once

#include "client/battle/techs/PanelBattleTreeLayer.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/OpensWith.h"
#include "toolkit/widgets/Label.h"

namespace qv {
struct BattleTechTreesCost;
}

// The trees that the player researches during a battle.
class PanelBattleTechTreeMain : public SkeinPanel, public OpensWith<int32_t> {
public:
    Ref<ui::Container> TabCom, TitleResourceCom;
    Ref<ui::List> GLayerList, GLabList, GConsumeResList, GConsumeCrystalList;
    Ref<ui::Node> GNameLabel;
    Ref<ui::Text> GDescText, GConditionText;
    void OnStudyConsumeResClick(ui::Event& event);
    void OnStudyConsumeCrystalClick(ui::Event& event);
    void OnShowDescClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // A value of BattlefieldTechType.
    void SetData(int32_t tree) override;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnRecvCheckBattlefieldTechRet(const Shared<BattleTechTreesRep::Data>& reply);
    static void ShowUpgradeTip(int32_t tech);
    void OnChangeTab(ui::Event& event);

    void ShowTabs();
    void ShowLayers();
    void ShowLabs();
    void Select(int32_t tech);
    void RefreshDetailPart();
    std::vector<ConsumeData> CrystalsFor(const BattleTechTreesCost& cost) const;
    void Study(int32_t tech, int32_t costType);

    // Laboratories and layers keep pointers to this object, so it has to stay in place while they
    // are in use.
    BattleTechs _data;
    BattlefieldTechType _curTechType = BattlefieldTechType::GroundForces;
    // Set back to 0 when the tab changes, and kept when a reply comes.
    int32_t _curSelectedTechId = 0; // 0: none
    // Filled anew by ShowLayers, so that Select can reach the layers shown.
    std::vector<Ref<PanelBattleTreeLayer>> _csLayerList;
};
