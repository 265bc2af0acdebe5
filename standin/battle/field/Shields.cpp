/*
 * Holds a side's shield as one end time and copies what is left of it to its cities as a buff,
 * which Update writes anew from the end time.
 */
#include "standin/battle/field/Shields.h"

#include "standin/world/Now.h"

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int32_t Protected = 4; // a buff

void Shields::Raise(Side& side, int64_t seconds)
{
    // A shield still running is prolonged: with 10 seconds left, 60 more make 70. One that has run
    // out counts from now.
    side.shieldEnd = std::max(side.shieldEnd, Now()) + seconds * 1000;
    for (Unit& unit : forces.units) {
        if (unit.state.id.owner != side.id || unit.state.objAttr.weaType != Weapon::City) continue;
        // Emptied first, so that Update takes the city for uncovered and tells of the longer time
        // even if it had a shield before.
        unit.state.objAttr.nbuffs.clear();
        Update(unit);
    }
}

int64_t Shields::SecondsLeft(const Side& side)
{
    // Rounded down to whole seconds: with 999 milliseconds left this is 0, and Update gives no
    // buff.
    return std::max<int64_t>(0, side.shieldEnd - Now()) / 1000;
}

int64_t Shields::SecondsLeft(const Unit& city)
{
    return Covers(city) ? city.state.objAttr.nbuffs.front()->lifetime : 0;
}

void Shields::Update(Unit& city)
{
    const bool wasCovered = Covers(city);
    const int64_t left = city.state.objAttr.weaType == Weapon::City ? SecondsLeft(forces.OwnerOf(city)) : 0;
    city.state.objAttr.nbuffs.clear();
    if (left > 0) city.state.objAttr.nbuffs = {Share(PNBuff{.buffId = Protected, .lifetime = left})};
    if (Covers(city) != wasCovered) forces.TellChange(city);
}

}
