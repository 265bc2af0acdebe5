#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/commands/QueuedOrder.h"
#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/hud/commands/PanelCommandsItem.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/SelectHandler.h"
#include "client/battle/select/Selector.h"
#include "client/core/Session.h"
#include "client/session/Game.h"
#include "client/session/GameManager.h"
#include "engine/Scene.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/ls/view.h"
#include "tests/battle/MapTest.h"
#include "tests/battle/ObjectsTest.h"

// The player selects, presses a command and taps the map.
class OrdersTest : public ObjectsTest {
protected:
    enum Command { Stop = 1, Move = 2, Assault = 7, Attack = 8, Hold = 9, March = 11, Follow = 13 };
    static constexpr Vector3 Meadow{1100, 0, 1700};

    OrdersTest()
    {
        static const auto map = MapTest::Load();
        TerrainDatabase::ChangeMap(map);
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = Me, .battleId = 1});
        // Not active: it would look for its servers.
        Object::Make("session", {}, false)->Add<Game>();
        const auto scene = Object::Make("map");
        scene->Add<PlayerManager>();
        scene->Add<GameManager>();
        scene->Add<TerrainCamera>();
        scene->Add<Selector>();
        scene->Add<SelectHandler>();
        scene->Add<CommandManager>();
        PlayerManager::MainPlayer()._id = Me;
        UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
        Settle();
        TerrainCamera::Instance()->LookAtLogicPosImmediate(Meadow);
        Enter({At(Id(Me, 1), 0), At(Id(Me, 2), 10), At(Id(Me, 3), 20), At(Id(Foe), 60)});
    }
    ~OrdersTest() override { TerrainDatabase::ChangeMap(nullptr); }

    // So far east of the meadow's middle.
    static EnterAttr At(const MapObjId& id, float east) { return Unit(id, {Meadow.x + east, Meadow.z}); }

    // By instance.
    void Select(const std::vector<int32_t>& units)
    {
        std::vector<PickInfo> picks;
        for (int32_t each : units)
            picks.push_back(PickInfo::Of(*Find(Id(Me, each))));
        Selector::Instance()->SetMultiSelections(picks);
        Settle();
    }
    void Press(Command command)
    {
        Click(PanelCommands::Instance()->ItemList->GetChild(std::to_string(command)));
    }
    void Tap(Vector3 place)
    {
        const Vector3 screen = TerrainCamera::Instance()->LogicPosToScreen(place);
        Selector::Instance()->HandleSimpleTap({screen.x, screen.y});
        Settle();
    }
    static std::string Bar() { return Text(PanelCommands::Instance()->Panel); }
};

TEST_F(OrdersTest, AMoveTakesAllWhoCanGo)
{
    Select({1, 2, 3});
    Picture("hud_several.png");
    Press(Move);
    Picture("hud_move.png");
    Tap(Meadow + Vector3(0, 0, 40));
    const auto move = server.Last<MoveFindPathReqBatch>();
    ASSERT_TRUE(move);
    EXPECT_EQ(move->beans.size(), 3u);
    Picture("hud_moved.png");
}
