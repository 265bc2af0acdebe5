#pragma once

#include "client/lobby/battles/PanelBattleListItemData.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

class PanelGameLobbyBattleState;

// The battles of one kind, a card each, between the main screen and a battle: queue for one alone, or go into a room.
class PanelBattleList : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Text> TitleText, EmptyText;
    void OnCloseClick(ui::Event& event);

    void SetData(Ref<PanelGameLobbyBattleState> strip);
    // The type is that of the request; the other one is a BattleTab, 0 for all.
    void RequestBattleList(int32_t type, int32_t roleBattleType);
    // That the role has just joined.
    void ShowRoom(const LobbyJoinRoomRep::Data& room);

    // For its cards.
    using Item = Shared<PanelBattleListItemData>;
    void OnQuickInClick(const Item& item);
    void OnJoinRoomClick(const Item& item);
    const Ref<PanelGameLobbyBattleState>& Strip() const { return _battleBattleState; }

protected:
    void Start() override;

private:
    void OnChooseBattleTypeRep(const ChooseBattleTypeRep::Data& reply);
    bool IsInTab(const LobbyBattles& battle) const;
    static BtnState GetBtnState(const Battlefield& battlefield, const LobbyBattles& battle);
    void ShowCards();
    void RequestOpenRoom(const Item& item);
    void RequestRoom(const Battlefield& battlefield);
    void OpenRoom(int32_t roomType, int32_t battle, int64_t room);
    void CloseList();

    Ref<PanelGameLobbyBattleState> _battleBattleState;
    std::vector<Item> _items;
    int32_t _type = 0;
    int32_t _roleBattleType = 0;
};
