#pragma once

#include "toolkit/design/Design.h"
#include "toolkit/stage/Container.h"

#include <string>
#include <string_view>

namespace ui {

// Makes nodes from a furnished design.
class Builder {
public:
    // None when there is no design under the address; throws with the line of whatever is wrong in it. The node is not
    // on the stage yet.
    static Ref<Container> CreateFrom(std::string_view address, Ref<engine::Object> above = {});
    // From a few lines of a design that belong to no package.
    static Ref<Container> Build(std::string_view design);

private:
    explicit Builder(std::string_view package) : package(package) {}
    Ref<Container> Make(const Design& design, Ref<engine::Object> above, std::string_view resource = {}) const;
    Ref<Node> MakeNode(const Design& design, Ref<engine::Object> above) const;
    Ref<Node> MakeKind(const Design& design, Ref<engine::Object> above) const;
    void Fill(Node& node, const Design& design) const;
    void AddChildren(Container& parent, Group* group, const Design& design) const;
    void AddControllers(Container& container, const Design& design) const;
    void AddTransitions(Container& container, const Design& design) const;
    void SetAttribute(Node& node, const std::string& name, const std::string& value) const;
    void BindPages(Node& node, const Design& design) const;

    std::string package;
};

}
