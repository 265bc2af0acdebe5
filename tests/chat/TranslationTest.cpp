/*
 * Runs chat translation against a local HTTP server that plays the translation service. One test
 * calls GameUtils::Translate directly and counts the requests, which shows whether a text was
 * fetched or remembered; the other clicks the translate button of a received message in the chat
 * panel. Both point translateUrl at the server's port before anything is asked. Translations
 * outlive a test, so the first forgets its text at the end and the second puts the port into its
 * greeting to make it unlikely to be known already.
 */
#include "client/chat/ChatTranslation.h"
#include "client/chat/PanelChatOtherItem.h"
#include "client/core/CommonConfig.h"
#include "client/core/texts/Localization.h"
#include "protocol/messages/common/chat.h"
#include "tests/chat/ChatTest.h"
#include "tests/core/NetworkTest.h"

#include <nlohmann/json.hpp>

#include <mutex>

using namespace standin;
using nlohmann::json;

using Translation = NetworkTest;

TEST_F(Translation, TranslateAMessageOnceForEachLanguage)
{
    // Atomic because the server's handler counts up while the test reads.
    std::atomic<int> asked = 0;
    HttpServer service(thread, [&](const HttpRequest& request) {
        asked++;
        const json question = json::parse(request.body);
        const std::string text = question["q"];
        // A failing service; the request has been counted by now, so it shows up in asked all the
        // same.
        if (text == "broken") return HttpReply{.status = 500};
        // The target language goes in front of the text, so the result tells which language was
        // requested.
        const json answer = {{"translatedText", question["target"].get<std::string>() + " " + text}};
        return HttpReply{.body = json{{"data", {{"translations", {answer}}}}}.dump()};
    });
    CommonConfig::Use(fmt::format("translateUrl:http://127.0.0.1:{}/", service.Port()));
    const auto panel = Object::Make("Panel");
    const auto translate = [&](const char* text, Language from) {
        std::string shown;
        GameUtils::Translate(*panel, {.channel = static_cast<uint8_t>(from), .toRoleId = 7}, text,
                             [&](const std::string& translated) { shown = translated; });
        // An empty string means no answer yet, so the callback has to deliver a text even when the
        // service fails.
        EXPECT_TRUE(Wait([&] { return !shown.empty(); }));
        return shown;
    };

    Localization::SetCurLanguage(Language::en);
    TakeFailures(); // the client has no texts here
    // A text in the current language, or in none, comes back unchanged without a request.
    EXPECT_EQ(translate("hallo", Language::en), "hallo");
    EXPECT_EQ(translate("hallo", Language::none), "hallo");
    EXPECT_EQ(asked, 0);
    EXPECT_EQ(translate("hallo", Language::ge), "en hallo");
    EXPECT_EQ(translate("hallo", Language::ge), "en hallo");
    EXPECT_EQ(asked, 1);
    GameUtils::ForgetTranslation("hallo");
    EXPECT_EQ(translate("hallo", Language::ge), "en hallo");
    EXPECT_EQ(asked, 2);
    // The target follows the current language, so the same text now comes back as zh-CN. The
    // failed request for "broken" yields the original text and brings the count from 2 to 4.
    GameUtils::ForgetTranslation("hallo");
    Localization::SetCurLanguage(Language::cn);
    EXPECT_EQ(translate("hallo", Language::ge), "zh-CN hallo");
    EXPECT_EQ(translate("broken", Language::ge), "broken");
    EXPECT_EQ(asked, 4);
    GameUtils::ForgetTranslation("hallo");
}

TEST_F(ChatTest, AMessageInAnotherLanguageOffersItsTranslation)
{
    // Declared before the server so that it is destroyed after it; the handler locks it for each
    // answer, and the test holds it to keep an answer back.
    std::mutex answering;
    ServerThread thread;
    HttpServer service(thread, [&](const HttpRequest&) {
        const std::lock_guard mayAnswer(answering);
        return HttpReply{.body = R"({"data":{"translations":[{"translatedText":"Good morning"}]}})"};
    });
    Connect();
    CommonConfig::Use(fmt::format("translateUrl:http://127.0.0.1:{}/", service.Port()));
    const std::string greeting = fmt::format("Guten Morgen {}", service.Port()); // what was translated stays known
    const auto say = [](const std::string& text, Language language) {
        RecvMessageBean message = From(Ann, text);
        message.channel = static_cast<uint8_t>(language);
        return message;
    };
    Arrive(Ann, World, say(greeting, Language::ge));
    Arrive(Ann, World, say("Hello", Language::en));
    chat->OpenChat();
    Settle();
    // Looks the row up anew on each call instead of keeping a pointer to an item of the list.
    const auto row = [](int index) {
        return PanelChat::Instance()->MessageList->GetChild(index)->Owner().Get<PanelChatOtherItem>();
    };
    EXPECT_FALSE(IsShown(row(1)->Translate));
    Click(row(0)->Translate);
    // The answer comes from another thread, so each round waits a millisecond and then settles the
    // client; after 5000 rounds the check below fails instead of hanging.
    for (int i = 0; i < 5000 && Text(row(0)->Message) != "Good morning"; i++) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Settle();
    }
    EXPECT_EQ(Text(row(0)->Message), "Good morning");
    // A second click brings the original back.
    Click(row(0)->Translate);
    EXPECT_EQ(Text(row(0)->Message), greeting);

    // The player doesn't wait for the answer.
    {
        // While the lock is held the server can't answer, so no reply can fall between the two
        // clicks.
        const std::lock_guard isLate(answering);
        Click(row(0)->Translate);
        Click(row(0)->Translate);
    }
    std::string known;
    // The row isn't expected to change, so the wait looks for the translation itself. Once it is
    // known, the row must still show the greeting.
    for (int i = 0; i < 5000 && !GameUtils::FindTranslation(greeting, known); i++) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Settle();
    }
    EXPECT_EQ(known, "Good morning");
    EXPECT_EQ(Text(row(0)->Message), greeting);
}
