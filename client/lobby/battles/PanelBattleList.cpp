#include "client/lobby/battles/PanelBattleList.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/lobby/battles/PanelBattleListBigItem.h"
#include "client/lobby/battles/PanelBattleListSmallItem.h"
#include "client/lobby/battles/PanelLobbyRoom.h"
#include "client/lobby/strip/PanelGameLobbyBattleState.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/CutOut.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "engine/Log.h"

#include <algorithm>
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
    GameLobbyManager::Instance()->OnRefreashRoom.Add(this, &PanelBattleList::FollowRoom);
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
    _type = type;
    _roleBattleType = roleBattleType;
    TitleText->SetText(Localization::Get(title == titles.end() ? "LOBBY_BATTLES" : title->second));
    EmptyText->SetVisible(false);
    _items.clear(); // FollowRoom would ask for their kind once more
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
    return _roleBattleType == 0 || !config || config->lable == _roleBattleType;
}

// He can close the room's window and stay.
bool PanelBattleList::IsInRoomOf(int32_t battle) const
{
    const auto& known = _battleBattleState->Data();
    return known && std::ranges::any_of(known->battlecopyList, [battle](const auto& each) {
               const bool waits =
                   each->state == LobbyBattlecopyBean::InRoom || each->state == LobbyBattlecopyBean::Queued;
               return waits && each->battleId == battle;
           });
}

// The player has left the room that a card calls his own.
void PanelBattleList::FollowRoom()
{
    const auto own = std::ranges::find(_items, BtnState::ViewRoom, [](const Item& each) { return each->btnState; });
    if (!IsActive() || PanelLobbyRoom::IsInRoom || own == _items.end() || IsInRoomOf((*own)->bf->id)) return;
    AskToShow<ChooseBattleTypeReq, ChooseBattleTypeRep>(this, {.type = _type}, &PanelBattleList::OnChooseBattleTypeRep);
}

BtnState PanelBattleList::GetBtnState(const Battlefield& battlefield, const LobbyBattles& battle) const
{
    const bool isLeague = battlefield.memberType == Battlefield::Alliances;
    if (isLeague && battle.battleInstanceId > 0)
        return battle.roomId < 1 ? BtnState::JoinBattle : BtnState::EnterBattle;
    if (battle.roomId > 0) return IsInRoomOf(battle.battleId) ? BtnState::ViewRoom : BtnState::JoinRoom;
    return isLeague || BattleKinds::isScoreBatttle(battle.battleId) ? BtnState::CreateRoom : BtnState::RoleBattle;
}

void PanelBattleList::ShowCards()
{
    EmptyText->SetVisible(_items.empty());
    ItemList->ReturnItems();
    for (const Item& item : _items)
        if (item->bf->memberType == Battlefield::Alliances)
            SkeinManager::GListAddItemFromPool<PanelBattleListBigItem>(ItemList)->SetData(this, item);
        else
            SkeinManager::GListAddItemFromPool<PanelBattleListSmallItem>(ItemList)->SetData(this, item);
}

// The lobby may be a little behind.
void PanelBattleList::RefreshSeason()
{
    constexpr double Pause = 5;
    if (!_battleBattleState->HasSeasonData() || _refresh.IsRunning()) return;
    _battleBattleState->RequestDoingBattleCopy();
    _refresh = After(Pause, [this] {
        _refresh.Stop();
        const auto league = _battleBattleState->GetData(PanelGameLobbyBattleState::BtnType::GangBattle);
        if (IsActive() && league->NextTime() == 0) RefreshSeason();
    });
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
    Ask<LobbySingleRoleIntoQueue, LobbyRequestRes>(this, {.battlefieldPrototypeId = item->bf->id}, [this](const auto&) {
        // By then the battle may have begun.
        After(20, [this] { _battleBattleState->RequestDoingBattleCopy(); });
        CloseList();
        Tell("BATTLE_LIST_PLACE");
    });
}

void PanelBattleList::OnJoinRoomClick(const Item& item)
{
    if (item->btnState != BtnState::JoinRoom) return RequestOpenRoom(item);
    // The lobby's screen shows the room.
    Ask<LobbyJoinRoomReq, LobbyJoinRoomRep>(this, {.battlePrototypeId = item->bf->id}, [](const auto&) {});
}

// The battle of an alliance costs it something, unless there is a room or the battle has begun: others open and leave
// rooms while the list is shown, and battles end.
void PanelBattleList::RequestOpenRoom(const Item& item)
{
    const Battlefield& battlefield = *item->bf;
    const bool wasOffered = item->btnState == BtnState::CreateRoom;
    if (battlefield.memberType != Battlefield::Alliances) return RequestRoom(battlefield);
    AskFirst<ChooseBattleTypeReq, ChooseBattleTypeRep>(
        this, {.type = battlefield.memberType},
        [this, wasOffered, type = _type, battle = battlefield.id](const auto& reply) {
            if (!IsActive() || _type != type) return; // the player has left
            OnChooseBattleTypeRep(reply);
            const auto now = std::ranges::find(_items, battle, [](const Item& each) { return each->bf->id; });
            if (now == _items.end()) return;
            if ((*now)->btnState == BtnState::CreateRoom) return ConfirmRoom(*(*now)->bf);
            if (!wasOffered) RequestRoom(*(*now)->bf);
        });
}

void PanelBattleList::ConfirmRoom(const Battlefield& battlefield)
{
    constexpr int32_t Price = 1000;
    Confirm(this, "GANG_TIPS", ui::Format(Localization::Get("OPEN_BATTLE_MESSAGE"), {battlefield.name(), Price}),
            [this, &battlefield] { RequestRoom(battlefield); });
}

void PanelBattleList::RequestRoom(const Battlefield& battlefield)
{
    Ask<LobbyCreateRoomReq, LobbyCreateRoomRep>(
        this, {.roomType = battlefield.memberType, .battlePrototypeId = battlefield.id},
        [this, battle = battlefield.id](const auto& reply) {
            OpenRoom(reply.roomType, battle, reply.roomId);
            CloseList();
        },
        [this] { CloseList(); });
}

void PanelBattleList::ShowRoom(const LobbyJoinRoomRep::Data& room)
{
    if (!PanelLobbyRoom::IsInRoom) OpenRoom(room.roomType, room.battlePrototypeId, room.roomId);
    for (const Item& item : _items)
        if (item->bf->id == room.battlePrototypeId) {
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
