/*
 * Lets the player move a facility's model over the map and then asks for it to be built there by
 * the selected engineers. The choice in the panel reaches OnSelectedBuilding, which makes the
 * model and begins the placing. After that taps, swipes and Update all go through Try, which finds
 * the nearest corner, records in _curFacilityCondition whether the facility can stand there and
 * colours the floor. OnSelectingCommit relies on that record to send the request or show the
 * reason. EndPlacing, called by Stop, takes back what BeginPlacing set up.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/commands/Order.h"
#include "client/battle/construction/EngineersQueue.h"
#include "client/battle/construction/PanelFacilityBuildChooseMain.h"
#include "client/battle/construction/PanelMilitaryFacilityMain.h"
#include "client/battle/map/CanvasWorldManager.h"
#include "client/battle/map/FacilitySize.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/select/TapTaker.h"
#include "client/battle/view/PresenterColorHelper.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "config/tables/building.h"
#include "config/tables/weapon.h"
#include "engine/assets/Prefab.h"
#include "engine/device/Screen.h"
#include "engine/space/Collider.h"
#include "toolkit/stage/Stage.h"

#include <algorithm>
#include <cmath>

// Engineers build a facility on the map: the player moves its model about until it stands where it can. For a planned
// one the player looks at their queue.
class CmdConstructFacility : public Order {
public:
    bool CanRun() override { return Session::EnterBattleData && GameUtils::isOpenBattleFacility(CurrentBattle::Id()); }
    void Run() override;
    void Stop() override { EndPlacing(); }
    // The ground around it may change.
    void Update() override
    {
        // Only the condition and the colour are renewed here; the corner that Try gives is
        // dropped. During a drag the swipe handler does the same with each move.
        if (_canvas && !_isDraging) Try(_tempModel->Position());
    }

private:
    void OnSelectedBuilding(int32_t weapon);
    void BeginPlacing();
    void EndPlacing();
    void MakeModel(const CombatWeaponInfo& facility);
    // False beside the map: there it is a tap like any other.
    bool OnTap();
    void HandleSelectorOnSwipe(ui::Event& gesture, Selector::EventBroadcast& event);
    void LetGo();
    void ShowBar();
    // Shows whether it can stand at the nearest corner of squares, and gives that.
    Vector3 Try(Vector3 place);
    void OnSelectingCommit();

    MapObjId _mid; // the engineers
    int32_t _selectedWeaponId = 0;
    float _width = 0, _depth = 0; // logic units
    TapTaker _taker;
    Ref<Object> _tempModel, _floor;
    Ref<CanvasWorldManager> _canvas;
    PlacementGrid::Reason _curFacilityCondition = PlacementGrid::Free;
    bool _isDraging = false;
};
COMPONENT(CmdConstructFacility);

void CmdConstructFacility::Run()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    if (active && active->_plan)
        UIManager::Instance()->AddPopupPanel<PanelFacilityBuildChooseMain>()->SetData(
            *active, FacilityBuildChooseType::e_construct);
    if (!active || !active->IsObject()) return Finish();
    // Kept for the request at the end, as the selection may be another by then.
    _mid = active->_id;
    UIManager::Instance()->AddPopupPanel<PanelMilitaryFacilityMain>()->SetData(_mid,
                                                                               [self = Ref(this)](int32_t weapon) {
                                                                                   if (self)
                                                                                       self->OnSelectedBuilding(weapon);
                                                                               });
}

void CmdConstructFacility::OnSelectedBuilding(int32_t weapon)
{
    if (!IsRunning()) return;
    _selectedWeaponId = weapon;
    const auto* facility = Config<TCombatWeaponInfo>().Get(weapon);
    const auto size = FacilitySize::Of(weapon);
    // Ends before a model is made, so that EndPlacing finds nothing to undo.
    if (!facility || !size) return Finish();
    _width = size.Sides().x;
    _depth = size.Sides().y;
    MakeModel(*facility);
    BeginPlacing();
}

void CmdConstructFacility::MakeModel(const CombatWeaponInfo& facility)
{
    const auto model = ResourceLoader::GetSharedBattleAsset<Prefab>(facility.artPrefix() + "_model_1.prefab");
    const auto ground = ResourceLoader::GetSharedBattleAsset<Prefab>("facilityfloor.prefab");
    _tempModel = Object::Make("tempModel");
    // The collider sits on the outer object, not on the shown model, because the swipe handler
    // compares the owner of what was hit with _tempModel. It is there even if the model's asset is
    // missing.
    _tempModel->Add<BoxCollider>()->size = {_width, 20, _depth};
    constexpr float Designed = 32; // units on a side
    if (model) {
        const Ref<Object> shown = model->Make(_tempModel);
        shown->SetEuler({0, 180, 0});
        shown->SetLocalScale(Vector3(_width / Designed));
        PresenterColorHelper::Paint(*shown, Colour::FromBytes(26, 85, 255));
    }
    // The model is scaled evenly by its width to keep its shape, while the arrows and the floor
    // are stretched to both sides. For 64 by 32 the model doubles in size, and the floor gets 2
    // along x and 1 along z.
    const Vector3 fit(_width / Designed, 1, _depth / Designed);
    // A finger can move it.
    if (const auto arrows = ResourceLoader::GetSharedBattleAsset<Prefab>("panelArrow.prefab"))
        arrows->Make(_tempModel)->SetLocalScale(fit);
    // The placing works without a floor too; Try then has nothing to colour.
    if (!ground) return;
    _floor = ground->Make(_tempModel);
    _floor->SetLocalScale(fit);
}

void CmdConstructFacility::BeginPlacing()
{
    const Ref<Selector> selector = Selector::Instance();
    selector->IsForbiddenLongTap = true;
    // If something else takes over the taps, the whole command stops, so that no model is left
    // standing that taps can't move.
    _taker = TapTaker({.take = [this](const auto&) { return OnTap(); },
                       .replaced = [] { CommandManager::Instance()->StopCurrentCommand(); }});
    selector->OnSwipe.Add(this, &CmdConstructFacility::HandleSelectorOnSwipe);
    selector->OnSwipeLost.Add(this, &CmdConstructFacility::LetGo);
    ActorManager::Instance()->Shadows().SetFacilitiesBoxCollider(true);
    const Vector3 middle = TerrainCamera::Instance()->TargetLogicPos();
    // There is no canvas yet, so Try calls any place free and serves only to snap the model. The
    // canvas gets the model when it already stands on a corner, and Update makes the first real
    // test.
    _tempModel->SetPosition(Try(middle));
    _canvas = Object::Make("canvasWorld")->Add<CanvasWorldManager>();
    _canvas->Init(_selectedWeaponId, _tempModel);
    // From farther away neither the model nor its squares can be seen.
    if (TerrainCamera::Instance()->LayerIndex() > CanvasWorldManager::FarthestLayer)
        TerrainCamera::Instance()->StartLayerTween(CanvasWorldManager::FarthestLayer);
    ShowBar();
}

void CmdConstructFacility::ShowBar()
{
    BattleScreen::Current()->ShowBuildFacility(
        _selectedWeaponId, [this] { Finish(); }, [this] { OnSelectingCommit(); });
}

void CmdConstructFacility::EndPlacing()
{
    // The model tells whether placing is under way. Stop may come while the panel is still open,
    // or after an earlier Stop, and then there is nothing to take back.
    if (!_tempModel) return;
    _tempModel->Destroy();
    _tempModel = nullptr;
    if (_canvas) _canvas->Owner().Destroy();
    _isDraging = false;
    _taker = {};
    ActorManager::Instance()->Shadows().SetFacilitiesBoxCollider(false);
    BattleScreen::Current()->HideBuildFacility();
    if (const Ref<Selector> selector = Selector::Instance()) {
        selector->IsForbiddenLongTap = false;
        selector->OnSwipe.Remove(this, &CmdConstructFacility::HandleSelectorOnSwipe);
        selector->OnSwipeLost.Remove(this, &CmdConstructFacility::LetGo);
    }
}

// Never moves the model itself: the caller either sets it on the returned corner or, as during a
// drag, uses only the colour.
Vector3 CmdConstructFacility::Try(Vector3 place)
{
    constexpr float Side = TerrainDatabase::SquareSide;
    // Rounds to the nearest multiple of the square's side, but never below one side: 2.4 sides
    // become 2, 2.5 become 3, and 0.3 becomes 1 instead of 0.
    const auto snap = [](float along) { return std::max(std::floor(along / Side + 0.5f), 1.f) * Side; };
    const Vector3 corner(snap(place.x), 0, snap(place.z));
    // WhyNot is asked about the snapped corner, not the raw place, so the colour shows what holds
    // where the model would come to rest.
    _curFacilityCondition = _canvas ? _canvas->WhyNot({corner.x, corner.z}) : PlacementGrid::Free;
    if (const auto ground = _floor ? _floor->GetBelow<Renderer>(true) : Ref<Renderer>())
        ground->OwnMaterial()->SetMainColour(_curFacilityCondition == PlacementGrid::Free
                                                 ? Colour::FromBytes(60, 220, 90, 150)
                                                 : Colour::FromBytes(230, 60, 50, 150));
    return corner;
}

bool CmdConstructFacility::OnTap()
{
    const Vector3 place = TerrainCamera::Instance()->ScreenToGroundPoint(Selector::Instance()->PickScreenPos());
    if (!TerrainDatabase::IsInside({place.x, place.z})) return false;
    _tempModel->SetPosition(Try(place));
    return true;
}

// It follows the finger, and snaps where it is let go.
void CmdConstructFacility::HandleSelectorOnSwipe(ui::Event& gesture, Selector::EventBroadcast& event)
{
    const Vector2 finger = Screen::ToScreen(gesture.place * ui::Stage::GetScale());
    const Ref<TerrainCamera> camera = TerrainCamera::Instance();
    // Where the swipe begins decides for all of it. One that starts beside the model returns below
    // without skipping the event, even if the finger crosses the model later.
    if (gesture.phase == ui::Event::Phase::Begin) {
        const RayHit hit = CastRay(camera->RawCamera().RayThrough(finger));
        _isDraging = hit && &hit.collider->Owner() == _tempModel.Get();
    }
    if (!_isDraging) return;
    const Vector3 place = camera->ScreenToGroundPoint(finger);
    // Unsnapped, to stay under the finger. It must be set before LetGo, which reads the model's
    // position to find the final corner.
    _tempModel->SetPosition(place);
    if (gesture.phase == ui::Event::Phase::End)
        LetGo();
    else
        Try(place);
    event.SkipEvent();
}

void CmdConstructFacility::LetGo()
{
    // The flag is cleared and tested in one step, so a lost swipe that wasn't dragging the model
    // moves nothing. Once it is false, Update tests the ground again.
    if (std::exchange(_isDraging, false)) _tempModel->SetPosition(Try(_tempModel->Position()));
}

void CmdConstructFacility::OnSelectingCommit()
{
    // Indexed by the value of the reason, so the order here must follow that of
    // PlacementGrid::Reason. The empty first text only fills the place of Free, which isn't looked
    // up.
    constexpr const char* reasons[] = {"",
                                       "PanelFacility_UnBuildTip_Bound",
                                       "PanelFacility_UnBuildTip_Terrain",
                                       "PanelFacility_UnBuildTip_Relation",
                                       "PanelFacility_UnBuildTip_Army",
                                       "PanelFacility_UnBuildTip_Build"};
    if (_curFacilityCondition != PlacementGrid::Free) {
        UIManager::Instance()->ShowErrorMessage(Localization::Get("PanelFacility_UnBuildError") +
                                                Localization::Get(reasons[_curFacilityCondition]));
        return ShowBar(); // the model stays, to be moved
    }
    const Vector3 middle = _tempModel->Position();
    // The model's position is its middle, but the request takes the corner with the lowest x and
    // z. A facility of 32 by 32 with its middle at 320, 160 is sent as 304, 144.
    Send<CreateCommonBuildingReq>(
        {.type = _selectedWeaponId, .pos = {middle.x - _width / 2, middle.z - _depth / 2}, .armyId = _mid});
    Finish();
    // Captures nothing, as the order is already over when this runs.
    After(1, [] { EngineersQueue::Instance()->Refresh(); });
}
