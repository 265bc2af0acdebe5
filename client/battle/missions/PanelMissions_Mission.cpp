/*
 * Shows one mission with its progress and rewards, and offers up to two ways on: the main button
 * claims or starts a guide, the look button leads to a place or a window. SetData must come first,
 * since the view and both clicks read the mission it stores. CanShowTipGuide decides both the
 * button's text and what its click does, and WayTo decides both whether there is something to look
 * at and where it leads, so what is shown and what happens agree.
 */
#include "client/battle/missions/PanelMissions_Mission.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/missions/CachedMissionData.h"
#include "client/battle/missions/PanelBattleMissions.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/profile/CharacterInfoManger.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/mission.h"

PANEL(PanelMissions_Mission, nodes(Iconloader, DescLabel, RewardList, ReceiveBtn), clicks(OnReceiveClick, OnLookClick),
      controllers(Contro_IsNew, Contro_IsCompleted, reached, look));

void PanelMissions_Mission::SetData(const ExtMission& mission, std::function<void()> claim)
{
    _extMission = mission;
    _receiveClickCallback = std::move(claim);
    SkeinPanel::SetData();
}

// Three things must hold together: the mission is Unfinished, the current battlefield has its
// guides switched on, and the mission's useMguideId has a row in the guide table. Outside a
// battlefield there is no row to ask, so the answer is no.
bool PanelMissions_Mission::CanShowTipGuide(const ExtMission& mission)
{
    const auto* battlefield = CurrentBattle::Row();
    return mission.State == MissionState::Unfinished && battlefield && battlefield->missionguideisOpen == 1 &&
           Config<TMissionguideConfig>().Get(mission.Proto->useMguideId);
}

void PanelMissions_Mission::UpdateView()
{
    const Mission& row = *_extMission->Proto;
    const ExtMissionTarget& target = _extMission->Targets[0];
    // The target's text goes in brackets after the name, and a target that tests false leaves the
    // name alone. Only the first target of a mission is shown.
    DescLabel->SetText(target ? row.name() + " (" + target.GetTargetText() + ")" : row.name());
    SetPage("reached", target && target.IsReached());
    Iconloader->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, row.icon()));
    // The reward items come from a pool and are added one by one below, so the old ones go back
    // first. Otherwise each update would add the rewards again.
    RewardList->ReturnItems();
    for (const auto& [id, count] : row.Rewards())
        SkeinManager::GListAddItemFromPool<PanelPartGoods>(RewardList)->SetData(id, count);
    RefreshState();
    SetPage("Contro_IsNew", CachedMissionData::Instance().CheckIsNewInBattle(row.id));
}

void PanelMissions_Mission::RefreshState()
{
    const bool isGuided = CanShowTipGuide(*_extMission);
    SetPage("Contro_IsCompleted", _extMission->State == MissionState::Completed);
    // WayTo is called here just to learn whether it returns something to run; nothing opens or
    // moves yet.
    SetPage("look", bool(WayTo(*_extMission)));
    ReceiveBtn->SetText(Localization::Get(isGuided ? "MISSION_OP_PROMPT" : "MISSION_OP_GET_REWARDS"));
    // A guided mission is Unfinished, yet its button must work, because the click then starts the
    // guide. Without a guide only a Finished mission can be clicked.
    ReceiveBtn->SetEnabled(isGuided || _extMission->State == MissionState::Finished);
}

void PanelMissions_Mission::OnReceiveClick(ui::Event&)
{
    // Without a guide the click belongs to the owner of the list, which passed the callback to
    // SetData.
    if (!CanShowTipGuide(*_extMission)) return _receiveClickCallback();
    GuideManager::Instance()->InitMissionGuide(_extMission->Proto->useMguideId);
    UIManager::Instance()->RemovePopupPanel<PanelBattleMissions>();
}

std::function<void()> PanelMissions_Mission::WayTo(const ExtMission& mission)
{
    using T = MissionTargetType;
    const auto manager = UIManager::Instance();
    // A mission with needGuide set to 1 leads to its place on the map whatever its target's type
    // is, and nowhere if the target has no place. The types below count only for the others.
    if (mission.Proto->needGuide == 1) {
        const ParamBean* place = mission.Targets[0].GetPlace();
        if (!place) return {};
        // The point's second coordinate becomes z, as the map lies flat with y at 0.
        return [point = place->point] { TerrainCamera::Instance()->LookAtLogicPos({point.x, 0, point.y}); };
    }
    switch (mission.Targets[0].Type) {
    case T::RoleLevel:
    case T::RoleExp:
    case T::ChangeName:
        return [] { CharacterInfoManger::RequestCharacterInfo(Session::RoleId()); };
    case T::JoinGang:
        if (GameUtils::HaveGang()) return {};
        return [manager] { manager->OpenPanel("PanelJoinGangDialog"); };
    case T::ReceiveGangGift:
        return [manager] {
            constexpr int32_t NoGang = 111, Mails = 0;
            if (!GameUtils::HaveGang()) return ErrCodeManager::ShowServerError(NoGang);
            manager->OpenPanel("PanelMessagesMain", Mails);
        };
    case T::UseSpecifiedGoods:
        return [manager] { manager->OpenPanel("PanelBagMain"); };
    default:
        return {};
    }
}

void PanelMissions_Mission::OnLookClick(ui::Event&)
{
    // The way is worked out from _extMission before the window is removed. What WayTo returns
    // holds copies and not this row, so it can still run afterwards.
    const auto go = WayTo(*_extMission);
    UIManager::Instance()->RemovePopupPanel<PanelBattleMissions>();
    if (go) go();
}
