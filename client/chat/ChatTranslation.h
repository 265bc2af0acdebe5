#pragma once

#include "client/names.h"

#include <functional>
#include <string>

namespace engine {
class Tracked;
}
namespace qv {
struct RecvMessageBean;
}

// Whether it is in another language, and there is a service that knows both.
bool CanBeTranslated(const qv::RecvMessageBean& message);

namespace GameUtils {

// A chat message in the player's language: at once, or when the service has answered. `shown` gets the text as it is
// when there is nothing to translate or the service fails. It is not called once `owner` is gone.
void Translate(const Tracked& owner, const RecvMessageBean& message, const std::string& text,
               std::function<void(const std::string&)> shown);

// The translation that an earlier call has brought.
bool FindTranslation(const std::string& text, std::string& translation);

// The next Translate asks the service anew.
void ForgetTranslation(const std::string& text);

}
