/*
 * Shows the stages of a battlefield's story as tabs, with task, remaining time and reward of the
 * chosen one. The stages come from the config tables, the progress from the server's reply in
 * _data, and the two are joined by the stage's id. A reply redraws the tabs first and then the
 * details, because drawing the tabs may choose the stage in _curTab. A tap on a tab redraws just
 * the details. Claiming a reward changes the kept reply and redraws everything from it.
 */
#include "client/battle/situation/PanelSituationBattlePlot.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/Countdown.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "toolkit/widgets/Button.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

PANEL(PanelSituationBattlePlot,
      nodes(TabList, RewardGrid, Title, Describe, BuffDes, BattleEndRules, EndTime, Icon, IconBig, GTipsBtn),
      clicks(OnGetRewardClick, OnIconClick, OnJumpRecordClick, OnClosePlotInfoClick),
      controllers(showBigIcon, showDescDialog, Claim_State, Task_status));

static constexpr const char* Pictures = "局势图";
static constexpr int32_t AllOver = -1; // curId

// The order matters: StateOf takes anything above NotEarned as finished, and the values also
// number the pages of "Claim_State".
enum RewardState : int32_t { NotEarned, Waits, Taken };

// A plotId of 0 asks whether a reward waits at any stage, another value asks about that stage
// alone. Rewards already taken don't count.
bool PanelSituationBattlePlot::HasReward(const LogicBattlePlotRep::Data& reply, int32_t plotId)
{
    return std::ranges::any_of(reply.battlePlotReward, [plotId](const auto& stage) {
        return stage.second->state == Waits && (plotId == 0 || plotId == stage.first);
    });
}

// --- What the server tells

void PanelSituationBattlePlot::OnCreate()
{
    // SendProtocol names no handler, so this is where its answer comes in.
    Listen<LogicBattlePlotRep>(&PanelSituationBattlePlot::OnLogicBattlePlotRep);
}

void PanelSituationBattlePlot::SetData()
{
    SetProtocol();
    SkeinPanel::SetData();
}

void PanelSituationBattlePlot::Start()
{
    TabList->onItemClick.Add(this, [this](ui::Event&) { OnTabChanged(); });
    IconBig->onClick.Add(this, [this](ui::Event&) { SetPage("showBigIcon", 0); });
    SetStart();
}

void PanelSituationBattlePlot::SendProtocol()
{
    AskToShow<LogicBattlePlotReq, LogicBattlePlotRep>(this, {.sceneId = Session::EnterBattleData->id});
}

void PanelSituationBattlePlot::OnLogicBattlePlotRep(const Shared<LogicBattlePlotRep::Data>& reply)
{
    _data = reply;
    UpdateAfterProtocol();
}

// Null for a stage the reply doesn't mention, which callers have to check. The result is shared
// with _data, so a change to it changes the kept reply.
Shared<BattlePlotRewardBean> PanelSituationBattlePlot::ProgressOf(int32_t plotId) const
{
    const auto progress = _data->battlePlotReward.find(plotId);
    return progress == _data->battlePlotReward.end() ? nullptr : progress->second;
}

int32_t PanelSituationBattlePlot::RunningOrder() const
{
    // Once the story is over, the largest number makes the stages count as past.
    if (_data->curId == AllOver) return std::numeric_limits<int32_t>::max();
    const BattlePlot* running = Config<TBattlePlot>().Get(_data->curId);
    // An id missing from the table gives 0, which leaves stages of order 1 and above locked.
    return running ? running->battlePlotOrder : 0;
}

// With order 2 running, order 3 is Lock whatever its progress. Order 1 is Finish if its reward
// waits or was taken, otherwise Over. Order 2 is None until its reward is earned, then Finish.
PanelSituationBattlePlot::PlotState PanelSituationBattlePlot::StateOf(const BattlePlot& plot) const
{
    const int32_t running = RunningOrder();
    if (running < plot.battlePlotOrder) return Lock;
    const auto progress = ProgressOf(plot.id);
    if (progress && progress->state > NotEarned) return Finish;
    return running > plot.battlePlotOrder ? Over : None;
}

// --- The stages

void PanelSituationBattlePlot::UpdateView()
{
    // The view may be asked for before the first reply has come.
    if (!_data) return;
    UpdateTabView();
    UpdatePlotView();
}

void PanelSituationBattlePlot::UpdateTabView()
{
    const Battlefield* battlefield = CurrentBattle::Row();
    _plots.clear();
    // Keeps pointers to the table's rows, not copies. Without a battlefield row the list stays
    // empty.
    for (const BattlePlot& plot : Config<TBattlePlot>()._data)
        if (battlefield && plot.mapId() == battlefield->mapFile()) _plots.push_back(&plot);
    // Stages of equal order keep the order of the table.
    std::ranges::stable_sort(_plots, {}, &BattlePlot::battlePlotOrder);
    // Until the player picks a tab, the choice follows the running stage with each reply. If that
    // stage isn't in the list, the last one is chosen when all is over, otherwise the first.
    if (!_isChosen && !_plots.empty()) {
        const auto running = std::ranges::find(_plots, _data->curId, &BattlePlot::id);
        const BattlePlot* nearest = _data->curId == AllOver ? _plots.back() : _plots.front();
        _curTab = (running != _plots.end() ? *running : nearest)->id;
    }

    TabList->ReturnItems();
    for (const BattlePlot* plot : _plots) {
        const auto button = TabList->AddItem().As<ui::Button>();
        button->SetName(std::to_string(plot->id));
        button->SetText(plot->battleTitle());
        button->SetSelected(plot->id == _curTab);
        button->GetController("red_dot")->SetSelectedIndex(HasReward(*_data, plot->id));
        button->GetController("Task_status")->SetSelectedIndex(StateOf(*plot));
    }
}

void PanelSituationBattlePlot::OnTabChanged()
{
    const int selected = TabList->GetSelectedIndex();
    if (selected < 0) return;
    // The index fits because UpdateTabView adds the tabs in the order of _plots.
    _curTab = _plots[static_cast<size_t>(selected)]->id;
    // From now on new replies leave the player's choice alone.
    _isChosen = true;
    UpdatePlotView();
}

// --- The chosen one

void PanelSituationBattlePlot::UpdatePlotView()
{
    const BattlePlot* plot = Config<TBattlePlot>().Get(_curTab);
    if (!plot) return;
    Title->SetText(ui::Format(Localization::Get("BATTLE_PLOT_NUM"), {plot->battlePlotOrder}) + plot->battleTitle());
    BuffDes->SetText(plot->battleBuffDescribe());
    GTipsBtn->SetTooltip(plot->battleDescribe());
    BattleEndRules->SetText(plot->battleEndRules());
    ShowIcon(Icon, plot->battlePlotIcon() + "_s", Pictures);
    ShowTask(*plot);
    ShowTimeLeft(*plot);
    ShowReward(*plot);
}

void PanelSituationBattlePlot::ShowTask(const BattlePlot& plot)
{
    std::vector<ui::Argument> counts;
    const auto progress = ProgressOf(plot.id);
    if (progress)
        for (size_t i = 0; i < std::min(progress->curNum.size(), progress->maxNum.size()); i++)
            counts.emplace_back(fmt::format("{}/{}", progress->curNum[i], progress->maxNum[i]));
    Describe->SetText(ui::Format(plot.battleTaskDescribe(), counts));
    SetPage("Claim_State", progress ? std::clamp<int32_t>(progress->state, NotEarned, Taken) : NotEarned);
}

void PanelSituationBattlePlot::ShowTimeLeft(const BattlePlot& plot)
{
    constexpr int64_t Minute = 60'000;
    // Used twice: when the countdown runs out, and at once for a stage that is already past.
    const auto end = [this] {
        SetPage("Task_status", Over);
        EndTime->SetText(Localization::Get("BATTLE_PLOT_END"));
    };
    // The countdown of a stage shown before would otherwise go on writing into the same text.
    Countdown::Stop(EndTime);
    if (plot.id == _data->curId && _data->startTime > 0) {
        SetPage("Task_status", None);
        // The length is in minutes: 30 adds 1,800,000 milliseconds to startTime.
        Countdown::Show(EndTime, _data->startTime + plot.battleLength * Minute, end, [](int64_t seconds) {
            return ui::Format(Localization::Get("BATTLE_PLOT_END_TIME"), {UtilityTools::SetTimeText(seconds)});
        });
    } else if (RunningOrder() > plot.battlePlotOrder) {
        end();
    } else {
        // Later stages end up here, and so does the running one while its startTime is not above
        // 0.
        SetPage("Task_status", Lock);
        EndTime->SetText("");
    }
}

void PanelSituationBattlePlot::ShowReward(const BattlePlot& plot)
{
    SkeinTools::SetGListData<PanelPartGoods>(
        RewardGrid, config::ReadGoods(plot.battleReward(), ';', '|'),
        [](auto& item, const auto& goods, int32_t) { item.SetData(goods.goodsId, goods.count); });
}

// --- What the player does

void PanelSituationBattlePlot::OnGetRewardClick(ui::Event&)
{
    Ask<LogicTakeBattlePlotRewardReq, LogicTakeBattlePlotRewardRep>(
        this, {.plotId = _curTab}, [this](const auto& reply) {
            // Goes by the reply's plotId and not by _curTab, since the player may have changed
            // tabs while waiting.
            if (const auto progress = ProgressOf(reply.plotId)) progress->state = Taken;
            // Redraws the tabs too, because the stage's red dot has to go along with the claim
            // button's state.
            UpdateView();
        });
}

void PanelSituationBattlePlot::OnIconClick(ui::Event&)
{
    // Before the first reply no stage has been chosen, so the tap does nothing.
    const BattlePlot* plot = _data ? Config<TBattlePlot>().Get(_curTab) : nullptr;
    if (!plot) return;
    SetPage("showBigIcon", 1);
    ShowIcon(IconBig, plot->battlePlotIcon(), Pictures);
}

void PanelSituationBattlePlot::OnShowPlotDialog()
{
    SetPage("showDescDialog", 1);
}

void PanelSituationBattlePlot::OnClosePlotInfoClick(ui::Event&)
{
    SetPage("showDescDialog", 0);
}

void PanelSituationBattlePlot::OnJumpRecordClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelPlotRecord");
}
