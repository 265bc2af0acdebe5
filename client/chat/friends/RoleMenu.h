#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// What the player can do with another role, wherever its name stands.
//
//     RoleMenu::Show(event.place, {RoleMenu::PrivateChat, RoleMenu::Details}, {.id = 11, .name = "Ann"});
class RoleMenu {
public:
    // The entries: keys of their texts.
    static constexpr const char* PrivateChat = "POPUP_MENU_PRIVATE_CHAT";
    static constexpr const char* Mail = "POPUP_MENU_MAIL";
    static constexpr const char* Details = "POPUP_MENU_COMMANDER_DETAIL";
    static constexpr const char* AddFriend = "POPUP_MENU_ADD_FRIEND";
    static constexpr const char* Block = "POPUP_MENU_BLACK_LIST";
    static constexpr const char* Remove = "POPUP_MENU_REMOVE";
    static constexpr const char* InviteToGang = "ROLE_INFO_LB5";

    struct Role {
        int64_t id = 0;
        std::string name;
    };
    // `chosen` is called after an entry was, for a window that closes then.
    static void Show(engine::Vector2 place, std::vector<std::string> entries, Role role,
                     std::function<void()> chosen = {});
    // For menus that have other entries too. An unknown one does nothing.
    static void Choose(const std::string& entry, const Role& role);
};
