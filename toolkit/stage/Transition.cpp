/*
 * Plays a list of timed steps, read once from a design, on a component and its named children.
 * Play clears what was running, keeps the end call and starts a round; each round runs a tween
 * from 0 to the length, and the tween hands the time to Run, which changes the nodes. When the
 * tween ends, another round begins or Finish calls the end. Run remembers in "reached" how far the
 * round has come.
 */
#include "toolkit/stage/Transition.h"

#include "engine/object/Step.h"
#include "toolkit/design/Design.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Container.h"

#include <algorithm>
#include <stdexcept>

namespace ui {

using engine::Ease;

// The order of the kinds counts: those from Set on happen once at a moment, those before it change
// over a span of time.
struct Transition::Step {
    enum class Kind : uint8_t { Fade, Move, Zoom, Turn, Set, Label };

    Kind kind;
    float at = 0, time = 0;
    Ease ease = Ease::QuadOut;
    Vector2 from{}, to{};
    std::string node;
    // What is set; of a label its name.
    std::vector<std::pair<std::string, std::string>> values;
    std::function<void()> call;

    explicit Step(const Design& design)
        : kind(ReadWord<Kind>(design.kind, {"fade", "move", "zoom", "turn", "set", "label"}))
    {
        // "at", "time" and "node" belong to the step whatever its kind, so a set cannot pass them
        // on to its node. Everything else on a set or label is kept as it stands; elsewhere an
        // unknown name throws.
        for (const auto& [name, value] : design.attributes) {
            if (name == "at")
                at = ReadNumber(value);
            else if (name == "time")
                time = ReadNumber(value);
            else if (name == "node")
                node = value;
            else if (kind >= Kind::Set)
                values.emplace_back(name, value);
            else if (name == "from")
                from = ReadPair(value);
            else if (name == "to")
                to = ReadPair(value);
            else if (name == "ease")
                ease = ReadWord<Ease>(value, {"linear", "in", "out", "both"});
            else
                throw std::invalid_argument("a " + design.kind + " has no \"" + name + '"');
        }
    }

    bool IsMoment() const { return kind >= Kind::Set; }

    void Show(Node& target, float passed) const
    {
        // A step without time is complete at once, which also avoids a division by zero. With at
        // 0.1, time 0.3 and 0.25 passed, part is 0.5; QuadOut makes it 0.75, so a move from "0 60"
        // to "0 0" stands at 15.
        float part = time > 0 ? std::clamp((passed - at) / time, 0.f, 1.f) : 1;
        if (ease == Ease::QuadIn) part *= part;
        if (ease == Ease::QuadOut) part *= 2 - part;
        if (ease == Ease::QuadInOut) part = part < 0.5f ? 2 * part * part : 1 - 2 * (1 - part) * (1 - part);
        const Vector2 value = from + (to - from) * part;
        switch (kind) {
        case Kind::Fade:
            target.SetAlpha(value.x);
            break;
        case Kind::Move:
            target.SetShift(value);
            break;
        case Kind::Zoom:
            target.SetScale(value);
            break;
        default:
            target.SetRotation(value.x);
        }
    }
};

// The children must be in the owner already, as the names are checked here. The length is the
// latest end of a step: a fade of 0.2 and a move of 0.3 starting at 0.1 give 0.4.
Transition::Transition(Container* owner, const Design* design) : owner(owner)
{
    if (!design) return;
    name = design->Get("name");
    for (const Design& each : design->children) {
        steps.emplace_back(each);
        length = std::max(length, steps.back().at + steps.back().time);
        const std::string& node = steps.back().node;
        if (!node.empty() && !owner->HasChild(node)) throw std::invalid_argument("there is no node \"" + node + '"');
    }
}

// Stands here because Step is incomplete in the header, and destroying the vector needs the whole
// type.
Transition::~Transition() = default;

void Transition::Play(std::function<void()> callAtEnd, int times)
{
    // Must come before the new end is stored, since Stop empties it.
    Stop();
    end = std::move(callAtEnd);
    timesLeft = times;
    if (steps.empty()) return Finish();
    Round();
}

void Transition::Round()
{
    // Below every time from 0 on, so that moments at 0 still happen, and Run can tell the first
    // call of a round.
    reached = -1;
    // At its start everything stands where it begins.
    Run(0);
    tween = engine::Tween::Run(this, "time", 0.f, length, length, [this](float time) { Run(time); })
                .SetEase(Ease::Linear)
                .OnEnd([this] {
                    // -1 is never counted down and never becomes 0, so the rounds go on until
                    // Stop.
                    if (timesLeft > 0) timesLeft--;
                    timesLeft == 0 ? Finish() : Round();
                });
}

void Transition::Run(float time)
{
    for (size_t i = 0; i < steps.size(); i++) {
        const Step& step = steps[i];
        if (step.IsMoment()) {
            // Moments happen when they lie after "reached" and not after "time". If a late frame
            // goes from 0.15 to 0.45, those at 0.2 and 0.4 both happen, in the order of the list.
            if (step.at <= reached || step.at > time) continue;
            // Runs a copy, so the call may put another in its place through At.
            if (step.call) engine::RunStep(std::function(step.call));
        }
        const Ref<Node> target = step.node.empty() ? Ref<Node>(owner) : owner->GetChild<Node>(step.node);
        if (step.kind == Step::Kind::Set) {
            for (const auto& [attribute, value] : step.values)
                target->Set(attribute, value);
        } else if (step.kind != Step::Kind::Label && (time >= step.at || reached < 0)) {
            // The first call of a round shows later steps too, which puts them at their "from".
            // After that a step waits for its time.
            step.Show(*target, time);
        }
    }
    reached = time;
}

// Takes the end out before calling it, so that a Play from inside can store a new one.
void Transition::Finish()
{
    // The end may play it again, or end the component.
    if (const auto call = std::exchange(end, {})) engine::RunStep(call);
}

void Transition::Stop(bool callEnd)
{
    tween.Stop();
    if (callEnd)
        Finish();
    else
        end = {};
}

// Compares the first value the label kept. All labels of that name get the call, in place of an
// earlier one; an unknown name is passed over.
void Transition::At(std::string_view label, std::function<void()> call)
{
    for (Step& step : steps)
        if (step.kind == Step::Kind::Label && !step.values.empty() && step.values[0].second == label) step.call = call;
}

}
