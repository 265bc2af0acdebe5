#pragma once

#include "client/technology/trees/ETechTreeType.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_techtree.h"
#include "protocol/messages/ls/bubble.h"
#include "toolkit/widgets/List.h"

#include <map>

// With which of his trees of the lobby the player fights on this battlefield.
class PanelTechTreeSelectMain : public SkeinPanel {
public:
    Ref<ui::List> TechTreeList;
    void OnClickBtnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Leave(); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnRecvBattlefieldTreeInfoRep(const ChooseTechTreesDiamondRep::Data& reply);
    void OnRecvLobbyTechTreesData(const LobbyTechTreesRep::Data& reply);
    void OnRecvResetSelectRep(const ChooseTechTreesRep::Data& reply);

    static int32_t ChosenTree();
    static void SetChosenTree(int32_t tree);
    void OnTreeClick(int32_t tree);
    void ShowTree(int32_t tree);
    void Leave();
    void RequestSelectTree();
    void OfferReset();

    int32_t _cacheType = 0; // picked, but not confirmed; 0: none
    int32_t _resetCost = 0;
    std::map<int32_t, int32_t> _points; // by tree
};
