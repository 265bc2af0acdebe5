#include "client/chat/ChatTranslation.h"
#include "client/core/CommonConfig.h"
#include "client/core/texts/Localization.h"
#include "protocol/messages/common/chat.h"
#include "tests/core/NetworkTest.h"

#include <nlohmann/json.hpp>

using namespace standin;
using nlohmann::json;

using Translation = NetworkTest;

TEST_F(Translation, TranslateAMessageOnceForEachLanguage)
{
    std::atomic<int> asked = 0;
    HttpServer service(thread, [&](const HttpRequest& request) {
        asked++;
        const json question = json::parse(request.body);
        const std::string text = question["q"];
        if (text == "broken") return HttpReply{.status = 500};
        const json answer = {{"translatedText", question["target"].get<std::string>() + " " + text}};
        return HttpReply{.body = json{{"data", {{"translations", {answer}}}}}.dump()};
    });
    CommonConfig::Use(fmt::format("translateUrl:http://127.0.0.1:{}/", service.Port()));
    const auto panel = Object::Make("Panel");
    const auto translate = [&](const char* text, Language from) {
        std::string shown;
        GameUtils::Translate(*panel, {.channel = static_cast<uint8_t>(from), .toRoleId = 7}, text,
                             [&](const std::string& translated) { shown = translated; });
        EXPECT_TRUE(Wait([&] { return !shown.empty(); }));
        return shown;
    };

    Localization::SetCurLanguage(Language::en);
    TakeFailures(); // the client has no texts here
    EXPECT_EQ(translate("hallo", Language::en), "hallo");
    EXPECT_EQ(translate("hallo", Language::none), "hallo");
    EXPECT_EQ(asked, 0);
    EXPECT_EQ(translate("hallo", Language::ge), "en hallo");
    EXPECT_EQ(translate("hallo", Language::ge), "en hallo");
    EXPECT_EQ(asked, 1);
    GameUtils::ForgetTranslation("hallo");
    EXPECT_EQ(translate("hallo", Language::ge), "en hallo");
    EXPECT_EQ(asked, 2);
    GameUtils::ForgetTranslation("hallo");
    Localization::SetCurLanguage(Language::cn);
    EXPECT_EQ(translate("hallo", Language::ge), "zh-CN hallo");
    EXPECT_EQ(translate("broken", Language::ge), "broken");
    EXPECT_EQ(asked, 4);
    GameUtils::ForgetTranslation("hallo");
}
