#pragma once

#include <cstdint>
#include <string>

// What the player can do with another role, wherever its name stands.
//
//     UIManager::Instance()->ShowCommonPopUpMenu(
//         event.place, {RoleMenu::PrivateChat, RoleMenu::Details},
//         [](int32_t, const std::string& entry) { RoleMenu::Choose(entry, {.id = 11, .name = "Ann"}); });
class RoleMenu {
public:
    // The entries: keys of their texts.
    static constexpr const char* PrivateChat = "POPUP_MENU_PRIVATE_CHAT";
    static constexpr const char* Mail = "POPUP_MENU_MAIL";
    static constexpr const char* Details = "POPUP_MENU_COMMANDER_DETAIL";
    static constexpr const char* AddFriend = "POPUP_MENU_ADD_FRIEND";
    static constexpr const char* Block = "POPUP_MENU_BLACK_LIST";
    static constexpr const char* InviteToGang = "ROLE_INFO_LB5";

    struct Role {
        int64_t id = 0;
        std::string name;
        bool isFromBattle = false; // the lobby is asked first whether it takes messages
    };
    // An unknown entry does nothing: menus may have others.
    static void Choose(const std::string& entry, const Role& role);
};
