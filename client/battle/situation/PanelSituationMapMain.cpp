/*
 * Surrounds the map of the situation with the battle's name, a legend that switches its layers, a
 * frame for the camera's view and the tip about what is chosen. Start adds the map first, as the
 * rest works on it, and then joins it to the tip and the point marks. Votes are asked for whenever
 * the window is enabled and passed on to the map. The legend's switches are kept in the
 * preferences.
 */
#include "client/battle/situation/PanelSituationMapMain.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/marks/PointMarks.h"
#include "client/battle/situation/PanelSituationJumpTip.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "engine/device/Preferences.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>

PANEL(PanelSituationMapMain, nodes(BattleName, BattleId, MapLoader, LegendList, JumpTip, GMyLocation),
      clicks(OnShowLegendClick), controllers(coordinate, LegendList_Show));

void PanelSituationMapMain::Start()
{
    Listen<DeclareWinInfoRep>(&PanelSituationMapMain::OnVoteDetail);
    BattleName->SetText(SitutationManager::Instance()->BattleName());
    BattleId->Fill({Session::EnterBattleData->id});
    _panelSituationMap = SkeinManager::AddComponentScript<PanelSituationMap>(MapLoader);
    _panelSituationMap->OnChosen.Add(this, &PanelSituationMapMain::ShowJumpTips);
    PointMarks::Instance()->OnChange.Add(this, &PanelSituationMapMain::UpdateGangMarkingView);
    ShowLegend();
    // As a child of the map, its size and place are measured on the map itself, as SetMyViewPort
    // expects.
    MapLoader->AddChild(GMyLocation);
    SetMyViewPort();
    UpdateGangMarkingView();
    SetStart();
}

void PanelSituationMapMain::OnEnable()
{
    AskToShow<DeclareWinInfoReq, DeclareWinInfoRep>(this);
}

void PanelSituationMapMain::OnVoteDetail(const DeclareWinInfoRep::Data& reply)
{
    _panelSituationMap->SetVotes(reply);
}

// --- What is to be seen

void PanelSituationMapMain::OnShowLegendClick(ui::Event&)
{
    SetPage("LegendList_Show", Panel->GetController("LegendList_Show")->GetSelectedIndex() != 1);
}

void PanelSituationMapMain::ShowLegend()
{
    for (int i = 0; i < LegendList->CountChildren(); i++) {
        const auto button = LegendList->GetChild(i).As<ui::Button>();
        // For role 42 the third button has the key "42_Legend_2". The index is also the layer, so
        // the order of the buttons must follow MapMarks::Layer.
        const std::string key = std::to_string(Session::RoleId()) + "_Legend_" + std::to_string(i);
        const auto show = [map = _panelSituationMap, layer = static_cast<MapMarks::Layer>(i)](bool isShown) {
            map->Marks().SetShown(layer, isShown);
            // Votes go with the cities, and the Npc button also covers the markers that lie in a
            // container of their own rather than among the marks.
            if (layer == MapMarks::City) map->Marks().SetShown(MapMarks::Vote, isShown);
            if (layer == MapMarks::Npc) map->SetNpcsShown(isShown);
        };
        button->SetSelected(Preferences::GetInt(key, 1) == 1);
        show(button->IsSelected());
        button->onChange.Add(this, [button, key, show](ui::Event&) {
            Preferences::SetInt(key, button->IsSelected());
            show(button->IsSelected());
        });
    }
}

// A frame around what the camera sees, never too small to be found.
void PanelSituationMapMain::SetMyViewPort()
{
    constexpr Vector2 Least{40, 30};
    Vector2 from, size;
    TerrainCamera::Instance()->CalculateVisibleRectInLogic(from, size, 0);
    const Vector3 target = TerrainCamera::Instance()->TargetLogicPos();
    const Vector2 map = MapLoader->GetSize(), middle = PanelSituationMap::ShareOf({target.x, target.z});
    // A view of 2% of a map 1000 wide would be 20, so it's raised to 40. The frame is centred on
    // the camera's target, so the corner in from isn't needed.
    GMyLocation->SetSize(glm::max(PanelSituationMap::ShareOf(size) * map, Least));
    GMyLocation->SetPlace(Vector2(middle.x, 1 - middle.y) * map - GMyLocation->GetSize() / 2.f);
}

void PanelSituationMapMain::UpdateGangMarkingView()
{
    MapMarks& marks = _panelSituationMap->Marks();
    marks.Clear(MapMarks::Marking);
    // The marks are made anew at each change, and those whose label has no row in the table are
    // left out.
    for (const auto& mark : PointMarks::Instance()->Get().marks)
        if (const auto* kind = Config<TBattlefieldMarking>().Get(mark->label))
            marks.Add(MapMarks::Marking, kind->icon(), PanelSituationMap::ShareOf({mark->pos.x, mark->pos.y}));
}

// --- What the player has chosen

void PanelSituationMapMain::ShowJumpTips(const CityBelongInfoRes::Data* place, const std::string& description)
{
    SetPage("coordinate", bool(place));
    if (!place) return;
    constexpr int32_t Territory = 0, SpecialNpc = 1;
    // An empty description stands for a territory, which finds its own text; special NPCs bring
    // theirs along.
    SkeinManager::AddComponentScript<PanelSituationJumpTip>(JumpTip)->SetData(
        *place, description, description.empty() ? Territory : SpecialNpc, MapLoader);
}
