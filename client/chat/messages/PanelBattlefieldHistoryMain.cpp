/*
 * Asks for the role's battles whenever the page is enabled, sorts them and shows them. The cards
 * are shared between _data, the rows and _opened, so marking the opened one as fetched changes the
 * listed one too. The redraw after that updates both the row's mark and the reminder.
 */
#include "client/chat/messages/PanelBattlefieldHistoryMain.h"

#include "client/chat/messages/PanelBattlefieldHistoryItem.h"
#include "client/session/player/Reminders.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelBattlefieldHistoryMain, nodes(GItemList), clicks(), controllers(display));

void PanelBattlefieldHistoryMain::OnCreate()
{
    Listen<LobbyCollectBattlefiledRewardRes>(&PanelBattlefieldHistoryMain::OnCollectReward);
}

void PanelBattlefieldHistoryMain::OnEnable()
{
    RequestHistoryList();
}

void PanelBattlefieldHistoryMain::RequestHistoryList()
{
    AskToShow<LobbyBattlefieldHistoryReq, LobbyBattlefieldHistoryRes>(this, {}, [this](const auto& reply) {
        _data = reply.battlefields;
        // Descending by end, and stable: battles with the same stopTime keep the lobby's order.
        std::ranges::stable_sort(_data, std::greater(), &BattlefieldHistoryCard::stopTime);
        SetData();
    });
}

void PanelBattlefieldHistoryMain::UpdateView()
{
    SetPage("display", !_data.empty());
    SkeinTools::SetGListData<PanelBattlefieldHistoryItem>(
        GItemList, _data, [this](PanelBattlefieldHistoryItem& item, const auto& card, int32_t) {
            // The callback holds the card itself, so it stays valid when a new reply replaces
            // _data.
            item.SetData(card, [this, card] { DetailClickCallback(card); });
        });
    // Worked out anew at each draw, so the reminder goes off once the last waiting reward is
    // taken.
    const bool hasReward =
        std::ranges::any_of(_data, [](const auto& card) { return PanelBattlefieldHistoryItem::HasReward(*card); });
    Reminders::Set(RemindType::HasBattleAccount, hasReward);
}

void PanelBattlefieldHistoryMain::DetailClickCallback(const Shared<BattlefieldHistoryCard>& card)
{
    _opened = card;
    UIManager::Instance()->OpenPanel("PanelBattlefieldResultMain", card->id);
}

// The result's window has brought it.
void PanelBattlefieldHistoryMain::OnCollectReward(const LobbyCollectBattlefiledRewardRes::Data& reply)
{
    // The reward is booked on the card opened last; a failed answer, or one before any was opened,
    // changes nothing.
    if (reply.retCode != 0 || !_opened) return;
    _opened->state = true;
    TryUpdateView();
}
