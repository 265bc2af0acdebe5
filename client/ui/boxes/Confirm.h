#pragma once

#include "engine/object/Component.h"
#include "toolkit/design/Format.h"

#include <functional>
#include <string>

// In all boxes: titles and buttons are keys, and a title can be empty; the text is shown as it is, unless its type says
// that it has marks.
struct ButtonKeys {
    const char* yes = "MsgBox_OK";
    const char* no = "MsgBox_Cancel";
};

// Asks the player yes or no. The call comes only for yes, and only while the owner is there.
//
//     Confirm(this, "FRIEND_REMOVE", Localization::Rich("FRIEND_REMOVE_ASK", {name}), [this] { Remove(); });
void Confirm(engine::Component* owner, const std::string& title, const ui::Argument& text, std::function<void()> yes,
             const ButtonKeys& buttons = {});

// Leads on, but asks before something is lost that the player has written or ticked.
//
//     void OnCloseClick(ui::Event&) { ConfirmLoss(this, IsWritten(), [this] { Close(); }); }
void ConfirmLoss(engine::Component* owner, bool isLost, std::function<void()> leave);

// Stays until the player has read it. The call comes for the button only, also when whoever told it is gone.
//
//     Tell("WARNING", Localization::Get("GANG_CITY_NEED_2_CITY"));
void Tell(const std::string& title, const ui::Argument& text, const std::string& button = "MESSAGEBOX_YES",
          std::function<void()> read = {});

// Floats over everything for a moment: Tell("CHAT_CONNECTING").
void Tell(const std::string& key);
