/*
 * Asks a web service to translate chat messages and remembers the answers by text and target
 * language. Translate first checks whether there is anything to do, then looks among the
 * remembered texts, and only then sends a request, whose answer is stored and handed to the
 * callback. FindTranslation and ForgetTranslation work on the same map, for the language that is
 * current when they are called.
 */
#include "client/chat/ChatTranslation.h"

#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "engine/object/Ref.h"
#include "protocol/messages/common/chat.h"

#include <nlohmann/json.hpp>

#include <map>

using nlohmann::json;

static constexpr size_t MostKept = 10000;

static std::map<std::pair<std::string, Language>, std::string>& Translations()
{
    // Never destroyed, so it can still be used while other static objects are being torn down at
    // exit.
    static auto& translations = *new std::map<std::pair<std::string, Language>, std::string>;
    return translations;
}

// The service's own names.
static std::string CodeOf(Language language)
{
    // A language needs a case here only if the service calls it something else than NameOf does.
    switch (language) {
    case Language::cn:
        return "zh-CN";
    case Language::tc:
        return "zh-TW";
    case Language::ge:
        return "de";
    case Language::po:
        return "pl";
    case Language::por:
        return "pt";
    case Language::sp:
        return "es";
    case Language::tu:
        return "tr";
    default:
        return std::string(NameOf(language));
    }
}

static std::string Service()
{
    return CommonConfig::Instance().Get("translateUrl", "");
}

bool CanBeTranslated(const RecvMessageBean& message)
{
    const int64_t writer = message._toName.empty() ? message.toRoleId : message.fromRoleId;
    const int64_t player = Session::RoleId();
    // The message's channel field is read as a Language here, and Translate sends it as the source
    // language. With 0 there is no source, and nothing is translated.
    return message.channel != 0 && writer != player && GameUtils::Switch("have_translate", true) &&
           static_cast<Language>(message.channel) != Localization::CurLanguage() && !Service().empty();
}

// Empty when the answer holds none.
static std::string ReadTranslation(const std::string& answer)
{
    // Parsing without exceptions: a broken answer becomes a discarded value, which contains no
    // such path, so the result is empty.
    const json read = json::parse(answer, nullptr, false);
    const auto text = "/data/translations/0/translatedText"_json_pointer;
    return read.contains(text) && read[text].is_string() ? read[text].get<std::string>() : "";
}

void GameUtils::Translate(const Tracked& owner, const RecvMessageBean& message, const std::string& text,
                          std::function<void(const std::string&)> shown)
{
    if (!CanBeTranslated(message)) return shown(text);
    const Language language = Localization::CurLanguage();
    const auto known = Translations().find({text, language});
    if (known != Translations().end()) return shown(known->second);

    const std::string key = Switch("api_key", CommonConfig::Instance().Get("translateKey", ""));
    const json question = {{"q", text},
                           {"source", CodeOf(static_cast<Language>(message.channel))},
                           {"target", CodeOf(language)},
                           {"format", "text"}};
    // Text and language are captured as they were when asked, so the answer is filed under the
    // right key even if the player has switched language since.
    const auto answered = [life = owner.GetLife(), text, language, shown = std::move(shown)](const Download& answer) {
        if (!answer.Error().empty()) Log::Info("A chat message was not translated: {}", answer.Error());
        const std::string translated = answer.Error().empty() ? ReadTranslation(answer.Body()) : "";
        // The map is emptied as a whole, not entry by entry. The check comes before the insertion,
        // so it can hold 10001 entries before the next answer clears it.
        if (Translations().size() > MostKept) Translations().clear();
        // An answer equal to the text is not kept, so FindTranslation won't find it and another
        // Translate asks again.
        if (!translated.empty() && translated != text) Translations()[{text, language}] = translated;
        // The translation is stored even when the owner is gone; only the callback is left out.
        if (life.IsAlive()) shown(translated.empty() ? text : translated);
    };
    // Bytes that aren't valid UTF-8 are replaced in the request, where dump would otherwise throw.
    Download::PostJson(Service() + "?key=" + key, question.dump(-1, ' ', false, json::error_handler_t::replace),
                       {.timeout = 15, .limit = 1 << 20}, answered);
}

bool GameUtils::FindTranslation(const std::string& text, std::string& translation)
{
    const auto known = Translations().find({text, Localization::CurLanguage()});
    if (known == Translations().end()) return false;
    translation = known->second;
    return true;
}

void GameUtils::ForgetTranslation(const std::string& text)
{
    Translations().erase({text, Localization::CurLanguage()});
}
