/*
 * Gives a target damaged copies of its seeds until the time is up, three seconds unless the
 * argument says otherwise. Each round copies a seed, damages it one to four times and hands it to
 * TryInput. The current input lies in a global, where the handlers for a sanitizer's report and an
 * uncaught exception can reach it and write it to a file. An argument that isn't a number is taken
 * as such a file and tried once.
 */
#include "tests/fuzz/Fuzz.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <fstream>
#include <iterator>
#include <random>

// Called by the sanitizers before they end the process.
extern "C" void __sanitizer_set_death_callback(void (*callback)());

namespace {

FuzzInput input;

// A fault leaves its input behind, to be tried again with `fuzz_NAME fuzz-last-input`.
void KeepInput()
{
    std::ofstream("fuzz-last-input", std::ios::binary)
        .write(reinterpret_cast<const char*>(input.data()), static_cast<std::streamsize>(input.size()));
}

void Damage(const std::vector<FuzzInput>& seeds, std::mt19937& random)
{
    static const uint8_t telling[] = {0x00, 0x01, 0x3F, 0x40, 0x7F, 0x80, 0xBF, 0xC0, 0xDF, 0xE0, 0xFF};
    // An earlier cut at 0 may have left nothing, and the modulo below needs a size above zero.
    if (input.empty()) input.push_back(0);
    const size_t at = random() % input.size();
    switch (random() % 6) {
    case 0:
        input[at] = static_cast<uint8_t>(random());
        return;
    case 1:
        input[at] = telling[random() % std::size(telling)];
        return;
    case 2:
        input[at] ^= static_cast<uint8_t>(1u << random() % 8);
        return;
    case 3:
        input.resize(at);
        return;
    case 4:
        input.insert(input.begin() + static_cast<ptrdiff_t>(at), 1 + random() % 8, input[at]);
        return;
    default: {
        // Joins the head of this input to the tail of a seed, which may be the one it came from.
        const FuzzInput& other = seeds[random() % seeds.size()];
        if (other.empty()) return;
        const size_t from = random() % other.size();
        input.resize(at);
        input.insert(input.end(), other.begin() + static_cast<ptrdiff_t>(from), other.end());
    }
    }
}

}

int main(int count, char** arguments)
{
    char* rest = nullptr;
    const double seconds = count > 1 ? std::strtod(arguments[1], &rest) : 3;
    // strtod stops where the number ends: "5" leaves nothing over, while "fuzz-last-input" is left
    // whole.
    if (rest && *rest) {
        std::ifstream file(arguments[1], std::ios::binary);
        if (!file) {
            std::fprintf(stderr, "%s can't be read\n", arguments[1]);
            return 1;
        }
        // Tried before the handlers are set, so a fault doesn't write the file anew.
        TryInput(FuzzInput(std::istreambuf_iterator<char>(file), {}));
        return 0;
    }

    __sanitizer_set_death_callback(KeepInput);
    std::set_terminate([] {
        KeepInput();
        std::abort();
    });
    const std::vector<FuzzInput> seeds = Seeds();
    const unsigned start = std::random_device()();
    std::mt19937 random(start);
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    uint64_t tried = 0;
    for (; std::chrono::steady_clock::now() < end; ++tried) {
        input = seeds[random() % seeds.size()];
        for (uint32_t times = 1 + random() % 4; times > 0; --times)
            Damage(seeds, random);
        TryInput(input);
    }
    std::printf("%llu inputs, start %u\n", static_cast<unsigned long long>(tried), start);
}
