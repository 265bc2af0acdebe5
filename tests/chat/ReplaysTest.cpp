/*
 * Checks battle replays from the bytes of a recording up to the windows that show them. GangAt
 * builds recorded frames, which the first tests hand straight to Replay and which the ReplaysTest
 * fixture zips and offers on an HTTP server on the same machine. The fixture's constructor sets
 * the server's answers, opens the lobby and then the list of replays, so its tests start with that
 * list in page. Downloads take real time on another thread, so tests poll for them with Wait,
 * while playback is moved on with Pass.
 */
#include "client/chat/messages/PanelMessagesMain.h"
#include "client/chat/replays/HttpDownLoadHelper.h"
#include "client/chat/replays/PanelBattleReplaysListMain.h"
#include "client/chat/replays/PanelGangRankDialogMain.h"
#include "client/chat/replays/PanelReplaysDescDialog.h"
#include "client/chat/replays/PanelReplaysMain.h"
#include "client/core/Archive.h"
#include "client/core/GameSwitches.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/map.h"
#include "engine/assets/Download.h"
#include "engine/files/Files.h"
#include "protocol/codec/Frame.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/ls/common.h"
#include "standin/net/HttpServer.h"
#include "tests/fixtures/InLobby.h"
#include "tools/content/Maps.h"
#include "tools/folders/Folders.h"

#include <fmt/format.h>
#include <zlib.h>

#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;

static constexpr int64_t FiveMinutes = 300000;

// Moments are five minutes apart and begin at 1000, so moment 2 gets the time 601000. Losses are
// booked on the first territory of the list: with a nonzero dead the list must not be empty, or
// at(0) throws, while with zero an empty list will do.
static std::string GangAt(int64_t moment, int64_t gang, const std::string& name, int32_t score,
                          std::vector<int32_t> territories, int64_t dead = 0)
{
    SynVideoGangData::Data data{.gangId = gang,
                                .score = score,
                                .terIdList = territories,
                                ._gangName = name,
                                .time = 1000 + moment * FiveMinutes};
    if (dead) data.terDead.insert(territories.at(0), dead);
    return qvio::ToFrame(SynVideoGangData::PROTOCOL_TYPE, qvio::ToBytes(data).View());
}

static std::shared_ptr<const Replay> Read(const std::string& file)
{
    return Replay::Read({reinterpret_cast<const uint8_t*>(file.data()), file.size()});
}

TEST(ReplayTest, KnowsHowTheBattleStoodAtEachMoment)
{
    // A recording holds frames of other protocols too. This one stands between two gangs of the
    // same moment and must be passed over without losing what follows it.
    const std::string login = qvio::ToFrame(LobbyLoginRep::PROTOCOL_TYPE, qvio::ToBytes(LobbyLoginRep::Data{}).View());
    const std::string file = GangAt(0, 1, "Red", 10, {1, 2}, 5) + login + GangAt(0, 2, "Blue", 20, {3}) +
                             GangAt(1, 2, "Blue", 30, {2, 3}, 7) + GangAt(2, 1, "Red", 5, {1});
    // The first 30 bytes come once more after the last frame, and must change neither the moments
    // nor the end.
    const auto replay = Read(file + file.substr(0, 30));
    ASSERT_TRUE(replay);
    const auto held = [&](int64_t time) {
        std::string text;
        for (const auto& gang : replay->GangsAt(replay->MomentAt(time)))
            text += fmt::format("{} {} ", gang->gangName(), gang->terIdList.size());
        return text;
    };
    EXPECT_EQ(held(1000), "Red 2 Blue 1 ");
    // The time is 451000, between the moments at 301000 and 601000, so the earlier one counts. Red
    // has no frame there and keeps its 2 territories from moment 0, while Blue already has its new
    // 2.
    EXPECT_EQ(held(1000 + FiveMinutes * 3 / 2), "Red 2 Blue 2 ");
    EXPECT_EQ(held(replay->End()), "Red 1 Blue 2 ");
    EXPECT_EQ(replay->LossesAt(replay->Start()), (std::map<int32_t, int64_t>{{1, 5}}));
    // Unlike territories, losses aren't carried on: moment 1 gives only the 7 in territory 2,
    // without the 5 of moment 0.
    EXPECT_EQ(replay->LossesAt(replay->MomentAt(1000 + FiveMinutes)), (std::map<int32_t, int64_t>{{2, 7}}));
    EXPECT_TRUE(Read(GangAt(0, 1, "Red", 10, {1}))) << "a battle can end within its first minutes";
    EXPECT_FALSE(Read("no frames at all"));
}

TEST(ReplayTest, IsAlsoReadFromPackedFrames)
{
    // Takes a frame apart and puts its compressed body into a LogicCompressDataRep. The inner
    // protocol number has to travel in the wrapper, because the outer frame bears the wrapper's
    // own.
    const auto pack = [](const std::string& frame) {
        int32_t pid = 0;
        qvio::ByteView body;
        qvio::ReadFrame({reinterpret_cast<const uint8_t*>(frame.data()), frame.size()}, pid, body);
        std::vector<uint8_t> packed(compressBound(body.size()));
        // For zlib this is first the room in the buffer and afterwards the packed length, so only
        // that many bytes may go into the wrapper.
        uLongf size = packed.size();
        compress(packed.data(), &size, body.data(), body.size());
        const LogicCompressDataRep::Data wrapper{.protocolId = pid,
                                                 .compressData = qvio::Octets({packed.data(), size})};
        return qvio::ToFrame(LogicCompressDataRep::PROTOCOL_TYPE, qvio::ToBytes(wrapper).View());
    };
    // Plain and packed frames are mixed in one recording. The 3 territories at the end can only
    // come from the packed one.
    const auto replay = Read(GangAt(0, 1, "Red", 10, {1, 2}) + pack(GangAt(1, 1, "Red", 20, {1, 2, 3})));
    ASSERT_TRUE(replay);
    EXPECT_EQ(replay->GangsAt(replay->End()).at(0)->terIdList.size(), 3u);
}

TEST(HttpDownLoadHelperTest, SizesHaveOneLetter)
{
    // A letter stands for a step of 1024: 5 << 29 is 2.5 times 2^30, hence 2.50G. Plain bytes get
    // no decimals, and T is the last letter, so 3 << 50 stays at 3072.00T.
    const std::pair<int64_t, const char*> cases[] = {{512, "512B"},
                                                     {1023, "1023B"},
                                                     {1536, "1.50K"},
                                                     {int64_t{1} << 20, "1.00M"},
                                                     {int64_t{5} << 29, "2.50G"},
                                                     {int64_t{3} << 50, "3072.00T"}};
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(HttpDownLoadHelper::GetFileSize(bytes), text);
}

// The lobby with a file server, which has one replay and the map that it was played on.
class ReplaysTest : public InLobby {
protected:
    ReplaysTest()
    {
        const std::vector<int32_t> all = Territories(12);
        std::string frames;
        // Red Wolves gain 1000 points a moment, while Iron Legion stay at 7000 after the first, so
        // the lead changes on the way: 5000 to 7000 at moment 5, but 11000 to 7000 at moment 11.
        // At moment 0 the Wolves have no territory, which GangAt allows since their losses are 0
        // as well.
        for (int moment = 0; moment < 12; moment++)
            frames += GangAt(moment, 1, "Red Wolves", 1000 * moment, Territories(moment), 40 * moment) +
                      GangAt(moment, 2, "Iron Legion", moment ? 7000 : 0, {all[(11 - moment) % all.size()]});
        SynVideoCommonData::Data end{
            .gangRankInfoList = {Share(LogicGangRankInfo{.rank = 1, ._name = "Red Wolves", ._leader = "Ann"})}};
        frames += qvio::ToFrame(SynVideoCommonData::PROTOCOL_TYPE, qvio::ToBytes(end).View());
        archive = content::Zip({{"41", frames}});
        GameSwitches::Set(R"({"videoServer":"127.0.0.1:1"})");
        server.Answer<LobbySelectSceneHistoryReq>(LobbySelectSceneHistoryRes::Data{.sceneList = {41}});
        server.Answer<VideoMapDataURLReq>(VideoMapDataURLRep::Data{._urlPrefix = Address("/maps/7/")});
        list._videoUrlPrefix = Address("/");
        // Scene 41 is the one with a file, at /1/41.zip. Scene 42 began later, so it stands above
        // 41 in the list, and its download gets a 404.
        list.scenes.insert(41,
                           Share(BattleBean{.battleId = 1, ._gangName = "Red Wolves", .startTime = Morning - 9000000}));
        list.scenes.insert(42, Share(BattleBean{.battleId = 1, ._gangName = "Dust", .startTime = Morning - 1000}));
        server.Answer<VideoDataURLReq>(list);
        server.Answer<GetGemShopReq>(GetGemShopRep::Data{}); // the lobby asks, and a window would wait for it too
        UIManager::Instance()->Init();
        OpenLobby();
        Open<PanelMessagesMain>(static_cast<int32_t>(EMessageTab::e_battleReplays));
        page = Scene::Get<PanelBattleReplaysListMain>();
    }
    // The switches are static and would otherwise reach into the tests that follow.
    ~ReplaysTest() override { GameSwitches::Set("{}"); }

    // Built at the first call and then shared, so the map that is served and the territories in
    // the frames come from the same archive.
    static const std::string& River()
    {
        static const std::string map = content::MakeMap(InSource("content"), "river");
        return map;
    }
    // So many of the map's territories.
    static std::vector<int32_t> Territories(int count)
    {
        static const std::vector<int32_t> all = [] {
            std::vector<int32_t> ids;
            Utils::Unzip(River(), [&](const std::string&, std::string bytes) {
                MapDataSet map;
                qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
                map.Unmarshal(os);
                for (const auto& [territory, cut] : map._subarea.cuts)
                    ids.push_back(territory);
            });
            return ids;
        }();
        // A map with fewer territories gives fewer than asked for, which is why the constructor
        // takes its index modulo the size.
        return {all.begin(), all.begin() + std::min<size_t>(count, all.size())};
    }

    std::string Address(const std::string& path) { return fmt::format("http://127.0.0.1:{}{}", files.Port(), path); }
    // Answers the file server's requests. Of a range such as "bytes=100-" the first 6 characters
    // are skipped and stoul stops at the dash, so the reply is the archive from byte 100 on. A
    // range that starts at the end or beyond gets 416 and leaves resumedAt as it was.
    std::optional<standin::HttpReply> Answer(const standin::HttpRequest& request)
    {
        if (request.path == "/maps/7/river.zip") return standin::HttpReply{.body = River()};
        if (request.path != "/1/41.zip") return standin::HttpReply{.status = 404};
        // A test that sets isHeld has to clear it again, or a request for the replay never leaves
        // this loop.
        while (isHeld)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const auto range = request.headers.find("range");
        if (range == request.headers.end()) return standin::HttpReply{.body = archive};
        const size_t begin = std::stoul(range->second.substr(6));
        if (begin >= archive.size()) return standin::HttpReply{.status = 416};
        resumedAt = begin;
        return standin::HttpReply{.status = 206, .body = archive.substr(begin)};
    }
    // Real time passes until this is so.
    void Wait(const std::function<bool()>& condition)
    {
        // Each turn sleeps a millisecond and lets the client settle, for at most 5000 turns. A
        // condition that stays false fails the test without ending it, so the caller's next lines
        // still run.
        for (int i = 0; i < 5000 && !condition(); i++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Settle();
        }
        EXPECT_TRUE(condition());
    }

    std::string archive;
    // Atomic, like isHeld, because Answer uses both for the server while the test reads or sets
    // them.
    std::atomic<size_t> resumedAt = 0;
    std::atomic<bool> isHeld = false;
    VideoDataURLRep::Data list;
    standin::ServerThread thread;
    // Declared after the archive and the flags that Answer uses, so it is destroyed before them.
    // It also exists before the constructor's body runs, which needs its port for the addresses.
    standin::HttpServer files{thread, [this](const auto& request) { return Answer(request); }};
    Ref<PanelBattleReplaysListMain> page;
};

TEST_F(ReplaysTest, ThePlayersOwnAreNotMissingBeforeTheLobbyHasNamedThem)
{
    // The constructor's page already has its answer, so the panels are closed and opened again
    // with the request left unanswered.
    UIManager::Instance()->RemoveAllPopPanel();
    server.Ignore<LobbySelectSceneHistoryReq>();
    Open<PanelMessagesMain>(static_cast<int32_t>(EMessageTab::e_battleReplays));
    page = Scene::Get<PanelBattleReplaysListMain>();
    page->GTabCom->GetController("tab")->SetSelectedPage("mine");
    EXPECT_THAT(Text(page->Panel), testing::Not(HasSubstr("There are no replays here.")));
    // Only an empty answer makes the list truly empty; until then the page may not say so.
    server.Send(LobbySelectSceneHistoryRes::Data{});
    Settle();
    EXPECT_THAT(Text(page->Panel), HasSubstr("There are no replays here."));
}

TEST_F(ReplaysTest, AReplayIsDownloadedAndPlayed)
{
    const auto file = Files::DataFolder() / "41.zip";
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(HasSubstr("Dust"), HasSubstr("Red Wolves")));
    Picture("replays.png");
    ClickItem(page->GItemList, 1);
    Wait([this] { return IsOpen<PanelConsumeDialog>(); });
    EXPECT_EQ(Text(Opened<PanelConsumeDialog>()->CancelBtn), "No");
    Agree();
    Wait([&] { return HttpDownLoadHelper::IsThere(file); });

    ClickItem(page->GItemList, 1);
    const auto viewer = Opened<PanelReplaysMain>();
    ASSERT_TRUE(viewer);
    Wait([&] { return viewer->IsPlaying(); });
    // Playback goes one moment on per unit of Pass, so this is moment 5, where the Wolves have
    // 5000 points.
    Pass(5);
    EXPECT_THAT(Texts(viewer->GRankList), ElementsAre(HasSubstr("Iron Legion"), HasSubstr("Red Wolves  5000")));
    Picture("replay.png");
    // On the way the player stops, and jumps ahead, to whole five minutes of the battle.
    Click(viewer, "OnPlayClick");
    Pass(3);
    EXPECT_EQ(viewer->GProgressTimeText->GetText(), "00:05 / 00:11");
    // This lands on the last moment, 11, as the 11000 points show.
    viewer->GReplaysSlider->SetValue(95);
    viewer->GReplaysSlider->onChange.Raise(*std::make_unique<ui::Event>(viewer->GReplaysSlider));
    EXPECT_THAT(Texts(viewer->GRankList)[0], HasSubstr("Red Wolves  11000"));
    Click(viewer, "OnPlayClick"); // it begins anew
    Click(viewer, "OnAddClick");
    Pass(2);
    EXPECT_EQ(viewer->GProgressTimeText->GetText(), "00:04 / 00:11") << "at twice the speed";
    Click(viewer, "OnSubClick");
    Pass(2);
    EXPECT_EQ(viewer->GProgressTimeText->GetText(), "00:06 / 00:11");

    Click(viewer, "OnOpenRankClick");
    EXPECT_THAT(Texts(Opened<PanelGangRankDialogMain>()->GItemList), ElementsAre(HasSubstr("Red Wolves  Ann")));
    Picture("replay_rank.png");
    Click(Opened<PanelGangRankDialogMain>(), "OnCloseClick");
    Click(viewer, "OnInformationClick");
    Picture("replay_help.png");
    EXPECT_TRUE(IsOpen<PanelReplaysDescDialog>());
}

// On a slow line.
TEST_F(ReplaysTest, WhoeverLeavesBeforeADownloadIsOfferedGoesOnAtOnce)
{
    // With the reply held back, the wait is still on when the page closes, so only the closing can
    // end it.
    isHeld = true;
    ClickItem(page->GItemList, 1);
    EXPECT_TRUE(Waiting::IsAny());
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_FALSE(Waiting::IsAny());
    isHeld = false;
}

TEST_F(ReplaysTest, AReplayThatIsNotThereIsNotOffered)
{
    // The first row is scene 42, for which the server has no file.
    ClickItem(page->GItemList, 0);
    Wait([] { return !Waiting::IsAny(); });
    EXPECT_EQ(TakeNotice(), "This replay can't be downloaded now.");
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>());
}

TEST_F(ReplaysTest, ThePlayersOwnBattlesBeginWithTheLatest)
{
    // This list hides the fixture's member of the same name. New answers count only for new
    // requests, so the panels are reopened below. No battle has a start time set, so the times
    // can't tell them apart.
    VideoDataURLRep::Data list;
    LobbySelectSceneHistoryRes::Data own;
    for (int32_t scene = 1; scene <= 40; scene++) {
        list.scenes.insert(scene, Share(BattleBean{.battleId = 1}));
        own.sceneList.push_back(scene);
    }
    server.Answer<VideoDataURLReq>(list);
    server.Answer<LobbySelectSceneHistoryReq>(own);
    UIManager::Instance()->RemoveAllPopPanel();
    Open<PanelMessagesMain>(static_cast<int32_t>(EMessageTab::e_battleReplays));
    page = Scene::Get<PanelBattleReplaysListMain>();
    ExpectFromTop(page->GItemList, [&] { Click(page->GTabCom->GetChild(1)); });
}

TEST_F(ReplaysTest, ADownloadThatHasAllItsBytesIsWhole)
{
    // Nothing is left to fetch: a request for the rest would start at the archive's size and get
    // 416, yet the file must still end up under its final name.
    Files::Write(Files::DataFolder() / "41.zip.part", archive);
    Click(page->GTabCom->GetChild(1));
    Wait([this] { return Texts(page->GItemList).at(0).find("100.00%") != std::string::npos; });
    ClickItem(page->GItemList, 0);
    Wait([] { return HttpDownLoadHelper::IsThere(Files::DataFolder() / "41.zip"); });
}

TEST_F(ReplaysTest, ADownloadGoesOnWhereItStood)
{
    const auto file = Files::DataFolder() / "41.zip";
    // A download that has begun goes on at the click, with no question to agree to. The server
    // then sends from byte 100, and the final comparison shows that both pieces were joined
    // without a gap or overlap.
    Files::Write(Files::DataFolder() / "41.zip.part", archive.substr(0, 100));
    Click(page->GTabCom->GetChild(1));
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(HasSubstr("100B")));
    ClickItem(page->GItemList, 0);
    Wait([&] { return HttpDownLoadHelper::IsThere(file); });
    EXPECT_EQ(resumedAt, 100u);
    EXPECT_EQ(Files::Read(file), archive);

    Click(page->GTabCom->GetChild(2));
    Click(page, "OnLocalEditClick");
    const auto row = page->GItemList->GetChild(0)->Owner().Get<PanelBattleReplaysListItem>();
    EXPECT_FALSE(IsShown(row->Panel->GetChild(row->Panel->CountChildren() - 1))) << "it can't be played meanwhile";
    Click(row, "GEditBtn");
    Click(page, "OnDeleteClick");
    EXPECT_EQ(Text(Opened<PanelConsumeDialog>()->CancelBtn), "No");
    Agree();
    EXPECT_FALSE(HttpDownLoadHelper::IsThere(file));
    EXPECT_EQ(page->GItemList->CountChildren(), 0);
}
