/*
 * Adds to the selection panel what the detailed answer about a map object tells: the connection
 * icon, the buff list and how long supplies last. DrawDetails runs from OnMapObjInfo, once the
 * answer is known to be about the selected object. Its supply times replace those that DrawTroop
 * took from the short answer.
 */
#include "client/battle/detail/ObjectLook.h"
#include "client/battle/detail/PanelBuffItem.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/select/PickInfo.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/ui/panels/SkeinTools.h"

// What the detailed answer adds to the page of a troop or a building.

void PanelSelectInfoMain::DrawDetails(const PickInfo& selected, const LCMapObjInfoRes::Data& info)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(selected._id);
    DrawConnection(selected, actor);
    const std::vector<BuffInfoItem> buffs = ObjectLook::BuffsOf(info, actor);
    SetPage("Buff_IsShow", !buffs.empty());
    SkeinTools::SetGListData<PanelBuffItem>(
        BuildBuffList, buffs, [](auto& item, const BuffInfoItem& buff, int32_t) { item.SetData(buff, false); });
    // An answer without armed forces leaves the supply labels as they are.
    if (info.armedForces.empty()) return;
    const PArmedForcesInfo& troop = *info.armedForces.front();
    // A normal cost of 0 means the troop uses none of it, so there is no time to show and
    // DrawSupply writes "--".
    const auto hours = [](int32_t use, float time) { return use != 0 ? std::optional<double>(time) : std::nullopt; };
    DrawSupply(TroopSupply, "foodState", hours(troop.normalCostFood, troop.foodTime));
    DrawSupply(TroopBullet, "bulletState", hours(troop.normalCostBullet, troop.bulletTime));
    DrawSupply(TroopOil, "oilState", hours(troop.normalCostOil, troop.fuelTime));
}

// On some battlefields one may attack only what lies next to the own land.
void PanelSelectInfoMain::DrawConnection(const PickInfo& selected, const Ref<Actor>& actor)
{
    // The order gives the page numbers. Hidden has to stay 0, because OnSelChange clears the icon
    // with page 0.
    enum { Hidden, Connected, Apart };
    // The actor is tested first because the later conditions call it; without one the icon stays
    // hidden.
    const bool isShown = actor && GameUtils::IsShowConnectSnapshot() && ActorKind::IsBuildingTp(selected._armyType) &&
                         !actor->IsMy() && !actor->IsMyGangMember() && actor->GetDiplomacy() != DiplomacyType::Friend;
    const bool canAttack = isShown && ActorManager::Instance()->CanBeAttacked(
                                          selected._id, ActorKind::IsCenterBuildingTp(selected._armyType));
    SetPage("ConnectionIcon_state", !isShown ? Hidden : canAttack ? Connected : Apart);
}
