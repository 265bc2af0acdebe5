#pragma once

#include "engine/object/Component.h"
#include "toolkit/design/Format.h"

#include <functional>
#include <string>

// Asks the player yes or no. The call comes only for yes, and only while the owner is there. The title is a key, or
// empty; the text is shown as it is, unless its type says that it has marks.
//
//     Confirm(this, "FRIEND_REMOVE", Localization::Rich("FRIEND_REMOVE_ASK", {name}), [this] { Remove(); });
void Confirm(engine::Component* owner, const std::string& title, const ui::Argument& text, std::function<void()> yes);

// Floats over everything for a moment: Tell("CHAT_CONNECTING").
void Tell(const std::string& key);
