#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <span>

// The device's sound. Without any, all numbers are 0 and nothing is heard.
namespace engine::speaker {

bool IsOpen();

struct Samples {
    std::span<const int16_t> values;
    int channels = 1;
    int rate = 44100;
};
uint32_t MakeSound(const Samples& samples);
void DeleteSound(uint32_t sound);

struct Voice {
    // Where it comes from; without a place it is the same everywhere. It fades evenly between the two distances.
    bool hasPlace = false;
    Vector3 place{0};
    float nearest = 1, farthest = 500;
    float volume = 1;
};
uint32_t Start(uint32_t sound, bool loop, const Voice& voice);
void Change(uint32_t number, const Voice& voice);
void Stop(uint32_t number);

void SetListener(Vector3 place);

}
