/*
 * Builds trees of nodes from designs, either out of a package or from text. Make guards against a
 * design within itself, then MakeNode creates a node by its kind and Fill gives it controllers,
 * children, attributes and transitions, coming back to MakeNode for each child. Ties to
 * controllers are made only once a child has its parent, because they are looked up from there.
 * Failures travel up as exceptions that carry the line of the design.
 */
#include "toolkit/widgets/Builder.h"

#include "toolkit/design/Furnish.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Gears.h"
#include "toolkit/stage/Group.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Animation.h"
#include "toolkit/widgets/ComboBox.h"
#include "toolkit/widgets/Graph.h"
#include "toolkit/widgets/Image.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Slider.h"
#include "toolkit/widgets/TextInput.h"
#include "toolkit/widgets/Tree.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace ui {

namespace {

using Maker = Ref<Node> (*)(std::string, Ref<engine::Object>);

// Gives the makers of all types one signature, so that the table can hold plain function pointers.
template <class T>
Ref<Node> MakeOf(std::string name, Ref<engine::Object> above)
{
    return Node::Make<T>(std::move(name), above);
}

// The words for groups share one type; Fill turns the word itself into the flow. A word that is
// missing here is refused by MakeKind.
constexpr std::pair<std::string_view, Maker> Kinds[] = {
    {"text", MakeOf<Text>},       {"row", MakeOf<Group>},           {"column", MakeOf<Group>},
    {"stack", MakeOf<Group>},     {"grid", MakeOf<Group>},          {"button", MakeOf<Button>},
    {"label", MakeOf<Label>},     {"loader", MakeOf<Loader>},       {"image", MakeOf<Image>},
    {"graph", MakeOf<Graph>},     {"component", MakeOf<Container>}, {"panel", MakeOf<Container>},
    {"list", MakeOf<List>},       {"tree", MakeOf<Tree>},           {"richtext", MakeOf<RichText>},
    {"input", MakeOf<TextInput>}, {"slider", MakeOf<Slider>},       {"bar", MakeOf<ProgressBar>},
    {"combo", MakeOf<ComboBox>},  {"animation", MakeOf<Animation>},
};

// A failure with the line where it happened, once.
struct DesignError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

template <class Function>
auto AtLine(const Design& design, Function&& function)
{
    try {
        return function();
    } catch (const DesignError&) {
        throw;
    } catch (const std::exception& failure) {
        throw DesignError(fmt::format("{}: <{}> {}", design.line, design.kind, failure.what()));
    }
}

// A design that needs itself would never be done.
class InWork {
public:
    explicit InWork(const Design& design)
    {
        // Designs are compared by address, not by content. When this throws, nothing has been
        // pushed and the destructor doesn't run, so the list stays balanced.
        if (std::ranges::find(designs, &design) != designs.end())
            throw DesignError(fmt::format("{}: the design contains itself", design.line));
        designs.push_back(&design);
    }
    // The last one is the right one, since builds nest and each ends before the one around it.
    ~InWork() { designs.pop_back(); }

private:
    static std::vector<const Design*> designs;
};
std::vector<const Design*> InWork::designs;

// Those that say something to the content compiler or to the builder, not to the node.
bool IsForBuilder(std::string_view attribute)
{
    return attribute == "bind" || attribute == "click" || attribute == "show" || attribute == "page" ||
           attribute == "name" || attribute == "package" || attribute == "design" || attribute == "pages" ||
           attribute == "most" || attribute == "says" || attribute == "untried" || attribute == "start";
}

// "Tab:friends,requests" means these pages of this controller, of the component or one around it.
std::pair<Ref<Controller>, std::vector<int>> FindPages(Ref<Container> container, std::string_view text)
{
    // Without a colon the whole text is the name and the pages stay empty; callers that need
    // exactly one page refuse that.
    const size_t colon = text.find(':');
    const std::string_view name = text.substr(0, colon);
    // The nearest controller of that name wins over those further out.
    while (container && !container->HasController(name))
        container = container->GetParent();
    if (!container) throw std::invalid_argument(fmt::format("there is no controller \"{}\"", name));
    const Ref<Controller> controller = container->GetController(name);
    std::vector<int> pages;
    if (colon != text.npos)
        for (std::string_view page : Split(text.substr(colon + 1), ",")) {
            // A page's name goes before its number: "2" is the page called 2 if there is one,
            // otherwise the one with index 2, counted from 0.
            int index = controller->FindPage(page);
            if (index < 0 && std::ranges::all_of(page, [](char c) { return c >= '0' && c <= '9'; }))
                index = ReadWhole(page);
            if (index < 0 || index >= controller->CountPages())
                throw std::invalid_argument(fmt::format("controller \"{}\" has no page \"{}\"", name, page));
            pages.push_back(index);
        }
    return {controller, pages};
}

// The stage shows tooltips, and knows no kind of node.
const auto tooltips = Stage::MakeTooltip = [](const std::string& said) {
    const Ref<Container> tooltip =
        Builder::Build(R"(<component look="tooltip" padding="28 20"><richtext name="text" style="body"/></component>)");
    const auto text = tooltip->GetChild<RichText>("text");
    text->SetText(Marked{said});
    // Only a wide text is held to 640; a shorter one keeps its own width.
    if (text->GetWidth() > 640) text->SetWidth(640);
    return tooltip;
};

}

// Returns null when the package or the design isn't found, but throws when the design is faulty.
// The new builder works in the package where the design was found, so addresses inside it are
// resolved there.
Ref<Container> Builder::CreateFrom(std::string_view address, Ref<engine::Object> above)
{
    const auto [package, resource] = Package::Follow(address);
    const Design* design = package ? package->GetDesign(resource) : nullptr;
    return design ? Builder(package->GetName()).Make(*design, above, resource) : nullptr;
}

Ref<Container> Builder::Build(std::string_view text)
{
    // This design is gone when Build returns, so nodes and transitions must copy what they need
    // from it.
    Design design = Design::Read(text);
    Furnish(design);
    return Builder("").Make(design, {});
}

// The outermost node has to be a container. Anything else has been built by the time this is
// known, and is destroyed before the throw.
Ref<Container> Builder::Make(const Design& design, Ref<engine::Object> above, std::string_view resource) const
{
    const InWork work(design);
    const Ref<Node> made = MakeNode(design, above);
    made->resource = resource;
    if (const auto container = made.As<Container>()) return container;
    made->Owner().Destroy();
    throw std::invalid_argument(
        fmt::format("{}: a design begins with a component, not with <{}>", design.line, design.kind));
}

Ref<Node> Builder::MakeNode(const Design& design, Ref<engine::Object> above) const
{
    return AtLine(design, [&] {
        const Ref<Node> node = MakeKind(design, above);
        try {
            Fill(*node, design);
        } catch (...) {
            // Destroys the half-filled node, then lets the failure go on to AtLine, which adds the
            // line.
            node->Owner().Destroy();
            throw;
        }
        return node;
    });
}

Ref<Node> Builder::MakeKind(const Design& design, Ref<engine::Object> above) const
{
    // A node without a name of its own goes by what it is bound to.
    const std::string& name = design.Has("name") ? design.Get("name") : design.Get("bind");
    // With "design" the kind of the element plays no part: the other design decides what is made,
    // and keeps its own name unless this element gives one.
    if (const std::string& other = design.Get("design"); !other.empty()) {
        const std::string address = Package::Resolve(other, package);
        const Ref<Container> made = Builder::CreateFrom(address, above);
        if (!made) throw std::invalid_argument("there is no design \"" + other + '"');
        if (!name.empty()) made->SetName(name);
        return made;
    }
    const auto* kind = std::ranges::find(Kinds, design.kind, &std::pair<std::string_view, Maker>::first);
    if (kind == std::end(Kinds)) throw std::invalid_argument("is no kind of node");
    return kind->second(name, above);
}

// The order matters. Controllers come before children, whose pages refer to them, and transitions
// after children, whose names they check.
void Builder::Fill(Node& node, const Design& design) const
{
    // Comes before the attributes, which may hold addresses to resolve by it. A component placed
    // through "design" takes the package of the design that places it, where its attributes are
    // written.
    node.package = package;
    // A component placed through "design" was filled by its own builder; here it only gets
    // attributes and transitions on top.
    if (auto* container = dynamic_cast<Container*>(&node); container && !design.Has("design")) {
        container->flow.kind = Flow::Kind::Stack;
        AddControllers(*container, design);
        AddChildren(*container, nullptr, design);
    } else if (auto* group = dynamic_cast<Group*>(&node)) {
        Flow flow;
        // The word is the flow: <row> sets "row", <grid> sets "grid".
        flow.Set("flow", design.kind);
        group->SetFlow(flow);
    }
    for (const auto& [name, value] : design.attributes)
        if (!IsForBuilder(name)) SetAttribute(node, name, value);
    if (auto* container = dynamic_cast<Container*>(&node)) AddTransitions(*container, design);
}

void Builder::SetAttribute(Node& node, const std::string& name, const std::string& value) const
{
    if (!node.Set(name, value)) throw std::invalid_argument(fmt::format("has no \"{}\"", name));
}

// Groups hold no children of their own. A row with two texts gives the parent three children,
// first the row and then the texts, which merely point to the row as their group.
void Builder::AddChildren(Container& parent, Group* group, const Design& design) const
{
    for (const Design& each : design.children) {
        if (!IsNodeKind(each)) continue;
        Node& child = *MakeNode(each, &parent.Owner());
        child.group = group;
        // Must come before BindPages, which starts its search at the node's parent.
        parent.Adopt(child, parent.CountChildren());
        child.settled = true;
        // The cast is unchecked: each kind that IsGroupKind accepts must be made as a Group in
        // Kinds.
        if (IsGroupKind(each)) AddChildren(parent, static_cast<Group*>(&child), each);
        // MakeNode's own AtLine is over by now, so the ties need another to report their line.
        AtLine(each, [&] { BindPages(child, each); });
        child.UpdateActive();
    }
}

void Builder::AddControllers(Container& container, const Design& design) const
{
    for (const Design& each : design.children) {
        if (each.kind != "controller") continue;
        const Ref<Controller> controller = container.AddController(each.Get("name"));
        for (std::string_view page : Split(each.Get("pages")))
            controller->AddPage(std::string(page));
        const std::string& first = each.Get("page");
        if (!first.empty() && !controller->HasPage(first)) throw std::invalid_argument("there is no page " + first);
        const int start = first.empty() ? 0 : controller->FindPage(first);
        // The first page is selected unless "page" names another, and -1 stands for no pages. The
        // children don't exist yet at this point.
        controller->SetSelectedIndexSilently(controller->CountPages() > 0 ? start : -1);
    }
    // A second pass, so that a controller can drive one that is written further down.
    for (const Design& each : design.children)
        if (each.kind == "controller" && each.Has("drives"))
            container.GetController(each.Get("name"))->Drive(container.GetController(each.Get("drives")));
}

void Builder::AddTransitions(Container& container, const Design& design) const
{
    for (const Design& each : design.children)
        if (each.kind == "transition")
            AtLine(each, [&] { container.transitions.push_back(std::make_unique<Transition>(&container, &each)); });
}

// Blanks part the conditions and commas the pages: "Tab:friends,requests Mode:2" is two
// conditions, the first with two pages.
void Builder::BindPages(Node& node, const Design& design) const
{
    for (std::string_view start : Split(design.Get("start"), " ")) {
        // Begins at the node itself, unlike the others below, so a component can be placed with
        // its own controller on a given page. For a node that is no container the search finds
        // nothing and throws.
        auto* container = dynamic_cast<Container*>(&node);
        const auto [controller, pages] = FindPages(container, start);
        if (pages.size() != 1) throw std::invalid_argument("\"start\" names one page of a controller");
        controller->SetSelectedIndex(pages[0]);
    }
    for (std::string_view condition : Split(design.Get("show"), " ")) {
        const auto [controller, pages] = FindPages(node.GetParent(), condition);
        // Each condition is an entry of its own, with all the pages it names.
        Gears::Of(node).displays.push_back({controller, pages});
        controller->Bind(node);
        Gears::UpdateDisplay(node);
    }
    if (const std::string& page = design.Get("page"); !page.empty()) {
        const auto [controller, pages] = FindPages(node.GetParent(), page);
        auto* button = dynamic_cast<Button*>(&node);
        if (!button || pages.size() != 1) throw std::invalid_argument("\"page\" ties a button to one page");
        button->SetPage(controller, pages[0]);
    }
    if (const std::string& name = design.Get("pages"); !name.empty()) {
        auto* list = dynamic_cast<List*>(&node);
        if (!list) throw std::invalid_argument("\"pages\" ties the items of a list to a controller");
        // Only the controller is used; pages named after a colon are checked and then dropped.
        list->SetPages(FindPages(node.GetParent(), name).first);
    }
    for (const Design& each : design.children) {
        if (each.kind != "on") continue;
        const auto [controller, pages] = FindPages(node.GetParent(), each.Get("page"));
        Gears& gears = Gears::Of(node);
        for (const auto& [attribute, value] : each.attributes) {
            if (attribute == "page") continue;
            // The node's own value is what holds on the pages not named, so there must be one.
            if (!design.Has(attribute))
                throw std::invalid_argument(fmt::format("needs a \"{}\" for the other pages", attribute));
            // One entry for each page: colour="blue" on "Tab:1,2" gives two, while the node's own
            // colour is noted once below, even if several "on" change it.
            for (int page : pages)
                gears.values.push_back({controller, page, attribute, value});
            if (std::ranges::find(gears.designed, attribute, &std::pair<std::string, std::string>::first) ==
                gears.designed.end())
                gears.designed.emplace_back(attribute, design.Get(attribute));
        }
        controller->Bind(node);
        // Comes after the loop, so that the gears already hold all values of this "on".
        Gears::Follow(node, *controller);
    }
}

}
