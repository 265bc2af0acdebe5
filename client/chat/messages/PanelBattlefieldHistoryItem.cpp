/*
 * Draws one battle by joining the lobby's card with the Battlefield row that its modelId names. If
 * there is no such row, icon, name, player number and type stay empty, while id, time and reward
 * mark still show. A click on the details runs the callback given to SetData.
 */
#include "client/chat/messages/PanelBattlefieldHistoryItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/battlefield.h"
#include "toolkit/design/Format.h"

PANEL(PanelBattlefieldHistoryItem, nodes(GIconLoader, GNameText, GIdText, GTimeText, GNumberText, GTypeText),
      clicks(OnShowDetailBtnClick), controllers(tips));

void PanelBattlefieldHistoryItem::SetData(const Shared<BattlefieldHistoryCard>& card, std::function<void()> detail)
{
    _historyInfo = card;
    // The click handler calls it without a test, and calling an empty std::function throws, so
    // pass a real one.
    _detailClickCallback = std::move(detail);
    SkeinPanel::SetData();
}

bool PanelBattlefieldHistoryItem::HasReward(const BattlefieldHistoryCard& card)
{
    // A state of true means the reward has been fetched; PanelBattlefieldHistoryMain sets it after
    // collecting.
    return card.currState == BattlefieldHistoryCard::End && !card.state;
}

static std::string MemberTypeOf(const Battlefield& battlefield)
{
    switch (battlefield.memberType) {
    case 1:
        return Localization::Get("LOBBY_BATTLE_HISTORY_TYPE_ROLE");
    case 2:
        return Localization::Get("LOBBY_BATTLE_HISTORY_TYPE_GANG");
    default:
        // A type without a case builds its key from the number: 7 looks up
        // LOBBY_BATTLE_HISTORY_TYPE_7.
        return Localization::Get("LOBBY_BATTLE_HISTORY_TYPE_" + std::to_string(battlefield.memberType));
    }
}

void PanelBattlefieldHistoryItem::UpdateView()
{
    const BattlefieldHistoryCard& card = *_historyInfo;
    const Battlefield* battlefield = Config<TBattlefield>().Get(card.modelId);
    GIconLoader->SetUrl(battlefield ? SkeinManager::GetLocalUrl(SkeinManager::Icons, battlefield->icon()) : "");
    GNameText->SetText(battlefield ? battlefield->name() : "");
    GIdText->SetText(ui::Format("ID:{0}", {card.id}));
    GNumberText->SetText(
        battlefield ? ui::Format(Localization::Get("BATTLE_INFO_PLAYER_NUM"), {battlefield->playerLimit}) : "");
    GTypeText->SetText(battlefield ? MemberTypeOf(*battlefield) : "");
    // Widened before multiplying: 1,700,000,000 seconds times 1000 would not fit into 32 bits.
    const ui::Moment end{UtilityTools::UtcToServerTime(int64_t{card.stopTime} * 1000)};
    GTimeText->SetText(card.currState == BattlefieldHistoryCard::End ? ui::Format("{0:yyyy-MM-dd HH:mm}", {end}) : "-");
    SetPage("tips", HasReward(card));
}
