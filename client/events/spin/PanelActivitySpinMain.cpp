/*
 * Shows an activity's prize wheel and plays a spin whose outcome the lobby decides. SpinOpenRep
 * fills _data, from which UpdateView builds the wheel, the cost and the resets. A tap sends the
 * request and, unless skipped, starts Spin, which turns the wheel until _result arrives and then
 * brings the won place to the top. Each way of ending with a result goes through ShowResult, which
 * takes it out of _result, updates _data and opens the reward popup.
 */
#include "client/events/spin/PanelActivitySpinMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/spin/PanelActivitySpinRewardItem.h"
#include "client/officers/draw/PanelDrawOfficerRewardResult.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

PANEL(PanelActivitySpinMain,
      nodes(GBgLoader, GSpinnerBgLoader, GConsumeItemLoader, GTitleText, GLeftTimeText, GCurItemCountText,
            GConsumeCountText, GLeftResetCountText, GMaxResetCountText, GTipsBtn, GSkipBtn, GSpinnerItemCom),
      clicks(OnSpinClick, OnResetClick, OnSkipClick), controllers(state, itemNum, spinBTN_grayed, pointer_ani));

// Activities whose wheel the player doesn't want to see turning. Remembered until the client ends.
static std::set<int32_t> skipped;

const ActivitySpinner* PanelActivitySpinMain::GetConfig() const
{
    // Without active_info the lookup uses 0. The result may be null, and callers test it before
    // use.
    return Config<TActivitySpinner>().Get(_info->active_info ? _info->active_info->jumpId : 0);
}

// --- How it stands

void PanelActivitySpinMain::SetData(Shared<DeadlineActiveInfo> info)
{
    if (!info) return;
    // A prize still pending belongs to the old activity. It is shown before _info and _data
    // change, since ShowResult reads both.
    if (_info && _info->activityId != info->activityId) {
        ShowResult();
        _data.reset();
    }
    ActivityPage::SetData(info);
    RequestWheel();
}

void PanelActivitySpinMain::RequestWheel()
{
    AskToShow<SpinOpenReq, SpinOpenRep>(this, {.activityId = _info->activityId}, &PanelActivitySpinMain::OnSpinOpenRep);
}

void PanelActivitySpinMain::OnSpinOpenRep(const SpinOpenRep::Data& reply)
{
    _data = reply;
    TryUpdateView();
}

void PanelActivitySpinMain::UpdateView()
{
    GTitleText->Fill({_info->GetTitle()});
    GTipsBtn->SetTooltip(_info->GetContent());
    ShowEnd(GLeftTimeText);
    GSkipBtn->SetSelected(skipped.contains(_info->activityId));
    // A redraw during a spin stops after the texts and the skip button. Going on would destroy the
    // prizes and set the wheel back to 0 in mid-turn.
    if (_spinning.IsRunning()) return;
    const ActivitySpinner* config = GetConfig();
    if (!config || !_data) return ShowNothing();
    ShowIcon(GBgLoader, config->bg());
    ShowIcon(GSpinnerBgLoader, config->tableBg(), "活动");
    // ShowPrizes comes before the cost and the resets, because HasAll compares the drawn places
    // with the list it fills.
    ShowPrizes(*config);
    ShowCost(*config);
    ShowResets(*config);
    SetPage("pointer_ani", 0);
}

namespace {

struct Prize {
    config::GoodsCount goods;
    bool isGrand;
};

// "goods|number|...|grand". The third is the lobby's own, whatever it says.
std::optional<Prize> ReadPrize(const std::string& text)
{
    const auto fields = config::Split(text, '|');
    // "101|5|x|1" gives five of goods 101 as a grand prize. Another number of fields, or an
    // unreadable goods or number, gives no prize.
    if (fields.size() != 4) return {};
    const auto goods = config::ReadInt(fields[0]), number = config::ReadInt(fields[1]);
    if (!goods || !number) return {};
    return Prize{{*goods, *number}, config::ReadInt(fields[3]) == 1};
}

}

// Before the lobby has told how the wheel stands, there is nothing to win.
void PanelActivitySpinMain::ShowNothing()
{
    RemovePrizes();
    SetPage("state", "spin");
    SetPage("spinBTN_grayed", "grey");
    GCurItemCountText->SetText("");
}

void PanelActivitySpinMain::RemovePrizes()
{
    for (const auto& item : _csItemList)
        if (item) item->Panel->Destroy();
    _csItemList.clear();
}

// The first place is at the top, and the others follow clockwise. One that is no prize stays empty.
void PanelActivitySpinMain::ShowPrizes(const ActivitySpinner& config)
{
    RemovePrizes();
    // The tween is stopped before the rotation is reset, or its next step could turn the wheel
    // away again.
    _turning.Stop();
    GSpinnerItemCom->SetRotation(0);
    const auto* radius = std::any_cast<std::string>(&Panel->data);
    // The layout can set the distance from the centre as text in the panel's data. Otherwise it is
    // 310.
    const auto distance = static_cast<float>(config::ReadInt(radius ? *radius : "").value_or(310));
    const auto places = config::Split(config.spinnerReward(), ';');
    const float step = 360.f / static_cast<float>(places.size());
    for (size_t i = 0; i < places.size(); i++) {
        Ref<PanelActivitySpinRewardItem> item;
        if (const auto prize = ReadPrize(places[i])) {
            item = SkeinTools::CreateGComponentWithScript<PanelActivitySpinRewardItem>(GSpinnerItemCom);
            item->SetData(prize->goods.goodsId, prize->goods.count, prize->isGrand,
                          std::ranges::count(_data->posList, static_cast<int32_t>(i)) > 0);
            // With 8 places the step is 45 degrees. Place 2 lies at 90 degrees, where the sine is
            // 1 and the cosine 0, so it sits straight to the right of the centre.
            const float degrees = step * static_cast<float>(i), angle = degrees * std::numbers::pi_v<float> / 180;
            const Vector2 way = Vector2(std::sin(angle), -std::cos(angle)) * distance;
            item->Panel->SetPlace((GSpinnerItemCom->GetSize() - item->Panel->GetSize()) / 2.f + way);
            item->Panel->SetRotation(degrees);
        }
        // Empty places are added too, so that an index in the list stays the lobby's place number.
        _csItemList.push_back(item);
    }
}

bool PanelActivitySpinMain::HasAll() const
{
    return _data->posList.size() >= _csItemList.size();
}

void PanelActivitySpinMain::ShowCost(const ActivitySpinner& config)
{
    const auto cost = config::ReadGoods(config.costGood(), ';', '|');
    if (cost.empty()) return;
    // Only the first goods of the cost count. At a cost of 10, holding 7 greys the button, and
    // holding 10 leaves it open unless everything is drawn.
    const bool isEnough = _data->curItemCount >= cost[0].count;
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GConsumeItemLoader)->SetData(cost[0].goodsId, 0);
    GConsumeCountText->SetText(std::to_string(cost[0].count));
    GCurItemCountText->SetText(std::to_string(_data->curItemCount));
    SetPage("itemNum", isEnough);
    SetPage("spinBTN_grayed", !isEnough || HasAll());
}

void PanelActivitySpinMain::ShowResets(const ActivitySpinner& config)
{
    // Page 1 needs three things at once: all places drawn, a config that allows resets, and at
    // least one reset left.
    SetPage("state", HasAll() && config.reset >= 1 && _data->resetCount >= 1);
    GLeftResetCountText->SetText(std::to_string(_data->resetCount));
    GMaxResetCountText->SetText(std::to_string(config.reset));
}

void PanelActivitySpinMain::OnResetClick(ui::Event&)
{
    // The answer has the same type as on opening, so the wheel is rebuilt from it in the same way.
    Ask<SpinResetReq, SpinOpenRep>(this, {.activityId = _info->activityId}, &PanelActivitySpinMain::OnSpinOpenRep);
    Monitor::SetActivityBtnClick(_info->GetTitle(), "ResetRoulette");
}

void PanelActivitySpinMain::OnSkipClick(ui::Event&)
{
    if (GSkipBtn->IsSelected())
        skipped.insert(_info->activityId);
    else
        skipped.erase(_info->activityId);
}

// --- Spinning

void PanelActivitySpinMain::OnSpinClick(ui::Event&)
{
    // Cleared before asking, or Spin would take an earlier result for the answer to this tap.
    _result.reset();
    Ask<SpinStartReq, SpinStartRep>(this, {.activityId = _info->activityId}, &PanelActivitySpinMain::OnSpinStartRep,
                                    [this] { StopWheel(); });
    if (!GSkipBtn->IsSelected()) _spinning = StartRoutine(Spin());
}

void PanelActivitySpinMain::OnSpinStartRep(const SpinStartRep::Data& reply)
{
    _result = reply;
    // While the wheel turns, Spin finds the result itself after its current turn. With the turning
    // skipped or already over, it is shown at once.
    if (!_spinning.IsRunning()) ShowResult();
}

// Begins to turn the wheel, and says how many seconds that takes.
double PanelActivitySpinMain::Turn(float turns, bool slowsDown)
{
    // A steady turn takes half a second and a slowing one a full second on average. QuadOut starts
    // at twice its average speed, so the last stretch begins as fast as the steady turns before
    // it.
    const float seconds = turns * (slowsDown ? 1 : 0.5f);
    _turning = Tween::Run(GSpinnerItemCom.Get(), "rotation", 0.f, turns * 360, seconds,
                          [wheel = GSpinnerItemCom](float degrees) { wheel->SetRotation(degrees); });
    _turning.SetEase(slowsDown ? Ease::QuadOut : Ease::Linear);
    return seconds;
}

Routine PanelActivitySpinMain::Spin()
{
    SetPage("pointer_ani", 1);
    SetPage("spinBTN_grayed", 1);
    const double opening = Turn(3, false);
    // Three turns in 1.5 seconds run even if the answer is already there. They are whole turns, so
    // the next tween can start from 0 without a jump.
    co_await Seconds(opening);
    for (; !_result; _addRound++) {
        constexpr int32_t Most = 2;
        if (_addRound > Most) {
            Tell("SPIN_PROMPT");
            co_return;
        }
        const double once = Turn(1, false);
        co_await Seconds(once);
    }
    const size_t place = static_cast<size_t>(std::max(0, _result->pos)) % _csItemList.size();
    // For place 2 of 8 this is 1.75 turns, or 630 degrees. The place starts 90 degrees clockwise
    // from the top, and the sum of 720 brings it exactly back there.
    const double closing = Turn(2 - static_cast<float>(place) / static_cast<float>(_csItemList.size()), true);
    co_await Seconds(closing);
    // An empty place has no item and so no winning animation, but the result is still shown.
    if (const auto item = _csItemList[place]) {
        const double winning = item->PlayRewardAni();
        co_await Seconds(winning);
    }
    ShowResult();
}

void PanelActivitySpinMain::StopWheel()
{
    // Stopped first, because UpdateView leaves the wheel alone while the routine runs.
    _spinning.Stop();
    TryUpdateView();
}

// Also of a wheel that nobody sees turning any more, or that is gone.
void PanelActivitySpinMain::ShowResult()
{
    _spinning.Stop();
    if (!_result) return;
    // Taken out of _result before anything is shown, so a later call, such as from OnDisable,
    // can't show the same prize twice.
    const SpinStartRep::Data won = *std::exchange(_result, std::nullopt);
    if (_data && won.activityId == _data->activityId) {
        const ActivitySpinner* config = GetConfig();
        // Only for type 0 is the won place added to those drawn, which marks it on the redrawn
        // wheel and counts in HasAll.
        if (config && config->type == 0) _data->posList.push_back(won.pos);
        _data->curItemCount = won.curItemCount;
        if (Panel && Panel->IsShown()) TryUpdateView();
    }
    constexpr int32_t NoGoods = 0, Single = 1;
    if (!won.drawRewardList.empty())
        UIManager::Instance()->AddPopupPanel<PanelDrawOfficerRewardResult>()->SetData(
            won.drawRewardList, PanelDrawOfficerRewardResult::Spin, NoGoods, NoGoods, {}, Single);
    DeadlineMissionManager::Instance()->SendLobbyActivityPageInfoReq();
}

void PanelActivitySpinMain::OnDisable()
{
    // Leaving in mid-spin ends the turning and shows a result that has already come. One that
    // comes later finds no routine running and is shown by OnSpinStartRep.
    ShowResult();
}
