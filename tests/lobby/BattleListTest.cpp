#include "client/lobby/battles/PanelBattleInfoMain.h"
#include "client/lobby/battles/PanelBattleList.h"
#include "client/lobby/battles/PanelBattleListBigItem.h"
#include "client/lobby/battles/PanelBattleListSmallItem.h"
#include "client/lobby/battles/PanelBattleMessageBox.h"
#include "client/lobby/battles/PanelLobbyRoom.h"
#include "tests/lobby/LobbyTest.h"

class BattleListTest : public LobbyTest {
protected:
    static LobbyBattles Offer(int32_t battlefield) { return {.battleId = battlefield, .roomMaxMemberCnt = 5}; }

    void OfferBattles(std::vector<LobbyBattles> battles)
    {
        ChooseBattleTypeRep::Data list;
        for (const LobbyBattles& battle : battles)
            list.battleList.push_back(Share(battle));
        server.Answer<ChooseBattleTypeReq>(list);
    }
    static Ref<ui::List> CardsOf(Ref<PanelGameLobby> lobby)
    {
        return lobby->BattleList->Owner().Get<PanelBattleList>()->ItemList;
    }
    template <class Card = PanelBattleListSmallItem>
    static Ref<Card> CardOf(Ref<PanelGameLobby> lobby, int index = 0)
    {
        return CardsOf(lobby)->GetChild(index)->Owner().Get<Card>();
    }
};

TEST_F(BattleListTest, Pictures)
{
    role.gangId = 3;
    OfferBattles({Offer(River), Offer(River), Offer(Ranked), Offer(League)});
    const auto lobby = OpenLobby();
    Click(lobby->BattleField);
    Picture("battles.png");
    Click(CardOf(lobby), "OnBattleInfoClick");
    Picture("info.png");
}
