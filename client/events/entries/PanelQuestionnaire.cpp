/*
 * Shows the survey noted in the session's role data, with its texts, rewards and remaining time,
 * and claims its reward. Start picks the survey once and keeps its id and table row; the request
 * sends that id, and the drawing code and the reply handler read the row. A reply with code 0
 * marks the rewards as claimed, clears the noted survey and opens its web page.
 */
#include "client/events/entries/PanelQuestionnaire.h"

#include "client/core/ChannelManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/time/ServerDate.h"
#include "client/core/time/UtilityTools.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/entries/PanelQuestionnaireRewardsItem.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/entry.h"

PANEL(PanelQuestionnaire, nodes(GTitleText, GDescriptionText, GTimeText, RewardList),
      clicks(OnQuestionnaireClick, OnCloseClick), controllers(TimeColor, TipsColor));

void PanelQuestionnaire::Start()
{
    questionId = Session::RoleData ? Session::RoleData->questionId : 0;
    _surveyConfig = Config<TSurvey>().Get(questionId);
    // All later steps dereference the row, so a survey without one ends here.
    if (!_surveyConfig) return Close();
    SetStart();
    SetData();
}

void PanelQuestionnaire::UpdateView()
{
    GTitleText->SetText(_surveyConfig->title());
    GDescriptionText->SetText(_surveyConfig->describe());
    SkeinTools::SetGListData<PanelQuestionnaireRewardsItem>(
        RewardList, config::ReadGoods(_surveyConfig->rewardItem(), '|', ','),
        [](auto& item, const config::GoodsCount& goods, int32_t) { item.SetData(goods.goodsId, goods.count); });
    ShowTime();
}

void PanelQuestionnaire::ShowTime()
{
    constexpr int64_t Day = 86400;
    const auto end = UtilityTools::ReadDate(_surveyConfig->endTime());
    GTimeText->SetVisible(end.has_value());
    if (!end) return;
    Countdown::Show(GTimeText, ServerDate::ToServerTime(*end), {}, [this](int64_t secondsLeft) {
        // The page changes at one day exactly: 86400 seconds left give true, 86401 give false.
        SetPage("TimeColor", secondsLeft <= Day);
        return UtilityTools::SetTimeText(secondsLeft);
    });
}

void PanelQuestionnaire::OnQuestionnaireClick(ui::Event&)
{
    Ask<LobbyQuestionRewardReq, LobbyQuestionRewardRes>(
        this, {._channelId = ChannelManager::GetStoreChannel(), .questionId = questionId},
        EvenRefused([this](const auto& reply) {
            // Any code but 0 leaves the panel as it was, so the player can try again.
            if (reply.code == 0) OnRewarded();
        }));
}

void PanelQuestionnaire::OnRewarded()
{
    SetPage("TipsColor", "claimed");
    for (int i = 0; i < RewardList->CountChildren(); i++)
        RewardList->GetChild(i)->Owner().Get<PanelQuestionnaireRewardsItem>()->ShowClaimed();
    // Cleared before the entry buttons refresh below. The panel's own questionId keeps its value.
    Session::RoleData->questionId = 0;
    GameUtils::SynPlayerGem();
    ActiviteButtonManager::Instance()->RefreshView();
    UIManager::Instance()->ShowWebView(_surveyConfig->url());
}
