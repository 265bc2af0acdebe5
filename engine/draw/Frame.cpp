/*
 * Each call is hashed and compared with the one at the same place in the last frame that ended.
 * While they match, calls are only copied into one byte buffer; the first mismatch replays that
 * buffer in order, and what follows runs at once. End makes the new hashes the ones to compare
 * with and returns whether the calls ran.
 */
#include "engine/draw/Frame.h"

#include <cstdint>
#include <cstring>
#include <functional>
#include <string_view>
#include <utility>
#include <vector>

namespace engine::gpu {

namespace {

bool open = false;
// What is told is done at once.
bool direct = true;
// Something changed between two frames.
bool changed = true;

// One number for each call of the last frame, and of this one.
std::vector<size_t> before, now;
std::vector<std::byte> kept;

size_t Hash(std::span<const std::byte> bytes)
{
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

size_t RoundUp(size_t size, size_t step)
{
    return (size + step - 1) / step * step;
}

}

void Frame::Begin()
{
    // Nobody has seen a picture that was not ended.
    const bool unseen = std::exchange(open, true);
    // A difference noted between frames is used up here, so it forces one frame only.
    direct = std::exchange(changed, false) || unseen;
    now.clear();
    kept.clear();
}

bool Frame::End()
{
    // A frame that stops early matches call for call, so only the count shows that the tail is
    // gone.
    if (now.size() != before.size()) Differs();
    before.swap(now);
    kept.clear();
    open = false;
    return std::exchange(direct, true);
}

void Frame::Tell(Run run, std::span<const std::byte> call, std::span<const std::byte> bytes)
{
    if (open) {
        const size_t told = (reinterpret_cast<size_t>(run) * 31 + Hash(call)) * 31 + (bytes.empty() ? 0 : Hash(bytes));
        if (!direct && (now.size() >= before.size() || before[now.size()] != told)) Differs();
        now.push_back(told);
    }
    if (direct)
        run(call.data(), bytes);
    else
        Keep(run, call, bytes);
}

void Frame::Keep(Run run, std::span<const std::byte> call, std::span<const std::byte> bytes)
{
    // Every part is padded to 16: a head of 24 bytes, a call of 20 and 5 bytes take 32 + 32 + 16 =
    // 80.
    const Kept head{run, call.size(), bytes.size()};
    const size_t begin = kept.size(), callPlace = begin + RoundUp(sizeof head, Alignment),
                 bytesPlace = callPlace + RoundUp(call.size(), Alignment);
    kept.resize(bytesPlace + RoundUp(bytes.size(), Alignment));
    std::memcpy(&kept[begin], &head, sizeof head);
    if (!call.empty()) std::memcpy(&kept[callPlace], call.data(), call.size());
    if (!bytes.empty()) std::memcpy(&kept[bytesPlace], bytes.data(), bytes.size());
}

void Frame::Differs()
{
    if (!open) changed = true;
    // In direct mode nothing is kept, so there is nothing to replay.
    if (std::exchange(direct, true)) return;
    for (size_t place = 0; place < kept.size();) {
        Kept head;
        std::memcpy(&head, &kept[place], sizeof head);
        const std::byte* call = &kept[place] + RoundUp(sizeof head, Alignment);
        const std::byte* bytes = call + RoundUp(head.callSize, Alignment);
        head.run(call, {bytes, head.bytes});
        place = static_cast<size_t>(bytes - kept.data()) + RoundUp(head.bytes, Alignment);
    }
    kept.clear();
}

}
