/*
 * Turns indented text into a list of lines, each an object or a component with its values, and
 * builds trees of objects from that list. The constructor does all the parsing and throws on
 * malformed text, so Make can rely on a first line that is an object and on others that stand
 * further right. Make first creates the objects and prepares their components, and sets the
 * components' fields only after that. An unknown class or a value that can't be read is logged,
 * and the rest is still built.
 */
#include "engine/assets/Prefab.h"

#include "engine/Log.h"

#include <fmt/format.h>

#include <stdexcept>

namespace engine {

namespace {

[[noreturn]] void Fail(size_t line, std::string_view what)
{
    throw std::runtime_error(fmt::format("line {}: {}", line, what));
}

// Leaves the end itself in front of the remaining text, so that callers can see what stopped the
// word. Without an end the whole text is the word.
std::string_view TakeWord(std::string_view& text, std::string_view ends)
{
    const std::string_view word = text.substr(0, text.find_first_of(ends));
    text.remove_prefix(word.size());
    return word;
}

std::string_view TakeValue(std::string_view& text, size_t line)
{
    if (!text.starts_with('"')) return TakeWord(text, " ");
    text.remove_prefix(1);
    const std::string_view value = TakeWord(text, "\"");
    // TakeWord stops in front of the closing quote, so an empty rest means that there was none.
    if (text.empty()) Fail(line, "a text has no end");
    text.remove_prefix(1);
    return value;
}

void SkipBlanks(std::string_view& text)
{
    // Of nothing but blanks find_first_not_of gives npos, which the minimum turns into the whole
    // length.
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
}

void Set(Object& object, std::string_view name, std::string_view text)
{
    Vector3 vector;
    bool flag;
    // A known name whose value can't be read matches no other branch either, and so ends at the
    // error below.
    if (name == "active" && ReadValue(text, object, flag))
        object.SetActive(flag);
    else if (name == "position" && ReadValue(text, object, vector))
        object.SetLocalPosition(vector);
    else if (name == "rotation" && ReadValue(text, object, vector))
        object.SetLocalEuler(vector);
    else if (name == "scale" && ReadValue(text, object, vector))
        object.SetLocalScale(vector);
    else
        Log::Once(LogLevel::Error, fmt::format("the object {} can't have {}={}", object.Name(), name, text));
}

}

Prefab::Prefab(std::string_view text)
{
    size_t number = 0;
    while (!text.empty()) {
        std::string_view rest = text.substr(0, text.find('\n'));
        // The 1 is for the line break, which the last line may lack.
        text.remove_prefix(std::min(rest.size() + 1, text.size()));
        if (rest.ends_with('\r')) rest.remove_suffix(1);
        number++;
        const size_t length = rest.size();
        SkipBlanks(rest);
        // Such lines are counted, so that errors give the true number, but they don't reach a
        // component's "lines" either.
        if (rest.empty() || rest.starts_with('#')) continue;
        AddLine(rest, length - rest.size(), number);
    }
    if (lines.empty()) Fail(number, "there is no object");
}

void Prefab::AddLine(std::string_view text, size_t depth, size_t number)
{
    // The component stays the last line while its text is gathered, so each deeper line is
    // measured against it and not against the text before. The text arrives here without its
    // indentation.
    if (!lines.empty() && !lines.back().isObject && depth > lines.back().depth) {
        std::vector<Value>& values = lines.back().values;
        if (values.empty() || values.back().name != "lines") values.push_back({"lines", {}});
        values.back().text.append(text).append("\n");
        return;
    }
    Line line{.depth = depth, .number = number};
    std::string_view word = TakeWord(text, " ");
    line.isObject = word == "object";
    if (line.isObject) {
        SkipBlanks(text);
        word = TakeValue(text, number);
    }
    line.name = word;
    for (SkipBlanks(text); !text.empty(); SkipBlanks(text)) {
        const std::string_view name = TakeWord(text, "= ");
        // In "radius 0.4" the name ends at the blank instead of at "=", and that fails here.
        if (name.empty() || !text.starts_with('=')) Fail(number, "a field has no value");
        text.remove_prefix(1);
        line.values.push_back({std::string(name), std::string(TakeValue(text, number))});
    }
    // With this rule the top object is never popped in Make, and each component finds an object
    // above it.
    const bool fits = lines.empty() ? line.isObject : depth > lines[0].depth;
    if (!fits) Fail(number, "there must be one object at the top");
    lines.push_back(std::move(line));
}

Ref<Object> Prefab::Make(Ref<Object> parent) const
{
    Object& scene = Object::TopOr(parent);
    // Above the line that is being read, with how far right each stands.
    std::vector<std::pair<size_t, Object*>> above;
    std::vector<std::pair<Component*, const Line*>> components;
    for (const Line& line : lines) {
        // In the header's example Turn stands at 4: Wheel, also at 4, is popped, and Lorry at 0
        // gets the component.
        while (!above.empty() && above.back().first >= line.depth)
            above.pop_back();
        if (line.isObject) {
            auto* object = new Object(line.name);
            for (const Value& value : line.values)
                Set(*object, value.name, value.text);
            if (!above.empty()) above.back().second->Attach(*object);
            above.emplace_back(line.depth, object);
        } else if (const ComponentClass* type = ComponentClass::Find(line.name)) {
            components.emplace_back(above.back().second->Prepare(*type), &line);
        } else {
            Log::Once(LogLevel::Error, fmt::format("there is no component class {}", line.name));
        }
    }
    Object& top = *above.front().second;
    // By now the whole tree exists, so a field can name an object that comes further down in the
    // text.
    for (const auto& [component, line] : components)
        SetFields(*component, *line, top);
    return top.Enter(scene);
}

void Prefab::SetFields(Component& component, const Line& line, Object& top)
{
    for (const Value& value : line.values) {
        const Field* field = component.GetClass().FindField(value.name);
        if (!field || !field->read(component, value.text, top))
            Log::Once(LogLevel::Error,
                      fmt::format("line {}: {} can't have {}={}", line.number, line.name, value.name, value.text));
    }
}

}
