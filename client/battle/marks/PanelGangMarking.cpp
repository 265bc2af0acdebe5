/*
 * Draws one alliance mark as a panel in the world, with an icon, a text and an effect. Create
 * makes an anchor object and puts the panel under it; place, scale and visibility are set on the
 * anchor, so panel and effect follow together. SetData moves and redraws the mark, and the
 * camera's layer decides how large it is and how much of it shows.
 */
#include "client/battle/marks/PanelGangMarking.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/TouchManager.h"
#include "client/battle/camera/Zoom.h"
#include "client/battle/select/TapTaker.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "engine/assets/Prefab.h"
#include "engine/text/ReplaceAll.h"

#include <algorithm>

PANEL(PanelGangMarking, nodes(Icon, Des), clicks(OnIconClick), controllers(Text_show));

static constexpr float Height = 2; // over the ground
// Indexed by camera layer. Layers past the end take the last scale, so layer 2 gives 0.5 and layer
// 7 gives 0.2.
static constexpr float LayerScales[] = {1, 1, 0.5f, 0.2f};

static const BattlefieldMarking* KindOf(const PointMark& mark)
{
    return Config<TBattlefieldMarking>().Get(mark.label);
}

Ref<PanelGangMarking> PanelGangMarking::Create(const PointMark& mark, Ref<Object> parent, bool canClick)
{
    // Tested before the anchor is made, so an unknown kind leaves nothing behind on the map.
    if (!KindOf(mark)) return {};
    const Ref<Object> anchor = Object::Make("GangMarking", parent);
    anchor->SetPosition({mark.pos.x, Height, mark.pos.y}); // what lies nearer covers it
    const auto panel = UIManager::Instance()->AddSceneUI<PanelGangMarking>(anchor, ui::Host::Space::World);
    if (!panel) return {};
    // Start reads this to set up the touches, so it must be set before Start runs.
    panel->_canClick = canClick;
    panel->SetData(mark);
    return panel;
}

void PanelGangMarking::OnCreate()
{
    TerrainCamera::Instance()->OnLayerChange.Add(this, &PanelGangMarking::OnLayerChange);
}

void PanelGangMarking::Start()
{
    // Only the icon takes touches: beside it, the tap is meant for what is marked.
    TouchManager::Instance()->TakeSwipes(Icon->GetParent());
    if (_canClick)
        TapTaker::LetThrough(Panel);
    else
        Panel->SetTouchable(false);
    SetStart();
}

void PanelGangMarking::SetData(const PointMark& mark)
{
    _pointMark = mark;
    // The mark's y is the map's z; the height over the ground is fixed.
    Anchor().SetPosition({mark.pos.x, Height, mark.pos.y});
    SkeinPanel::SetData();
}

void PanelGangMarking::UpdateView()
{
    Owner().Get<ui::Host>()->worldScale = 1;
    Owner().Add<SceneUIScaleAndRotation>()->SetData(Zoom::Farthest, {{0, 8, 0}, {0, 16, 0}, {0, 20, 0}, {0, 45, 0}}, 1);
    Des->SetText(_pointMark.description());
    if (const BattlefieldMarking* kind = KindOf(_pointMark)) {
        ShowIcon(Icon, kind->icon(), "战场主界面");
        ShowEffect(kind->artPrefix());
    }
    // Applied on each update, not just when the layer changes, because the effect may be new and
    // does not yet know whether it should show.
    OnLayerChange(0, TerrainCamera::Instance()->LayerIndex());
}

// Tables name the small picture of an effect; the map has the large one.
void PanelGangMarking::ShowEffect(const std::string& name)
{
    // The effect carries the name from the table, not that of the large one: for "flag_s" it loads
    // "flag_l" but is named "flag_s". So the same kind is recognised here, and the effect is not
    // built again at each update.
    if (_effect && _effect->Name() == name) return;
    if (_effect) _effect->Destroy();
    std::string large = name;
    ReplaceAll(large, "_s", "_l");
    _effect = UIManager::CreateEffect(large, &Anchor());
    if (_effect) _effect->SetName(name);
}

void PanelGangMarking::OnLayerChange(int32_t, int32_t to)
{
    const bool isNear = Zoom::IsNear(to); // else only the icon shows
    if (_effect) _effect->SetActive(isNear);
    SetPage("Text_show", isNear);
    const auto last = static_cast<int32_t>(std::size(LayerScales)) - 1;
    Anchor().SetLocalScale(Vector3(LayerScales[std::clamp(to, 0, last)]));
}

void PanelGangMarking::OnIconClick(ui::Event&)
{
    BattleScreen::Current()->ShowGangMarking(_pointMark);
}
