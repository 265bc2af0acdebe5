#include "client/battle/commands/BuildingOrder.h"

#include "client/battle/objects/ActorManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/ui/AudioManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/army.h"
#include "toolkit/design/Format.h"

bool BuildingOrder::IsFacility(const PickInfo& pick)
{
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(pick._armyType);
    return type && type->group == GameUtils::BattleFacilityGroupID;
}

bool BuildingOrder::IsQuietRuin(const PickInfo& pick)
{
    if (!IsOneOf(pick, {MapObjState::RUIN})) return false;
    if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id))
        return actor->Attr().objAttr.curState.processes.empty();
    return !IsOneOf(pick, {MapObjState::Pacifying});
}

void BuildingOrder::Ask(const std::string& title, const std::string& question, const std::string& name,
                        std::function<void()> then)
{
    UIManager::Instance()->ShowMessageBox(Localization::Get(title), ui::Format(Localization::Get(question), {name}),
                                          Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
                                          [then = std::move(then)](int32_t button) {
                                              if (button == 0) then();
                                          });
}

void BuildingOrder::PlaySound(const char* clip)
{
    AudioManager::Instance()->PlayEffect(clip);
}
