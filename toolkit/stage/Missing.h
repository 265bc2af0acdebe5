#pragma once

#include "toolkit/stage/Node.h"

#include <map>
#include <typeindex>

namespace ui {

// What a panel looks up in its design and doesn't find. It gets a stand-in that does nothing, so the rest of the panel
// works. A test fails when it is told.
class Missing {
public:
    // Each time, with what was looked for; the log has it once.
    static engine::Signal<const std::string&>& Told();

    template <class T>
    static Ref<T> GetNode(const Node& owner, std::string_view name)
    {
        Tell(owner, "child", name);
        Ref<Node>& standIn = StandIns()[typeid(T)];
        if (!standIn) standIn = Node::Make<T>("missing");
        return standIn.template As<T>();
    }
    static void Tell(const Node& owner, std::string_view kind, std::string_view name);

private:
    static std::map<std::type_index, Ref<Node>>& StandIns();
};

}
