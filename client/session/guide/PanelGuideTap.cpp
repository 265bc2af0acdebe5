/*
 * Leads the player to one target, a node or a battlefield object, and ends the step when it is
 * tapped, cannot be found or is given up. UpdateView makes the first search; Update then points at
 * the target or searches again at intervals. Every ending goes through FinishedGuideTap, which
 * empties _clickCallback, and Update rests while that is empty.
 */
#include "client/session/guide/PanelGuideTap.h"

#include "client/core/ConfigSets.h"
#include "client/session/guide/GuideScene.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/guide.h"
#include "engine/Clock.h"

#include <cstdlib>

PANEL(PanelGuideTap, nodes(Point, TipsText), clicks(OnTrrigerAreaClick, OnHandClick), controllers(tips_show));

enum TapType { TapNode, TapOwn, TapOther };
static constexpr int32_t SelectBuilding = 5; // GuideMain.conditionId

void PanelGuideTap::SetData(const GuideMain& step, Ref<ui::Container> host, std::function<void()> done)
{
    _guideMainConfig = &step;
    // The effect id is text in the step's row; atoi makes it the key of the tap's row.
    _guideEffectTapConfig = Config<TGuideEffectTap>().Get(std::atoi(step.effectId().c_str()));
    _showGuideCompoent = host;
    _clickCallback = std::move(done);
    SkeinPanel::SetData();
}

void PanelGuideTap::UpdateView()
{
    Point->SetVisible(false);
    // A popup ends a step about a battlefield object at once; a step about a node goes on.
    const bool isCovered =
        _guideEffectTapConfig && _guideEffectTapConfig->type != TapNode && UIManager::Instance()->Popuping();
    if (!_guideEffectTapConfig || isCovered) return FinishedGuideTap();
    const std::string tip = _guideEffectTapConfig->value();
    Panel->GetController("tips_show")->SetSelectedIndex(!tip.empty());
    TipsText->SetText(ui::Marked{tip});
    // A first search without result ends the step only if waiting cannot help either.
    if (!FindTarget() && !CanAppear()) return FinishedGuideTap();
    _findTargetTime = Clock::Now() + 1;
}

bool PanelGuideTap::FindTarget()
{
    // The assignment inside is meant: it stores the node and reports whether there is one.
    if (_guideEffectTapConfig->type == TapNode) return bool(_targetUI = FindNode());
    _targetActor = FindObject();
    if (_targetActor) GuideScene::Current().LookAt(*_targetActor);
    return _targetActor.has_value();
}

// A node is there or it is not. Objects may still come into view; what is looked for around the capital needs that one.
bool PanelGuideTap::CanAppear() const
{
    GuideScene& scene = GuideScene::Current();
    const int32_t type = _guideEffectTapConfig->type, weapon = std::atoi(_guideEffectTapConfig->objectType().c_str());
    // One's own objects are worth waiting for, except a SelectBuilding step whose type is no city:
    // that one falls through to the test for the capital.
    if (type == TapOwn && (_guideMainConfig->conditionId != SelectBuilding || scene.IsCity(weapon))) return true;
    return type != TapNode && scene.SeesCapital();
}

// "path" or "path|item of that list".
Ref<ui::Node> PanelGuideTap::FindNode() const
{
    const std::string path = _guideEffectTapConfig->objectType();
    const size_t bar = path.find('|');
    const Ref<ui::Node> node = SkeinManager::FindNodeById(_showGuideCompoent, path.substr(0, bar));
    // For "a/b|7" the bar is at 3, so the path is "a/b" and the item "7". Without a bar, substr up
    // to npos keeps the whole text.
    return bar == path.npos ? node : FindItem(node, path.substr(bar + 1));
}

std::optional<MapObjId> PanelGuideTap::FindObject() const
{
    GuideScene& scene = GuideScene::Current();
    const int32_t weapon = std::atoi(_guideEffectTapConfig->objectType().c_str());
    if (_guideEffectTapConfig->type == TapOther) return scene.FindOther(weapon);
    return _guideMainConfig->conditionId == SelectBuilding ? scene.FindNearCapital(weapon) : scene.FindOwn(weapon);
}

void PanelGuideTap::Update()
{
    constexpr int32_t MostSearches = 5;
    if (!_clickCallback) return;
    // Asked anew each frame, so the hand follows an object that moves. When the object has gone,
    // this falls through to the search below.
    if (const auto place = _targetActor ? GuideScene::Current().PlaceOf(*_targetActor) : std::nullopt)
        return PointAt(*place);
    if (_targetUI) return PointAt(MiddleOf(*_targetUI));
    if (!Clock::HasCome(_findTargetTime)) return;
    _findTargetTime = Clock::Now() + 1;
    // A search that succeeds leaves the count alone. The first five failures here keep the step
    // waiting and the sixth ends it, or an earlier one if the target can no longer appear.
    if (!FindTarget() && (!CanAppear() || ++_findTargetCount > MostSearches)) FinishedGuideTap();
}

void PanelGuideTap::OnTrrigerAreaClick(ui::Event& event)
{
    event.Stop();
    // Local copies, so the tap works on the same target even if its handlers change the members.
    const Ref<ui::Node> node = _targetUI;
    const std::optional<MapObjId> object = _targetActor;
    if (!node && !object) return;
    // First the tap: the next step may be about what it opens.
    if (node)
        node->Click();
    else
        GuideScene::Current().Tap(*object);
    FinishedGuideTap();
}

// Beside it. Whoever insists gets away.
void PanelGuideTap::OnHandClick(ui::Event&)
{
    enum { Free, Forced };
    constexpr int32_t MostTaps = 10;
    if (!_guideEffectTapConfig) return Close();
    const int32_t forced = _guideEffectTapConfig->forced;
    // A Free step ends with the first tap beside the target, a Forced one with the eleventh. Other
    // values do not end here, and only Forced counts the taps.
    if (forced == Free || (forced == Forced && ++_protectCount > MostTaps)) FinishedGuideTap();
}

void PanelGuideTap::FinishedGuideTap()
{
    // Taken out before Close and called after it, so the next step begins with this panel already
    // closed and a second ending calls nothing.
    const auto done = std::exchange(_clickCallback, nullptr);
    Close();
    if (done) done();
}
