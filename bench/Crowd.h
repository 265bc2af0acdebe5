/*
 * Sets up a battlefield with a given number of units and moves it on by one sixtieth of a second
 * at a time, with no server behind it. Prepare comes first: it loads the content and takes over
 * the clock, which Crowd then moves by hand. Crowd builds the scene, lets the units enter and
 * sends some of them off, all by raising the messages a server would send through Tell. After that
 * a benchmark calls Pass once for each frame it measures. Scene, session and content are shared by
 * the whole process, so one Crowd should be gone before the next is made.
 */
#pragma once

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/Archive.h"
#include "client/core/CommonConfig.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/scenes/Game.h"
#include "config/tables/map.h"
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/files/Files.h"
#include "tools/content/Assets.h"
#include "tools/content/Data.h"
#include "tools/content/Maps.h"
#include "tools/folders/Folders.h"

#include <filesystem>
#include <memory>
#include <vector>

// A crowded battlefield: every sixth object is on its way, and there are a hundred blows a second.
namespace {

// Me is also the id of the main player, so units owned by Me are the player's own and those of Foe
// belong to another.
constexpr int64_t Me = 7, Foe = 9;
constexpr double Frame = 1 / 60.0;
constexpr float Spacing = 20;

// As it comes from the servers.
struct Content {
    std::vector<std::shared_ptr<Bundle>> bundles;
    content::Files tables;
    // Made before the constructor's body runs, because the callback there reads straight into it.
    std::shared_ptr<MapDataSet> map = std::make_shared<MapDataSet>();

    Content()
    {
        content::Bundles packed;
        content::Faults faults;
        content::AddAssets(InSource("content"), packed);
        const content::Files maps = content::MakeMaps(InSource("content"), packed, faults);
        tables = content::MakeConfig(InSource("content"), faults);
        for (const auto& [name, files] : packed)
            BuiltIn::Add(bundles.emplace_back(Bundle::Open(content::Zip(files), name)));
        // Every entry of the archive is read into the same map, each through a stream of its own.
        Utils::Unzip(maps.at("river"), [&](const std::string&, std::string bytes) {
            qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
            map->Unmarshal(os);
        });
    }
};

// The content is built once in a process, on the first call, since making it from the sources is
// long work. Later calls hand the same bundles and the same map over again, but parse the tables
// into a new set.
void LoadContent()
{
    static const Content content;
    for (const auto& bundle : content.bundles)
        ResourceLoader::Instance()->AddBundle(bundle, {.packageName = bundle->Name(), .assetsName = bundle->Files()});
    auto set = std::make_unique<ConfigSets>();
    for (const auto& [name, bytes] : content.tables)
        set->ParseConfig(name, {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    ConfigSets::Use(std::move(set));
    ResourceLoader::SetIsReady(true);
    TerrainDatabase::ChangeMap(content.map);
}

// Goes straight to the listeners of the message's protocol type, so neither bytes nor a socket are
// part of what is measured.
template <class Message>
void Tell(typename Message::Data news)
{
    SocketWorker::Listeners(Message::PROTOCOL_TYPE).Raise(Share(std::move(news)));
}

class Crowd {
public:
    explicit Crowd(int32_t count) : count(count)
    {
        Object::Make("PlayerManager")->Add<PlayerManager>();
        // The player's id and the battle's data are in place before Game and the scene are made.
        PlayerManager::MainPlayer()._id = Me;
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = Me, .battleId = 1});
        Object::Make("Game")->Add<Game>();
        BattleScene::Current().Build();
        Loop::Frame();
        Game::Instance()->StopRoutines(); // it would look for its servers
        MoveToEnter::Data enter;
        // All units enter in a single message, and before the first order to move names one of
        // them.
        for (int32_t i = 0; i < count; i++)
            enter.enterList.push_back(Share(MakeUnit(i)));
        Tell<MoveToEnter>(std::move(enter));
        for (int32_t i = 0; i < count; i += 6)
            Go(i);
        // Runs the crowd in before a benchmark starts to measure: 70 frames for 300 units, 160 for
        // 3000.
        for (int frame = 0; frame < count / 30 + 60; frame++)
            Pass();
    }
    ~Crowd() { Scene::Clear(); }

    void Pass()
    {
        Clock::Pass(Frame);
        // A frame is due 1.67 blows, so it strikes once or twice and carries the fraction over to
        // the next: 1.67 gives one blow and leaves 0.67, then 2.33 gives two.
        blows += 100 * Frame;
        for (; blows >= 1; blows--)
            Strike();
        // Each gets a new way now and then.
        Go(turn = (turn + 6) % count);
        Loop::Frame();
    }

private:
    // Even numbers belong to Me and odd ones to Foe, so neighbours are enemies.
    static MapObjId IdOf(int32_t i) { return {.owner = i % 2 ? Foe : Me, .instance = i}; }
    // A grid a hundred units wide: number 250 stands in column 50 of row 2, at (1000, 40).
    Vector2D PlaceOf(int32_t i) const { return {float(i % 100) * Spacing, float(i / 100) * Spacing}; }
    EnterAttr MakeUnit(int32_t i) const
    {
        constexpr int32_t weapons[] = {1001, 1003, 1004, 1002};
        EnterAttr unit{.id = IdOf(i), .level = 1, .curpos = PlaceOf(i), .lastUpdateTime = 1000};
        unit.objAttr = {.speed = 10, .viewRadius = 50, .coliRadius = 3, .weaType = weapons[i % 4]};
        unit.objAttr.curState.value = 1 << MapObjState::IDLE;
        return unit;
    }
    void Go(int32_t i)
    {
        // The way begins at the unit's place in the grid, wherever its last one has taken it.
        const Vector2D from = PlaceOf(i);
        Tell<MoveBroadcast>(
            {.id = IdOf(i), .curPos = from, .toList = {{from.x + 300, from.y}, {from.x, from.y + 300}}});
    }
    void Strike()
    {
        // Picks a number one above a multiple of six, and its neighbour: the first blow has 7 %
        // 300 = 7, so 7 strikes 8, Foe against Me. The units sent off by the constructor are
        // multiples of six and stay out of it. The count must not leave 1 or 2 when divided by
        // six, or the last pair would name a unit that has not entered.
        const int32_t attacker = int32_t(++strikes * 7 % uint32_t(count)) / 6 * 6 + 1, defender = attacker + 1;
        const FightObjAttr fight{IdOf(attacker), PlaceOf(attacker), IdOf(defender), PlaceOf(defender)};
        const BattleMapObjInfo info{
            .curState = {.value = 1 << MapObjState::ATTACK}, .speed = 10, .curHp = 50, .maxHp = 100};
        Tell<MapStartAttack>({.fightAttrObj = fight, .curState = info.curState});
        // The time grows with every blow and starts above the units' lastUpdateTime of 1000, so no
        // result is older than what it changes.
        Tell<MapAttackResult>(
            {.fightAttrObj = fight, .attackerInfo = info, .defenderInfo = info, .time = 2000 + strikes});
    }

    const int32_t count;
    int32_t turn = 0;
    uint32_t strikes = 0;
    double blows = 0;
};

void Prepare()
{
    Files::SetDataFolder(std::filesystem::temp_directory_path() / "bench");
    CommonConfig::Use("storeChannel:bench");
    // Takes whatever arguments it is given and does nothing with them.
    SocketWorker::Take([](auto...) {});
    LoadContent();
    Clock::Take(0);
}

}
