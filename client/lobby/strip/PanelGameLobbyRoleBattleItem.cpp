/*
 * Draws one button of the strip from a PanelGameLobbyBattleStateData that it shares with the panel
 * behind it. UpdateView sets the page, the name and the id; ShowTimes then starts countdowns on
 * Time1 and Time2, which work from moments stored in the data and so run on without a new draw.
 * SetData has to come before the first UpdateView, which reads _data unchecked.
 */
#include "client/lobby/strip/PanelGameLobbyRoleBattleItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/Countdown.h"
#include "toolkit/widgets/Text.h"

#include <fmt/format.h>

PANEL(PanelGameLobbyRoleBattleItem, nodes(Time1, Time2, BattleName, BattleId), controllers(title_Change));

namespace {

// Pages of "title_Change".
enum Title { Idle, Queued, Enter, Return, Reward, Room };

Title TitleOf(const PanelGameLobbyBattleStateData& data)
{
    // The reward of a season waits behind a battle that goes on.
    switch (data.hasReward && data.State() <= 0 ? LobbyBattlecopyBean::Ended : data.State()) {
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
    // A countdown of the last state could go on writing over the new text, so both are stopped
    // before they are cleared.
    for (const auto& text : {Time1, Time2}) {
        Countdown::Stop(text);
        text->SetText("");
    }
    const int32_t state = _data->State();
    if (state == LobbyBattlecopyBean::Open && _data->expected > 0) {
        Countdown::Show(Time1, _data->expected);
    } else if (state == LobbyBattlecopyBean::Queued && _data->danStartFightTime > 0) {
        Countdown::Show(Time1, _data->danStartFightTime);
        Time2->SetText(Localization::Get("BATTLE_LIST_IN_QUEUE_NEW"));
    } else if (state == LobbyBattlecopyBean::Queued) {
        // Without a fixed start, Time1 tells how long the queue has lasted and Time2 how long it
        // should still take. Once that estimate has run out, Time2 goes blank.
        Countdown::ShowSince(Time1, _data->queuedSince);
        if (_data->expected > 0)
            Countdown::Show(
                Time2, _data->expected, [this] { Time2->SetText(""); },
                Countdown::In("BATTLE_LIST_BattleStateEstimateTimes"));
    }
}
