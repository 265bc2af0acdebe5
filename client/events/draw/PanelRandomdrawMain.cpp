/*
 * Runs the page of a prize draw: it shows the pool, checks the cost, draws, and fills the pool
 * again. SetData chooses the activity and has the pool fetched unless it is known. A draw goes
 * through Draw and CheckCost, then either straight to DoRandomdraw, to an offer to buy what is
 * missing, or to the gem shop. The lobby's answers go into _pool, and the view reads its counts
 * from there. Two timers hold back the multi draw and the redraw after a reset, and Stop ends
 * both.
 */
#include "client/events/draw/PanelRandomdrawMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerDate.h"
#include "client/events/PanelEvents.h"
#include "client/events/draw/PanelRandomdrawItem.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"
#include "engine/device/Preferences.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

PANEL(PanelRandomdrawMain,
      nodes(GBgLoader, GLeftTimeText, GTitleText, GTitleIconLoader, GSingleConsumeIcon, GSingleConsumeText,
            GMultiConsumeIcon, GMultiConsumeText, GMultiSourceConsumeText, GLeftCountText, GDrawList),
      clicks(OnTipsClick, OnResetClick, OnRandomSingleClick, OnRandomMultiClick),
      controllers(originalPrice_show, goodsEffect_show, resetBTN_state, left));

// The events' window shows a red point until the player has been here today, by the servers' calendar.
static void RememberVisit(const RandomActivity& row)
{
    const ServerDate today = ServerDate::Today();
    // Each activity has a key of its own. Month and day are written without leading zeros, so
    // whatever compares the date has to build it the same way.
    Preferences::SetText(fmt::format("RANDOMDRAW_REDPOINT_{}", row.id),
                         fmt::format("{}/{}/{}", today.year, today.month, today.day));
}

// The page is the same for all draws: what was begun for another one is not done for this one.
void PanelRandomdrawMain::SetData(const RandomActivity* row)
{
    // Compared before the new row is stored. Opening the same draw again keeps the scroll position
    // and any running timer.
    if (row != _randomActivityConfig) {
        Stop();
        GDrawList->GetScroll()->ScrollToTop();
    }
    _randomActivityConfig = row;
    // Has to come before IsKnown, because another row makes the pool unknown.
    _pool.SetActivity(*row);
    RememberVisit(*row);
    if (!_pool.IsKnown()) SetProtocol();
    SkeinPanel::SetData();
}

// What was about to happen does not happen behind the player's back. Whoever comes back sees the pool as it is by then.
void PanelRandomdrawMain::OnDisable()
{
    Stop();
    _pool.Forget();
}

void PanelRandomdrawMain::Stop()
{
    _multiDraw.Stop();
    _refresh.Stop();
    // The refresh timer would have switched the effect off, so stopping it early means doing that
    // here.
    SetPage("goodsEffect_show", "off");
}

void PanelRandomdrawMain::SendProtocol()
{
    AskToShow<ActivityRandomdrawReq, ActivityRandomdrawRes>(this, {.randomActivityId = _randomActivityConfig->id},
                                                            [this](const auto& reply) {
                                                                _pool.Take(reply);
                                                                UpdateAfterProtocol();
                                                            });
}

// --- The view

void PanelRandomdrawMain::UpdateView()
{
    const RandomActivity& row = *_randomActivityConfig;
    GTitleText->SetText(row.title());
    ShowIcon(GBgLoader, row.bg());
    ShowIcon(GTitleIconLoader, row.titleImg());
    GTitleIconLoader->SetVisible(!row.titleImg().empty());
    ShowTime();
    ShowCosts();
    ShowPrizes();
}

void PanelRandomdrawMain::ShowTime()
{
    // A closing time that is missing or can't be read counts as 0.
    const int64_t closes = ReadServerDate(_randomActivityConfig->limitTimeCloseTime()).value_or(0);
    Countdown::Show(GLeftTimeText, closes);
}

static void ShowGoodsIcon(const Ref<ui::Loader>& loader, int32_t id)
{
    const Goods* goods = GoodsManager::GetGoods(id);
    ShowIcon(loader, goods ? goods->icon() : "");
}

void PanelRandomdrawMain::ShowCosts()
{
    const RandomActivity& row = *_randomActivityConfig;
    ShowGoodsIcon(GSingleConsumeIcon, row.singleId);
    ShowGoodsIcon(GMultiConsumeIcon, row.multiId);
    GSingleConsumeText->SetText(std::to_string(row.singleNum));
    // The player pays multiNumoff, the amount that CheckCost uses. multiNum is only shown as the
    // original price, and only where the two differ: 100 against 90 shows both, 90 against 90 just
    // one.
    GMultiConsumeText->SetText(std::to_string(row.multiNumoff));
    GMultiSourceConsumeText->SetText(std::to_string(row.multiNum));
    SetPage("originalPrice_show", row.multiNum != row.multiNumoff);
}

void PanelRandomdrawMain::ShowPrizes()
{
    SkeinTools::SetGListData<PanelRandomdrawItem>(
        GDrawList, _pool.GetPrizes(),
        [this](auto& item, const RandomGoods* prize, int32_t) { item.SetData(*prize, _pool.GetLeftCount(*prize)); });
    const int32_t left = _pool.GetLeftCount(), all = _pool.GetFullCount();
    // An empty pool shows its 0 in red. The color tag is why the text is passed as Marked.
    const std::string count = left > 0 ? std::to_string(left) : "[color=#FF4040]0[/color]";
    GLeftCountText->SetText(ui::Marked{fmt::format("{}/{}", count, all)});
    SetPage("left", left > 0 ? "some" : "none");
    // A reset needs one left to use and no grand prize in the pool, the same two conditions that
    // OnResetClick checks. An activity with reflash 0 has no resets, so its button gets the page
    // "none".
    const bool canReset = _pool.IsHaveResetNum() && !_pool.IsHaveGrandprize();
    SetPage("resetBTN_state", _randomActivityConfig->reflash == 0 ? "none" : canReset ? "open" : "closed");
}

void PanelRandomdrawMain::OnTipsClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(Localization::Get("RANDOM_ACTIVITY_TIPS_CONTENT"),
                                          Localization::Get("RANDOM_ACTIVITY_TIPS_TITLE"));
}

// --- Drawing

void PanelRandomdrawMain::OnRandomMultiClick(ui::Event& event)
{
    // Clicks during the delay are ignored, so one effect leads to one draw.
    if (_multiDraw.IsRunning()) return;
    if (_randomActivityConfig->effectMultiNum().empty()) return Draw(Kind::Multi);
    constexpr double EFFECT_DELAY = 0.5;
    const auto button = event.sender.As<ui::Container>();
    // Places the effect in the middle of the button. Height counts downwards as negative here: a
    // button of 200 by 80 gives (100, -40).
    if (const auto effect = UIManager::CreateEffect("dianji.prefab", &button->Owner()))
        effect->SetLocalPosition({button->GetWidth() / 2, -button->GetHeight() / 2, 0});
    // Keeping the timer lets Stop cancel the draw while nothing has been paid or sent.
    _multiDraw = After(EFFECT_DELAY, [this] { Draw(Kind::Multi); });
}

// Without grand prizes the player is asked first: the pool can be filled again.
void PanelRandomdrawMain::Draw(Kind kind)
{
    if (_pool.IsHaveGrandprize())
        return IsTooMany(kind) ? Tell("RANDOM_BUYITEM_LEFTCOUNT_NOTENOUGHT") : CheckCost(kind);
    // Whether the pool is empty is checked when the player agrees, not when the question appears.
    Confirm(
        this, "", Localization::Get("RANDOM_ACTIVITY_DODRAWPROMPT"),
        [this, kind] { _pool.GetLeftCount() == 0 ? Tell("RANDOM_ACTIVITY_NOHAVE") : CheckCost(kind); }, OkOrNo);
}

bool PanelRandomdrawMain::IsTooMany(Kind kind) const
{
    constexpr int32_t MultiCount = 10;
    // With 9 prizes left a multi draw is too many, with 10 it is not. A single draw never is.
    return kind == Kind::Multi && _pool.GetLeftCount() < MultiCount;
}

void PanelRandomdrawMain::CheckCost(Kind kind)
{
    const RandomActivity& row = *_randomActivityConfig;
    const bool isSingle = kind == Kind::Single;
    const int32_t goods = isSingle ? row.singleId : row.multiId, needed = isSingle ? row.singleNum : row.multiNumoff;
    // What is held comes from the lobby's last answer, not from the player's bag. Needing 10 and
    // holding 7 leaves 3 missing; holding 12 gives -2, and the draw goes ahead.
    const int32_t missing = needed - _pool.GetHeld(goods);
    if (missing <= 0) return DoRandomdraw(kind);
    // Missing diamonds lead to the gem shop. Other goods are offered for gems.
    goods == GT_DIAMOND ? OpenShop() : OfferMissing(kind, missing);
}

// The lobby takes the gems for what is missing.
void PanelRandomdrawMain::OfferMissing(Kind kind, int32_t missing)
{
    const RandomActivity& row = *_randomActivityConfig;
    // Each kind has its own shop row, which must sell the goods that this kind of draw costs.
    // Without the row nothing can be offered.
    const LobbyShop* ware =
        Config<TLobbyShop>().Get(kind == Kind::Single ? row.lobbyShopIdSingle : row.lobbyShopIdMulti);
    if (!ware) return Tell("RANDOM_BUYITEM_LACKING");
    // The price is for one piece: 3 missing at 60 each cost 180 gems.
    const int32_t gems = ware->originalPrice * missing;
    Confirm(
        this, "RANDOM_BUYITEM_PROMPT_TITLE",
        ui::Format(Localization::Get("RANDOM_BUYITEM_PROMPT_CONTENT"), {std::to_string(gems)}),
        [this, kind, gems] {
            // Compared only after the player agrees, so the balance of that moment decides.
            if (GameUtils::GemNum() < gems) return OpenShop();
            IsTooMany(kind) ? Tell("RANDOM_BUYITEM_LEFTCOUNT_NOTENOUGHT") : DoRandomdraw(kind);
        },
        OkOrNo);
}

void PanelRandomdrawMain::OpenShop()
{
    constexpr int32_t Gems = 0;
    UIManager::Instance()->RemovePopupPanel<PanelEvents>();
    UIManager::Instance()->ShowPayStore(Gems);
}

void PanelRandomdrawMain::DoRandomdraw(Kind kind)
{
    Ask<DoRandomdrawReq, DoRandomdrawRes>(
        this, {.randomActivityId = _randomActivityConfig->id, .type = static_cast<int32_t>(kind)},
        &PanelRandomdrawMain::OnDrawn);
}

void PanelRandomdrawMain::OnDrawn(const DoRandomdrawRes::Data& reply)
{
    // The page may have turned to another draw while the answer was on its way. Its counts must
    // not end up in this pool.
    if (reply.randomActivityId != _randomActivityConfig->id) return;
    _pool.Take(reply);
    std::vector<ShowInfo> received;
    // Each time a prize was drawn gets an entry of its own: 50 pieces drawn 3 times show as three
    // entries of 50, not one of 150. The count is held between 0 and the prize's stock, since a
    // negative one would turn into a huge size. Ids that aren't in the pool are passed over.
    for (const auto& [id, times] : reply.rewardMap)
        if (const RandomGoods* prize = _pool.Find(id))
            received.insert(received.end(), static_cast<size_t>(std::clamp(times, 0, prize->num)),
                            {.id = prize->goodsId, .num = prize->goodsNum});
    UIManager::Instance()->ShowGoodsResultShowDialog(std::move(received));
    TryUpdateView();
}

// --- Filling it again

void PanelRandomdrawMain::OnResetClick(ui::Event&)
{
    // With no resets left the player hears that first, even if grand prizes remain as well.
    if (!_pool.IsHaveResetNum()) return Tell("RANDOM_ACTIVITY_RESET_NOHAVECOUNT");
    if (_pool.IsHaveGrandprize()) return Tell("RANDOM_ACTIVITY_RESET_ERRORPROMPT");
    Confirm(
        this, "RANDOM_ACTIVITY_RESET_TITLE", Localization::Get("RANDOM_ACTIVITY_RESET_CONTENT"), [this] { Reset(); },
        OkOrNo);
}

// The answer is a new pool.
void PanelRandomdrawMain::Reset()
{
    Ask<ActivityRandomdrawResetReq, ActivityRandomdrawRes>(this, {.randomActivityId = _randomActivityConfig->id},
                                                           [this](const auto& reply) {
                                                               // As with a draw, an answer for another activity is
                                                               // dropped.
                                                               if (reply.randomActivityId != _randomActivityConfig->id)
                                                                   return;
                                                               // The pool is new from here on, but the list keeps
                                                               // its old counts until the effect is over.
                                                               _pool.Take(reply);
                                                               PlayRefreshEffect();
                                                           });
}

void PanelRandomdrawMain::PlayRefreshEffect()
{
    SetPage("goodsEffect_show", "on");
    // An activity without an effect of its own still gets the page switch and the delay.
    if (const std::string effect = _randomActivityConfig->effectReflash(); !effect.empty())
        if (const auto made = UIManager::CreateEffect(effect, &GDrawList->Owner()))
            made->SetLocalPosition({GDrawList->GetWidth() / 2, 0, 0});
    // The redraw waits 0.8 seconds, so that the full counts appear as the effect ends. If Stop
    // comes first, this redraw is dropped.
    _refresh = After(0.8, [this] {
        SetPage("goodsEffect_show", "off");
        TryUpdateView();
    });
}
