#include "tests/core/LoadingTest.h"

#include "client/core/loading/GameDataLoadManager.h"
#include "client/core/loading/HotfixScripts.h"
#include "config/tables/battlefield_reward.h"
#include "protocol/messages/lobby/social.h"
#include "protocol/messages/ls/prizepool.h"
#include "toolkit/stage/PanelClass.h"
#include "toolkit/widgets/Text.h"

namespace {

class PanelScripted : public Component {
public:
    Ref<ui::Text> GCountText;
    void OnAddClick(ui::Event&) { ++clicks; }
    int clicks = 0;
};
PANEL(PanelScripted, nodes(GCountText), clicks(OnAddClick));

class HotfixTest : public LoadingTest {
protected:
    // What the log tells when a script failed.
    std::string Run(const std::string& script)
    {
        GameDataLoadManager::Instance()->LoadLuaEvent(script);
        const Lines failures = TakeFailures();
        return failures.empty() ? "" : failures[0];
    }
    static Ref<PanelScripted> MakePanel()
    {
        auto panel = Object::Make("panel")->Add<PanelScripted>();
        panel->GCountText = ui::Node::Make<ui::Text>("count");
        return panel;
    }
};

}

TEST_F(HotfixTest, OnlyTheNamedPackageRunsItsScripts)
{
    const std::string patch = content::Zip({{"fix.txt", "print('it runs')"}, {"broken.txt", "error('wrong')"}});
    std::string told;
    const int listener = Log::Listen([&](std::string_view message, std::string_view, LogLevel) { told += message; });
    for (const bool genuine : {true, false}) {
        told.clear();
        Scene::Clear();
        Bundles::Clear();
        bundles["Skein/补丁包"] = {};
        Publish();
        files["/patch/Android/Skein/补丁包"] = genuine ? patch : content::Zip({{"fix.txt", "print('foreign')"}});
        ResourceLoader::InitAssetRoot("0@" + root + "/@" + root + "/patch/");
        GameSwitches::Set("{\"PatchHash\":\"" + content::VersionOf(patch) + "\",\"Hotfix\":\"broken;missing;fix\"}");
        ASSERT_TRUE(Load());
        EXPECT_EQ(told.find("it runs") != told.npos, genuine);
        EXPECT_EQ(told.find("foreign"), told.npos);
        EXPECT_THAT(packages, Contains("补丁包"));
        EXPECT_THAT(TakeFailures(), testing::SizeIs(1));
    }
    Log::Unlisten(listener);
}

TEST_F(HotfixTest, AScriptStandsInForClicksStepsAndMessages)
{
    ASSERT_TRUE(Load());
    EXPECT_EQ(Run(R"(
        replace("PanelScripted.OnAddClick", function(panel, original)
            panel.GCountText.text = text("RIVER") .. #config("tbattlefield") .. config("tbattlefield")[2].mapFile
            original() original()
        end)
        replace("PanelScripted.UpdateView", function(panel, original) panel.GCountText.visible = false end)
        replace("LobbyFriendListRes", function(body, original)
            for _, friend in pairs(body.friendsList) do friend.name = friend.name .. "!" end
            first = body.friendsList[1]
            original()
            body.friendsList[1].name = "later"
        end)
    )"),
              "");
    const auto panel = MakePanel();
    ui::Event event;
    ui::PanelClass::Of<PanelScripted>()->FindClick("OnAddClick")->call(*panel, event);
    EXPECT_EQ(panel->clicks, 2);
    EXPECT_EQ(panel->GCountText->GetText(), "The River2hill");

    bool updated = false;
    HotfixScripts::Step(*panel, "UpdateView", [&] { updated = true; });
    EXPECT_FALSE(updated);
    EXPECT_FALSE(panel->GCountText->IsVisible());

    const auto ear = Ear<LobbyFriendListRes>::Make();
    const auto list = Share(LobbyFriendListRes::Data{.friendsList = {Share(LobbyFriendResume{._name = "Ann"})}});
    SocketWorker::Instance()->ProcessProtocol(LobbyFriendListRes::PROTOCOL_TYPE, qvio::ToBytes(*list).View());
    ASSERT_EQ(ear->heard.size(), 1u);
    EXPECT_EQ(ear->heard[0]->friendsList[0]->_name, "later");
    // What a script keeps of a message may be gone by then.
    EXPECT_THAT(Run("first.name = 'kept'"), HasSubstr("is gone"));
}

// No window shows these prizes.
TEST_F(HotfixTest, AScriptClaimsThePrizesOfACampsStages)
{
    TBattlefieldCampStagePrize stages;
    stages._data = {{.battleId = 1, .stage = 1, .needVPoint = 100}, {.battleId = 1, .stage = 2, .needVPoint = 200}};
    config["tbattlefield_camp_stage_prize"] = Bytes(stages);
    Publish();
    ASSERT_TRUE(Load());
    std::vector<int32_t> asked;
    std::string claim;
    SocketWorker::Take([&](NetChannelType channel, int32_t pid, qvio::ByteView body) {
        EXPECT_EQ(channel, NetChannelType::Battle);
        asked.push_back(pid);
        claim.assign(body.begin(), body.end());
    });
    EXPECT_EQ(Run(R"(
        replace("SingleBattleCheckCampStagePrizeRep", function(state)
            for _, prize in pairs(config("tbattlefield_camp_stage_prize")) do
                local stage = prize.stage
                if stage < state.serverCurStage and not state.gainedStagePrizes[stage] then
                    send("SingleBattleGainCampStagePrizeReq", function(body) body.stageId = stage end)
                end
            end
        end)
        send("SingleBattleCheckCampStagePrizeReq")
    )"),
              "");
    const SingleBattleCheckCampStagePrizeRep::Data state{.gainedStagePrizes = {{1, 1}}, .serverCurStage = 3};
    SocketWorker::Instance()->ProcessProtocol(SingleBattleCheckCampStagePrizeRep::PROTOCOL_TYPE,
                                              qvio::ToBytes(state).View());
    EXPECT_THAT(asked, testing::ElementsAre(SingleBattleCheckCampStagePrizeReq::PROTOCOL_TYPE,
                                            SingleBattleGainCampStagePrizeReq::PROTOCOL_TYPE));
    EXPECT_EQ(claim.back(), 2);
    EXPECT_THAT(Run("send('LobbyFriendListReq')"), HasSubstr("takes no LobbyFriendListReq"));
    SocketWorker::Release();
}

TEST_F(HotfixTest, AScriptReachesNothingElseAndIsStopped)
{
    for (const char* global : {"io", "os", "require", "package", "debug", "dofile", "loadfile", "load"})
        EXPECT_EQ(Run(std::string("assert(") + global + " == nil)"), "") << global;
    EXPECT_THAT(Run("while true do pcall(function() while true do end end) end"), HasSubstr("doesn't end"));
    EXPECT_THAT(Run("local t = {} for i = 1, 1000 do t[i] = string.rep('x', 1000000) .. i end"), HasSubstr("memory"));
    EXPECT_THAT(Run("\x1bLua"), HasSubstr("binary chunk"));
    EXPECT_EQ(Run("assert(1 + 1 == 2)"), "");
}

TEST_F(HotfixTest, AScriptKnowsWhatIsFixedInTheBuild)
{
    CommonConfig::Use("bundleVersion:1.2\nbRelease:True\nbF55DEBUG:true");
    EXPECT_EQ(Run(R"(
        assert(CommonConfig.Version == "1.2" and CommonConfig.BRelease)
        assert(CommonConfig.BF55DEBUG == false and CommonConfig.BF55DEBUG_MACRO == false)
    )"),
              "");
}
