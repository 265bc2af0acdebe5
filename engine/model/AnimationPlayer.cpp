/*
 * Plays clips of keyed moves, turns and sizes on objects below the component's own. The text is
 * parsed into a Model that players share; Prepare copies its clips and finds its targets at first
 * use. CrossFade only sets how the weights change and wakes the component. Update then advances
 * times and weights, and Pose adds up the running tracks and writes them on top of the remembered
 * rest pose.
 */
#include "engine/model/AnimationPlayer.h"

#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/model/TextLines.h"
#include "engine/object/Lifecycle.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <unordered_map>

namespace engine {

// What the text says: shared by all copies of a model.
struct AnimationPlayer::Model {
    enum class Kind : uint8_t { Move, Turn, Size };
    struct Key {
        float time;
        Vector3 value;
    };
    struct Track {
        size_t clip, target;
        Kind kind;
        std::vector<Key> keys;

        Vector3 At(float time) const
        {
            // The first key later than the time; outside the keys the end values hold. It is
            // strictly later than the key before it, so the division never meets zero. With keys
            // at 0 and 0.4, time 0.1 goes a quarter of the way.
            const auto after = std::ranges::upper_bound(keys, time, {}, &Key::time);
            if (after == keys.begin()) return keys.front().value;
            if (after == keys.end()) return keys.back().value;
            const Key& before = *(after - 1);
            return glm::mix(before.value, after->value, (time - before.time) / (after->time - before.time));
        }
    };
    std::vector<Clip> clips;
    std::vector<std::string> targets;
    std::vector<Track> tracks;

    explicit Model(std::string_view text)
    {
        for (TextLine line : TextLines(text))
            Add(line);
    }

private:
    void Add(TextLine& line)
    {
        const std::string_view word = line.Word();
        const std::string name(line.Word());
        if (word == "clip") {
            clips.push_back({name, line.Number()});
            return;
        }
        // Any other word counts as Size here; the next check turns it away unless it is "size".
        const Kind kind = word == "move" ? Kind::Move : word == "turn" ? Kind::Turn : Kind::Size;
        if (clips.empty() || (kind == Kind::Size && word != "size")) line.Fail("belongs to no clip");
        size_t target = std::ranges::find(targets, name) - targets.begin();
        if (target == targets.size()) targets.push_back(name);
        Track& track = tracks.emplace_back(Track{clips.size() - 1, target, kind});
        while (const std::optional<float> time = line.TryNumber())
            track.keys.push_back({*time, line.Place()});
        if (track.keys.empty() || !std::ranges::is_sorted(track.keys, {}, &Key::time))
            line.Fail("has no times in order");
    }
};

static bool ReadValue(std::string_view text, Object&, std::shared_ptr<const AnimationPlayer::Model>& value)
{
    static auto& known = *new std::unordered_map<std::string, std::weak_ptr<const AnimationPlayer::Model>>;
    // The map keeps weak pointers: the same text gives the same model while somebody holds it, and
    // is parsed anew afterwards.
    std::weak_ptr<const AnimationPlayer::Model>& place = known[std::string(text)];
    value = place.lock();
    if (value) return true;
    try {
        place = value = std::make_shared<const AnimationPlayer::Model>(text);
    } catch (const std::runtime_error& error) {
        Log::Once(LogLevel::Error, error.what());
    }
    return true;
}

static const int registeredAnimationPlayer =
    ComponentClass::Of<AnimationPlayer>().Register("AnimationPlayer", {Field::Of<&AnimationPlayer::model>("lines")});

void AnimationPlayer::Prepare()
{
    // Filled clips mark the work as done. The rest pose is read here, before Pose has written to
    // the objects for the first time.
    if (!model || !clips.empty()) return;
    clips = model->clips;
    states.resize(clips.size());
    for (const std::string& path : model->targets) {
        const Ref<Object> object = Owner().Find(path);
        if (!object) Log::Once(LogLevel::Warning, "a clip of " + Owner().Name() + " moves what is not there: " + path);
        // A missing object keeps its slot, because tracks address targets by index.
        targets.push_back({object});
        if (object) targets.back() = {object, object->LocalPosition(), object->LocalScale(), object->LocalRotation()};
    }
    for (const Model::Track& track : model->tracks)
        targets[track.target].uses[static_cast<int>(track.kind)] = true;
}

std::vector<AnimationPlayer::Clip>& AnimationPlayer::GetClips()
{
    Prepare();
    return clips;
}

AnimationPlayer::Clip* AnimationPlayer::Find(std::string_view name)
{
    Prepare();
    const auto found = std::ranges::find(clips, name, &Clip::name);
    return found == clips.end() ? nullptr : &*found;
}

void AnimationPlayer::CrossFade(std::string_view name, float seconds, bool all)
{
    const Clip* clip = Find(name);
    if (!clip) {
        Log::Once(LogLevel::Warning, Owner().Name() + " has no clip " + std::string(name));
        return;
    }
    for (size_t i = 0; i < clips.size(); i++) {
        State& state = states[i];
        if (&clips[i] == clip) {
            // A clip that runs and isn't fading out goes on where it is. One that is fading out
            // starts again, but from the weight it still has.
            if (!state.runs || state.change < 0) state.time = 0;
            state.runs = true;
            state.change = seconds > 0 ? 1 / seconds : INFINITY;
        } else if (state.runs && (all || clips[i].layer == clip->layer)) {
            state.change = seconds > 0 ? -1 / seconds : -INFINITY;
        }
    }
    // Update puts the component to rest when nothing runs, so it must be woken.
    Lifecycle::Wake(*this);
}

void AnimationPlayer::Stop()
{
    // posed stays set, so the next Update poses once more and puts everything back.
    for (State& state : states)
        state = {};
}

bool AnimationPlayer::IsPlaying(std::string_view name) const
{
    const auto found = std::ranges::find(clips, name, &Clip::name);
    return found != clips.end() && states[found - clips.begin()].runs;
}

void AnimationPlayer::Update()
{
    bool any = false;
    for (size_t i = 0; i < clips.size(); i++) {
        State& state = states[i];
        if (!state.runs) continue;
        const float length = clips[i].length;
        state.time += Clock::FrameTime();
        // An infinite change picks 1 or 0 directly: infinity times a frame time of 0 would be no
        // number.
        state.weight = std::clamp(std::isinf(state.change) ? (state.change > 0 ? 1.f : 0.f)
                                                           : state.weight + state.change * Clock::FrameTime(),
                                  0.f, 1.f);
        // A clip of 0.4 seconds at 0.5 goes on at 0.1. Hold passes both checks and keeps showing
        // its last keys.
        if (state.time >= length && clips[i].wrap == Wrap::Loop)
            state.time = length > 0 ? std::fmod(state.time, length) : 0;
        const bool over = state.time >= length && clips[i].wrap == Wrap::Once;
        // A weight of 0 ends only what fades out; a clip that has just begun to fade in may have
        // it too.
        if (over || (state.weight == 0 && state.change < 0)) state = {};
        any |= state.runs;
    }
    // Once more after the last one, so that everything goes back to its place.
    if (any || posed) Pose();
    posed = any;
    if (!any) Lifecycle::Rest(*this);
}

void AnimationPlayer::Pose()
{
    // By kind, of each target.
    static std::vector<std::array<Vector3, 3>> changes;
    changes.assign(targets.size(), {Vector3(0), Vector3(0), Vector3(0)});
    for (const Model::Track& track : model->tracks) {
        const State& state = states[track.clip];
        if (!state.runs) continue;
        // Taking off the rest value makes a weight of 0 mean no change: a size of 0.9 at half
        // weight adds -0.05, a factor of 0.95.
        const Vector3 rest(track.kind == Model::Kind::Size ? 1 : 0);
        changes[track.target][static_cast<int>(track.kind)] += (track.At(state.time) - rest) * state.weight;
    }
    for (size_t i = 0; i < targets.size(); i++) {
        const Target& target = targets[i];
        if (!target.object) continue;
        const auto& [move, turn, size] = changes[i];
        if (target.uses[0]) target.object->SetLocalPosition(target.place + move);
        if (target.uses[1]) target.object->SetLocalRotation(target.turn * FromEuler(turn));
        if (target.uses[2]) target.object->SetLocalScale(target.size * (1.f + size));
    }
}

}
