/*
 * Turns pieces of one item into another in whole portions, by a rule from the goods table. SetData
 * stores the item, and UpdateView reads the rule and works out how many portions the owned count
 * allows. The add, remove and maximum buttons and the slider lead to SetPortions, which stores the
 * number and redraws the figures. Confirming asks the player once more before the lobby gets the
 * request.
 */
#include "client/officers/bag/PanelDismantleMain.h"

#include "client/core/texts/Localization.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"

#include <algorithm>

PANEL(PanelDismantleMain,
      nodes(GOrginalNameText, GResultNameText, GOrgianlNumText, GCurOrgianlNumText, GResultNumText, GRatioText,
            GOrginalItemLoader, GResultItemLoader, GPortionSlider),
      clicks(OnAddClick, OnDelClick, OnMaxClick, OnConfirmClick, OnCloseClick),
      controllers(confirm_gray, costLimit_color));

void PanelDismantleMain::SetData(int32_t goodsId, int32_t goodsCount, Dismantled dismantled)
{
    _goodsId = goodsId;
    _goodsCount = goodsCount;
    _dismantleSuccessCallback = std::move(dismantled);
    // Comes after the fields are set, since UpdateView works from them.
    SkeinPanel::SetData();
}

void PanelDismantleMain::Start()
{
    GPortionSlider->onChange.Add(this, &PanelDismantleMain::OnPortionChange);
    SetStart();
}

static void ShowGoods(const Ref<ui::Loader>& icon, const Ref<ui::Text>& name, int32_t id)
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(icon)->SetData(id, 0);
    const Goods* goods = GoodsManager::GetGoods(id);
    name->SetText(goods ? goods->name() : "");
}

void PanelDismantleMain::UpdateView()
{
    // Grey comes first, so that the early returns below, for goods with no rule or a broken one,
    // leave the confirm button grey.
    SetPage("confirm_gray", 1);
    SetPage("costLimit_color", 0);
    const Goods* goods = GoodsManager::GetGoods(_goodsId);
    if (!goods || goods->dismantleGoods().empty()) return;
    const auto portion = config::ReadInts(goods->dismantleGoods(), ';');
    // The rule needs three numbers: pieces taken, the resulting goods and pieces given. The first
    // is a divisor below, so it must be at least 1.
    if (portion.size() < 3 || portion[0] < 1)
        return Log::Error("分解配置错误:goods表中的id={}的行分解配置错误", _goodsId);
    _orginalItemNum = portion[0];
    _resultItemId = portion[1];
    _resultItemNum = portion[2];
    // Rounds down to whole portions: 17 owned at 5 a portion make 3, and 2 pieces stay. Fewer than
    // 5 make 0, which greys the confirm button.
    _maxNum = _goodsCount / _orginalItemNum;

    ShowGoods(GOrginalItemLoader, GOrginalNameText, _goodsId);
    ShowGoods(GResultItemLoader, GResultNameText, _resultItemId);
    GRatioText->SetText(fmt::format("{}:{}", _orginalItemNum, _resultItemNum));
    GPortionSlider->SetMin(0);
    // With no full portion the range is still 0 to 1 and not empty; Refresh then holds the slider
    // at 0.
    GPortionSlider->SetMax(std::max(1, _maxNum));
    SetPage("confirm_gray", _maxNum < 1);
    SetPage("costLimit_color", _maxNum < 1);
    Refresh();
}

// Stores the number unclamped, so each caller has to bound it first.
void PanelDismantleMain::SetPortions(int32_t portions)
{
    _curPortionNum = portions;
    Refresh();
}

void PanelDismantleMain::Refresh()
{
    // The portion count begins at 1 even if the player owns too little. At 5 a portion and 3
    // owned, the text first reads 5 beside 3, which shows what is lacking.
    GOrgianlNumText->SetText(std::to_string(int64_t{_curPortionNum} * _orginalItemNum));
    GCurOrgianlNumText->SetText(std::to_string(_goodsCount));
    GResultNumText->SetText(std::to_string(int64_t{_curPortionNum} * _resultItemNum));
    GPortionSlider->SetValue(_maxNum < 1 ? 0 : _curPortionNum);
}

void PanelDismantleMain::OnConfirmClick(ui::Event&)
{
    Confirm(
        this, "DISMANTLE_TIPS_TITLE", Localization::Rich("DISMANTLE_TIPS_CONTENT"),
        [this] { OnLobbyDismantleGoodsReq(); }, OkOrNo);
}

void PanelDismantleMain::OnLobbyDismantleGoodsReq()
{
    // Portions are sent, not pieces: at 5 pieces a portion, a portionNum of 3 stands for 15
    // pieces.
    Ask<LobbyDismantleGoodsReq, LobbyDismantleGoodsRep>(this,
                                                        {.orginalGoodsId = _goodsId, .portionNum = _curPortionNum},
                                                        &PanelDismantleMain::OnLobbyDismantleGoodsRep);
}

void PanelDismantleMain::OnLobbyDismantleGoodsRep(const LobbyDismantleGoodsRep::Data& reply)
{
    if (_dismantleSuccessCallback) _dismantleSuccessCallback(reply.returnGoodId, reply.returnGoodNum);
    Close();
}
