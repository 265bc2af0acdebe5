#include "client/battle/hud/commands/PanelCommandsItem.h"

#include "client/battle/commands/QueuedOrder.h"
#include "client/battle/hud/commands/EngineersQueue.h"
#include "client/battle/hud/selection/MapObjInfo.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/UtilityTools.h"
#include "client/session/Game.h"
#include "client/session/guide/GuideManager.h"
#include "client/ui/SkeinManager.h"
#include "client/ui/UIManager.h"
#include "config/tables/settings.h"
#include "config/tables/skill.h"
#include "engine/Clock.h"
#include "toolkit/Label.h"

#include <algorithm>

PANEL(PanelCommandsItem, nodes(Mask, Time, TroopsNumber, BuildingQueue),
      controllers(IsCooldown, IsGrayed, isBuildQueue, troopsNumber_show));

static constexpr double ShortestCooldown = 0.5;

enum CommandId { Manufacture = 4, Construct = 55, Factory = 60, Reinforce = 61, MakeSupply = 64, FacilityQueue = 117 };

void PanelCommandsItem::OnCreate()
{
    EngineersQueue::Instance()->OnChange.Add(this, &PanelCommandsItem::DrawBuildQueue);
    MapObjInfo::Instance()->OnInfo.Add(this, &PanelCommandsItem::OnMapObjInfo);
}

void PanelCommandsItem::Start()
{
    Panel->onClick.Add(this, &PanelCommandsItem::OnCmdClick);
    SetStart();
}

void PanelCommandsItem::SetData(const CommandType& data, bool isGray, bool canShowNumber)
{
    _data = &data;
    _isGray = isGray;
    _canShowNumber = canShowNumber;
    SkeinPanel::SetData();
}

void PanelCommandsItem::UpdateView()
{
    const Ref<ui::Label> button = Panel.As<ui::Label>();
    button->SetText(Localization::Get(_data->name()));
    button->SetIcon(SkeinManager::GetLocalUrl(SkeinManager::Icons, _data->icon()));
    Panel->GetController("IsGrayed")->SetSelectedIndex(_isGray);
    DrawBuildQueue();
    DrawNumber();
    DrawCooldown();
}

void PanelCommandsItem::OnCmdClick(ui::Event&)
{
    if (countdown.IsRunning()) return;
    if (_isGray)
        return UIManager::Instance()->ShowErrorMessage(Localization::Get(
            IsQueueable(_data->id) ? "PanelExecuteQueue_CannotAddMore" : "PanelExecuteQueue_NotAvailableOrder"));
    GuideManager::Instance()->CheckCommandGuide(_data->id);
    CommandManager::Instance()->InvokeCmd(_data->id);
}

void PanelCommandsItem::DrawBuildQueue()
{
    const bool shown = _data && _data->id == FacilityQueue && EngineersQueue::AreSelected();
    Panel->GetController("isBuildQueue")->SetSelectedIndex(shown);
    if (!shown) return;
    const FacilityBuildQueue* queue = EngineersQueue::Instance()->Get();
    const int32_t limit = ResourceLoader::GetConfig<TClientConfig>().Int("eEngineeringVehicleBuildQueueLimit", 0);
    BuildingQueue->Fill({queue ? queue->queueItem.size() : 0, limit});
}

void PanelCommandsItem::OnMapObjInfo(const MapObjId& id, const Shared<LCMapObjInfoRes::Data>& info)
{
    described = id;
    _lcMapObjInfoRes = info;
    if (_data) DrawNumber();
}

// How much a building has in production by that command. It tells two numbers; what they count depends on its kind.
static int32_t NumberOf(int32_t command, int32_t armyType, const LCMapObjInfoRes::Data& info)
{
    const auto isOneOf = [armyType](std::initializer_list<int32_t> types) {
        return std::ranges::count(types, armyType);
    };
    switch (command) {
    case Manufacture: // all bases, and carriers
        return isOneOf({201, 403, 404, 405, 410, 411}) ? info.buildingCmdNumFirst : 0;
    case Reinforce:
        return isOneOf({403, 404, 405}) ? info.buildingCmdNumSecond : 0;
    case Factory:
        return isOneOf({402, 409}) ? info.buildingCmdNumFirst : 0;
    case MakeSupply:
        return armyType == 406 ? info.buildingCmdNumFirst : 0;
    case Construct:
        return ActorKind::IsCenterBuildingTp(armyType) ? info.buildingCmdNumFirst : 0;
    default:
        return 0;
    }
}

void PanelCommandsItem::DrawNumber()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const bool isKnown = _canShowNumber && _lcMapObjInfoRes && active && active->_id == described;
    const int32_t number = isKnown ? NumberOf(_data->id, active->_armyType, *_lcMapObjInfoRes) : 0;
    Panel->GetController("troopsNumber_show")->SetSelectedIndex(number > 0);
    TroopsNumber->SetText(std::to_string(number));
}

void PanelCommandsItem::DrawCooldown()
{
    const Game::Cooldown cooldown =
        Game::Instance()->GetArmySkillRefreshLeftTime(Selector::Instance()->Selections(), _data->id);
    const double left = static_cast<double>(cooldown.left) / 1000;
    countdown.Stop();
    Panel->GetController("IsCooldown")->SetSelectedIndex(left > ShortestCooldown);
    if (left > ShortestCooldown)
        countdown = StartRoutine(CountDown(Clock::Now() + left, static_cast<double>(cooldown.full) / 1000));
}

Routine PanelCommandsItem::CountDown(double end, double full)
{
    while (!Clock::HasCome(end)) {
        const double left = end - Clock::Now();
        Time->SetText(UtilityTools::TimeParseToHmOrMs(static_cast<int64_t>(std::ceil(left))));
        Mask->SetFill(left / full);
        co_await Seconds(0.1);
    }
    Panel->GetController("IsCooldown")->SetSelectedIndex(0);
}
