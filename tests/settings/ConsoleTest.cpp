/*
 * Drives the console that looks into the servers' tables, the functions that write its command
 * line, and the codes a player types. Questions go out as requests; the tests answer them with
 * compressed text cut into pieces, which the console gathers and unpacks into lists or a value. A
 * question is open until its last piece has come, and that state decides whether a click sends
 * another.
 */
#include "client/core/Session.h"
#include "client/session/cheats/Cheater.h"
#include "client/settings/console/CheaterDBCommand.h"
#include "client/settings/console/CommandLine.h"
#include "client/ui/boxes/PanelTextDialog.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/lobby/debug.h"
#include "protocol/messages/lobby/gametest.h"
#include "protocol/messages/ls/debug.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

#include <zlib.h>

using testing::HasSubstr;

class ConsoleTest : public LoggedIn {
protected:
    ConsoleTest() : LoggedIn({._roleName = "Ann"}) {}

    static qvio::Octets Bytes(const std::string& text)
    {
        return qvio::Octets({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    }

    // In pieces of so many bytes.
    void Answer(const std::string& text, size_t size, size_t pieces = 1000)
    {
        // The buffer gets the greatest size that compressing can need; the call then writes the
        // true length into the same variable, and the rest is cut off.
        std::string packed(compressBound(text.size()), 0);
        uLongf length = packed.size();
        compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<const Bytef*>(text.data()),
                 text.size());
        packed.resize(length);
        // Rounds up, so a remainder gets a piece of its own: 25 bytes in pieces of 10 give (25 +
        // 9) / 10 = 3, the last with 5 bytes.
        const size_t count = (length + size - 1) / size;
        // A smaller number of pieces breaks the answer off while its header still promises all of
        // them.
        for (size_t i = 0; i < std::min(count, pieces); i++) {
            const std::string piece = packed.substr(i * size, size);
            server.Send(LobbyDataQueryRep::Data{.data = Bytes(piece),
                                                .totalSize = static_cast<int32_t>(length),
                                                .splitMsgSize = static_cast<int32_t>(size),
                                                .totalMsgCount = static_cast<int32_t>(count),
                                                .curMsgIndex = static_cast<int32_t>(i),
                                                .nextQueryId = i + 1 < count ? 5 : 0});
            Settle();
        }
    }
};

TEST_F(ConsoleTest, ATableLeadsToItsKeysAndTheseToTheirValues)
{
    CheaterDBCommand::Open();
    Settle();
    const auto console = Opened<CheaterDBCommand>();
    EXPECT_FALSE(IsShown(console->KeyInput)) << "of which table?";
    Click(console, "OnTablesClick");
    Answer("lobbyGangs\nlobbyRooms\n", 10);
    EXPECT_EQ(server.Last<LobbyDataQueryReq>()->nextQueryId, 5) << "the next piece is asked for";
    Click(console->TableList->GetChild(0).As<ui::Container>()->GetChild("SecondBtn"));
    EXPECT_EQ(server.Last<LobbyDataQueryReq>()->_querycmd, "keys lobbyGangs");
    std::string keys;
    // 120 keys fill two pages of 50 and one of 20.
    for (int key = 1; key <= 120; key++)
        keys += std::to_string(key) + "\n";
    Answer(keys, 50);
    Picture("console.png");
    // Pages count from 0, so two clicks reach the last one, 2, which begins with key 101. The
    // other two clicks change nothing.
    for (int i = 0; i < 4; i++)
        Click(console, "OnNextClick");
    EXPECT_EQ(Text(console->PageText), "Page: 2/3");
    EXPECT_THAT(Texts(console->KeyList)[0], HasSubstr("101"));
    Click(console, "OnCloseClick");
    EXPECT_EQ(UIManager::Instance()->PopupNum(), 0);
    CheaterDBCommand::Open();
    EXPECT_EQ(UIManager::Instance()->PopupNum(), 1);
    // The reference from before the closing still works, and so do the keys in it: closing hides
    // the console and keeps what it has loaded.
    Click(console->KeyList->GetChild(0).As<ui::Container>()->GetChild("FirstBtn"));
    EXPECT_EQ(server.Last<LobbyDataQueryReq>()->_querycmd, "values lobbyGangs 101");
    EXPECT_FALSE(IsShown(console->ValueText));
    // Even an empty text is 8 bytes once compressed, so one piece is sent. The value must then be
    // shown as empty, unlike one that hasn't come yet.
    Answer("", 10);
    EXPECT_TRUE(IsShown(console->ValueText));
    EXPECT_EQ(Text(console->ValueText), "");
}

struct BattleRoot : Component {};

TEST_F(ConsoleTest, ItGoesAlongIntoABattle)
{
    CheaterDBCommand::Open();
    Settle();
    const auto console = Opened<CheaterDBCommand>();
    Click(console, "OnTablesClick");
    Answer("lobbyGangs", 100);
    Click(console, "OnTablesClick"); // the lobby answers no more
    UIManager::Instance()->RemoveAllPopPanel();
    // The battle is set while the scene loads, so that the console finds it when it comes back.
    Scene::Define("battle", [] { Session::Battle = Object::Make("Battle")->Add<BattleRoot>(); });
    Scene::Load("battle");
    Settle();
    ASSERT_TRUE(IsOpen<CheaterDBCommand>());
    EXPECT_THAT(Text(console->TableList), HasSubstr("lobbyGangs"));
    EXPECT_THAT(Text(console->TableBtnList), HasSubstr("mapObj"));
    // The open question to the lobby doesn't block this one, which goes to the server of the
    // battle.
    Click(console, "OnTablesClick");
    EXPECT_EQ(server.Count<LogicDataQueryReq>(), 1);
    // The session is shared with the tests that follow, which are not in a battle.
    Session::Battle = nullptr;
}

TEST_F(ConsoleTest, OneQuestionAtATime)
{
    CheaterDBCommand::Open();
    Settle();
    const auto console = Opened<CheaterDBCommand>();
    Click(console, "OnTablesClick");
    // Only the first piece comes, so the question stays open.
    Answer("a long list of tables that comes in pieces", 10, 1);
    Expect("does not fit");
    // By its own numbers this piece would begin at 1 * 2^30, far beyond the 48 bytes of the whole,
    // so it must be turned away before anything is written.
    server.Send(LobbyDataQueryRep::Data{
        .data = Bytes("0123456789"), .totalSize = 48, .splitMsgSize = 1 << 30, .totalMsgCount = 5, .curMsgIndex = 1});
    Settle();
    const int asked = server.Count<LobbyDataQueryReq>();
    // The answer is still incomplete, so a further click sends nothing.
    Click(console, "OnTablesClick");
    EXPECT_EQ(server.Count<LobbyDataQueryReq>(), asked);
}

TEST_F(ConsoleTest, ButtonsWriteTheCommandLine)
{
    struct {
        std::string was, becomes;
    } lines[] = {
        {CommandLine::VerifyCustomQueryKey("  12   34 "), "(12,34)"},
        {CommandLine::VerifyCustomQueryKey(" 12 "), "12"},
        {CommandLine::CustomCommandModifyCommand("values gangs 5", "modify"), "modify gangs 5"},
        {CommandLine::CustomCommandModifyCommand("gangs 5", "modify"), "modify gangs 5"},
        {CommandLine::CustomCommandModifyCommand("", "modify"), "modify "},
        {CommandLine::CustomCommandModifyParam("modify t k op=add", "op=set"), "modify t k op=set"},
        {CommandLine::CustomCommandModifyParam("modify t k stop=add", "op=set"), "modify t k stop=add op=set"},
        {CommandLine::CustomCommandModifyParam("modify t k", "value="), "modify t k value="},
        {CommandLine::CustomCommandModifyParam("modify t k value=3", "value="), "modify t k value=3"},
    };
    for (const auto& line : lines)
        EXPECT_EQ(line.was, line.becomes);
    const std::string longText = CommandLine::GetShowText(std::string(200000, 'x'));
    // The text is cut after 100 * 1024 characters, and the dots follow.
    EXPECT_EQ(longText.find("..."), 102400u);
}

TEST_F(ConsoleTest, TypedCodesGoToTheServerOfTheScene)
{
    server.Answer<LobbyTestCommand>(LobbyTestCommandRes::Data{._content = "There are ten more."});
    // The word before the first space is taken off, and the rest goes to the lobby as it is.
    Cheater::Instance()->SendCheatCode("/debug adddiamond 10");
    Settle();
    EXPECT_EQ(server.Last<LobbyTestCommand>()->_command, "adddiamond 10");
    EXPECT_THAT(Text(Opened<PanelTextDialog>()->Panel), HasSubstr("There are ten more."));
    // Without a user name the code isn't sent: the count stays at 1 and the player gets a notice.
    Session::EnterBattleData->_userName.clear();
    Cheater::Instance()->SendCheatCode("/debug adddiamond 10");
    EXPECT_EQ(server.Count<LobbyTestCommand>(), 1);
    EXPECT_THAT(TakeNotice(), HasSubstr("Error!"));
}
