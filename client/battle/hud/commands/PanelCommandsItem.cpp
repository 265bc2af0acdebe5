/*
 * Draws one command button and runs its command on a tap. SetData stores the command and
 * UpdateView redraws the whole button from it, while events about engineers and object info
 * refresh single parts. DrawBuildQueue and OnMapObjInfo check _data, as their events can come
 * before SetData has given the button a command. The cooldown is kept as the moment when it ends,
 * so Update only has to compare that with the clock.
 */
#include "client/battle/hud/commands/PanelCommandsItem.h"

#include "client/battle/construction/EngineersQueue.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/ArmyType.h"
#include "client/battle/objects/MapObjInfo.h"
#include "client/battle/objects/behaviours/BhBuildingMarks.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/battlefield/BattleSkills.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/player/PanelBattleSettingManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/settings.h"
#include "config/tables/skill.h"
#include "engine/Clock.h"
#include "protocol/messages/common/kinds.h"
#include "toolkit/widgets/Label.h"

#include <algorithm>
#include <optional>

PANEL(PanelCommandsItem, nodes(Mask, Time, TroopsNumber, BuildingQueue),
      controllers(IsCooldown, IsGrayed, isBuildQueue, autoRepairIcon_show, troopsNumber_show, newIcon_show));

// In seconds. A rest this short or shorter counts as none: 0.4 s left makes the button ready at
// once.
static constexpr double ShortestCooldown = 0.5;

void PanelCommandsItem::OnCreate()
{
    EngineersQueue::Instance()->OnChange.Add(this, &PanelCommandsItem::DrawBuildQueue);
    MapObjInfo::Instance()->OnInfo.Add(this, &PanelCommandsItem::OnMapObjInfo);
    PanelBattleSettingManager::Instance()->BattleSettingChangedEvent.Add(this, &PanelCommandsItem::TryUpdateView);
}

void PanelCommandsItem::Start()
{
    Panel->onClick.Add(this, &PanelCommandsItem::OnCmdClick);
    SetStart();
}

void PanelCommandsItem::SetData(const CommandType& data, bool isGray, bool canShowNumber, std::function<void()> select)
{
    // Only the address is kept, so the command must outlive its use by this button.
    _data = &data;
    _isGray = isGray;
    _canShowNumber = canShowNumber;
    _select = std::move(select);
    SkeinPanel::SetData();
}

void PanelCommandsItem::UpdateView()
{
    const Ref<ui::Label> button = Panel.As<ui::Label>();
    button->SetText(Localization::Get(_data->name()));
    button->SetIcon(SkeinManager::GetLocalUrl(SkeinManager::Icons, _data->icon()));
    SetPage("IsGrayed", _isGray);
    SetPage("autoRepairIcon_show", IsRepairedByItself());
    DrawBuildQueue();
    DrawNumber();
    DrawCooldown();
}

void PanelCommandsItem::OnCmdClick(ui::Event&)
{
    // A cooling button ignores the tap without a message, even if it is gray as well.
    if (!Clock::HasCome(_readyAt)) return;
    // PanelCommands grays a queueable command only when the last order ends the queue, so that
    // case gets the message about adding more.
    if (_isGray)
        return UIManager::Instance()->ShowErrorMessage(Localization::Get(CommandId::IsQueueable(_data->id)
                                                                             ? "PanelExecuteQueue_CannotAddMore"
                                                                             : "PanelExecuteQueue_NotAvailableOrder"));
    // Must come before InvokeCmd, as the command is for what is selected by then.
    if (_select) _select();
    GuideManager::Instance()->CheckCommandGuide(_data->id);
    CommandManager::Instance()->InvokeCmd(_data->id);
}

void PanelCommandsItem::DrawBuildQueue()
{
    const bool shown = _data && _data->id == CommandId::FacilityBuildQueue && EngineersQueue::AreSelected();
    SetPage("isBuildQueue", shown);
    if (!shown) return;
    const FacilityBuildQueue* queue = EngineersQueue::Instance()->OfSelected();
    // A missing queue counts as 0 of the limit.
    BuildingQueue->Fill({queue ? queue->queueItem.size() : 0, EngineersQueue::Limit()});
}

void PanelCommandsItem::OnMapObjInfo(const MapObjId& id, const Shared<LCMapObjInfoRes::Data>& info)
{
    // Each button hears of any object's info, so the id is kept for DrawNumber to compare with the
    // active selection.
    _described = id;
    _lcMapObjInfoRes = info;
    if (_data) DrawNumber();
}

// The player has chosen that buildings don't wait for the command. Facilities do, and so does what an alliance owns.
bool PanelCommandsItem::IsRepairedByItself() const
{
    if (_data->id != CommandId::Repair && _data->id != CommandId::RepairAll) return false;
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    return active && !active->_id.isGang() && !ActorKind::IsFacilitiyBuildingTp(active->_armyType) &&
           PanelBattleSettingManager::Instance()->GetSettingValueById(EBattleSettingType::AutoRepair) == 1;
}

// How much a building has in production by that command; none when there is nothing to tell. The server gives two
// numbers; what they count depends on its kind.
static std::optional<int32_t> NumberOf(int32_t command, int32_t armyType, const LCMapObjInfoRes::Data& info)
{
    const int32_t first = info.buildingCmdNumFirst, second = info.buildingCmdNumSecond;
    const auto told = [](bool isTold, int32_t number) { return isTold ? std::optional(number) : std::nullopt; };
    // For example, a base with first = 2 and second = 0 gets 2 on TroopsInHouse and nothing on
    // FormTroop, which reads the second number.
    if (first <= 0 && second <= 0) return {};
    switch (command) {
    case CommandId::TroopsInHouse: // all bases, and carriers
        return told((ArmyType::IsBase(armyType) || armyType == ArmyType::Carrier) && first > 0, first);
    case CommandId::FormTroop:
        // A range check: it needs LandBase to AirBase to be neighbouring values of ArmyType, with
        // no other kind between them.
        return told(armyType >= ArmyType::LandBase && armyType <= ArmyType::AirBase && second > 0, second);
    case CommandId::Manufacture:
        return told(armyType == ArmyType::Factory || armyType == ArmyType::GangFactory, first);
    case CommandId::MakeSupply:
        return told(armyType == ArmyType::SupplyFactory, first);
    case CommandId::Construct:
        return told(ActorKind::IsCenterBuildingTp(armyType), first);
    default:
        return {};
    }
}

void PanelCommandsItem::DrawNumber()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    // Info of an object selected earlier is not shown: its id must be that of the active
    // selection. Until the right reply comes, the number and the mark for new offers stay hidden.
    const bool isKnown = _canShowNumber && _lcMapObjInfoRes && active && active->_id == _described;
    const auto number = isKnown ? NumberOf(_data->id, active->_armyType, *_lcMapObjInfoRes) : std::nullopt;
    SetPage("troopsNumber_show", number.has_value());
    TroopsNumber->SetText(std::to_string(number.value_or(0)));
    Panel->GetController("newIcon_show")
        ->SetSelectedIndex(isKnown && _data->id == CommandId::Trade && BhBuildingMarks::HasNewOffers(active->_id));
}

void PanelCommandsItem::DrawCooldown()
{
    const BattleSkills::Cooldown cooldown =
        BattleSkills::Instance()->GetArmySkillRefreshLeftTime(Selector::Instance()->Selections(), _data->id);
    // The times come in milliseconds. With left = 12000 and full = 30000 the button is ready 12 s
    // from now and the mask starts at 12 / 30 = 0.4.
    const double left = static_cast<double>(cooldown.left) / 1000;
    _fullCooldown = static_cast<double>(cooldown.full) / 1000;
    _readyAt = Clock::Now() + (left > ShortestCooldown ? left : 0);
    Update();
}

void PanelCommandsItem::Update()
{
    const double left = _readyAt - Clock::Now();
    SetPage("IsCooldown", left > 0);
    if (left <= 0) return;
    // Rounded up, so that 0.2 s left still counts as 1 and a running cooldown does not read as 0.
    Time->SetText(UtilityTools::TimeParseToHmOrMs(static_cast<int64_t>(std::ceil(left))));
    Mask->SetFill(left / _fullCooldown);
}
