/*
 * Checks how settings are read from three sources: lines of text for CommonConfig, JSON for
 * GameSwitches and a table of stores for ChannelManager. The Switches fixture names the store
 * "shop" before a test sets its switches, because a switch can have a value for one store. Read
 * asks for a switch as a given type and makes text of the answer, with "none" for a refusal.
 * Switches outlive a test, so TearDown sets them to an empty object.
 */
#include "client/core/ChannelManager.h"
#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "engine/assets/Bundle.h"
#include "tests/engine/EngineTest.h"
#include "tools/content/Bundles.h"

using GameUtils::TryGetValueInGameJson;

TEST(CommonConfig, ReadsOneSettingALine)
{
    // The last of two equal keys counts, and the first colon alone divides a line. A # begins a
    // comment only as the very first character, so " #e" is a key and its value keeps the space.
    // "True " with a space after it does not count as true.
    const CommonConfig config("\r\na:1\r\n# b:2\nc:x:y\nd\n #e: 1\nempty:\nbRelease:True \na:3\n");
    EXPECT_EQ(config.Get("a"), "3");
    EXPECT_EQ(config.Get("c"), "x:y");
    EXPECT_EQ(config.Get(" #e"), " 1");
    EXPECT_EQ(config.Get("empty"), "");
    EXPECT_FALSE(config.BRelease());
    for (const char* key : {"# b", "b", "d", "gateServerPath"})
        EXPECT_THROW(config.Get(key), std::out_of_range) << key;
}

class Switches : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        CommonConfig::Use("storeChannel:shop");
    }
    void TearDown() override
    {
        GameSwitches::Set("{}");
        EngineTest::TearDown();
    }

    template <class T>
    static std::string Read(const char* key)
    {
        T value{};
        return TryGetValueInGameJson(key, value) ? fmt::format("{}", value) : "none";
    }
};

TEST_F(Switches, AreOfTheTypeThatTheyWereSentWith)
{
    // The store's own value goes first: "both" gives 5, not 9. If that has the wrong type, the
    // plain one is used, so "wrong" gives 7. A value for another store is ignored, so "only" gives
    // none.
    GameSwitches::Set(R"({"on": true, "whole": 2, "large": 2147483648, "part": 2.5, "text": "t", "null": null,
                          "both": 9, "shop_both": 5, "shop_wrong": "x", "wrong": 7, "other_only": 1})");
    EXPECT_EQ(Read<bool>("on"), "true");
    EXPECT_EQ(Read<int32_t>("whole"), "2");
    EXPECT_EQ(Read<float>("part"), "2.5");
    EXPECT_EQ(Read<std::string>("text"), "t");
    EXPECT_EQ(Read<std::string>("null"), "");
    EXPECT_EQ(Read<int32_t>("both"), "5");
    EXPECT_EQ(Read<int32_t>("wrong"), "7");
    EXPECT_EQ(Read<int32_t>("only"), "none");

    // Numbers are not converted: 2 is no float and 2.5 no integer. 2147483648 is one more than an
    // int32_t holds.
    EXPECT_EQ(Read<int32_t>("on"), "none");
    EXPECT_EQ(Read<float>("whole"), "none");
    EXPECT_EQ(Read<int32_t>("part"), "none");
    EXPECT_EQ(Read<int32_t>("large"), "none");
    EXPECT_EQ(Read<bool>("null"), "none");
    TakeFailures();
}

TEST_F(Switches, StandInTheLogWithoutKeysToOtherServices)
{
    std::string log;
    const int listener = Log::Listen([&log](std::string_view line, std::string_view, LogLevel) { log += line; });
    GameSwitches::Set(R"({"cdn": "files", "api_key": "secret"})");
    EXPECT_EQ(Read<std::string>("cdn"), "files");
    EXPECT_EQ(Read<std::string>("api_key"), "secret");
    // The listener writes to a local string, so it has to be removed before that string is gone.
    Log::Unlisten(listener);
    EXPECT_NE(log.find("key: cdn, result: True, value: files"), log.npos);
    EXPECT_EQ(log.find("secret"), log.npos);
}

TEST_F(Switches, AStoreMayLackItsLastValue)
{
    // The fourth of the six values is empty and still takes its place, or "Accounts" would not be
    // found as the fifth.
    BuiltIn::Add(Bundle::Open(content::Zip({{"channelConfig.txt", "shop,pay,com.game,,Accounts,guest"}})));
    ASSERT_TRUE(ChannelManager::GetAppChannel());
    EXPECT_EQ(ChannelManager::GetAppChannel()->accountClassName, "Accounts");
}

TEST_F(Switches, StayWhenTheNextTextIsBroken)
{
    GameSwitches::Set(R"({"a": 1})");
    // The text can't be parsed, so the switches from before stay and one failure is reported.
    GameSwitches::Set(R"({"a": )");
    EXPECT_EQ(Read<int32_t>("a"), "1");
    EXPECT_EQ(TakeFailures().size(), 1);
    GameSwitches::Set(R"({"a": 1, "b": )" + std::string(100000, '[') + std::string(100000, ']') + "}");
    EXPECT_EQ(Read<int32_t>("a"), "1") << "no depth ends the client";
    // These differ from broken JSON: after them the earlier switches are gone. Setting "a" anew in
    // each round shows that it was there before.
    for (const char* none : {"", "[1]"}) {
        GameSwitches::Set(R"({"a": 1})");
        EXPECT_EQ(Read<int32_t>("a"), "1");
        GameSwitches::Set(none);
        EXPECT_EQ(Read<int32_t>("a"), "none");
    }
}
