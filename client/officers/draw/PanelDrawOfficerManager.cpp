#include "client/officers/draw/PanelDrawOfficerManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/officers/draw/PanelDrawOfficerRewardResult.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"

#include <algorithm>

Ref<PanelDrawOfficerManager> PanelDrawOfficerManager::Instance()
{
    static Ref<PanelDrawOfficerManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void PanelDrawOfficerManager::OnDispose()
{
    _data.reset();
}

int32_t PanelDrawOfficerManager::CountOf(int32_t goodsId) const
{
    const int32_t* held = _data ? _data->consumeItemMap.Get(goodsId) : nullptr;
    return held ? *held : 0;
}

void PanelDrawOfficerManager::OnLobbyOpenDrawOfficerReq(SkeinPanel& page, int32_t activityId, Asking how)
{
    const auto take = [self = Ref(this)](const auto& reply) {
        if (!self) return;
        self->_data = reply;
        self->OnRefreshDrawOfficerDataEvent.Raise();
    };
    AskToShow<LobbyOpenDrawOfficerReq, LobbyOpenDrawOfficerRep>(&page, {.activityId = activityId}, take, {}, how);
}

void PanelDrawOfficerManager::OnLobbyDoDrawOfficerReq(int32_t activityId, int32_t drawType,
                                                      std::function<void(int32_t)> onAginCallback)
{
    Ask<LobbyDoDrawOfficerReq, LobbyDoDrawOfficerRep>(
        this, {.activityId = activityId, .drawType = drawType},
        [this, again = std::move(onAginCallback)](const auto& reply) { OnDrawn(reply, again); },
        [this, activityId, drawType](int32_t refusal) {
            if (refusal != 0 || drawType != One || !_data || _data->activityId != activityId) return;
            _data->isFreeDarw = 1; // perhaps: until the lobby tells, the next one may cost a letter
            OnRefreshDrawOfficerDataEvent.Raise();
        });
}

// What was drawn belongs to the player, also when he has left the window meanwhile.
void PanelDrawOfficerManager::OnDrawn(const LobbyDoDrawOfficerRep::Data& reply,
                                      const std::function<void(int32_t)>& again)
{
    if (_data && _data->activityId == reply.activityId) {
        _data->curDrawCount = reply.curDrawCount;
        _data->isFreeDarw = reply.isFreeDarw;
        for (const auto& [goods, count] : reply.consumeItemMap)
            _data->consumeItemMap[goods] = count;
    }
    const ActivityInfo* activity = Config<TActivityInfo>().Get(reply.activityId);
    const auto* draw = activity ? Config<TActivityDrawOfficer>().Get(activity->jumpId) : nullptr;
    if (draw) {
        const int32_t cost = _data ? draw->costGoodsId : 0; // without the page nobody goes on
        UIManager::Instance()->AddPopupPanel<PanelDrawOfficerRewardResult>()->SetData(
            reply.drawRewardList, PanelDrawOfficerRewardResult::DrawOfficer, cost, CountOf(cost), again,
            reply.drawType);
    }
    OnRefreshDrawOfficerDataEvent.Raise();
}

void PanelDrawOfficerManager::OnLobbyDrawOfficerReceiveReq(int32_t activityId)
{
    Ask<LobbyDrawOfficerReceiveReq, LobbyDrawOfficerReceiveRep>(this, {.activityId = activityId},
                                                                &PanelDrawOfficerManager::OnReceived);
}

// An officer whom the player knows turns into files of another, and only the result of a draw says so.
static void ShowPrize(const PanelDrawOfficerRewardResult::Rewards& rewards)
{
    if (std::ranges::any_of(rewards, [](const auto& reward) { return reward->isExchange; }))
        return UIManager::Instance()->AddPopupPanel<PanelDrawOfficerRewardResult>()->SetData(
            rewards, PanelDrawOfficerRewardResult::Spin, 0, 0, {}, 1);
    std::vector<ShowInfo> received;
    for (const Shared<DrawRewardBean>& reward : rewards)
        received.push_back({.id = reward->goodsId, .num = reward->goodsNum});
    UIManager::Instance()->ShowGoodsResultShowDialog(std::move(received));
}

void PanelDrawOfficerManager::OnReceived(const LobbyDrawOfficerReceiveRep::Data& reply)
{
    ShowPrize(reply.drawRewardList);
    if (!_data || _data->activityId != reply.activityId) return;
    _data->rewardLevel = reply.rewardLevel;
    _data->curDrawCount = reply.curDrawCount;
    OnRefreshDrawOfficerDataEvent.Raise();
}
