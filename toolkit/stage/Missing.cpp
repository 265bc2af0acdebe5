#include "toolkit/stage/Missing.h"

#include "engine/Log.h"

#include <algorithm>

namespace ui {

engine::Signal<const std::string&>& Missing::Told()
{
    static auto& told = *new engine::Signal<const std::string&>;
    return told;
}

void Missing::Tell(const Node& owner, std::string_view kind, std::string_view name)
{
    const bool isToldAlready =
        std::ranges::any_of(StandIns(), [&](const auto& each) { return each.second.Address() == &owner; });
    if (isToldAlready) return;
    const std::string& design = owner.GetResourceName().empty() ? owner.GetName() : owner.GetResourceName();
    const std::string message = fmt::format("{} has no {} \"{}\"", design, kind, name);
    engine::Log::Once(engine::LogLevel::Error, message);
    Told().Raise(message);
}

std::map<std::type_index, Ref<Node>>& Missing::StandIns()
{
    static auto& standIns = *new std::map<std::type_index, Ref<Node>>;
    return standIns;
}

}
