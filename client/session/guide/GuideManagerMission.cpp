// How a mission leads the player by the hand.

#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/guide/GuideScene.h"
#include "client/session/guide/PanelGuide.h"
#include "client/session/guide/PanelGuideMessage.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/army.h"
#include "config/tables/mission.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "engine/Scene.h"

#include <algorithm>

namespace {

// Weapon types of the buildings where missions begin.
enum Building { Capital = 2005, Factory = 2007, Barracks = 2008, Airfield = 2009, Harbour = 2010 };

// The kinds of missions whose guides need more than their steps. Some things can be asked for in several ways.
enum MissionKind { Found = 1, Build = 2, Produce = 5, Study = 14 };
constexpr int32_t Searches[] = {3, 4, 7}, Formations[] = {6, 12, 13};

// The window's page with what the mission asks for comes after the step that opens the window.
void TurnTo(std::vector<GuideData>& steps, const char* window, const char* tab)
{
    steps.insert(steps.begin() + !steps.empty(), {.PanelName = window, .Url = tab});
}

void TurnToProduct(std::vector<GuideData>& steps, int32_t armyType)
{
    enum { Sea = 2, Air = 3 };
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(armyType);
    const int32_t service = type ? type->serviceType : 0;
    if (service == Sea) TurnTo(steps, "军备生产_主界面", "/n53_lzlc/n5_wa3v");
    if (service == Air) TurnTo(steps, "军备生产_主界面", "/n53_lzlc/n4_gzvr");
}

// The window opens on the first kind of techniques.
void TurnToTechnique(std::vector<GuideData>& steps, int32_t techId)
{
    static constexpr const char* Tabs[] = {"/n11_mmf7/n4_gzvr", "/n11_mmf7/n5_rhu1", "/n11_mmf7/n9_hki1",
                                           "/n11_mmf7/n10_hki1", "/n11_mmf7/n11_hki1"};
    const BattleTechTreesInfo* tech = Config<TBattleTechTreesInfo>().Get(techId);
    if (!tech) return;
    const int32_t tab = tech->type - 2;
    if (tab >= 0 && tab < std::ssize(Tabs)) TurnTo(steps, "战场科技_主界面", Tabs[tab]);
    const size_t choice = tech->type == 1 ? 1 : 2;
    if (choice < steps.size()) steps[choice].Url += "/@Index" + std::to_string(tech->branch - 1) + "/n91_rhu1";
}

int32_t FormsIn(int32_t weaponId)
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(weaponId);
    const auto& types = Config<TCombatArmyType>().armyTypeMap;
    const auto* type = weapon ? types.Get(weapon->armyType) : nullptr;
    constexpr int32_t Ships = 5, Aircraft = 6;
    if (type && type->armyGroup == Aircraft) return Airfield;
    return type && type->armyGroup == Ships ? Harbour : Barracks;
}

int32_t BuildingOf(const MissionguideConfig& mission)
{
    if (std::ranges::count(Formations, mission.type) > 0) return FormsIn(mission.value2);
    switch (mission.type) {
    case Found:
    case Study:
        return Capital;
    case Build:
        return mission.value2;
    case Produce:
        return Factory;
    default:
        return 0;
    }
}

// The first steps of some kinds point at what the mission names.
std::vector<GuideData> LoadMission(const MissionguideConfig& mission)
{
    std::vector<GuideData> steps = SkeinManager::LoadGuideData("guide_mission_" + std::to_string(mission.type));
    if (BuildingOf(mission) == 0) return steps;
    const int32_t values[] = {mission.value1, mission.value2, mission.value3};
    for (size_t i = 0; i < std::min(steps.size(), std::size(values)); i++)
        steps[i].CustomData = std::to_string(values[i]);
    if (mission.type == Produce) TurnToProduct(steps, mission.value2);
    if (mission.type == Study) TurnToTechnique(steps, mission.value2);
    return steps;
}

Shared<CityAttr> GetCapital()
{
    const Ref<PlayerManager> manager = PlayerManager::Instance();
    return manager ? manager->GetCapitalCityAttr() : Shared<CityAttr>();
}

void LookAt(const Vector2D& place)
{
    BattleScene::Current().SetViewParam({.target = place, .distance = GuideScene::Near});
    BattleScene::Current().RequestCameraViewSet();
}

}

void GuideManager::InitMissionGuide(int32_t missionGuideId)
{
    const MissionguideConfig* mission = Config<TMissionguideConfig>().Get(missionGuideId);
    if (!mission) return;
    _missionData = LoadMission(*mission);
    _guideStep = 0;
    _missionScene = Scene::Name();
    _findBuildingId = BuildingOf(*mission);
    _selected.reset();
    const Shared<CityAttr> capital = GetCapital();
    if (!capital) return;
    LookAt(capital->pos);
    // The hand's steps begin there. Over a goal elsewhere its panel would only be in the way.
    GuideScene::Current().Select(_missionData.empty() ? MapObjId() : capital->id);
    if (std::ranges::count(Searches, mission->type) > 0)
        SocketWorker::Instance()->SendProtocol<GetCircleMapObjectsReq>(
            {.center = capital->pos, .relationType = 1, .weaponType = mission->value2});
}

void GuideManager::OnGetCircleMapObjectsRep(const GetCircleMapObjectsRep::Data& reply)
{
    if (reply.code != 0 || reply.toList.empty()) return ErrCodeManager::ShowServerError(reply.code);
    const Shared<CityAttr> capital = GetCapital();
    if (!capital) return;
    const auto distance = [&](const auto& object) {
        return glm::distance(Vector2(object->pos.x, object->pos.y), Vector2(capital->pos.x, capital->pos.y));
    };
    LookAt((*std::ranges::min_element(reply.toList, {}, distance))->pos);
}

void GuideManager::Update()
{
    if (_guideStep < 0 || _guideStep >= static_cast<int32_t>(_missionData.size())) return;
    if (Scene::Name() != _missionScene) return LeaveMission();
    if (!KeepBuilding() || _messageIsOpen) return;
    const GuideData& step = _missionData[_guideStep];
    if (step.Url == "skip" && step.Messages.empty()) return void(_guideStep++); // points at nothing, tells nothing
    const Ref<ui::Container> panel = FindPanel(step.PanelName);
    const Ref<ui::Container> top = UIManager::Instance()->GetTopPanel();
    // A box that opens meanwhile comes first, as the offer to connect again.
    const bool isCovered = top && top != panel;
    if (isCovered && _panelGuide) _panelGuide->Owner().Destroy();
    // So does what the tutorial tells of a building that was selected for the first time.
    const bool isFree = !isCovered && !_panelGuide && !UIManager::Instance()->IsShowGuidePanel();
    if (panel && isFree) ShowMissionStep(panel);
}

void GuideManager::LeaveMission()
{
    _guideStep = -1;
    _findBuildingId = 0;
    if (_panelGuide) _panelGuide->Owner().Destroy();
}

// Selects the mission's building as soon as it is in view. When the player selects something else, the guide ends.
bool GuideManager::KeepBuilding()
{
    GuideScene& scene = GuideScene::Current();
    if (_findBuildingId != 0) {
        // The map has only just turned there, and may still know another of the player's cities.
        const Shared<CityAttr> capital = GetCapital();
        if (capital && !scene.PlaceOf(capital->id)) return false;
        _selected = scene.FindNearCapital(_findBuildingId);
        if (!_selected) return false;
        _findBuildingId = 0;
        scene.Select(*_selected);
    } else if (_selected && !scene.IsSelected(*_selected)) {
        LeaveMission();
    }
    return _guideStep >= 0;
}

Ref<ui::Container> GuideManager::FindPanel(const std::string& design)
{
    const Ref<ui::Container> main = MainPanel();
    if (main && main->GetResourceName() == design) return main;
    for (int i = 0; main && i < main->CountChildren(); i++)
        if (const auto part = main->GetChild(i).As<ui::Container>(); part && part->GetResourceName() == design)
            return part;
    return UIManager::Instance()->FindPopMenu(design);
}

Ref<ui::Node> GuideManager::FindTarget(const Ref<ui::Container>& panel, const GuideData& step)
{
    Ref<ui::Node> target = SkeinManager::FindNodeById(panel, step.Url);
    const bool isInList = bool(target.As<ui::List>());
    if (isInList) target = GuidePointer::FindItem(target, step.CustomData);
    const Ref<ui::Container> within = target.As<ui::Container>();
    if (!within || step.ChildUrl.empty()) return target;
    const Ref<ui::Node> child = SkeinManager::FindNodeById(within, step.ChildUrl);
    return child || !isInList ? child : target;
}

// What is not there yet is looked for again with the next frame.
void GuideManager::ShowMissionStep(const Ref<ui::Container>& panel)
{
    GuideData& step = _missionData[_guideStep];
    if (!step.Messages.empty()) return ShowMessages(step);
    const Ref<ui::Node> target = FindTarget(panel, step);
    if (target && target->IsShown() && target->IsTouchable() && !target->IsGrey()) PointAt(target);
}

void GuideManager::ShowMessages(const GuideData& step)
{
    const Ref<PanelGuideMessage> messages = UIManager::Instance()->AddPopupPanel<PanelGuideMessage>();
    if (!messages) return;
    _messageIsOpen = true;
    const int32_t shown = _guideStep;
    messages->SetData(step.Messages, _guideStep, [self = Ref<GuideManager>(this), shown] {
        if (!self) return;
        self->_messageIsOpen = false;
        if (shown == self->_guideStep) self->_missionData[shown].Messages.clear();
    });
}

void GuideManager::PointAt(Ref<ui::Node> target)
{
    _panelGuide = SkeinManager::OpenPanelByScriptName<PanelGuide>(ui::Depth::Tutorial);
    if (!_panelGuide) return;
    _panelGuide->SetData(target, [this] {
        _panelGuide->Owner().DestroyNow(); // the tap may begin a step of the tutorial, which has the screen then
        _panelGuide = {};
        _guideStep++;
    });
}
