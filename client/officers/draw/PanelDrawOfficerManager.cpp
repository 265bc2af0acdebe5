/*
 * Keeps the lobby's state of one draw activity and sends the requests that change it. Opening
 * replaces the whole state, while a draw or a claim updates just the fields its reply carries, if
 * the state still belongs to the same activity. After each accepted reply the refresh event is
 * raised, once the state is up to date, so that listeners can read it straight away.
 */
#include "client/officers/draw/PanelDrawOfficerManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/officers/draw/PanelDrawOfficerRewardResult.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"

Ref<PanelDrawOfficerManager> PanelDrawOfficerManager::Instance()
{
    static Ref<PanelDrawOfficerManager> instance;
    return GameUtils::AddRoleManager(instance);
}

int32_t PanelDrawOfficerManager::CountOf(int32_t goodsId) const
{
    // No state and no entry for the goods both give 0, so a caller who must tell them apart has to
    // test DrawOfficerData first.
    const int32_t* held = _data ? _data->consumeItemMap.Get(goodsId) : nullptr;
    return held ? *held : 0;
}

void PanelDrawOfficerManager::OnLobbyOpenDrawOfficerReq(SkeinPanel& page, int32_t activityId)
{
    AskToShow<LobbyOpenDrawOfficerReq, LobbyOpenDrawOfficerRep>(&page, {.activityId = activityId},
                                                                [this](const auto& reply) {
                                                                    // Stored before the event is raised, because
                                                                    // listeners read it through DrawOfficerData.
                                                                    _data = reply;
                                                                    OnRefreshDrawOfficerDataEvent.Raise();
                                                                });
}

void PanelDrawOfficerManager::OnLobbyDoDrawOfficerReq(int32_t activityId, int32_t drawType,
                                                      std::function<void(int32_t)> onAginCallback)
{
    // The callback travels inside the reply handler, since it is needed only when the result is
    // shown.
    Ask<LobbyDoDrawOfficerReq, LobbyDoDrawOfficerRep>(
        this, {.activityId = activityId, .drawType = drawType},
        [this, again = std::move(onAginCallback)](const auto& reply) { OnDrawn(reply, again); });
}

void PanelDrawOfficerManager::OnDrawn(const LobbyDoDrawOfficerRep::Data& reply,
                                      const std::function<void(int32_t)>& again)
{
    // The reply may come after OnDispose or after another activity was opened. Merging it then
    // would mix two activities, so it is dropped, along with its result dialog.
    if (!_data || _data->activityId != reply.activityId) return;
    _data->curDrawCount = reply.curDrawCount;
    _data->isFreeDarw = reply.isFreeDarw;
    // The counts are new totals and not amounts to subtract: an entry of 7 sets the count to 7.
    // Goods the reply doesn't name keep their old count.
    for (const auto& [goods, count] : reply.consumeItemMap)
        _data->consumeItemMap[goods] = count;
    const ActivityInfo* activity = Config<TActivityInfo>().Get(reply.activityId);
    const auto* draw = activity ? Config<TActivityDrawOfficer>().Get(activity->jumpId) : nullptr;
    // Opened after the merge, so the count handed to the dialog is what remains after this draw,
    // and the offer to draw again starts from it. Without a draw row only the dialog is left out;
    // the event below is still raised.
    if (draw)
        UIManager::Instance()->AddPopupPanel<PanelDrawOfficerRewardResult>()->SetData(
            reply.drawRewardList, PanelDrawOfficerRewardResult::DrawOfficer, draw->costGoodsId,
            CountOf(draw->costGoodsId), again, reply.drawType);
    OnRefreshDrawOfficerDataEvent.Raise();
}

void PanelDrawOfficerManager::OnLobbyDrawOfficerReceiveReq(int32_t activityId)
{
    Ask<LobbyDrawOfficerReceiveReq, LobbyDrawOfficerReceiveRep>(this, {.activityId = activityId},
                                                                &PanelDrawOfficerManager::OnReceived);
}

void PanelDrawOfficerManager::OnReceived(const LobbyDrawOfficerReceiveRep::Data& reply)
{
    // As in OnDrawn, a reply for a state that is gone or replaced is ignored.
    if (!_data || _data->activityId != reply.activityId) return;
    // Moves NextReward on to the following level when the page redraws.
    _data->rewardLevel = reply.rewardLevel;
    _data->curDrawCount = reply.curDrawCount;
    std::vector<ShowInfo> received;
    // The beans are turned into the plain id and number pairs that the dialog takes.
    for (const Shared<DrawRewardBean>& reward : reply.drawRewardList)
        received.push_back({.id = reward->goodsId, .num = reward->goodsNum});
    UIManager::Instance()->ShowGoodsResultShowDialog(std::move(received));
    OnRefreshDrawOfficerDataEvent.Raise();
}
