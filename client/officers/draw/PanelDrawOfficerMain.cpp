/*
 * Runs the page of a draw activity: featured officers, the next reward for the number of draws,
 * costs and the free draw. PanelDrawOfficerManager holds the live state and raises an event when
 * it changes, which leads back here through UpdateAfterProtocol. The page asks for that state when
 * its activity is new or it has been hidden. Helpers such as NextReward and ShowCosts use the
 * state or the pool without testing them, so UpdateView and the click handlers must do so first.
 */
#include "client/officers/draw/PanelDrawOfficerMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerDate.h"
#include "client/officers/draw/PanelDrawOfficerCenterItem.h"
#include "client/officers/draw/PanelDrawOfficerManager.h"
#include "client/officers/draw/PanelDrawOfficerPreviewMain.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/goods.h"

#include <algorithm>
#include <utility>

PANEL(PanelDrawOfficerMain,
      nodes(GTitleText, GLeftTimeText, GProgressTitleText, GCurItemCountText, GToFreeLeftTimeText, GSpecifyOfficer1,
            GSpecifyOfficer2, GSpecifyOfficer3, GConsumeLoader, GCountProgress, GRewardBtn, GOneBtn, GFiveBtn),
      clicks(OnTipsClick, OnFreeClick, OnOneDrawOfficerClick, OnFiveDrawOfficerClick, OnClaimClick, OnPreviewClick,
             OnToGiftPackClick),
      controllers(drawBtn_state, activity_type, draw1BTN_color, draw5BTN_color, giftbagJumpBTN_show));

static PanelDrawOfficerManager& Draws()
{
    return *PanelDrawOfficerManager::Instance();
}

void PanelDrawOfficerMain::OnCreate()
{
    ActivityPage::OnCreate();
    Draws().OnRefreshDrawOfficerDataEvent.Add(this, &PanelDrawOfficerMain::UpdateAfterProtocol);
}

void PanelDrawOfficerMain::OnDestroy()
{
    // Drops the manager's state, so a page created later counts as unknown until the lobby answers
    // again.
    Draws().OnDispose();
}

void PanelDrawOfficerMain::SetData(Shared<DeadlineActiveInfo> info)
{
    if (!info) return;
    // Compared by id, and before _info is replaced below. The same activity handed over again
    // doesn't by itself cause a request.
    const bool isNew = !_info || _info->activityId != info->activityId;
    // Reads and clears the flag in one step, so one return to the page asks the lobby once.
    const bool isOutdated = std::exchange(_isOutdated, false);
    const ActivityInfo* row = info->active_info;
    // The activity's jumpId is the key of its row in the draw table. The jumpId inside that row is
    // another number, which OnToGiftPackClick passes on.
    _drawOfficerConfig = row ? Config<TActivityDrawOfficer>().Get(row->jumpId) : nullptr;
    Panel->SetTouchable(_drawOfficerConfig != nullptr); // without its pool there is nothing to draw
    _info = std::move(info);
    // Must follow the assignment of _info, because SendProtocol takes the activity id from it.
    if (isNew || isOutdated) SetProtocol();
    SkeinPanel::SetData();
}

void PanelDrawOfficerMain::SendProtocol()
{
    Draws().OnLobbyOpenDrawOfficerReq(*this, _info->activityId);
}

bool PanelDrawOfficerMain::IsKnown() const
{
    // The manager keeps one state at a time, which may belong to another draw activity, so having
    // a state is not enough.
    const auto* state = Draws().DrawOfficerData();
    return state && state->activityId == _info->activityId;
}

void PanelDrawOfficerMain::UpdateView()
{
    if (!_drawOfficerConfig) return;
    GTitleText->Fill({_info->GetTitle()});
    SetPage("activity_type", _drawOfficerConfig->type);
    SetPage("giftbagJumpBTN_show", _drawOfficerConfig->jumpId > 0);
    ShowTime(GLeftTimeText);
    ShowFeatured();
    // What is above needs only the config and _info; what is below reads the manager's state and
    // would meet a null pointer before the first answer.
    if (!IsKnown()) return;
    ShowReward();
    ShowCosts();
    ShowFreeDraw();
}

void PanelDrawOfficerMain::ShowFeatured()
{
    const auto officers = config::ReadInts(_drawOfficerConfig->officerId(), '|');
    size_t place = 0;
    for (const Ref<ui::Loader>& slot : {GSpecifyOfficer1, GSpecifyOfficer2, GSpecifyOfficer3}) {
        const size_t index = place++;
        // Only a pool of type specify fills the slots, one for each listed id: with two ids the
        // third slot gets no card.
        if (_drawOfficerConfig->type != PanelDrawOfficerManager::specify || index >= officers.size())
            slot->SetUrl("");
        else if (const auto card = SkeinManager::CreateGLoaderObject<PanelDrawOfficerCenterItem>(slot)) {
            // The pointer form of any_cast gives null instead of throwing when the slot carries no
            // string.
            const auto* floating = std::any_cast<std::string>(&slot->data);
            card->SetData(officers[index], floating ? *floating : "");
        }
    }
}

// --- Rewards for the number of draws

int32_t PanelDrawOfficerMain::GetMaxLevelByGroupId(int32_t groupId) const
{
    // Begins at 1, so a group without rows still yields a valid level number.
    int32_t highest = 1;
    for (const auto& reward : Config<TActivityDrawOfficerFrequencyReward>()._data)
        if (reward.groupId == groupId) highest = std::max(highest, reward.level);
    return highest;
}

// Needs the manager's state, so call it only once that is known to exist.
const ActivityDrawOfficerFrequencyReward* PanelDrawOfficerMain::NextReward() const
{
    const int32_t group = _drawOfficerConfig->frequencyReward;
    // rewardLevel is the level already claimed. In a group with 5 levels, 2 leads to row 3, while
    // 5 would lead to 6 and is held at 5, so the last reward stays on show.
    const int32_t next = Draws().DrawOfficerData()->rewardLevel + 1;
    return Config<TActivityDrawOfficerFrequencyReward>().Get(
        {.groupId = group, .level = std::min(GetMaxLevelByGroupId(group), next)});
}

void PanelDrawOfficerMain::ShowReward()
{
    const auto* reward = NextReward();
    if (!reward) return;
    const int32_t drawn = Draws().DrawOfficerData()->curDrawCount;
    const bool isReady = drawn >= reward->frequency;
    GProgressTitleText->SetText(reward->name());
    GCountProgress->SetMax(reward->frequency);
    GCountProgress->SetValue(drawn);
    // The flag doubles as the page number: 0 while draws are lacking, 1 when the reward can be
    // claimed.
    GRewardBtn->GetController("claim_state")->SetSelectedIndex(isReady);
    const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GRewardBtn->GetChild<ui::Loader>("icon"));
    if (icon) icon->SetData(reward->rewardId, 0, !isReady);
}

void PanelDrawOfficerMain::OnClaimClick(ui::Event&)
{
    const auto* state = Draws().DrawOfficerData();
    const auto* reward = state ? NextReward() : nullptr;
    // The same test as in ShowReward, so a tap before the goal is reached sends nothing.
    if (reward && state->curDrawCount >= reward->frequency) Draws().OnLobbyDrawOfficerReceiveReq(_info->activityId);
}

// --- Drawing

void PanelDrawOfficerMain::ShowCosts()
{
    const int32_t held = Draws().CountOf(_drawOfficerConfig->costGoodsId);
    // Page 1 marks a button whose cost isn't covered: with 3 held, the single draw shows page 0
    // and the five draws page 1.
    SetPage("draw1BTN_color", held < 1);
    SetPage("draw5BTN_color", held < 5);
    const Goods* cost = GoodsManager::GetGoods(_drawOfficerConfig->costGoodsId);
    for (const Ref<ui::Button>& button : {GOneBtn, GFiveBtn})
        ShowIcon(button->GetChild("icon"), cost ? cost->icon() : "");
    if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GConsumeLoader))
        icon->SetData(_drawOfficerConfig->costGoodsId, 0);
    GCurItemCountText->SetText(std::to_string(held));
}

// One a day, by the servers' calendar.
void PanelDrawOfficerMain::ShowFreeDraw()
{
    const bool isUsed = Draws().DrawOfficerData()->isFreeDarw == 1;
    SetPage("drawBtn_state", isUsed);
    // The countdown matters only once today's free draw is gone.
    if (!isUsed) return;
    Countdown::Show(GToFreeLeftTimeText, ServerDate::EndOfToday(), {}, [](int64_t seconds) {
        return ui::Format(Localization::Get("DRAW_OFFICER_FREE_IN"),
                          {Utility::SecondsToTimeLeftString(static_cast<double>(seconds))});
    });
}

// Checks the cost and then draws. The free draw skips this by calling Draw itself, as it must work
// with no cost goods held.
void PanelDrawOfficerMain::OnAginCallback(int32_t count)
{
    // CountOf also gives 0 when there is no state, so IsKnown comes first; otherwise the player
    // would be told that goods are lacking before the lobby has answered.
    if (IsKnown() && Draws().CountOf(_drawOfficerConfig->costGoodsId) < count) return Tell("DRAW_OFFICER_NOHAVEITEM");
    Draw(count);
}

void PanelDrawOfficerMain::Draw(int32_t count)
{
    // Without state for this activity the tap fetches it instead of drawing, and the player has to
    // tap again.
    if (!IsKnown()) return SetProtocol();
    using Manager = PanelDrawOfficerManager;
    // A count of 1 becomes One, and other counts become Five. These are draw types, not counts:
    // Five is sent as 2.
    Draws().OnLobbyDoDrawOfficerReq(_info->activityId, count == 1 ? Manager::One : Manager::Five,
                                    [self = Ref(this)](int32_t again) {
                                        // The result dialog may call back much later, so the page
                                        // is held through a Ref and tested instead of being used
                                        // through a bare this.
                                        if (self) self->OnAginCallback(again);
                                    });
}

// --- More about it

void PanelDrawOfficerMain::OnTipsClick(ui::Event&)
{
    const bool isFeatured = _drawOfficerConfig->type == PanelDrawOfficerManager::specify;
    UIManager::Instance()->ShowTextDialog(
        Localization::Get(isFeatured ? "DRAW_OFFICER_SPECIFY_TIPS" : "DRAW_OFFICER_NORMAL_TIPS"));
}

void PanelDrawOfficerMain::OnPreviewClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelDrawOfficerPreviewMain>()->SetData(_drawOfficerConfig->previewId);
}

void PanelDrawOfficerMain::OnToGiftPackClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelEvents", _drawOfficerConfig->jumpId);
}
