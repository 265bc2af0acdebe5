/*
 * Shows one battle of the alliance and leads into it. The bean given to SetData drives everything:
 * its state picks the text, the page and what a click on joining does. A running battle is entered
 * through BattleEntry, while one that is still gathering leads to its room, either opened directly
 * or joined through the lobby. The name, the icon and the kind of battle come from the battlefield
 * table, which may lack the entry, so users of FindBattlefield test for null.
 */
#include "client/alliance/league/PanelGangBattleItem.h"

#include "client/alliance/league/PanelParticipantsDialog.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "engine/Log.h"
#include "toolkit/design/Format.h"

PANEL(PanelGangBattleItem, nodes(Name, People, State, Icon),
      clicks(OnShowPlayersClick, OnJoinBattleClick, OnOpenBattleClick), controllers(Battle_State));

// Of a GangBattleBean.
enum BattleState { Gathering = 1, Running, Preparing, Over, Left };

static const Battlefield* FindBattlefield(const GangBattleBean& battle)
{
    return Config<TBattlefield>().Get(battle.battlefieldPrototypeId);
}

void PanelGangBattleItem::SetData(const Shared<GangBattleBean>& bean)
{
    _battleBean = bean;
    SkeinPanel::SetData();
}

void PanelGangBattleItem::UpdateView()
{
    const Battlefield* battlefield = FindBattlefield(*_battleBean);
    // The row is still filled: name and icon stay empty, while the state and the numbers come from
    // the bean.
    if (!battlefield) Log::Error("can't find battlefile by id");
    const int32_t id = _battleBean->battleInstanceId;
    const std::string name = battlefield ? battlefield->name() : "";
    // With the name Plain and instance 42 the text is Plain(ID:42); without a positive id it is
    // the name alone.
    Name->SetText(id > 0 ? ui::Format("{0}(ID:{1})", {name, id}) : name);
    ShowIcon(Icon, battlefield ? battlefield->icon() : "");
    ShowState();
}

void PanelGangBattleItem::ShowState()
{
    const GangBattleBean& battle = *_battleBean;
    // Gathering and Preparing share the last text. The page below tells them apart, but puts Left
    // together with Over.
    const char* key = battle.state == Running ? "LOBBY_BATTLE_STATE_OPEN"
                      : battle.state == Over  ? "LOBBY_BATTLE_STATE_CLOSE"
                      : battle.state == Left  ? "LOBBY_BATTLE_STATE_QUIT"
                                              : "LOBBY_BATTLE_STATE_PREPARE";
    // Just Over drops the time and the members; a battle in state Left still shows both.
    const bool isOver = battle.state == Over;
    const std::string time = Utility::SecondsToTimeLeftString(static_cast<double>(battle.startYetTime));
    State->SetText(Localization::Get(key) + (isOver ? "" : "(" + time + ")"));
    People->SetText(isOver ? "" : ui::Format("{0}/{1}", {battle.curMemberCnt, battle.maxMemberCnt}));
    SetPage("Battle_State", battle.state == Running     ? "running"
                            : battle.state == Gathering ? "gathering"
                            : battle.state == Preparing ? "preparing"
                                                        : "over");
}

void PanelGangBattleItem::OnShowPlayersClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelParticipantsDialog>()->SetData(_battleBean->roomId,
                                                                             _battleBean->battleInstanceId);
}

// The state is one value, so no more than one of the three branches runs. For Over and Left the
// click does nothing.
void PanelGangBattleItem::OnJoinBattleClick(ui::Event&)
{
    if (_battleBean->state == Preparing) Tell("GANG_BATTLE_MESSAGE");
    if (_battleBean->state == Running) EnterBattle();
    if (_battleBean->state == Gathering) EnterRoom();
}

void PanelGangBattleItem::EnterBattle()
{
    const auto entry = BattleEntry::Instance();
    if (!entry) return;
    const LobbyBattlecopyBean& instance = _battleBean->battleInstanceBean;
    // An open instance can be entered with the data at hand. Otherwise BattleEntry is given a copy
    // of the instance first, and entry is then requested by id.
    if (instance.state == LobbyBattlecopyBean::Open) {
        entry->EnterBattleScene(instance);
    } else {
        entry->BattleCopyBean = Share(instance);
        entry->RequestEnterBattle(_battleBean->battleInstanceId);
        Monitor::BackToBattleFromGangBattleUI(_battleBean->battlefieldPrototypeId);
        Monitor::EnterGangBattle(_battleBean->battlefieldPrototypeId);
    }
    // Reported on both ways, unlike the two reports above, which belong to the requested entry.
    Monitor::RoleBattleGangRoomEnter();
}

// Finds the surrounding window by its name, so a renamed panel has to be renamed here too.
static void CloseWindow()
{
    UIManager::Instance()->RemovePopupPanel(UIManager::Instance()->FindPopup("PanelLobbyManageGang"));
}

// The role may be in the room already.
void PanelGangBattleItem::EnterRoom()
{
    const auto lobby = LobbyScreen::Current();
    const Battlefield* battlefield = FindBattlefield(*_battleBean);
    // The short way needs the table's entry, the lobby's screen and a room id above 0. If one is
    // missing, or the role isn't in a room for this kind of battle, the request below is sent
    // instead.
    if (battlefield && lobby && _battleBean->roomId > 0) {
        const auto known = lobby->GetBattleState(static_cast<LobbyScreen::BattleButton>(battlefield->memberType));
        if (known && known->state == LobbyBattlecopyBean::InRoom) {
            UIManager::Instance()->OpenPanel("PanelLobbyRoom", battlefield->memberType, battlefield->id,
                                             _battleBean->roomId);
            // The window closes just on this way; after the request it is left open here.
            return CloseWindow();
        }
    }
    // The lobby's screen shows the room, or says why there is none.
    Ask<LobbyJoinRoomReq, LobbyJoinRoomRep>(this, {.battlePrototypeId = _battleBean->battlefieldPrototypeId},
                                            [](const auto&) {});
}

// The battles on offer stand on the lobby's screen, behind this window.
void PanelGangBattleItem::OnOpenBattleClick(ui::Event&)
{
    constexpr int32_t AnyKind = 0;
    const auto lobby = GameLobbyManager::Instance();
    // Without the lobby there is nothing behind the window to choose from, so it stays open.
    if (!lobby) return;
    lobby->EnterSelectBattle(Battlefield::Alliances, AnyKind);
    CloseWindow();
}
