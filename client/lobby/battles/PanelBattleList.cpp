/*
 * Asks the lobby for the battles of one type, turns the reply into items and shows a card for
 * each. RequestBattleList keeps the type and the tab, the reply is filtered by that tab, and
 * GetBtnState decides what a card's button leads to. Clicks on the cards come back here and end in
 * a queue, an existing room or a new one. The items are shared with the cards, so ShowRoom can
 * change a state and draw the cards anew without another request.
 */
#include "client/lobby/battles/PanelBattleList.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/lobby/battles/PanelBattleListBigItem.h"
#include "client/lobby/battles/PanelBattleListSmallItem.h"
#include "client/lobby/battles/PanelLobbyRoom.h"
#include "client/lobby/strip/PanelGameLobbyBattleState.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/CutOut.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "engine/Log.h"

#include <map>

PANEL(PanelBattleList, nodes(ItemList, TitleText, EmptyText), clicks(OnCloseClick));

void PanelBattleList::SetData(Ref<PanelGameLobbyBattleState> strip)
{
    _battleBattleState = strip;
    SkeinPanel::SetData();
}

void PanelBattleList::Start()
{
    KeepClearOfCutOut(Panel);
    // Whoever closes his room may have left it.
    GameLobbyManager::Instance()->OnRoomNumChange.Add(this, [this](int32_t, int32_t) {
        // Repeats the last request, so the same tab comes back with new member counts. A list that
        // is not open asks nothing.
        if (IsActive()) RequestBattleList(_type, _roleBattleType);
    });
    SetStart();
}

// --- The list

void PanelBattleList::RequestBattleList(int32_t type, int32_t roleBattleType)
{
    // Activities lead to kinds without a button of their own, too.
    const std::map<BattleTab, const char*> titles = {{BattleTab::Personal, "LOBBY_BATTLEFIELD"},
                                                     {BattleTab::Events, "LOBBY_EVENTS"},
                                                     {BattleTab::Ladder, "LOBBY_LADDER"},
                                                     {BattleTab::Alliance, "LOBBY_LEAGUE"}};
    const auto title = titles.find(BattleTab{roleBattleType});
    // Kept before the request goes out: IsInTab reads the tab when the reply comes, and the room
    // listener repeats both.
    _type = type;
    _roleBattleType = roleBattleType;
    TitleText->SetText(Localization::Get(title == titles.end() ? "LOBBY_BATTLES" : title->second));
    // Hidden until the reply tells whether there are battles; ShowCards then decides again.
    EmptyText->SetVisible(false);
    AskToShow<ChooseBattleTypeReq, ChooseBattleTypeRep>(this, {.type = type}, &PanelBattleList::OnChooseBattleTypeRep);
}

void PanelBattleList::OnChooseBattleTypeRep(const ChooseBattleTypeRep::Data& reply)
{
    if (!IsActive()) return; // the player has left
    _items.clear();
    for (const Shared<LobbyBattles>& battle : reply.battleList) {
        if (!IsInTab(*battle)) continue;
        const Battlefield* battlefield = Config<TBattlefield>().Get(battle->battleId);
        if (battlefield)
            _items.push_back(Share(PanelBattleListItemData{battlefield, battle, GetBtnState(*battlefield, *battle)}));
        else
            Log::Error("Can't find battle by battleId {}", battle->battleId);
    }
    ShowCards();
}

bool PanelBattleList::IsInTab(const LobbyBattles& battle) const
{
    const InitGConfig* config = Config<TInitGConfig>().Get(battle.battleId);
    // Tab 0 lets every battle through. So does a battle without a row here, which means a gap in
    // this table hides nothing.
    return _roleBattleType == 0 || !config || config->lable == _roleBattleType;
}

BtnState PanelBattleList::GetBtnState(const Battlefield& battlefield, const LobbyBattles& battle)
{
    const bool isLeague = battlefield.memberType == Battlefield::Alliances;
    // An alliance battle that has an instance comes first: with instance 7 and room 0 it is
    // JoinBattle, with room 3 EnterBattle. Without an instance, room 3 gives JoinRoom. If the room
    // were tested before this, EnterBattle could not be reached.
    if (isLeague && battle.battleInstanceId > 0)
        return battle.roomId < 1 ? BtnState::JoinBattle : BtnState::EnterBattle;
    if (battle.roomId > 0) return BtnState::JoinRoom;
    // Without a room, alliance and score battles open one, and the rest queue the role alone.
    return isLeague || BattleKinds::isScoreBatttle(battle.battleId) ? BtnState::CreateRoom : BtnState::RoleBattle;
}

void PanelBattleList::ShowCards()
{
    EmptyText->SetVisible(_items.empty());
    // The old cards go back to the pool first; otherwise a redraw would add a second set below
    // them.
    ItemList->ReturnItems();
    for (const Item& item : _items)
        if (item->bf->memberType == Battlefield::Alliances)
            SkeinManager::GListAddItemFromPool<PanelBattleListBigItem>(ItemList)->SetData(this, item);
        else
            SkeinManager::GListAddItemFromPool<PanelBattleListSmallItem>(ItemList)->SetData(this, item);
}

void PanelBattleList::OnCloseClick(ui::Event&)
{
    CloseList();
}

void PanelBattleList::CloseList()
{
    ItemList->ReturnItems();
    GameLobbyManager::Instance()->LeaveSelectBattle(true);
}

// --- Into a queue or a room

void PanelBattleList::OnQuickInClick(const Item& item)
{
    // The list stays open until the reply arrives. Then a delayed question about the running
    // battle is set up and the list closes.
    Ask<LobbySingleRoleIntoQueue, LobbyRequestRes>(this, {.battlefieldPrototypeId = item->bf->id}, [this](const auto&) {
        // By then the battle may have begun.
        After(20, [this] { _battleBattleState->RequestDoingBattleCopy(); });
        CloseList();
    });
}

void PanelBattleList::OnJoinRoomClick(const Item& item)
{
    // States other than JoinRoom go on to a request for a room, so ViewRoom, EnterBattle and
    // JoinBattle take that way too.
    if (item->btnState != BtnState::JoinRoom) return RequestOpenRoom(item);
    // The lobby's screen shows the room.
    Ask<LobbyJoinRoomReq, LobbyJoinRoomRep>(this, {.battlePrototypeId = item->bf->id}, [](const auto&) {});
}

// The battle of an alliance costs it something.
void PanelBattleList::RequestOpenRoom(const Item& item)
{
    // Goes into the question alone; the request for the room does not carry it.
    constexpr int32_t Price = 1000;
    const Battlefield& battlefield = *item->bf;
    // The player is asked just where a new alliance room would be opened. For an alliance battle
    // in state JoinBattle the request goes out at once.
    if (item->btnState != BtnState::CreateRoom || battlefield.memberType != Battlefield::Alliances)
        return RequestRoom(battlefield);
    Confirm(
        this, "GANG_TIPS", ui::Format(Localization::Get("OPEN_BATTLE_MESSAGE"), {battlefield.name(), Price}),
        [this, &battlefield] { RequestRoom(battlefield); }, OkOrNo);
}

void PanelBattleList::RequestRoom(const Battlefield& battlefield)
{
    // The handler of the reply keeps its own copy of the id, because it runs after this call has
    // returned.
    Ask<LobbyCreateRoomReq, LobbyCreateRoomRep>(
        this, {.roomType = battlefield.memberType, .battlePrototypeId = battlefield.id},
        [this, battle = battlefield.id](const auto& reply) {
            OpenRoom(reply.roomType, battle, reply.roomId);
            CloseList();
        },
        [this](int32_t reason) {
            if (reason != 0) CloseList();
        });
}

void PanelBattleList::ShowRoom(const LobbyJoinRoomRep::Data& room)
{
    // A role already in a room gets no second popup, yet its card is still brought up to date.
    if (!PanelLobbyRoom::IsInRoom) OpenRoom(room.roomType, room.battlePrototypeId, room.roomId);
    for (const Item& item : _items)
        if (item->bf->id == room.battlePrototypeId) {
            // Counts the role in without asking the lobby, so this has to run once for each join.
            // ViewRoom is set here, as GetBtnState never returns it.
            item->lobbyBattles->roomCurMemberCnt++;
            item->btnState = BtnState::ViewRoom;
        }
    if (IsActive()) ShowCards();
}

void PanelBattleList::OpenRoom(int32_t roomType, int32_t battle, int64_t room)
{
    UIManager::Instance()->AddPopupPanel<PanelLobbyRoom>()->SetData(roomType, battle, room);
    GameLobbyManager::Instance()->RequestSynRoleInfo();
}
