/*
 * Builds a grey picture of random spots in memory and hands it to the graphics card as a texture
 * with one byte per pixel. MakePattern adds up five smoothed grids; MakeNoise lays the result into
 * the picture at two scales.
 */
#include "engine/model/Noise.h"

#include "engine/draw/Gpu.h"
#include "engine/maths/Vector.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <vector>

namespace engine {

namespace {

constexpr int Spots = 256; // on each side of the pattern

// Random values on grids of several widths, smoothed between and added up.
std::vector<float> MakePattern()
{
    // The fixed seed gives the same pattern in every run. Another order or number of draws changes
    // it.
    std::minstd_rand random(1);
    std::vector<float> sum(Spots * Spots, 0.f);
    for (int cells : {8, 16, 32, 64, 128}) {
        std::vector<float> grid(cells * cells);
        // Finer grids count less: with 8 cells values reach 0.71, with 128 only 0.18.
        for (float& value : grid)
            value = std::uniform_real_distribution<float>(-1, 1)(random) * 2 / std::sqrt(static_cast<float>(cells));
        // The column after the last is the first again, which makes the edges fit.
        const auto at = [&](int column, int row) { return grid[(row % cells) * cells + column % cells]; };
        for (int y = 0; y < Spots; y++)
            for (int x = 0; x < Spots; x++) {
                // With 8 cells, x = 40 lies at 1.25: between columns 1 and 2, with a smoothed
                // share of 0.16.
                const float column = x * cells / static_cast<float>(Spots), row = y * cells / static_cast<float>(Spots);
                const int i = static_cast<int>(column), j = static_cast<int>(row);
                const float u = glm::smoothstep(0.f, 1.f, column - i), v = glm::smoothstep(0.f, 1.f, row - j);
                sum[y * Spots + x] +=
                    glm::mix(glm::mix(at(i, j), at(i + 1, j), u), glm::mix(at(i, j + 1), at(i + 1, j + 1), u), v);
            }
    }
    return sum;
}

}

// The pattern is there twice: once as large as the texture, and once so many times in it.
uint32_t MakeNoise()
{
    constexpr int Size = 1024;
    const std::vector<float> pattern = MakePattern();
    const auto spot = [&](int x, int y) {
        // Multiplies before dividing, as whole numbers would otherwise lose the place: x = 5 gives
        // 5 * 256 / 1024 = 1.
        return pattern[y * Spots / Size % Spots * Spots + x * Spots / Size % Spots];
    };
    std::vector<uint8_t> bytes(Size * Size);
    for (int y = 0; y < Size; y++)
        for (int x = 0; x < Size; x++) {
            const float value = spot(x, y) + spot(x * NoiseGrains, y * NoiseGrains);
            // A sum of 0 becomes the middle grey 128, and 1 becomes 168; beyond about 3.2 either
            // way it is cut off.
            bytes[y * Size + x] = static_cast<uint8_t>(std::clamp(value * 40 + 128, 0.f, 255.f));
        }
    return gpu::MakeTexture(Size, Size, 1, bytes.data(),
                            {.smooth = true, .repeat = true, .smaller = true, .quick = true});
}

}
