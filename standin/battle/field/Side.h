#pragma once

#include "protocol/messages/common/map.h"
#include "standin/battle/field/Levels.h"
#include "standin/net/Answers.h"

#include <map>
#include <memory>
#include <string>

namespace standin {

// One player's part of a battlefield. Alliances and raiders that own something there have one, too.
struct Side {
    int64_t id;
    std::string name;
    int64_t alliance = -1; // none
    std::string allianceName{}, badge{};
    int32_t area = 0;                                       // 0 as long as there is no city; also the camp
    bool isBorn = false;                                    // has been here before
    bool hasGivenUp = false;                                // wants no more of the battle
    qv::MapObjId city{};                                    // the capital
    qv::Vector2D home{}, front{};                           // and where its foremost unit began
    int32_t emblem = 0;                                     // of its cities; 0: none
    int64_t shieldEnd = 0;                                  // milliseconds since 1970 (UTC)
    std::map<int32_t, std::pair<int32_t, int32_t>> skins{}; // effect and look, by weapon
    std::map<int32_t, Levels::Strength> techs{};            // what its technology makes of a weapon
    std::weak_ptr<Peer> player{};
    qv::ViewParam view{};
    int32_t made = 0;            // units
    int32_t destroyed = 0;       // of others
    int32_t lost = 0;            // of its own
    int32_t nextInstance = 1000; // of what it captures and builds

    // Alone or with its alliance.
    bool Holds(int64_t owner) const { return owner == id || (alliance > 0 && owner == alliance && !hasGivenUp); }
};

}
