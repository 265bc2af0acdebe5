/*
 * Lets the player pick one of three trees, confirm the pick, and later undo it for gems. A
 * confirmed tree is kept in the current BattleScreen, while a mere pick stays in _cacheType, so
 * the first outlives this window and the second does not. Start asks for the points and for the
 * confirmed tree with its reset price; each reply stores its part and redraws. The confirm button
 * either sends the pick or offers the reset, depending on whether a tree is already confirmed.
 */
#include "client/battle/techs/PanelTechTreeSelectMain.h"

#include "client/battle/situation/PanelPlayDescMain.h"
#include "client/battle/techs/PanelTechTreeSelectItem.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/reports/Monitor.h"
#include "client/technology/trees/PanelTechTreeMain.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/BuyForGems.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelTechTreeSelectMain, nodes(TechTreeList), clicks(OnClickBtnConfirmClick, OnCloseClick),
      controllers(Technology reset, BTN_grayed));

void PanelTechTreeSelectMain::Start()
{
    // Both requests below carry no handler of their own; their replies arrive through these
    // listeners, which are therefore set up first.
    Listen<ChooseTechTreesDiamondRep>(&PanelTechTreeSelectMain::OnRecvBattlefieldTreeInfoRep);
    Listen<LobbyTechTreesRep>(&PanelTechTreeSelectMain::OnRecvLobbyTechTreesData);
    AskQuietly<LobbyTechTreesReq, LobbyTechTreesRep>(this);
    AskQuietly<ChooseTechTreesDiamondReq, ChooseTechTreesDiamondRep>(this);
    SetStart();
    SetData();
}

// Without a battle screen the answer is 0, the same as when no tree is confirmed.
int32_t PanelTechTreeSelectMain::ChosenTree()
{
    const auto screen = BattleScreen::Current();
    return screen ? screen->SelectedTechType : 0;
}

void PanelTechTreeSelectMain::SetChosenTree(int32_t tree)
{
    if (const auto screen = BattleScreen::Current()) screen->SelectedTechType = tree;
}

void PanelTechTreeSelectMain::OnRecvBattlefieldTreeInfoRep(const ChooseTechTreesDiamondRep::Data& reply)
{
    _resetCost = reply.diamond;
    SetChosenTree(reply.type);
    TryUpdateView();
}

void PanelTechTreeSelectMain::OnRecvLobbyTechTreesData(const LobbyTechTreesRep::Data& reply)
{
    // Overwrites only the trees in the reply; a tree that was never reported is shown with 0
    // points.
    for (const auto& [tree, num] : reply.techNum)
        _points[tree] = num;
    TryUpdateView();
}

void PanelTechTreeSelectMain::UpdateView()
{
    static constexpr int32_t trees[] = {1, 2, 3};
    const int32_t chosen = ChosenTree();
    SetPage("Technology reset", chosen > 0);
    // Grayed only while there is neither a confirmed tree nor a pick, which is when a click on
    // confirm would do nothing.
    SetPage("BTN_grayed", chosen < 1 && _cacheType == 0);
    SkeinTools::SetGListData<PanelTechTreeSelectItem>(TechTreeList, trees, [&](auto& item, int32_t tree, int32_t) {
        // With tree 2 confirmed, 1 and 3 are grey and 2 is selected. With none confirmed and 3
        // picked, nothing is grey and 3 is selected.
        item.SetData(
            {.tree = static_cast<ETechTreeType>(tree),
             .points = _points[tree],
             .isGrey = chosen > 0 && chosen != tree,
             .isSelected = tree == (chosen > 0 ? chosen : _cacheType)},
            [this, tree] { OnTreeClick(tree); }, [this, tree] { ShowTree(tree); });
    });
}

void PanelTechTreeSelectMain::OnTreeClick(int32_t tree)
{
    // After confirmation a click can no longer change the pick; it opens the tree instead.
    if (ChosenTree() > 0) return ShowTree(tree);
    _cacheType = tree;
    TryUpdateView();
}

void PanelTechTreeSelectMain::ShowTree(int32_t tree)
{
    Leave();
    UIManager::Instance()->AddPopupPanel<PanelTechTreeMain>()->SetData(tree);
}

void PanelTechTreeSelectMain::OnClickBtnConfirmClick(ui::Event&)
{
    if (ChosenTree() > 0) return OfferReset();
    if (_cacheType > 0) RequestSelectTree();
}

// The window is gone before the answer: the battle's screen asks.
void PanelTechTreeSelectMain::RequestSelectTree()
{
    const int32_t tree = _cacheType;
    // The reply handler captures nothing of this panel, and SetChosenTree is static, so it can run
    // after Leave has closed the window.
    Ask<SyncTechTreesReq, SyncTechTreesRep>(BattleScreen::Current().Get(), {.type = tree},
                                            [](const auto& reply) { SetChosenTree(reply.type); });
    Leave();
    Monitor::SetSelectTree(tree);
}

void PanelTechTreeSelectMain::OfferReset()
{
    // The reset request is sent from the callback handed to BuyForGems, not from here. The price
    // is 0 until the first reply has brought it.
    BuyForGems(this, "", Localization::Get("PanelTechTreeNewSelect_ResetConsumeTip"), _resetCost, [this] {
        Ask<ChooseTechTreesReq, ChooseTechTreesRep>(this, {}, &PanelTechTreeSelectMain::OnRecvResetSelectRep);
    });
}

void PanelTechTreeSelectMain::OnRecvResetSelectRep(const ChooseTechTreesRep::Data&)
{
    // The pick is cleared along with the confirmed tree; otherwise an old pick would show as
    // selected again after the reset.
    _cacheType = 0;
    SetChosenTree(0);
    TryUpdateView();
    GameUtils::SynPlayerGem();
}

void PanelTechTreeSelectMain::Leave()
{
    Close();
    Monitor::SetCloseTechTreeSelect();
    PanelPlayDescMain::ShowPlayDescMain();
}
