/*
 * Finds an army to work on a facility and sends it the order. The type given to SetData decides
 * whether the remaining work is asked for and which request goes out in the end. Armies are
 * filtered by what their weapon may build and sorted by weighted distance. The time shown needs
 * both a chosen army and the server's figure; these may come in either order, and the later one
 * refreshes it.
 */
#include "client/battle/construction/EngineersPicker.h"

#include "client/battle/select/SelectHandler.h"
#include "client/core/ConfigSets.h"
#include "client/ui/Utility.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/facilities.h"

#include <algorithm>

using enum FacilityBuildChooseType;

void EngineersPicker::SetData(const PickInfo& facility, FacilityBuildChooseType type)
{
    // Set before the target, so that whatever SetTarget starts already finds the new type.
    _type = type;
    SetTarget(facility);
}

bool EngineersPicker::IsUpgrade() const
{
    return _type == e_upgrade || _type == e_continueUpgrade;
}

void EngineersPicker::SendProtocol()
{
    ArmyPicker::SendProtocol();
    // For the other types _remainTimes stays empty, and GetCommondTime then formats 0.
    if (!IsUpgrade() && _type != e_continueConstruct) return;
    const auto take = [this](const auto& reply) {
        _remainTimes = reply.remainTimes;
        // The time depends on the chosen army's level, so before a choice there is nothing to
        // refresh; OnChosen does it later.
        if (Chosen()) RefreshTips();
    };
    AskQuietly<FacilityRemainTimesReq, FacilityRemainingTimesRes>(this, {.buildId = Target()._id}, take);
}

bool EngineersPicker::CanGo(const GroupArmy&, const CombatWeaponInfo& weapon) const
{
    // Entries are compared as whole numbers: "7;12" allows the types 7 and 12, but not 1.
    return std::ranges::count(config::ReadInts(weapon.mayBuild(), ';'), Target()._weaponType) > 0;
}

static float WeightOf(const GroupArmy& army)
{
    const int32_t state = army.workState;
    // The range tests need the states from ToCreate to ToRepair, and those from Creating to
    // Repairing, to stay next to each other in value.
    if (state >= FacilityWorkState::ToCreate && state <= FacilityWorkState::ToRepair) return 0.5f;
    return state >= FacilityWorkState::Creating && state <= FacilityWorkState::Repairing ? 1.5f : 1;
}

void EngineersPicker::Sort(std::vector<Army>& armies) const
{
    std::ranges::sort(armies, {}, [this](const Army& army) {
        // A smaller product comes first. At distance 100 a weight of 0.5 counts as 50 and beats a
        // weight of 1 at distance 60; a weight of 1.5 at distance 50 counts as 75 and falls behind
        // both. Equal products are settled by the instance id, so the list keeps a steady order.
        return std::pair(WeightOf(*army) * DistanceTo(*army), army->id.instance);
    });
}

ArmyPicker::Refusal EngineersPicker::NobodyCan() const
{
    return {"PanelContinueConstruct_MsgBox_Title", "PanelContinueConstruct_MsgBox_Msg",
            "PanelContinueConstruct_MsgBox_Btn1"};
}

ArmyPicker::Refusal EngineersPicker::AllAreAboard() const
{
    return {"PanelContinueConstruct_MsgBox3_Title", "PanelContinueConstruct_MsgBox4_Msg", "MsgBox_OK"};
}

std::string EngineersPicker::GetCommondTime() const
{
    if (!_remainTimes) return Utility::SecondsToTimeLeftString(0);
    const double factor = Config<TClientConfig>().Float("eFacilityLevelUpTimeFactor", 0.5f);
    // Needs a chosen army. With 600 remaining and a factor of 0.5, level 2 takes 600 / (0.5 * 2) =
    // 600 seconds and level 3 takes 400.
    const double seconds = static_cast<double>(*_remainTimes) / (factor * Chosen()->level);
    // Anything above zero is shown as at least one second, so 0.4 becomes 1, while zero and less
    // pass unchanged.
    return Utility::SecondsToTimeLeftString(seconds > 0 ? std::max(seconds, 1.) : seconds);
}

void EngineersPicker::SendCommond(bool isTop)
{
    const Ref<SocketWorker> server = SocketWorker::Instance();
    const MapObjId &army = Chosen()->id, &facility = Target()._id;
    // The three conditions exclude each other, so at most one request goes out. With e_none or
    // e_construct none does, and only the flag target is cleared.
    if (_type == e_continueConstruct)
        server->SendProtocol<CreateCommonBuildingReq>({.type = Target()._weaponType,
                                                       .pos = Target().LogicPos2D(),
                                                       .armyId = army,
                                                       .facilityId = facility,
                                                       .priority = isTop});
    // Starting an upgrade and continuing one send the same request.
    if (IsUpgrade()) server->SendProtocol<UpgradeFacilityReq>({.armyId = army, .buildId = facility, .priority = isTop});
    if (_type == e_repair)
        server->SendProtocol<StartRepairReq>({.targetId = facility, .armyId = army, .priority = isTop});
    SelectHandler::Instance()->ClearFlagTarget();
}
