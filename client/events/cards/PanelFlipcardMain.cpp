/*
 * Shows a board of cards with its row, column and final rewards, and sends flips, claims and
 * resets to the lobby. SetData asks for the board; OnBoard stores it, lays out the cards and then
 * updates the rest. Clicks on cards and rewards both lead to Flip, and OnFlipped merges the answer
 * into _board before it reveals anything. All views read _board, whose id has to match that of the
 * page.
 */
#include "client/events/cards/PanelFlipcardMain.h"

#include "client/core/texts/Localization.h"
#include "client/events/PanelEvents.h"
#include "client/events/cards/PanelFlipcardItem.h"
#include "client/events/cards/PanelLineRewardItem.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"
#include "config/tables/goods.h"

PANEL(PanelFlipcardMain,
      nodes(GTitleText, GTipsBtn, GLeftTimeText, GFlipcardList, GRowRewardList, GColumnRewardList, GFinalReward,
            GConsumeItemLoader, GConsumeNumText),
      clicks(OnResetClick), controllers(resetBTN_show));

void PanelFlipcardMain::SetData(Shared<DeadlineActiveInfo> info)
{
    ActivityPage::SetData(std::move(info));
    // The base call comes first, as the request takes its id from _info.
    if (_info) RequestBoard();
}

// Whoever comes back sees the board as it is by then.
void PanelFlipcardMain::OnDisable()
{
    _board.Forget();
}

int32_t PanelFlipcardMain::GetFlipcardId() const
{
    return _info->active_info ? _info->active_info->jumpId : 0;
}

void PanelFlipcardMain::RequestBoard()
{
    AskToShow<ActivityFlipcardReq, ActivityFlipcardRes>(this, {.flipcardId = GetFlipcardId()},
                                                        [this](const auto& reply) { OnBoard(Share(reply)); });
}

void PanelFlipcardMain::OnBoard(const Shared<ActivityFlipcardRes::Data>& newBoard)
{
    // The page may have changed to another activity while the answer was on its way; a board for
    // the earlier one is dropped.
    if (newBoard->flipcardId != GetFlipcardId()) return;
    _board.Take(newBoard);
    ShowCards();
    TryUpdateView();
}

// --- The view

void PanelFlipcardMain::UpdateView()
{
    // Without a board its id is -1, so the view waits here until OnBoard has stored one.
    if (_board.GetCurFlipcardId() != GetFlipcardId()) return;
    GTitleText->SetText(_info->GetTitle());
    GTipsBtn->SetTooltip(_info->GetContent());
    ShowEnd(GLeftTimeText);
    ShowRewards();
    ShowCost();
}

void PanelFlipcardMain::ShowCards()
{
    GFlipcardList->ReturnItems();
    // The items are added row by row, and OnFlipped relies on that order to find a card again.
    for (int32_t row = 0; row < PanelFlipcardManager::ROW_COUNT; row++)
        for (int32_t column = 0; column < PanelFlipcardManager::COLUMN_COUNT; column++) {
            const Place place{row, column};
            SkeinManager::GListAddItemFromPool<PanelFlipcardItem>(GFlipcardList)
                ->SetData(_board.GetFlipcardBeanByPos(place), [this, place] { Flip(place); });
        }
}

void PanelFlipcardMain::ShowRewards()
{
    const auto show = [this](const Ref<PanelLineRewardItem>& item, Place place) {
        item->SetData(_board, place, [this, place] {
            const bool isFaceDown = _board.IsSecret(place) && !_board.GetFlipcardBeanByPos(place);
            // A secret reward that isn't taken can be sent even while its line is incomplete; an
            // open one must be claimable. A reward that was taken fails both tests, so a click on
            // it does nothing.
            if (_board.HasReward(place) && (isFaceDown || _board.IsClaimable(place))) Flip(place);
        });
        item->Panel->SetAlpha(_board.HasReward(place) ? 1 : 0); // and keeps its place
    };
    GRowRewardList->ReturnItems();
    GColumnRewardList->ReturnItems();
    // One count serves both lists, as there are as many rows as columns. GRowRewardList holds the
    // rewards of the columns, {-1, i}, and GColumnRewardList those of the rows, {i, -1}. A line
    // without a reward still gets an item, so that Reveal finds line i as child i.
    for (int32_t i = 0; i < PanelFlipcardManager::ROW_COUNT; i++) {
        show(SkeinManager::GListAddItemFromPool<PanelLineRewardItem>(GRowRewardList), {-1, i});
        show(SkeinManager::GListAddItemFromPool<PanelLineRewardItem>(GColumnRewardList), {i, -1});
    }
    show(SkeinManager::AddComponentScript<PanelLineRewardItem>(GFinalReward), {});
    // The empty place is {-1, -1}: the button needs the final reward to be taken and a reset to be
    // left.
    SetPage("resetBTN_show", _board.GetFlipcardBeanByPos({}) && _board.GetResetsLeft() > 0);
}

void PanelFlipcardMain::ShowCost()
{
    const auto [id, held] = _board.GetConsumeGoods();
    const Goods* goods = id > 0 ? GoodsManager::GetGoods(id) : nullptr;
    ShowIcon(GConsumeItemLoader, goods ? goods->icon() : "");
    GConsumeNumText->SetText(std::to_string(held));
    // ShowCost runs for a new board and after every answer to a flip, so the red point is renewed
    // here for both.
    if (const auto events = PanelEvents::Instance())
        events->RefreshFlipRedPoint(GetFlipcardId(), _board.HasSomethingToDo());
}

// --- Flipping

void PanelFlipcardMain::Flip(Place place)
{
    // Merge stores the bean before the turn begins, so another click on a turning card ends here.
    // Rewards are checked in ShowRewards instead.
    if (place.IsCard() && _board.GetFlipcardBeanByPos(place)) return; // it is turning already
    Ask<DoFlipcardReq, DoFlipcardRes>(this, {.flipcardId = GetFlipcardId(), .row = place.row, .column = place.column},
                                      &PanelFlipcardMain::OnFlipped);
}

// What a line gave, or the whole board. A card shows its own.
static void ShowWon(const FlipcardBean& bean)
{
    // A bean with goods id or number 0 opens no dialog.
    if (bean.goodsId > 0 && bean.goodsNum > 0)
        UIManager::Instance()->ShowGoodsResultShowDialog({{.id = bean.goodsId, .num = bean.goodsNum}});
}

void PanelFlipcardMain::OnFlipped(const DoFlipcardRes::Data& reply)
{
    GameUtils::SynPlayerGem();
    // Merge has to come before the lookups, as these and the redrawn rewards read the board that
    // it fills.
    for (const Place place : _board.Merge(reply)) {
        const FlipcardBean* bean = _board.GetFlipcardBeanByPos(place);
        // An entry with rewardState 0 counts as not done, so there is nothing to reveal.
        if (!bean) continue;
        if (place.IsCard()) {
            // Four cards to a row: place {2, 1} is child 2 * 4 + 1 = 9.
            const int index = place.row * PanelFlipcardManager::COLUMN_COUNT + place.column;
            // The rewards are redrawn when the turn is over, so that a line this card completes
            // isn't offered while the card is still moving.
            GFlipcardList->GetChild(index)->Owner().Get<PanelFlipcardItem>()->Reveal(*bean, [this] { ShowRewards(); });
        } else {
            // This must come before Reveal: it returns the reward items to the pool and fills the
            // lists anew, so a reveal started earlier would play on an item that was given back.
            ShowRewards();
            if (_board.IsSecret(place))
                Reveal(place, *bean);
            else
                ShowWon(*bean);
        }
    }
    ShowCost();
}

void PanelFlipcardMain::Reveal(Place line, const FlipcardBean& won)
{
    // A negative row marks the reward of a column: {-1, 2} is child 2 of GRowRewardList, while {1,
    // -1} is child 1 of GColumnRewardList. The final reward never comes here, because IsSecret is
    // false for it.
    const Ref<ui::Node> card =
        line.row < 0 ? GRowRewardList->GetChild(line.column) : GColumnRewardList->GetChild(line.row);
    // The bean is copied, since the dialog opens after the reveal, when the reference may no
    // longer hold.
    card->Owner().Get<PanelLineRewardItem>()->Reveal([won] { ShowWon(won); });
}

void PanelFlipcardMain::OnResetClick(ui::Event&)
{
    Confirm(
        this, "FLIPCARD_RESET_TITLE", Localization::Get("FLIPCARD_RESET_CONTENT"), [this] { Reset(); }, OkOrNo);
}

// The answer is a new board.
void PanelFlipcardMain::Reset()
{
    // Merge only adds places and never frees one, so the answer goes through OnBoard, which
    // replaces the whole board and lays out all cards again.
    Ask<DoFlipcardResetReq, ActivityFlipcardRes>(this, {.flipcardId = GetFlipcardId()},
                                                 [this](const auto& reply) { OnBoard(Share(reply)); });
}
