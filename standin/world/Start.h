#pragma once

#include "standin/world/Purse.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>

namespace standin {

class Role;
class World;

// How new roles begin, as a file in starts/ says (README.md has all words):
//
//     # The chief of an alliance, with some means.
//     gold 200000
//     goods 2001: 5, 2004: 1
//     alliance "Red Wolves"
class Start {
public:
    // Like everybody.
    Start() = default;
    // Throws what is wrong.
    explicit Start(const std::filesystem::path& file);

    void Apply(World& world, Role& role) const;

private:
    Purse::Goods goods;
    std::map<int32_t, int32_t> deeds; // by DeedKind
    std::string alliance, badge, chief;
    bool isHomeless = false, isNewcomer = false, isTaught = false, hasCitadel = false;
    int32_t cities = 1, pace = 1, hasBegun = 0;
    std::optional<int32_t> money; // in each battle
    std::vector<int32_t> prompts;
    std::map<int32_t, int32_t> battles; // by battlefield: the state in the lobby
};

}
