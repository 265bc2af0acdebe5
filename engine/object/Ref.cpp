/*
 * Gives each tracked thing a place in one shared table and moves that place's number on as the
 * thing ends, so a Life finds out by comparing two numbers.
 */
#include "engine/object/Ref.h"

#include <cstdlib>
#include <vector>

namespace engine {

namespace {

// Things may come and go before main and after it: the memory is never given back.
struct Places {
    std::vector<uint32_t> states = {0};
    std::vector<uint32_t> free;
};

Places& GetPlaces()
{
    static Places& places = *new Places;
    return places;
}

}

uint32_t* Life::states = nullptr;

Tracked::Tracked()
{
    Places& places = GetPlaces();
    if (places.free.empty()) {
        places.free.push_back(uint32_t(places.states.size()));
        places.states.push_back(1);
        // The push may have moved the table.
        Life::states = places.states.data();
    }
    life.place = places.free.back();
    life.birth = places.states[life.place];
    places.free.pop_back();
}

Tracked::~Tracked()
{
    // A first birth of 1 becomes 2 in EndRefs and 3 here, which is the birth of the next thing
    // there.
    Life::states[life.place] = life.birth + 2;
    GetPlaces().free.push_back(life.place);
}

void Tracked::EndRefs()
{
    Life::states[life.place] = life.birth + 1;
    Life::ended++;
}

}
