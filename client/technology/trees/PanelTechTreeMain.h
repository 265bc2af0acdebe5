/*
 * Declares the window of the three technology trees. _data is the one source for everything drawn,
 * and the layers and laboratories are handed references to it instead of copies. The current tree
 * and the selected technology decide which part of it the detail methods show.
 */
#pragma once

#include "client/technology/trees/PanelTreeLayer.h"
#include "client/technology/trees/TechTrees.h"
#include "client/ui/panels/OpensWith.h"
#include "toolkit/widgets/Button.h"

// The three trees of the lobby, with the laboratories that research them.
class PanelTechTreeMain : public SkeinPanel, public OpensWith<int32_t> {
public:
    Ref<ui::Text> GLastFreeTime, GNameText, GDescText, GLevelText, GNextLevelText, GConditionText;
    Ref<ui::Text> GConsumeTimeText, GConsumeGoldText, GConsumeDiamondText, GConsumeFreeTimeText;
    Ref<ui::Text> GResetPointText, GFreePointText, GTotalPointText;
    Ref<ui::List> GLayerList, GLabList, GConsumeList;
    Ref<ui::Container> TabCom, TitleResourceCom;
    Ref<ui::Button> GAirTabBtn, GTankerTabBtn, GCannoneerTabBtn, GUpgradeBtn;
    void OnCloseClick(ui::Event& event);
    void OnUpgradeClick(ui::Event& event);
    void OnResetClick(ui::Event& event);
    // Subtracting, adding and taking the maximum differ just in the number given to Assign, which
    // does nothing unless points are being handed out.
    void OnSubClick(ui::Event&) { Assign(-1); }
    void OnAddClick(ui::Event&) { Assign(1); }
    void OnMaxClick(ui::Event&);
    void OnShowDescClick(ui::Event& event);

    // A value of ETechTreeType.
    void SetData(int32_t tree) override;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnRecvLobbyTechTreesData(const Shared<LobbyTechTreesRep::Data>& reply);
    void OnRecvCheckUpgradeFinishRet(const LobbySyncTechTreesRep::Data& reply);
    // Reached both from a reply of the lobby and from a laboratory's countdown.
    void RequestCheckUpgradeFinish(int32_t tech);
    void OnChangeTab(ui::Event& event);

    void RefreshTab();
    void ShowLayers();
    void ShowLabs();
    void Select(int32_t tech);
    // Draws the selected technology alone; Select, a change of the purse and Assign use it without
    // rebuilding the lists.
    void RefreshDetailPart();
    void ShowState(const TechTreesInfo& tech);
    void ShowCondition(const TechTreesInfo& tech);
    void ShowPrice(const TechTreesInfo& tech);
    void ShowPoints();

    void Research(int32_t tech);
    void Assign(int32_t more);
    // Whether the player has placed any that the lobby does not know yet.
    bool IsHandedOut() const
    {
        // With 40 points in the tree, 40 free means nothing is placed, while 35 free means 5 would
        // be lost.
        return _data.IsRedoing() && _data.FreePointsOf(_curTechTreeType) < _data.PointsOf(_curTechTreeType);
    }
    void ConfirmRedo();
    void SendRedo();
    void EndRedo();

    // Must stay in place while layers and laboratories exist, since they keep pointers to it.
    TechTrees _data;
    ETechTreeType _curTechTreeType = ETechTreeType::Airman;
    int32_t _curSelectedTechId = 0; // 0: none yet
    bool _isCheckingEnd = false;    // the lobby has been asked whether a research is over
    // The layers of the last draw, in order; ShowLayers fills it anew.
    std::vector<Ref<PanelTreeLayer>> _csTreeLayer;
};
