/*
 * Fills the parts that both kinds of cards in the battle list share and passes their clicks on.
 * SetData keeps the list and the card's data, UpdateView writes the battlefield's facts from them,
 * and the derived cards call that UpdateView before they add their own parts. RoomText just builds
 * a text; the derived cards decide which button bears it.
 */
#include "client/lobby/battles/BattleCard.h"

#include "client/core/texts/Localization.h"
#include "client/lobby/battles/BattleFacts.h"
#include "client/lobby/battles/PanelBattleInfoMain.h"
#include "client/lobby/battles/PanelBattleList.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"

void BattleCard::SetData(Ref<PanelBattleList> list, const Shared<PanelBattleListItemData>& data)
{
    _list = list;
    _data = data;
    SkeinPanel::SetData();
}

void BattleCard::UpdateView()
{
    // Needs data with both a row and a lobby entry, as PanelBattleList makes it.
    const Battlefield& battlefield = *_data->bf;
    NameLabel->SetText(battlefield.name() + _data->lobbyBattles->extLeague());
    BattleIcon->SetUrl(BattleFacts::Picture(battlefield));
    BattleTime->SetText(BattleFacts::Minutes(battlefield.timeLimit));
    VoteTime->SetText(BattleFacts::Minutes(battlefield.canVoteTime));
    MaxPlayerNum->SetText(std::to_string(battlefield.playerLimit));
    GangNumRange->SetText(BattleFacts::Range(battlefield));
}

std::string BattleCard::RoomText() const
{
    const LobbyBattles& battle = *_data->lobbyBattles;
    const auto withMembers = [&](const char* key) {
        return ui::Format(Localization::Get(key), {battle.roomCurMemberCnt, battle.roomMaxMemberCnt});
    };
    // With 3 of 10 members the first three texts are filled with 3 and 10. EnterBattle has no
    // numbers, and the remaining states, RoleBattle among them, read as creating a room.
    switch (_data->btnState) {
    case BtnState::JoinRoom:
        return withMembers("BATTLE_LIST_JOIN_ROOM");
    case BtnState::ViewRoom:
        return withMembers("BATTLE_LIST_VIEW_ROOM");
    case BtnState::JoinBattle:
        return withMembers("BATTLE_LIST_JOIN_BATTLE");
    case BtnState::EnterBattle:
        return Localization::Get("LOBBY_ENTER");
    default:
        return Localization::Get("BATTLE_LIST_CREATE_ROOM");
    }
}

void BattleCard::OnBattleInfoClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelBattleInfoMain>()->SetData(_data->bf->id,
                                                                         _data->lobbyBattles->firstWinId);
}

void BattleCard::OnJoinRoomClick(ui::Event&)
{
    // The list gets the shared data itself and decides by its btnState whether to join or to open
    // a room.
    _list->OnJoinRoomClick(_data);
}
