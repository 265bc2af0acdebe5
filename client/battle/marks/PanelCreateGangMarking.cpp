/*
 * Lets the player compose an alliance mark with a live preview on the map. Taps, the list of kinds
 * and the text field all lead to UpdateView, which gathers the choices into _pointMark and hands
 * it to the preview; OnConfirmClick sends that same mark. While the panel is enabled it holds the
 * taps on the map, and when another taker replaces it, it leaves this state.
 */
#include "client/battle/marks/PanelCreateGangMarking.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/marks/PointMarks.h"
#include "client/battle/select/MapTap.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"

#include <algorithm>

PANEL(PanelCreateGangMarking, nodes(Pos, MarkingNum, InputDes, List), clicks(OnConfirmClick, OnCloseClick),
      controllers(markedText_color));

void PanelCreateGangMarking::OnCreate()
{
    PointMarks::Instance()->OnChange.Add(this, &PanelCreateGangMarking::TryUpdateView);
}

void PanelCreateGangMarking::Start()
{
    InputDes->onChange.Add(this, &PanelCreateGangMarking::OnInputChange);
    List->onItemClick.Add(this, [this](ui::Event&) { UpdateView(); });
    for (const BattlefieldMarking& kind : Config<TBattlefieldMarking>()._data) {
        const Ref<ui::Container> button = List->AddItem();
        // UpdateView casts this back to int32_t, so it has to be stored as exactly that type.
        button->data = kind.id;
        ShowIcon(button, kind.icon(), "战场主界面");
    }
    SetStart();
    Begin();
}

void PanelCreateGangMarking::OnEnable()
{
    _taker = TapTaker(
        {.take = [this](const std::vector<PickInfo>& picks) { return PlaceMark(picks); }, .replaced = [] { Leave(); }});
    // The first time, the list has no buttons yet, and Start calls Begin itself once it has filled
    // it. Later openings begin afresh here.
    if (IsStart()) Begin();
}

// A new mark, in the middle of the screen.
void PanelCreateGangMarking::Begin()
{
    const Vector3 middle = TerrainCamera::Instance()->TargetLogicPos();
    // Assigns a whole new mark, so nothing of the last one stays. The ground lies in x and z, and
    // z becomes the mark's second coordinate.
    _pointMark = {.pos = {middle.x, middle.z}};
    InputDes->SetText("");
    List->SetSelectedIndex(0);
    SetData();
}

void PanelCreateGangMarking::OnDisable()
{
    _taker = {};
    if (_panelGangMarking) _panelGangMarking->SetShown(false);
}

void PanelCreateGangMarking::OnDestroy()
{
    // The preview was made without a parent, so it does not go away with this panel.
    if (_panelGangMarking) _panelGangMarking->Remove();
}

// Reads the widgets as well as filling them. What the player changes reaches _pointMark, and so
// the server, by way of this method.
void PanelCreateGangMarking::UpdateView()
{
    const auto [x, y] = UIManager::LogicPosToUIPos(_pointMark.pos);
    Pos->Fill({x, y});
    const int32_t count = PointMarks::Instance()->CountOwnGangMarks(), most = PointMarks::Instance()->Get().maxNum;
    MarkingNum->Fill({count, most});
    // At 5 of 5 the colour changes, but confirming stays possible.
    SetPage("markedText_color", count >= most);

    const int index = List->GetSelectedIndex();
    _pointMark.label = index < 0 ? PointMark::Friendly : std::any_cast<int32_t>(List->GetChild(index)->data);
    _pointMark._description = InputDes->GetText();
    // Made once and then only moved and refilled. If the kind is unknown there is none, and the
    // next update tries again.
    if (!_panelGangMarking) _panelGangMarking = PanelGangMarking::Create(_pointMark, {}, false);
    if (!_panelGangMarking) return;
    // PointMarks can call for an update while this panel is closed, and the preview must not
    // appear then.
    _panelGangMarking->SetShown(IsActive());
    _panelGangMarking->SetData(_pointMark);
}

// The others see at once what may be written, and so does the player.
void PanelCreateGangMarking::OnInputChange(ui::Event&)
{
    const std::string written = InputDes->GetText(), clean = ForbidenPhaseManager::ReplaceForbidenPhase(written);
    if (clean != written) InputDes->SetText(clean);
    UpdateView();
}

bool PanelCreateGangMarking::PlaceMark(const std::vector<PickInfo>& picks)
{
    const MapTap tap(picks);
    if (!TerrainDatabase::IsInside(tap.Point2D())) return false;
    _pointMark.pos = tap.Point2D();
    UpdateView();
    return true;
}

// The server decides whether there may be another one.
void PanelCreateGangMarking::OnConfirmClick(ui::Event&)
{
    // Success needs no step here: the panel stays open, and the count follows when PointMarks
    // reports a change.
    Ask<PointMarkAddReq, PointMarkAddRes>(
        this,
        {.isGangMark = true, .label = _pointMark.label, .pos = _pointMark.pos, ._description = _pointMark._description},
        [](const auto&) {});
}

void PanelCreateGangMarking::Leave()
{
    BattleScreen::Current()->SetState(BattleScreen::State::Plain);
}
