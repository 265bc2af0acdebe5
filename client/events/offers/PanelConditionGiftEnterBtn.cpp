/*
 * Shows how long the offer that ends first still has and a red dot while an offer is unread, and
 * opens the offers window, on a tap or by itself. The offers and their read state belong to
 * ConditionGiftManager; the overrides here read them afresh at each call and keep nothing. Both
 * ways of opening meet in Open, which queues the window among the other pop-ups.
 */
#include "client/events/offers/PanelConditionGiftEnterBtn.h"

#include "client/core/time/UtilityTools.h"
#include "client/events/offers/ConditionGiftManager.h"
#include "client/events/offers/PanelConditionGiftMain.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/entry.h"

PANEL(PanelConditionGiftEnterBtn, nodes(GTimeText), clicks(OnJumpClick), controllers(countdown, red, new));

void PanelConditionGiftEnterBtn::Start()
{
    ConditionGiftManager::Instance()->_conditionGiftReadChange.Add(this, &PanelConditionGiftEnterBtn::TryUpdateView);
    PanelActivityEntry::Start();
}

void PanelConditionGiftEnterBtn::UpdateView()
{
    PanelActivityEntry::UpdateView();
    const auto manager = ConditionGiftManager::Instance();
    // One unread offer is enough: the return leaves the others for a later update, since Open puts
    // up a single window.
    for (const auto& offer : manager->GetNoticeConditionGift())
        if (manager->IsNewConditionGift(offer->id)) return Open(offer->id);
}

PanelActivityEntry::Dot PanelConditionGiftEnterBtn::GetDot() const
{
    return ConditionGiftManager::Instance()->IsHaveNewGift() ? Dot::Red : Dot::None;
}

int64_t PanelConditionGiftEnterBtn::GetEndTime() const
{
    const auto first = ConditionGiftManager::Instance()->GetConditionGiftShortest();
    // 0 means that there is no offer and so no end to count to.
    return first ? ConditionGiftManager::GetEndTime(*first) : 0;
}

// As in the window that it opens: 01:03:12.
Countdown::Format PanelConditionGiftEnterBtn::GetTimeFormat() const
{
    return UtilityTools::TimeParseToHMS;
}

void PanelConditionGiftEnterBtn::Jump()
{
    ActiviteButtonManager::Instance()->AddEntryIndexId(_entry->id);
    // 0 names no offer, so the window doesn't find it among its pages and begins with the first,
    // the one that ends soonest.
    Open(0);
}

void PanelConditionGiftEnterBtn::Open(int32_t giftId)
{
    const Ref<UIManager> windows = UIManager::Instance();
    // Updates can come here again while an offer is still unread; without this check each would
    // add another window.
    if (windows->Popuping() || windows->FindPopup<PanelConditionGiftMain>()) return;
    const auto window = windows->AddPopupPanel<PanelConditionGiftMain>();
    window->SetData(giftId);
    const auto queue = PopGuidePanelManager::Instance();
    if (GameUtils::IsInBattle())
        queue->AddBattlePopPanel(BattlePopPanelOrder::PanelConditionGiftEnterBtn, &window->Owner());
    else
        queue->AddLobbyPopPanel(LobbyPopPanelOrder::PanelConditionGiftEnterBtn, &window->Owner());
}
