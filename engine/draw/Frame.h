#pragma once

#include <cstddef>
#include <span>
#include <type_traits>

namespace engine::gpu {

// All that the graphics card is told for one picture. As long as it is the same as for the last one it is only kept;
// the first difference sends it on its way. So a screen that stands still costs no pixel.
class Frame {
public:
    static void Begin();
    // Whether there is a new picture: without one the last is still right.
    static bool End();

    // What to tell the card: a call with its values in it, without gaps between them, and perhaps some bytes. Outside
    // of a frame it is told at once.
    template <class Call>
    static void Tell(Call call, std::span<const std::byte> bytes = {})
    {
        static_assert(std::is_trivially_copyable_v<Call> && alignof(Call) <= Alignment);
        const auto run = [](const void* call, std::span<const std::byte> bytes) {
            if constexpr (std::is_invocable_v<const Call&, std::span<const std::byte>>)
                (*static_cast<const Call*>(call))(bytes);
            else
                (*static_cast<const Call*>(call))();
        };
        Tell(run, {reinterpret_cast<const std::byte*>(&call), std::is_empty_v<Call> ? 0 : sizeof call}, bytes);
    }
    // Before anything that the calls don't show, such as other pixels in a texture: this picture is another one, and
    // all that it was told so far is done.
    static void Differs();

private:
    static constexpr size_t Alignment = 16;
    using Run = void (*)(const void* call, std::span<const std::byte> bytes);
    struct Kept {
        Run run;
        size_t callSize, bytes;
    };
    static void Tell(Run run, std::span<const std::byte> call, std::span<const std::byte> bytes);
    static void Keep(Run run, std::span<const std::byte> call, std::span<const std::byte> bytes);
};

}
