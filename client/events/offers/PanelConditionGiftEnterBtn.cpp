#include "client/events/offers/PanelConditionGiftEnterBtn.h"

#include "client/events/offers/ConditionGiftManager.h"
#include "client/events/offers/PanelConditionGiftMain.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/entry.h"

PANEL(PanelConditionGiftEnterBtn, nodes(GTimeText), clicks(OnJumpClick), controllers(countdown, red, new));

void PanelConditionGiftEnterBtn::Start()
{
    Every(1, 1, [this] { ShowNotice(); });
    PanelActivityEntry::Start();
}

PanelActivityEntry::Dot PanelConditionGiftEnterBtn::GetDot() const
{
    return ConditionGiftManager::Instance()->IsHaveNewGift() ? Dot::Red : Dot::None;
}

int64_t PanelConditionGiftEnterBtn::GetEndTime() const
{
    const auto first = ConditionGiftManager::Instance()->GetConditionGiftShortest();
    return first ? ConditionGiftManager::GetEndTime(*first) : 0;
}

void PanelConditionGiftEnterBtn::Jump()
{
    ActiviteButtonManager::Instance()->AddEntryIndexId(_entry->id);
    Open(0);
}

// Each offer once, when nothing else is open.
void PanelConditionGiftEnterBtn::ShowNotice()
{
    static std::set<std::pair<int32_t, int64_t>> told;
    if (!Panel->IsShown() || UIManager::Instance()->Popuping() || !PopGuidePanelManager::IsScreenFree()) return;
    for (const auto& offer : ConditionGiftManager::Instance()->GetNoticeConditionGift())
        if (offer->isNew == 0 && told.emplace(offer->id, offer->startTime).second) return Queue(Open(offer->id));
}

Ref<PanelConditionGiftMain> PanelConditionGiftEnterBtn::Open(int32_t giftId)
{
    const Ref<UIManager> windows = UIManager::Instance();
    if (windows->Popuping() || windows->FindPopup<PanelConditionGiftMain>()) return {};
    const auto window = windows->AddPopupPanel<PanelConditionGiftMain>();
    if (window) window->SetData(giftId);
    return window;
}

void PanelConditionGiftEnterBtn::Queue(const Ref<PanelConditionGiftMain>& window)
{
    const auto queue = PopGuidePanelManager::Instance();
    if (!window) return;
    if (GameUtils::IsInBattle())
        queue->AddBattlePopPanel(BattlePopPanelOrder::PanelConditionGiftEnterBtn, &window->Owner());
    else
        queue->AddLobbyPopPanel(LobbyPopPanelOrder::PanelConditionGiftEnterBtn, &window->Owner());
}
