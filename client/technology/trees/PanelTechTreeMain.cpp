/*
 * Runs the window of the lobby's technology trees. Each reply of the lobby goes into _data, and
 * UpdateView redraws the tabs, layers and laboratories from it; ShowLayers ends in Select, which
 * fills the detail part. ShowState puts the meaning of the main button into the page of
 * Contro_State, and OnUpgradeClick reads it back from there. Handing the points out anew happens
 * in _data alone until SendRedo sends the levels. Ends of research are checked with the lobby
 * before they are announced.
 */
#include "client/technology/trees/PanelTechTreeMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/core/time/TimeText.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/player/RoleProgress.h"
#include "client/technology/trees/PanelLabItem.h"
#include "client/technology/trees/PanelUpSucessDialog.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/GreyToRead.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"
#include "config/tables/tech.h"
#include "engine/Log.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <limits>

PANEL(PanelTechTreeMain,
      nodes(GLastFreeTime, GNameText, GDescText, GLevelText, GNextLevelText, GConditionText, GConsumeTimeText,
            GConsumeGoldText, GConsumeDiamondText, GConsumeFreeTimeText, GResetPointText, GFreePointText,
            GTotalPointText, GLayerList, GLabList, GConsumeList, TabCom, TitleResourceCom, GAirTabBtn, GTankerTabBtn,
            GCannoneerTabBtn, GUpgradeBtn),
      clicks(OnCloseClick, OnUpgradeClick, OnResetClick, OnSubClick, OnAddClick, OnMaxClick, OnShowDescClick),
      controllers(Contro_State, Contro_Condition, Contro_Max, consumeType, btn_state, Text_ColorChange, purse));

// Pages of Contro_State: what the button does with the selected technology.
enum { CannotResearch, CanResearch, InLab, AtTheTop, Redo, InLabWithFreeTime };

void PanelTechTreeMain::SetData(int32_t tree)
{
    _curTechTreeType = static_cast<ETechTreeType>(tree);
    // Trees count from 1 and tabs from 0: Tanker (2) selects tab 1. OnChangeTab does the reverse.
    TabCom->GetController("tab")->SetSelectedIndex(tree - 1);
    SkeinPanel::SetData();
}

void PanelTechTreeMain::Start()
{
    // Requests elsewhere in the window pass empty reply handlers and rely on this listener to
    // bring the changed trees in.
    Listen<LobbyTechTreesRep>(&PanelTechTreeMain::OnRecvLobbyTechTreesData);
    TabCom->GetController("tab")->onChange.Add(this, &PanelTechTreeMain::OnChangeTab);
    // The purse can change before the first reply, when there are no trees yet to draw from.
    PlayerState::PurseChanged().Add(this, [this] {
        if (_data.IsKnown()) RefreshDetailPart();
    });
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetProtocol();
    SetStart();
}

void PanelTechTreeMain::SendProtocol()
{
    AskToShow<LobbyTechTreesReq, LobbyTechTreesRep>(this);
}

void PanelTechTreeMain::OnRecvLobbyTechTreesData(const Shared<LobbyTechTreesRep::Data>& reply)
{
    _data.Take(reply);
    RoleProgress::SetTechTreeFreeTime(reply->lastFreeTime);
    // An occupied laboratory with no time left needs its end confirmed. If both are done, the
    // first is asked about now and the second when the trees arrive again.
    if (reply->id1 > 0 && reply->time1 == 0)
        RequestCheckUpgradeFinish(reply->id1);
    else if (reply->id2 > 0 && reply->time2 == 0)
        RequestCheckUpgradeFinish(reply->id2);
    GameUtils::SynPlayerGem();
    UpdateAfterProtocol();
}

// --- The end of a research

// One at a time: both the reply and the lab's countdown tell of an end, and each answer brings the next.
void PanelTechTreeMain::RequestCheckUpgradeFinish(int32_t tech)
{
    // Sets the flag and tests its former value in one step, so a second call while a question is
    // open does nothing.
    if (std::exchange(_isCheckingEnd, true)) return;
    // Both the answer and the last callback clear the flag; were it left set, no later end would
    // be checked.
    MakeQuestion<LobbySyncTechTreesReq, LobbySyncTechTreesRep>(
        this, {.techId = tech}, &PanelTechTreeMain::OnRecvCheckUpgradeFinishRet, [this] { _isCheckingEnd = false; },
        Asking::Quietly)
        .Once();
}

void PanelTechTreeMain::OnRecvCheckUpgradeFinishRet(const LobbySyncTechTreesRep::Data& reply)
{
    _isCheckingEnd = false;
    // The lobby still counts at least 1 as time left, so the laboratory takes over that time and
    // goes on. Otherwise the research is over: the player is told, and the trees are asked for
    // again.
    if (reply.time >= 1) {
        _data.SetLabTime(reply.techId, reply.time);
        return TryUpdateView();
    }
    PanelUpSucessDialog::Tell(reply.techId, reply.techLevel);
    SetProtocol();
}

// --- The window

void PanelTechTreeMain::UpdateView()
{
    const int64_t free = _data.GetLastFreeTime();
    GLastFreeTime->SetText(free > 0 ? UtilityTools::TimeParseToHmOrMs(free) : TimeText({{0, 'H', 2}, {0, 'M', 2}}));
    RefreshTab();
    ShowLayers();
    ShowLabs();
}

void PanelTechTreeMain::RefreshTab()
{
    // The red mark shows where free time could end a running research, so it needs both free time
    // and a research in that tree.
    for (const auto& [button, tree] :
         {std::pair(GAirTabBtn, ETechTreeType::Airman), std::pair(GTankerTabBtn, ETechTreeType::Tanker),
          std::pair(GCannoneerTabBtn, ETechTreeType::Cannoneer)}) {
        const std::string name = Localization::Get("PanelTechTreeNewMain_" + NameOf(tree));
        button->SetText(fmt::format("{} ({})", name, _data.PointsOf(tree)));
        button->GetController("red")->SetSelectedIndex(_data.GetLastFreeTime() > 0 && _data.IsResearching(tree));
    }
}

void PanelTechTreeMain::OnChangeTab(ui::Event&)
{
    _curTechTreeType = static_cast<ETechTreeType>(TabCom->GetController("tab")->GetSelectedIndex() + 1);
    // With 0 selected, ShowLayers falls back to the first technology of the new tree; the old id
    // belongs to the tree just left.
    _curSelectedTechId = 0;
    // Must come before the redraw, which would otherwise still show the points being handed out.
    _data.EndRedo();
    TryUpdateView();
    GLayerList->GetScroll()->ScrollToTop();
}

void PanelTechTreeMain::ShowLayers()
{
    static constexpr int32_t layers[] = {0, 1, 2, 3};
    // The list must hold the layers of this draw before Select runs below, since Select marks the
    // technology in each of them.
    _csTreeLayer.clear();
    SkeinTools::SetGListData<PanelTreeLayer>(GLayerList, layers, [this](auto& layer, int32_t index, int32_t) {
        layer.SetData(index, _curTechTreeType, _data, [this](int32_t tech) { Select(tech); });
        _csTreeLayer.push_back(Ref(&layer));
    });
    // GetTreeInfo counts layers from 1, while the indexes given to SetData above count from 0.
    const TechTreesInfo* first = PanelTreeLayer::GetTreeInfo(_curTechTreeType, 1, 1, 1);
    // Keeps the player's selection over a redraw. If the tree has no first technology, 0 stays and
    // RefreshDetailPart returns without drawing.
    Select(_curSelectedTechId == 0 && first ? first->id : _curSelectedTechId);
}

void PanelTechTreeMain::ShowLabs()
{
    static constexpr int32_t labs[] = {0, 1};
    SkeinTools::SetGListData<PanelLabItem>(GLabList, labs, [this](auto& lab, int32_t index, int32_t) {
        // When a laboratory's countdown ends, the lobby is asked; the local clock alone does not
        // finish a research.
        lab.SetData(index, _data, [this](int32_t tech) { RequestCheckUpgradeFinish(tech); });
    });
}

void PanelTechTreeMain::OnCloseClick(ui::Event&)
{
    // IsHandedOut tells ConfirmLoss whether points placed but not yet sent would be lost.
    ConfirmLoss(this, IsHandedOut(), [this] { Close(); });
}

void PanelTechTreeMain::OnShowDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog("PanelTechTreeNewMain_Intro");
}

// --- The selected technology

void PanelTechTreeMain::Select(int32_t tech)
{
    _curSelectedTechId = tech;
    // Each layer gets the id, including those without the technology, so that the former mark can
    // go.
    for (const auto& layer : _csTreeLayer)
        layer->OnSelected(tech);
    RefreshDetailPart();
}

// What a level brings, in words.
static std::string NoteOf(int32_t tech, int32_t level)
{
    const auto* row = Config<TTechTreesLevel>().Get({.id = tech, .level = level});
    // A level without a row adds nothing to the description.
    return row ? "\n" + row->note() : "";
}

void PanelTechTreeMain::RefreshDetailPart()
{
    const TechTreesInfo* tech = Config<TTechTreesInfo>().Get(_curSelectedTechId);
    // Nothing is selected, or the table lacks the id; the detail part stays as it was.
    if (!tech) return;
    const int32_t level = _data.LevelOf(tech->id);
    const bool isFull = level == tech->maxLevel;
    SetPage("Contro_Max", isFull);
    GNameText->SetText(tech->name());
    // Describes the next level while there is one: at level 3 of 5 the note of level 4, at 5 of 5
    // that of level 5.
    GDescText->SetText(tech->content() + NoteOf(tech->id, isFull ? level : level + 1));
    GLevelText->SetText(LevelText(level));
    GNextLevelText->SetText(std::to_string(level + 1));
    ShowState(*tech);
    ShowPrice(*tech);
    // The point texts and the cost of the reset are filled just while points are handed out.
    if (_data.IsRedoing()) ShowPoints();
}

void PanelTechTreeMain::ShowState(const TechTreesInfo& tech)
{
    using State = TechTrees::State;
    const State state = _data.GetTechStateS(tech);
    // A technology is blocked by its own conditions or because the laboratories are busy; both
    // show the page CannotResearch.
    const bool isBlocked = state == State::Closed || state == State::LabsBusy;
    const bool hasFreeTime = _data.GetLastFreeTime() > 0;
    // Redo goes first, as the button then confirms the new levels whatever the state of the
    // selected technology.
    SetPage("Contro_State", _data.IsRedoing()             ? Redo
                            : state == State::Full        ? AtTheTop
                            : state == State::Researching ? (hasFreeTime ? InLabWithFreeTime : InLab)
                            : state == State::Open        ? CanResearch
                                                          : CannotResearch);
    // With the laboratories busy the button keeps the same page as an open technology, and a click
    // reaches Research, which tells the reason.
    SetPage("btn_state", _data.IsRedoing() || (state != State::Full && state != State::Closed));
    // A technology that asks for no points has no condition to show.
    SetPage("Contro_Condition", isBlocked && tech.techPoint > 0);
    if (isBlocked && tech.techPoint > 0) ShowCondition(tech);
}

void PanelTechTreeMain::ShowCondition(const TechTreesInfo& tech)
{
    const auto tree = static_cast<ETechTreeType>(tech.type);
    enum { Lacking = 1, Enough };
    // Pages start at 1 here. Exactly enough counts as enough: for 30 points, 29 is Lacking and 30
    // is Enough.
    SetPage("Text_ColorChange", _data.PointsOf(tree) < tech.techPoint ? Lacking : Enough);
    GConditionText->SetText(ui::Format(Localization::Get("PanelTechTreeNewView_TechPointTip"),
                                       {"", tech.techPoint, Localization::Get("PanelTechTreeNewLab_" + NameOf(tree))}));
}

void PanelTechTreeMain::ShowPrice(const TechTreesInfo& tech)
{
    enum { TimeAndGold, Diamonds, FreeTime };
    const TechTrees::Lab* lab = _data.FindLab(tech.id);
    const int64_t free = _data.GetLastFreeTime();
    // A technology outside the laboratories shows time and gold; one being researched shows free
    // time if there is some, else diamonds.
    SetPage("consumeType", !lab || _data.IsRedoing() ? TimeAndGold : free > 0 ? FreeTime : Diamonds);
    // The countdown of the technology selected before would otherwise go on writing into this
    // text.
    Countdown::Stop(GConsumeFreeTimeText);
    if (lab) {
        // Shows how much free time would be used: with 600 seconds left and 300 free, 300 until
        // fewer remain. The free time is the value at this refresh.
        Countdown::Show(GConsumeFreeTimeText, lab->end, {},
                        [free](int64_t seconds) { return UtilityTools::TimeParseToHmOrMs(std::min(seconds, free)); });
        // The cost is reckoned in seconds, while `left` is in milliseconds: 90500 becomes 90.
        GConsumeDiamondText->SetText(std::to_string(TechTrees::GetQuickFinishDiamondCost(lab->left / 1000)));
    }
    // The price belongs to the tree, not to the single technology; without one, the former texts
    // stay.
    if (const TechTreesCost* cost = _data.PriceOfNext(_curTechTreeType)) {
        // A lastTime of -1 means the full price; any other value takes the discounted one.
        const bool isFullPrice = _data.Told().lastTime == -1;
        GConsumeTimeText->SetText(UtilityTools::TimeParseToHmOrMs(cost->costTime));
        const int32_t gold = isFullPrice ? cost->costGold : cost->disscountedcostGold;
        GConsumeGoldText->SetText(std::to_string(gold));
        // Page 1 marks gold the player cannot pay; a price equal to the purse is still payable.
        SetPage("purse", gold > PlayerState::Current().GetPurse().gold);
    }
}

void PanelTechTreeMain::OnUpgradeClick(ui::Event&)
{
    // Goes by the page on show, so the click does what the button displayed. A new page needs its
    // case here as well as in ShowState.
    switch (Panel->GetController("Contro_State")->GetSelectedIndex()) {
    case CannotResearch:
    case CanResearch:
        return Research(_curSelectedTechId);
    case InLab:
    case InLabWithFreeTime:
        // Looked up again, and nothing happens if the laboratory no longer has it. The offer is
        // priced from `left`, like the text in ShowPrice.
        if (const auto* lab = _data.FindLab(_curSelectedTechId))
            PanelLabItem::OfferQuickFinish(Ref(this), _data, *lab, lab->left);
        return;
    case Redo:
        return ConfirmRedo();
    default:
        return;
    }
}

void PanelTechTreeMain::Research(int32_t tech)
{
    // These checks spare a request and give the reason at once. The laboratories come first, so
    // with all of them busy that is the message shown.
    if (!_data.HasFreeLab()) return Tell("PanelBattlefieldTech_NotMoreLab");
    if (_data.IsResearching(_curTechTreeType)) return Tell("100467"); // one at a time in each tree
    Ask<LobbyTechTreesUpLevelReq, LobbyTechTreesRep>(this, {.techId = tech}, [](const auto&) {});
}

// --- Handing the points out anew

void PanelTechTreeMain::OnResetClick(ui::Event&)
{
    if (!_data.IsKnown()) return;
    // While points are handed out, the same button cancels; the player is asked if some have been
    // placed.
    if (_data.IsRedoing()) return ConfirmLoss(this, IsHandedOut(), [this] { EndRedo(); });
    // From here on a new round would begin, which needs a tree with no research running and at
    // least one point.
    if (_data.IsResearching(_curTechTreeType)) return Tell("PanelTechTreeNewMain_CannotReset");
    if (_data.PointsOf(_curTechTreeType) == 0) return Tell("PanelTechTreeNewMain_NoFreeTechPoint");
    _data.BeginRedo();
    TryUpdateView();
}

void PanelTechTreeMain::ShowPoints()
{
    // LevelOf is read again after each Assign, so this is the level now being given, not one
    // confirmed by the lobby.
    GResetPointText->SetText(std::to_string(_data.LevelOf(_curSelectedTechId)));
    GFreePointText->SetText(std::to_string(_data.FreePointsOf(_curTechTreeType)));
    GTotalPointText->SetText(std::to_string(_data.PointsOf(_curTechTreeType)));
    const auto& told = _data.Told();
    // A list of one entry, because SetGListData takes a range: the item a reset costs, and how
    // many.
    const std::pair<int32_t, int32_t> price[] = {{told.itemId, told.itemNum}};
    SkeinTools::SetGListData<PanelPartGoods>(
        GConsumeList, price, [](auto& item, const auto& goods, int32_t) { item.SetData(goods.first, goods.second); });
}

void PanelTechTreeMain::OnMaxClick(ui::Event&)
{
    // A number meant to exceed what can be placed. Being 32767, it can be added to a level without
    // overflowing int32_t, which the largest int32_t could not.
    Assign(std::numeric_limits<int16_t>::max());
}

void PanelTechTreeMain::Assign(int32_t more)
{
    const TechTreesInfo* tech = Config<TTechTreesInfo>().Get(_curSelectedTechId);
    if (!tech || !_data.IsRedoing()) return;
    // TechTrees takes the level wanted, not the difference: level 2 with -1 asks for 1. No limit
    // is applied here.
    _data.Assign(*tech, _data.LevelOf(tech->id) + more);
    // The layers are refreshed in place, without filling the list again.
    for (const auto& layer : _csTreeLayer)
        layer->Refresh();
    RefreshDetailPart();
}

void PanelTechTreeMain::ConfirmRedo()
{
    // Each point must be placed before the new levels can be sent.
    if (_data.FreePointsOf(_curTechTreeType) > 0) return Tell("PanelTechTreeNewMain_RedoUnfinished");
    const auto& told = _data.Told();
    const float lacking = static_cast<float>(told.itemNum) - told.hasNum;
    // Enough items are there, so no purchase has to be confirmed.
    if (lacking <= 0) return SendRedo();
    const LobbyShop* offer = Config<TLobbyShop>().Get(told.itemId);
    if (!offer) return Log::Error("can't find refreshTechItem in shopConf");
    // The lobby says whether the diamonds are enough.
    const ConsumeData price{GT_DIAMOND, offer->originalPrice * static_cast<int32_t>(lacking),
                            std::numeric_limits<int32_t>::max()};
    UIManager::Instance()->ShowConsumeDialog({}, Localization::Get("PanelTechTreeNewMain_RefreshItemNotEnough"),
                                             {price}, EShowStyle::e_confirmAndCancel, {}, {}, [window = Ref(this)] {
                                                 // The window may have gone while the dialog was
                                                 // open.
                                                 if (window) window->SendRedo();
                                             });
}

void PanelTechTreeMain::SendRedo()
{
    LobbyTechTreesResetReq::Data request;
    // Takes the levels from _data before anything ends the round there.
    for (const auto& [tech, level] : _data.Assigned())
        request.techId[tech] = level;
    Ask<LobbyTechTreesResetReq, LobbyTechTreesRep>(
        this, std::move(request),
        [this](const auto&) {
            // Leaves the round first, so that the redraw has changed the button before it is
            // greyed.
            EndRedo();
            GreyToRead(*this, {GUpgradeBtn}); // "Research" stands where "Confirm" was
        },
        [this](int32_t reason) {
            // For any other reason the levels stay as placed, and the player can change them or
            // send again.
            if (reason == 0) EndRedo();
        });
}

void PanelTechTreeMain::EndRedo()
{
    // Shared by cancelling, success and failure. The state goes before the redraw, which decides
    // by IsRedoing what to show.
    _data.EndRedo();
    TryUpdateView();
}
