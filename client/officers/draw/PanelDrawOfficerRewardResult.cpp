/*
 * Presents the rewards of a draw and can offer another one. SetData stores everything that
 * UpdateView needs; UpdateView sets up the buttons, empties the list and starts the routine
 * Present. That routine opens a card for each officer, waits for it to go, and then adds all
 * rewards to the list with a pause after each. The buttons for another draw end in DrawAgain,
 * which closes the panel and calls back with the count.
 */
#include "client/officers/draw/PanelDrawOfficerRewardResult.h"

#include "client/officers/draw/PanelDrawOfficerRewardResultOfficerItem.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelGoodsResultShowItem.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelAcquireOfficerDialog.h"
#include "config/tables/goods.h"
#include "toolkit/stage/Touch.h"

PANEL(PanelDrawOfficerRewardResult, nodes(RewardList, DrawBtn1, DrawBtn5),
      clicks(OnConfirmClick, OnReDrawOneClick, OnReDrawFiveClick, OnShowAllClick),
      controllers(draw_change, drawBTN_show, draw1BTN_color, draw5BTN_color));

void PanelDrawOfficerRewardResult::SetData(Rewards data, int32_t activateType, int32_t drawGoodsId,
                                           int32_t drawGoodsNum, std::function<void(int32_t)> drawCallback,
                                           int32_t drawType)
{
    _data = std::move(data);
    _activateType = activateType;
    _drawGoodsId = drawGoodsId;
    _drawGoodsNum = drawGoodsNum;
    _drawCallback = std::move(drawCallback);
    _drawType = drawType;
    SkeinPanel::SetData();
    GameUtils::SynPlayerGem();
}

void PanelDrawOfficerRewardResult::UpdateView()
{
    ShowDrawAgain();
    RewardList->ReturnItems();
    // A routine that is still running has to end first, or two of them would add rewards to the
    // same list.
    _presentation.Stop();
    _presentation = StartRoutine(Present());
}

// --- One after the other

Routine PanelDrawOfficerRewardResult::Present()
{
    // Gathered beforehand, so that all cards are done before the first reward enters the list.
    // Without officers the panel is hidden and shown again with no wait in between.
    std::vector<const OfficerInfoNew*> officers;
    for (const auto& reward : _data)
        if (const OfficerInfoNew* officer = GoodsManager::OfficerOf(reward->goodsId)) officers.push_back(officer);
    // Their cards lie over it.
    Panel->SetAlpha(0);
    for (size_t i = 0; i < officers.size(); i++) {
        if (i > 0) ui::Touch::Forget(); // quick taps are for one card after the other
        const auto card = UIManager::Instance()->AddPopupPanel<PanelAcquireOfficerDialog>();
        card->SetData(*officers[i]);
        // The reference turns false once the card is gone, which lets the loop open the next one.
        const auto isClosed = [card] { return !card; };
        co_await Until(isClosed);
    }
    Panel->SetAlpha(1);
    for (const auto& reward : _data) {
        AddRewardItem(reward);
        // The time is read anew for each reward, so a tap in the middle of the run counts from the
        // next pause on. At 0.3 seconds, ten rewards take about three.
        co_await Seconds(_waitTime);
    }
}

void PanelDrawOfficerRewardResult::AddRewardItem(const Shared<DrawRewardBean>& reward)
{
    // The braces keep the else with the outer condition; without them it would belong to the check
    // of the item.
    if (GoodsManager::OfficerOf(reward->goodsId)) {
        if (auto item = SkeinManager::GListAddItemFromPool<PanelDrawOfficerRewardResultOfficerItem>(RewardList))
            item->SetData(reward);
    } else if (auto item = SkeinManager::GListAddItemFromPool<PanelGoodsResultShowItem>(RewardList))
        item->SetData({.id = reward->goodsId, .num = reward->goodsNum});
}

void PanelDrawOfficerRewardResult::OnShowAllClick(ui::Event&)
{
    _waitTime = 0;
}

// --- Once more

void PanelDrawOfficerRewardResult::ShowDrawAgain()
{
    const bool isOffered = _activateType == DrawOfficer && _drawGoodsId > 0;
    const Goods* cost = isOffered ? GoodsManager::GetGoods(_drawGoodsId) : nullptr;
    SetPage("drawBTN_show", isOffered);
    // Draw types count from 1 and pages from 0, so type 1 shows page 0.
    SetPage("draw_change", _drawType - 1);
    // Page 1 stands for too few goods: with 3 left, the single draw gets page 0 and the draw of
    // five page 1. This changes the look alone; a click still reaches DrawAgain.
    SetPage("draw1BTN_color", _drawGoodsNum < 1);
    SetPage("draw5BTN_color", _drawGoodsNum < 5);
    for (const Ref<ui::Button>& button : {DrawBtn1, DrawBtn5})
        ShowIcon(button->GetChild("icon"), cost ? cost->icon() : "");
}

void PanelDrawOfficerRewardResult::DrawAgain(int32_t count)
{
    // Copied before Close, so that the call does not depend on members of a panel that may be gone
    // by then.
    const auto draw = _drawCallback;
    Close();
    if (draw) draw(count);
}
