#pragma once

#include "client/chat/friends/RoleMenu.h"
#include "engine/maths/Vector.h"

#include <functional>
#include <vector>

// The menu of a member of an alliance: what can be done with any role, and what concerns the alliance. Everything goes
// to the member on whom the player has tapped, whatever the list shows by then.
class GangMemberMenu {
public:
    struct Member {
        RoleMenu::Role role;
        // Keys of their texts; none when the player has no say there.
        std::vector<std::string> duties{};
        std::function<void(int32_t index)> changeDuty{};
        std::function<void()> kick{}; // asks first
    };
    static void Show(engine::Vector2 place, std::vector<std::string> entries, Member member);

private:
    static constexpr const char* Duties = "GANG_ADJUST_RANK_Second";
    static constexpr const char* Kick = "GANG_KICK";
};
