/*
 * Draws a lobby battle button from a PanelGameLobbyBattleStateData that it shares with whoever
 * called SetData. UpdateView picks the controller's page through TitleOf, fills in name and id,
 * and leaves the two time texts to ShowTimes. The times are written once per draw and do not run
 * on by themselves, so they are as old as the last draw. UpdateView reads _data without a check,
 * so SetData has to come first.
 */
#include "client/lobby/main/PanelGameLobbyRoleBattleItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "toolkit/widgets/Text.h"

#include <fmt/format.h>

PANEL(PanelGameLobbyRoleBattleItem, nodes(Time1, Time2, BattleName, BattleId), controllers(title_Change));

namespace {

// Pages of "title_Change".
enum Title { Idle, Queued, Enter, Return, Reward, Room };

// A reward overrides the battle's own state: with hasReward set, a battle in Playing gives Reward,
// page 4, and not Return.
Title TitleOf(const PanelGameLobbyBattleStateData& data)
{
    switch (data.hasReward ? LobbyBattlecopyBean::Ended : data.State()) {
    case LobbyBattlecopyBean::Open:
        return Enter;
    case LobbyBattlecopyBean::Playing:
        return Return;
    case LobbyBattlecopyBean::InRoom:
        return Room;
    case LobbyBattlecopyBean::Queued:
        return Queued;
    case LobbyBattlecopyBean::Ended:
        return Reward;
    default:
        return Idle;
    }
}

}

void PanelGameLobbyRoleBattleItem::SetData(const Shared<PanelGameLobbyBattleStateData>& data)
{
    _data = data;
    SkeinPanel::SetData();
}

void PanelGameLobbyRoleBattleItem::UpdateView()
{
    Panel->GetController("title_Change")->SetSelectedIndex(TitleOf(*_data));
    BattleName->SetText(_data->battleName);
    BattleId->SetText(_data->battle && _data->battle->id > 0 ? fmt::format("ID:{}", _data->battle->id) : "");
    ShowTimes();
}

void PanelGameLobbyRoleBattleItem::ShowTimes()
{
    // Both stay empty unless a branch fills them, so the calls at the end wipe the text of an
    // earlier state.
    std::string time, more;
    if (const LobbyBattlecopyBean* battle = _data->battle.get()) {
        if (battle->state == LobbyBattlecopyBean::Open && battle->averageQueueTime > 0) {
            time = UtilityTools::SetTimeText(battle->averageQueueTime);
        } else if (battle->state == LobbyBattlecopyBean::Queued && _data->isRankBattle) {
            time = UtilityTools::SetTimeText(_data->danStartFightTime - _data->serverCurTime);
            more = Localization::Get("BATTLE_LIST_IN_QUEUE_NEW");
        } else if (battle->state == LobbyBattlecopyBean::Queued) {
            time = UtilityTools::SetTimeText(battle->inQueueTime);
            if (battle->averageQueueTime > 0)
                more = ui::Format(Localization::Get("BATTLE_LIST_BattleStateEstimateTimes"),
                                  {UtilityTools::SetTimeText(battle->averageQueueTime)});
        }
    }
    Time1->SetText(time);
    Time2->SetText(more);
}
