#pragma once

#include "client/core/Manager.h"
#include "client/events/DeadlineActiveInfo.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login_sign.h"

enum class DeadlineMissionMsgType {
    GetInfos, // another list: whoever keeps an activity gets it again
    GetSevenDayInfos,
    UpdateInfo, // an activity has changed
    UpdateSevenDayInfo,
    UpdateRed, // there is something to claim, or no longer
    UpdateSevenIcon,
    UpdateSevenDayRed
};

// The activities of the role that last for a time, as the lobby lists them. Windows ask it what to show and claim
// rewards through it:
//
//     DeadlineMissionManager::AddUpdateFunc(this, &PanelGrowth::OnActivities);
//     DeadlineMissionManager::Instance()->GetActiveInfoById(id);
class DeadlineMissionManager : public Component {
public:
    static Ref<DeadlineMissionManager> Instance();

    // With the id of the activity that has changed, 0 for any. A listener ends with its owner.
    template <class Owner, class Base>
    static void AddUpdateFunc(Owner* owner, void (Base::*method)(DeadlineMissionMsgType, int32_t))
    {
        _updateFunc.Add(owner, method);
    }
    template <class Owner, class Base>
    static void RemoveUpdateFunc(Owner* owner, void (Base::*method)(DeadlineMissionMsgType, int32_t))
    {
        _updateFunc.Remove(owner, method);
    }

    // Takes the place of the whole list.
    void OnLobbyRoleActivityListRep(const LobbyRoleActivityListRep::Data& reply);
    // Only that of the season's activities: the lobby may tell of them alone.
    void OnSeasonActivities(const LobbyRoleActivityListRep::Data& reply);
    // Those that show now.
    std::vector<Shared<DeadlineActiveInfo>> GetActiveMissions() const;
    Shared<DeadlineActiveInfo> GetActiveInfoById(int32_t id) const;
    // The activity whose page of tasks was opened last. That page writes it.
    static inline int32_t CurActivityId = 0;

    // Whether there is something to claim. It is blue when that takes a purchase first.
    bool GetActiveCanGetById(int32_t id, bool& isBlue) const;
    // The lobby's last poll says so.
    bool GetActiveRedById(int32_t id) const;
    // Of any activity, but for those of the season; and of these alone.
    bool FreshAndGetActiveCanGet();
    bool FreshAndGetActiveCanGetSeason();
    bool CanGetSeasonReward() const { return _lobbyActiveCanGetRewardSeason; }
    // The player wants to be told; else nothing of the activity counts as claimable.
    static bool IsReminderOn(int32_t activityId);
    static void SetReminder(int32_t activityId, bool isOn);

    // Claims a task so many times, or each task of a list. The rewards show by themselves.
    void sendGetLobbyRoleActivityGetReward(int32_t activtyId, int32_t taskId, int32_t rewardCount,
                                           std::vector<int32_t> taskIdList = {});
    // The events' window asks for its page anew, after something in it has changed.
    void SendLobbyActivityPageInfoReq();
    // The next sign-in is the one that the events' window has asked for: nothing has changed.
    bool FirstOpenDailyCheckIn = true;

protected:
    void OnCreate() override;

private:
    void Take(const LobbyRoleActivityListRep::Data& reply);
    void OnClaimed(const LobbyRoleActivityRewardRep::Data& claimed);
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnLobbyDailySignRes(const LobbyDailySignRes::Data& reply);
    bool Refresh(bool& flag, bool isSeason);
    void RefreshSoon();

    static inline Signal<DeadlineMissionMsgType, int32_t> _updateFunc;
    std::vector<Shared<DeadlineActiveInfo>> _activeMissions;
    std::vector<int32_t> _activityRedPointIdList;
    bool _lobbyActiveCanGetReward = false;
    bool _lobbyActiveCanGetRewardSeason = false;
    bool _isGetRewardRefresh = false;
};
