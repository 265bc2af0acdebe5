// The scene of a battle: whatever belongs to the map, and how the session reaches it.

#include "client/battle/BattleManagers.h"
#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/guide/BattleGuide.h"
#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/map/DecorationLoader.h"
#include "client/battle/map/FrontierLoader.h"
#include "client/battle/map/RoadLoader.h"
#include "client/battle/map/SpecialCities.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/map/TerrainLoader.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/objects/OrderQueues.h"
#include "client/battle/objects/StackedModels.h"
#include "client/battle/select/ActorCircles.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/SelectHandler.h"
#include "client/battle/select/Selector.h"
#include "client/battle/sight/ScoutManager.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/battle/trips/CameraTripManage.h"
#include "client/battle/view/ChipManager.h"
#include "client/battle/view/PathArrow.h"
#include "client/battle/view/PathArrowNew.h"
#include "client/battle/view/RefreshPoints.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/UIManager.h"

namespace {

// Builds the scene of a battle and carries out what the session asks of it through BattleScene.
// The session thus needs to know none of the managers used here. Build makes the objects, and the
// other methods pass each call to the manager concerned. Several of them use a manager's instance
// without a check, so they must not be called before Build has run.
class Battlefield : public BattleScene {
public:
    Battlefield() { BattleScene::Set(this); }

    // Sets up the terrain's data first, then the objects of the map, then selection and the
    // battle's managers. The pads and the hook for the selected city come last.
    void Build() override
    {
        TerrainDatabase::LevelBattle();
        // Replaces what LevelBattle has set up, but only if map data is loaded.
        if (const auto map = ResourceLoader::MapData()) TerrainDatabase::ChangeMap(map);
        Object::Make("DiplomacyManager")->Add<DiplomacyManager>();
        Object::Make("TerrainCamera")->Add<TerrainCamera>();
        Object::Make("TerrainLoader")->Add<TerrainLoader>();
        Object::Make("RoadLoader")->Add<RoadLoader>();
        Object::Make("DecorationLoader")->Add<DecorationLoader>();
        Object::Make("FrontierLoader")->Add<FrontierLoader>();
        Object::Make("ActorManager")->Add<ActorManager>();
        Object::Make("StackedModels")->Add<StackedModels>();
        Object::Make("OrderQueues")->Add<OrderQueues>();
        // One object carries everything that deals with the player's selection and commands.
        // ChipManager and BattleGuide join it further down, after the path arrows are made.
        const Ref<Object> select = Object::Make("Selector");
        select->Add<Selector>();
        select->Add<CommandManager>();
        select->Add<SelectHandler>();
        select->Add<ActorCircles>();
        select->Add<ScoutManager>();
        Object::Make("PathArrow")->Add<PathArrow>();
        Object::Make("PathArrowNew")->Add<PathArrowNew>();
        select->Add<ChipManager>();
        select->Add<BattleGuide>();
        // The managers get an object of their own, apart from the selection's.
        AddBattleManagers(*Object::Make("BattleManagers"));
        CommonInfoManager::Instance()->InitInternalAffarisBuildPads();
        // Gives PlayerState a function to call, so that code using it can ask for the selected
        // city without knowing the panel.
        PlayerState::AskSelectedCity = PanelSelectInfoMain::GetCurrCityInfo;
    }

    void SetViewParam(const ViewParam& view) override { TerrainCamera::Instance()->SetViewParam(view); }
    ViewParam GetViewParam() override { return TerrainCamera::Instance()->GetViewParam(); }
    bool IsTerrainIdle() override { return TerrainLoader::IsIdle(); }
    void LookAtLogicPos(const Vector2D& position) override
    {
        // The map's y is the scene's z, and the height is 0: the position (120, 45) becomes (120,
        // 0, 45).
        TerrainCamera::Instance()->LookAtLogicPos({position.x, 0, position.y});
    }
    bool IsSpecialCity(const Vector2D& position) override { return GameUtils::IsSpecialCity(position); }
    void RequestCameraViewSet() override { TerrainCamera::Instance()->RequestCameraViewSet(); }
    void RebuildObjects() override
    {
        // Does nothing if there is no ActorManager, so this can be called without a battlefield.
        if (const auto actors = ActorManager::Instance()) actors->ClearActors();
    }
    bool IsPlayingTrip() override { return CameraTripManage::Instance()->IsPlayingTrip(); }
    void RequestBuildingStateUpdate() override { ActorManager::Instance()->RequestBuildingStateUpdate(); }
    void ShowPolicyEffect(const MapObjId& target, const Policy& policy) override
    {
        // A target that has no actor at the moment shows no effect.
        if (const auto actor = ActorManager::Instance()->TryGetActor(target)) actor->ShowPolicyEffect(policy);
    }
    void ShowRefreshPoint(int32_t id, const Vector2D& position, int64_t refreshTime) override
    {
        RefreshPoints::Instance()->Show(id, position, refreshTime);
    }
    void ShowSituation() override
    {
        SitutationManager::Instance()->ShowPanel(PanelSituationMain::TabName::PanelSituation);
    }
    void UpdateCommandsBar(bool force) override { CommandManager::Instance()->UpdateCommandsBar(force); }
    // The screen is the panel of PanelCharacterHead. While that doesn't exist the result is an
    // empty reference, which callers have to check for.
    Ref<ui::Container> MainScreen() override
    {
        const auto screen = PanelCharacterHead::Instance();
        return screen ? screen->Panel : Ref<ui::Container>();
    }
};

// Its constructor registers it with BattleScene when the program's static objects are set up.
// Nothing of the scene exists at that point; that is left to Build.
Battlefield battlefield;

}
