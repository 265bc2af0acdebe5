/*
 * Reads designs, pictures and texts from a content folder, writes them into bundles, then builds
 * the designs with the toolkit and reports what does not fit. Packing comes first: blocks are read
 * before the panels that use them, the packages are registered with ui::Package, and bind data is
 * written from the designs as that registry returns them. Checking leans on what packing left
 * behind: the list of panels, the known text keys, the bundles and the registry. Problems in
 * designs and texts are gathered as faults with file and line, so one bad design does not hide
 * those in the next.
 */
#include "tools/content/Panels.h"

#include "engine/text/Culture.h"
#include "toolkit/design/Furnish.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/PanelClass.h"
#include "toolkit/widgets/Builder.h"
#include "tools/content/Blocks.h"
#include "tools/content/Data.h"
#include "tools/content/Texts.h"
#include "tools/content/Trial.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <set>
#include <stdexcept>

namespace content {

namespace fs = std::filesystem;
using nlohmann::json;
using ui::Design;
using ui::PanelClass;
using ui::Ref;

namespace {

// A missing folder gives an empty list, so a content folder may do without any of its subfolders.
// The ending includes the point and has to match exactly: ".xml" does not find "A.XML".
std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view ending)
{
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && entry.path().extension() == ending) files.push_back(entry.path());
    // The file system promises no order. Sorted, the designs come out in the same order each time,
    // and of two that clash it is always the same one that counts as the first.
    std::ranges::sort(files);
    return files;
}

// The name under which bind data is asked for.
std::string KeyOf(std::string name)
{
    // Only the 26 plain letters change; the bytes of other scripts pass untouched. "ShopPanel"
    // becomes "shoppanel".
    for (char& letter : name)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return name;
}

// As the rest of the world calls a language.
std::string_view CultureOf(std::string_view language)
{
    // Only codes that differ stand here: "ge" becomes "de", while "en" is not found and comes back
    // as it is. In that case the result points into the argument and lives no longer than that
    // does.
    constexpr std::pair<std::string_view, std::string_view> Own[] = {
        {"cn", "zh"}, {"ge", "de"}, {"po", "pl"}, {"por", "pt"}, {"sp", "es"}, {"tc", "zh-Hant"}, {"tu", "tr"}};
    const auto* found = std::ranges::find(Own, language, &std::pair<std::string_view, std::string_view>::first);
    return found == std::end(Own) ? language : found->second;
}

// A design with the file where it stands.
struct Panel {
    // The path is relative to the content folder, as faults show it.
    std::string file, package;
    Design design;
};

// The other packages that designs name: "ui://公共/Chip".
std::set<std::string> Needs(const std::string& package, std::string_view designs)
{
    constexpr std::string_view scheme = "ui://";
    std::set<std::string> needs;
    for (size_t at = designs.find(scheme); at != designs.npos; at = designs.find(scheme, at)) {
        at += scheme.size();
        needs.emplace(designs.substr(at, designs.find('/', at) - at));
    }
    // Designs may name their own package by its full address too, but a package does not need
    // itself.
    needs.erase(package);
    return needs;
}

// Keeps references to the caller's bundles and faults, so both must outlive it. Pack fills the
// fields at the end of the class, Check only makes sense on the same object afterwards.
class PanelMaker {
public:
    PanelMaker(const fs::path& folder, Bundles& bundles, Faults& faults)
        : folder(folder), bundles(bundles), faults(faults)
    {
    }

    void Pack()
    {
        // Pictures come before LoadPackages because they can bring in a package that has no
        // designs at all.
        ReadTexts();
        ReadPictures();
        // All blocks have to be known before the first design is read: AddDesign writes them out
        // into the design at once.
        for (const fs::path& file : FilesIn(folder / "blocks", ".xml"))
            ReadBlocks(file);
        for (const fs::path& file : FilesIn(folder / "panels", ".xml"))
            ReadDesigns(file);
        // PackBindData takes its designs from the registry, so the packages must be in it by now.
        LoadPackages();
        for (const Panel& panel : panels)
            PackBindData(panel);
        // Tables of the tutorial, rules for weak devices: as they are.
        for (const fs::path& file : FilesIn(folder / "data", ".txt"))
            bundles["data"][file.filename().string()] = ReadFile(file);
        // The gathered text holds only the designs, one after another; the <package> around them
        // is put on here, when all are there and the other packages they name can be listed.
        for (const auto& [name, text] : packageTexts)
            bundles["Skein/" + name]["package.txt"] = fmt::format("<package name=\"{}\" needs=\"{}\">\n{}</package>\n",
                                                                  name, fmt::join(Needs(name, text), " "), text);
    }

    void Check()
    {
        // Strings belong to the whole program, not to a design, so they are set before anything is
        // built.
        ui::Package::SetStrings(bundles["data"]["language_en.txt"]);
        for (const Panel& panel : panels)
            CheckPanel(panel);
        // Read builds each design again with nothing to catch a failure. A design that could not
        // be built has left a fault by now, which keeps this from starting.
        if (faults.All().empty()) Read();
        // The other direction: CheckPanel goes from a design to its class, so a class whose design
        // is missing would go unnoticed there.
        for (const auto& panelClass : PanelClass::All())
            if (!names.contains(panelClass->name))
                faults.Add("panels", " class " + panelClass->name + " has no design");
    }

private:
    // Lines "KEY,text"; those of a language's own folder take the place of the others: texts/friend.csv,
    // texts/ge/friend.csv.
    void ReadTexts()
    {
        // By language, then by key. All files of one language fall into one map, so a key has to
        // be unique across them, not just within its file.
        std::map<std::string, std::map<std::string, std::string>> languages;
        for (const fs::path& file : FilesIn(folder / "texts", ".csv")) {
            // texts/ge/friend.csv leaves "ge" as its folder and texts/friend.csv leaves nothing,
            // which stands for English.
            const fs::path inside = fs::relative(file, folder / "texts").parent_path();
            const std::string language = inside.empty() ? "en" : inside.string();
            // emplace keeps the text that came first and refuses the second, which is then
            // reported with its line.
            for (const Text& text : TextsIn(ReadFile(file)))
                if (!languages[language].emplace(text.key, text.shown).second)
                    faults.Add(fs::relative(file, folder).string(), text.line, "there is another text " + text.key);
        }
        for (auto& [language, texts] : languages) {
            // insert leaves keys alone that are there already. If German has only A while English
            // has A and B, the result is the German A and the English B.
            texts.insert(languages["en"].begin(), languages["en"].end()); // what it lacks
            std::string strings = "<strings>\n";
            for (const auto& [key, text] : texts)
                strings += fmt::format("<string name=\"{}\">{}</string>\n", Escape(key), Escape(text));
            bundles["data"]["language_" + language + ".txt"] = strings + "</strings>\n";
        }
        // English alone decides which keys exist: CheckNames looks them up here.
        for (const auto& [key, text] : languages["en"])
            textKeys.insert(key);
    }

    // Makes a text fit to stand in XML, between tags as well as in an attribute. A line of a CSV
    // file can't hold a line break, so it is written there as a backslash and an n; those two
    // become one real break, and i steps over the n. An ampersand is escaped even when it begins
    // an entity: "&lt;" comes out as "&amp;lt;" and is shown as it was typed.
    static std::string Escape(std::string_view text)
    {
        std::string escaped;
        for (size_t i = 0; i < text.size(); i++) {
            const char each = text[i];
            if (each == '<')
                escaped += "&lt;";
            else if (each == '&')
                escaped += "&amp;";
            else if (each == '"')
                escaped += "&quot;";
            else if (text.substr(i).starts_with("\\n"))
                escaped += '\n', i++;
            else
                escaped += each;
        }
        return escaped;
    }

    void ReadPictures()
    {
        for (const fs::path& file : FilesIn(folder / "pictures", ".png")) {
            // The first folder below pictures/ names the package, deeper ones don't count:
            // pictures/Shop/icons/coin.png becomes coin.png in the bundle of Shop.
            const std::string package = fs::relative(file, folder / "pictures").begin()->string();
            bundles["Skein/" + package][file.filename().string()] = ReadFile(file);
            // The [] alone creates the entry, and with it LoadPackages registers the package and
            // Pack writes its package.txt.
            packages[package];
            packageTexts[package]; // even when it has nothing but pictures
        }
    }

    void ReadBlocks(const fs::path& path)
    {
        const std::string file = fs::relative(path, folder).string();
        // Follows the block in hand, so that a failure is told where that block stands. If the
        // file can't even be read as a design, it is still 1. Blocks added before the failure
        // stay, the rest of the file is skipped.
        int line = 1;
        try {
            for (const Design& block : Design::Read(ReadFile(path), file).children) {
                line = block.line;
                blocks.Add(block);
            }
        } catch (const std::exception& failure) {
            faults.Add(file, line, failure.what());
        }
    }

    // One design, or several in a <package>.
    void ReadDesigns(const fs::path& path)
    {
        const std::string file = fs::relative(path, folder).string();
        Design design;
        try {
            design = Design::Read(ReadFile(path), file);
        } catch (const std::exception& failure) {
            // The message is expected to begin with the file and one sign behind it. Both are cut
            // off, since the fault names the file itself.
            return faults.Add(file, std::string_view(failure.what()).substr(file.size() + 1));
        }
        // The kind of the root decides: <package name="Shop"> holds several designs, while any
        // other root is itself the design and names its package in an attribute.
        const bool alone = design.kind != "package";
        const std::string package = design.Get(alone ? "package" : "name");
        if (package.empty()) return faults.Add(file, design.line, "needs the name of its package");
        if (alone) return AddDesign({file, package, std::move(design)});
        for (Design& each : design.children)
            AddDesign({file, package, std::move(each)});
    }

    // Takes a design into its package and, if it has a name of its own, into the list of panels. A
    // design with a fault in its name is already in the package by then, but gets no bind data and
    // is not tried out.
    void AddDesign(Panel panel)
    {
        try {
            // Before anything is stored, so that neither the packed text nor the registry has to
            // know blocks.
            blocks.WriteOut(panel.design);
        } catch (const std::exception& failure) {
            return faults.Add(panel.file, failure.what());
        }
        packageTexts[panel.package] += ToXml(panel.design);
        packages[panel.package].children.push_back(panel.design);
        // Pictures described by a design belong to the package, but there is nothing to bind or to
        // try out in them.
        if (panel.design.kind == "picture") return;
        const std::string& name = panel.design.Get("name");
        if (name.empty()) return faults.Add(panel.file, panel.design.line, "needs a name");
        // Unique across all packages, not just in one: the bind data is stored under the name of
        // the design alone.
        if (!names.insert(name).second)
            return faults.Add(panel.file, panel.design.line, "there is another design " + name);
        panels.push_back(std::move(panel));
    }

    // All of them, before one is tried out: they need each other.
    void LoadPackages()
    {
        // The name of the package is its key in the map; the designs were gathered as children of
        // an entry without kind or name.
        for (auto& [name, package] : packages) {
            package.kind = "package";
            package.Set("name", name);
            ui::Package::Add(package);
        }
    }

    // The design as the registry holds it, not as it was read. It is dereferenced without a test,
    // so it may only be asked for entries of `panels`, which have a name, and only after
    // LoadPackages.
    static const Design& Furnished(const Panel& panel)
    {
        return *ui::Package::Find(panel.package)->GetDesign(panel.design.Get("name"));
    }

    void PackBindData(const Panel& panel)
    {
        const Design& design = Furnished(panel);
        const std::string& name = design.Get("name");
        // Inside, the name keeps its capitals; only the key under which the file is stored is in
        // small letters.
        json data{{"scriptName", name},
                  {"packageName", panel.package},
                  {"componentName", name},
                  {"EventBindData", json::array()},
                  {"PropertyBindData", json::array()}};
        // The root itself is where a path begins.
        if (design.Has("click")) AddBinding(data["EventBindData"], design, "/", design.Get("click"));
        // With an empty path to begin with, a child of the root gets "/" and its id.
        Bind(design, "", data);
        bundles["data"][KeyOf(name) + ".json"] = data.dump(1);
    }

    // The path tells where the element stands, nodeName is its own name, and parmaName is what its
    // bind or click says.
    static void AddBinding(json& list, const Design& element, const std::string& path, const std::string& name)
    {
        list.push_back(json{{"path", path}, {"nodeName", element.Get("name")}, {"parmaName", name}});
    }

    // Writes down the ids from the root to each bound element. A group adds nothing to the path of
    // its members, because they are children of the component around it: n3 in group g is "/n3",
    // but n3 in component n1 is "/n1/n3". The group itself can still be bound, as "/g".
    static void Bind(const Design& above, const std::string& path, json& data)
    {
        for (const Design& element : above.children) {
            if (!ui::IsNodeKind(element)) continue;
            const std::string own = path + "/" + element.Get("id");
            if (element.Has("bind")) AddBinding(data["PropertyBindData"], element, own, element.Get("bind"));
            if (element.Has("click")) AddBinding(data["EventBindData"], element, own, element.Get("click"));
            Bind(element, ui::IsGroupKind(element) ? path : own, data);
        }
    }

    // Looks at the design alone first, then builds it, compares it with its class if there is one,
    // and strains its texts last.
    void CheckPanel(const Panel& panel)
    {
        const Design& design = Furnished(panel);
        CheckNames(panel, design);
        CheckPlaces(panel, design);
        Ref<ui::Container> made;
        try {
            made = ui::Builder::CreateFrom("ui://" + panel.package + "/" + design.Get("name"));
            ShowEachPage(*made);
        } catch (const std::exception& failure) {
            // If `made` is still empty, the building failed and its message stands alone.
            // Otherwise a page could not be shown, and the message gets the line of the design in
            // front.
            return faults.Add(panel.file, made ? fmt::format("{}: {}", design.line, failure.what()) : failure.what());
        }
        if (const PanelClass* panelClass = PanelClass::Find(design.Get("name"))) {
            Bound bound;
            // The root may have a click of its own, but CheckBindings begins with the children.
            // CheckClass comes after both, when everything that is bound has been gathered.
            CheckClick(panel, design, *panelClass, bound);
            CheckBindings(panel, design, *made, *panelClass, bound);
            CheckClass(panel, *panelClass, *made, bound);
        }
        // The last step because it overwrites texts and shows hidden rows; after it the component
        // is of no use for other checks.
        TryLongTexts(design, made, [&](int line, const std::string& fault) { faults.Warn(panel.file, line, fault); });
        made->Destroy();
    }

    // Each design as it is in each language.
    void Read()
    {
        for (const std::string_view language : Languages) {
            const auto texts = bundles["data"].find(fmt::format("language_{}.txt", language));
            // A language without any texts has no entry and is passed over.
            if (texts == bundles["data"].end()) continue;
            ui::Package::SetStrings(texts->second);
            Read(language);
        }
        // Strings and culture hold for the whole program, so English is put back for whatever runs
        // next.
        ui::Package::SetStrings(bundles["data"]["language_en.txt"]);
        engine::SetCulture("en");
        // Not before all languages are through, because one fault names all of them for an
        // element.
        TellUnreadable();
    }

    void Read(std::string_view language)
    {
        engine::SetCulture(CultureOf(language));
        for (const Panel& panel : panels) {
            const Design& design = Furnished(panel);
            const Ref<ui::Container> made = ui::Builder::CreateFrom("ui://" + panel.package + "/" + design.Get("name"));
            // The first function supplies the texts that code would put into an element, the
            // second takes what turned out unreadable.
            TryToRead(
                design, made, [this](const std::string& column) { return TextsOfColumn(column); },
                [&](const Unreadable& text) { Note(panel, language, text); });
            made->Destroy();
        }
    }

    // What is small in its own design needs no word wherever that one stands.
    void Note(const Panel& panel, std::string_view language, const Unreadable& text)
    {
        Small& small = unreadable[text.element];
        // An element may first be met inside another design and later in its own. Then the entry
        // starts anew with its own file and line, and what was noted before is dropped. From there
        // on, the next line ignores it wherever else it stands.
        if (small.texts.empty() || (small.isWithinOther && !text.isWithinOther))
            small = {panel.file, text.line, text.isWithinOther, {}};
        if (text.isWithinOther && !small.isWithinOther) return;
        // Trial gives 0 pixels for a text that was cut off.
        const std::string how = text.pixels > 0 ? fmt::format("{:.0f} pixels", text.pixels) : std::string("cut off");
        // A set, as the same text can turn up on several pages and screens.
        small.texts.insert(fmt::format("{} \"{}\" ({})", language, text.text, how));
    }

    void TellUnreadable()
    {
        for (const auto& [element, small] : unreadable)
            faults.Add(small.file, small.line,
                       fmt::format("can't be read on a phone: {}. Take shorter words, lines=\"2\", or more room",
                                   fmt::join(small.texts, ", ")));
    }

    // tgoods.name: what the column of a table calls a text, in the language that is set.
    std::vector<std::string> TextsOfColumn(const std::string& source) const
    {
        // In "tgoods.name" the part before the point leads to tables/tgoods.csv, the part behind
        // it is the column.
        const size_t point = source.find('.');
        std::vector<std::string> texts;
        // Two leading # are taken off before the lookup: "##KEY" is translated as "KEY". Empty
        // cells would show nothing and are left out.
        for (const std::string& cell :
             CellsOf(folder / "tables" / (source.substr(0, point) + ".csv"), source.substr(point + 1)))
            if (!cell.empty()) texts.push_back(ui::Package::Translate(cell.starts_with("##") ? cell.substr(2) : cell));
        return texts;
    }

    // What would be read by nobody.
    void CheckPlaces(const Panel& panel, const Design& root)
    {
        // Bind and CheckBindings begin with the children of the root. Only a click is read from
        // the root itself.
        for (const char* attribute : {"bind", "show", "page", "pages"})
            if (root.Has(attribute))
                faults.Add(panel.file, root.line,
                           fmt::format("\"{}\" is for what stands in a design, not for its top", attribute));
        CheckChildren(panel, root);
    }

    void CheckChildren(const Panel& panel, const Design& element)
    {
        // Kinds that hold no children. An element with a "design" takes its content from there, so
        // it can't have any of its own either.
        static const std::set<std::string> leaves{"text", "richtext", "input", "image", "loader", "graph", "animation"};
        for (const Design& child : element.children) {
            const bool isForComponent = child.kind == "controller" || child.kind == "transition";
            const bool isNode = ui::IsNodeKind(child);
            if ((isNode || isForComponent) && (leaves.contains(element.kind) || element.Has("design")))
                faults.Add(panel.file, child.line,
                           fmt::format("<{}> can't stand in this <{}>", child.kind, element.kind));
            else if (isForComponent && ui::IsGroupKind(element))
                faults.Add(panel.file, child.line,
                           fmt::format("<{}> belongs to a component, not to a <{}>", child.kind, element.kind));
            // An attribute that a controller doesn't know would otherwise pass in silence, for
            // instance a misspelt one.
            if (child.kind == "controller")
                for (const auto& [name, value] : child.attributes)
                    if (name != "name" && name != "pages" && name != "page" && name != "drives")
                        faults.Add(panel.file, child.line, fmt::format("<controller> has no \"{}\"", name));
            // Only nodes are followed further down; what stands within a controller or a
            // transition is not looked at here.
            if (isNode) CheckChildren(panel, child);
        }
    }

    // Values that only some pages have are tried out too.
    static void ShowEachPage(const ui::Container& component)
    {
        // GetController gives nothing behind the last one, which ends the loop. With three pages
        // the order is 2, 1, 0 and then back to the first, so the component is left on the page
        // where it was.
        for (int i = 0; const Ref<ui::Controller> controller = component.GetController(i); i++) {
            const int first = controller->GetSelectedIndex();
            for (int page = controller->CountPages(); page-- > 0;)
                controller->SetSelectedIndex(page);
            controller->SetSelectedIndex(first);
        }
        // Components within it have controllers of their own.
        for (int i = 0; i < component.CountChildren(); i++)
            if (const auto child = component.GetChild(i).As<ui::Container>()) ShowEachPage(*child);
    }

    // What a design binds for its class.
    struct Bound {
        // Filled by CheckBindings and CheckClick with the values of "bind" and "click"; CheckClass
        // then looks for what the class needs in them.
        std::set<std::string> nodes, clicks;
    };

    // Goes down the design and the built component side by side, matching them by id.
    void CheckBindings(const Panel& panel, const Design& above, ui::Container& component, const PanelClass& panelClass,
                       Bound& bound)
    {
        for (const Design& element : above.children) {
            if (!ui::IsNodeKind(element)) continue;
            const Ref<ui::Node> node = component.GetChildById(element.Get("id"));
            if (const std::string& name = element.Get("bind"); !name.empty()) {
                bound.nodes.insert(name);
                CheckField(panel, element, panelClass, name, node);
            }
            CheckClick(panel, element, panelClass, bound);
            // Members of a group are children of the component around it, so the search by id
            // stays in that component. For other elements it moves into the node itself, if that
            // is a container. Bind makes its paths by the same rule.
            if (ui::IsGroupKind(element))
                CheckBindings(panel, element, component, panelClass, bound);
            else if (const auto inner = node.As<ui::Container>(); inner && !element.children.empty())
                CheckBindings(panel, element, *inner, panelClass, bound);
        }
    }

    void CheckClick(const Panel& panel, const Design& element, const PanelClass& panelClass, Bound& bound)
    {
        const std::string& name = element.Get("click");
        if (name.empty()) return;
        // Noted even if the class doesn't answer it: that is one fault, and CheckClass only asks
        // what is missing in the design.
        bound.clicks.insert(name);
        if (!panelClass.FindClick(name))
            faults.Add(panel.file, element.line, fmt::format("{} answers no click {}", panelClass.name, name));
    }

    void CheckField(const Panel& panel, const Design& element, const PanelClass& panelClass, const std::string& name,
                    const Ref<ui::Node>& node)
    {
        // Two different mistakes: the class has no such field, or it has one that can't take a
        // node of this kind.
        const PanelClass::NodeField* field = panelClass.FindNode(name);
        if (!field)
            faults.Add(panel.file, element.line, fmt::format("{} has no node {}", panelClass.name, name));
        else if (!field->fits(node))
            faults.Add(panel.file, element.line, fmt::format("{} of {} is of another kind", name, panelClass.name));
    }

    // What the class needs and the design doesn't bind. No element can be blamed for that, so the
    // faults carry the line of the design. Controllers and transitions are only looked for in the
    // root, not in components within it.
    void CheckClass(const Panel& panel, const PanelClass& panelClass, const ui::Container& root, const Bound& bound)
    {
        const auto miss = [&](std::string_view kind, const std::string& name) {
            faults.Add(panel.file, panel.design.line, fmt::format("{} needs a {} {}", panelClass.name, kind, name));
        };
        for (const auto& node : panelClass.nodes)
            if (!bound.nodes.contains(node.name)) miss("node", node.name);
        for (const auto& click : panelClass.clicks)
            if (!bound.clicks.contains(click.name)) miss("click", click.name);
        for (const auto& controller : panelClass.controllers)
            if (!root.HasController(controller)) miss("controller", controller);
        for (const auto& transition : panelClass.transitions)
            if (!root.HasTransition(transition)) miss("transition", transition);
    }

    // Texts, pictures and designs that an element names.
    void CheckNames(const Panel& panel, const Design& element)
    {
        for (const auto& [attribute, value] : element.attributes) {
            const auto lacks = [&](std::string_view what) {
                faults.Add(panel.file, element.line, fmt::format("there is no {} {}", what, value));
            };
            if (attribute == "text" || attribute == "prompt" || attribute == "tooltip") {
                // The whole value has to be a key. What has no words, such as "{0}/{1}", may stand
                // in a design directly.
                if (HasWords(value) && !textKeys.contains(value)) lacks("text");
            } else if (attribute == "items") {
                for (std::string_view each : ui::Split(value, ","))
                    if (HasWords(each) && !textKeys.contains(std::string(each))) lacks("text for each of");
            } else if (attribute == "icon" || attribute == "url") {
                if (!value.empty() && !HasPicture(value, panel.package)) lacks("picture");
            } else if (attribute == "frames") {
                for (std::string_view each : ui::Split(value))
                    if (!HasPicture(std::string(each), panel.package)) lacks("picture for each of");
            } else if (attribute == "item") {
                // A name without a package means the design's own package. Follow yields no
                // package if there is none of that name, so that is tested before the design.
                const std::string address = ui::Package::Resolve(value, panel.package);
                const auto [package, design] = ui::Package::Follow(address);
                if (!package || !package->GetDesign(design)) lacks("design");
            }
        }
        for (const Design& child : element.children)
            CheckNames(panel, child);
    }

    // Signs and placeholders are the same in every language.
    static bool HasWords(std::string_view text)
    {
        // "{0}/{1}" has no words, since what is in braces doesn't count; "Lv {0}" has.
        bool inPlaceholder = false;
        for (char each : text) {
            if (each == '{') inPlaceholder = true;
            if (each == '}') inPlaceholder = false;
            const bool letter = (each | 0x20) >= 'a' && (each | 0x20) <= 'z';
            // Of other scripts, but not dashes, points and arrows.
            const auto first = static_cast<uint8_t>(each);
            // In UTF-8 a first byte of 0xc3 or above begins a character from U+00C0 on, and the
            // bytes that follow it are below 0xc0, so they don't count. 0xe2 begins the block of
            // dashes and arrows: "–" is e2 80 93 and no word, "ä" is c3 a4 and one.
            if (!inPlaceholder && (letter || (first >= 0xc3 && first != 0xe2))) return true;
        }
        return false;
    }

    // A picture can come from three places: the registered package, a PNG file in the bundle, or
    // the icons of the theme. ReadPictures puts files only into the bundle, so the registry alone
    // would not do.
    bool HasPicture(const std::string& name, const std::string& package) const
    {
        const std::string address = ui::Package::Resolve(name, package);
        const auto [other, resource] = ui::Package::Follow(address);
        if (other && other->Has(resource)) return true;
        // If the name leads to no package, it is taken as a file of the design's own package.
        const auto files = bundles.find("Skein/" + (other ? other->GetName() : package));
        const std::string file = (other ? std::string(resource) : name) + ".png";
        return (files != bundles.end() && files->second.contains(file)) || !ui::Theme::FindIcon(name).empty();
    }

    const fs::path folder;
    Bundles& bundles;
    Faults& faults;
    // Filled by ReadBlocks and used up in AddDesign, so it has to be complete before the first
    // design.
    Blocks blocks;
    // The keys of the English texts, and the names of designs in all packages.
    std::set<std::string> textKeys, names;
    std::vector<Panel> panels;
    // The same designs twice: here as the objects that LoadPackages registers, below as the XML
    // that goes into the bundle. AddDesign extends both together.
    std::map<std::string, Design> packages;
    std::map<std::string, std::string> packageTexts;
    // One element that can't be read, with the place to blame and all its texts in all languages.
    struct Small {
        std::string file;
        int line;
        bool isWithinOther;
        std::set<std::string> texts;
    };
    // The key is the address of the element in the registered design. It is the same in each
    // language and inside each design that uses it, which is how Note recognizes it.
    std::map<const Design*, Small> unreadable;
};

}

void MakePanels(const fs::path& folder, Bundles& bundles, Faults& faults)
{
    PanelMaker maker(folder, bundles, faults);
    // Both on one object: Check uses the panels, names and text keys that Pack gathered.
    maker.Pack();
    maker.Check();
}

void PackPanels(const fs::path& folder, Bundles& bundles, Faults& faults)
{
    // Faults found while reading are still told; only building and comparing with classes are left
    // out.
    PanelMaker(folder, bundles, faults).Pack();
}

}
