/*
 * Turns a panel's name into a window with a working script. The name leads to bind data, which
 * tells the package and design to build and the class to attach; the class's clicks and fields are
 * then tied to the design's nodes by their paths. Packages come from asset bundles, or from
 * built-in designs where there is no bundle, and are unloaded when no panel uses them. Init serves
 * the time before the data bundle; InitPackages follows it and drops all bind data read until
 * then. Addresses of pictures and two kinds of text tables are handled here too.
 */
#include "client/ui/panels/SkeinManager.h"

#include "client/core/GameSwitches.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "client/ui/panels/TabPages.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"
#include "engine/ProfileScope.h"
#include "engine/Scene.h"
#include "engine/assets/Bundle.h"
#include "engine/text/ReplaceAll.h"
#include "engine/text/SmallLetters.h"
#include "engine/text/Trim.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"

#include <algorithm>

#include <zlib.h>

static constexpr const char* PatchPackage = "补丁包";    // its resources take the place of all others
static constexpr const char* ResidentPackage = "常驻包"; // never unloaded
static constexpr const char* MoreIcons = "图标2";        // pictures have a large form with "_b" behind the name

static std::shared_ptr<Bundle> dataBundle;
// Entries of a map stay where they are when others are added, so the pointers that LoadBindData
// gives out hold until InitPackages clears it.
static std::map<std::string, BindData, std::less<>> bindDataMap; // by the panel's name, as it is asked for

// What a window is the only one to use.
static std::map<std::string, std::vector<std::string>, std::less<>> needRemovePackages{
    {"PanelEvents", {"活动"}},
    {"PanelTechnology", {"科研", MoreIcons}},
    {"PanelSeason", {"赛季"}},
    {"PanelShopMain", {"商城界面"}},
    {"PanelBattleGift", {"新兵礼包"}},
    {"PanelBattlefieldResultMain", {"结算"}},
    {"PanelCharacterHead", {"战场主界面", SkeinManager::Icons}},
    {"PanelGameLobby", {"主界面", SkeinManager::Icons}},
};

// From the loaded data, or from what the client brings along for the time before.
static std::shared_ptr<TextAsset> FindText(const std::string& name)
{
    if (dataBundle)
        if (auto text = dataBundle->Get<TextAsset>(name)) return text;
    return BuiltIn::Get<TextAsset>(name);
}

void SkeinManager::Init()
{
    ui::Stage::SetReference({1920, 1080});
    // The loading screen is made before any package is there.
    InitLocalization();
}

// The switch names entries by the CRC-32 of their class.
static void KeepPackagesOfSwitch()
{
    // An entry that is erased here keeps its window's packages loaded, as
    // RemovePackageByScriptName no longer finds them. The numbers are compared as decimal text, so
    // one with leading zeros matches nothing.
    for (const std::string& number : config::Split(GameUtils::Switch<std::string>("RemovePackages", {}), '|'))
        std::erase_if(needRemovePackages, [wanted = Trim(number)](const auto& entry) {
            const std::string& name = entry.first;
            return std::to_string(crc32(0, reinterpret_cast<const Bytef*>(name.data()), name.size())) == wanted;
        });
}

void SkeinManager::InitPackages()
{
    // What was read from built-in texts has to be read again from the bundle. Pointers from
    // LoadBindData are invalid from here on.
    bindDataMap.clear();
    dataBundle = ResourceLoader::TryGetAssetBundle("data");
    // A second time after Init, because the strings may now come from the data bundle.
    InitLocalization();
    KeepPackagesOfSwitch();
}

void SkeinManager::InitLocalization()
{
    const std::string language(NameOf(Localization::CurLanguage()));
    ui::Package::SetBranch(language);
    const auto strings = FindText("language_" + language);
    ui::Package::SetStrings(strings ? strings->bytes : "");
}

// Splits UTF-8 into characters. Bytes of the form 10xxxxxx continue the one before: of C3 A9, C3
// opens a character and A9 joins it. Such a byte at the very start has nothing to join and opens
// one itself.
static std::vector<std::string> Characters(std::string_view text)
{
    std::vector<std::string> characters;
    for (char byte : text) {
        const bool goesOn = (byte & 0xC0) == 0x80 && !characters.empty();
        if (!goesOn) characters.emplace_back();
        characters.back() += byte;
    }
    return characters;
}

static std::string BindDataKey(std::string_view panelName)
{
    std::string key = SmallLetters(panelName);
    // Pairs of characters: the first gives way to the second.
    const std::vector<std::string> pairs = Characters(GameUtils::Switch<std::string>("ReplaceChar", {}));
    // The pairs work one after another on the same key: with "abbc", an "a" becomes "b" and then
    // "c". A last character without a partner is ignored.
    for (size_t i = 0; i + 1 < pairs.size(); i += 2)
        ReplaceAll(key, pairs[i], pairs[i + 1]);
    return key;
}

Signal<const std::string&>& SkeinManager::Opening()
{
    static auto& opening = *new Signal<const std::string&>;
    return opening;
}

const BindData* SkeinManager::LoadBindData(std::string_view panelName)
{
    // Looked up by the name as it was asked for, which spares making the key. A name without a
    // text isn't remembered, so it can still be found once the data is there.
    if (auto known = bindDataMap.find(panelName); known != bindDataMap.end()) return &known->second;
    const std::string key = BindDataKey(panelName);
    auto text = FindText(key);
    if (!text) {
        Log::Error("{} bind data is null", key);
        return nullptr;
    }
    // A text that can't be parsed throws before anything is stored.
    return &bindDataMap.emplace(panelName, BindData::Parse(text->bytes)).first->second;
}

static Ref<ui::Container> CreateUIPanel(const BindData& data)
{
    const ProfileScope scope("SkeinManager.CreateUIPanel");
    return ui::Builder::CreateFrom(data.Url());
}

// Builds a window on an object of its own. Each step needs the one before: the bind data names the
// package, and the package holds the design. Every failure is logged and gives an empty reference.
Ref<Component> SkeinManager::OpenPanel(std::string_view panelName, ui::Depth depth, int32_t order, Ref<Object> parent,
                                       ui::Host::Space space)
{
    const ProfileScope scope("SkeinManager.OpenPanel");
    const BindData* data = LoadBindData(panelName);
    if (!data) return {};
    if (!LoadPackage(data->packageName)) {
        Log::Error("加载{}失败", panelName);
        return {};
    }
    Ref<ui::Container> root = CreateUIPanel(*data);
    if (!root) {
        Log::Error("{} has no design {}", panelName, data->Url());
        return {};
    }
    Ref<Object> object = Object::Make(std::string(panelName), parent);
    Ref<ui::Host> host = object->Add<ui::Host>();
    host->SetDepth(depth);
    host->SetOrder(order);
    host->Show(root, space);
    // The script goes on the new object, next to the host; the overload that takes a name puts it
    // on the root's own object instead.
    Ref<Component> script = AddComponentScript(root, *object, *data);
    // Without its script the window would stand there with nothing to drive it or close it.
    if (!script) object->Destroy();
    return script;
}

static Ref<Component> FindScript(const Object& object, const ui::PanelClass& panel)
{
    // Compares the exact type, so a script of a derived class isn't taken for this one.
    for (const Ref<Component>& component : object.GetAll<Component>())
        if (typeid(*component) == panel.type) return component;
    return {};
}

// A single bound click that the class doesn't know refuses the whole panel. Items that bind
// nothing are passed over.
static bool HasAllClicks(const ui::PanelClass& panel, const BindData& data)
{
    for (const BindDataItem& item : data.EventBindData)
        if (item.IsBound() && !panel.FindClick(item.parmaName)) {
            Log::Error("{} has no handler {}", panel.name, item.parmaName);
            return false;
        }
    return true;
}

static void BindEvents(Ref<ui::Container> root, Ref<Component> script, const ui::PanelClass& panel,
                       const BindData& data)
{
    for (const BindDataItem& item : data.EventBindData) {
        if (!item.IsBound()) continue;
        const ui::PanelClass::Click* click = panel.FindClick(item.parmaName);
        // A design without the node merely lacks the click.
        if (Ref<ui::Node> node = SkeinManager::FindNodeById(root, item.path))
            node->onClick.Add(&*script, [script, click](ui::Event& event) { click->call(*script, event); });
    }
}

static void BindNodes(Ref<ui::Container> root, Ref<Component> script, const ui::PanelClass& panel, const BindData& data)
{
    if (Ref<ISkeinPanel> withRoot = script.As<ISkeinPanel>()) withRoot->Panel = root;
    for (const BindDataItem& item : data.PropertyBindData) {
        // Unlike a click, a field that the class doesn't have is passed over without a word.
        const ui::PanelClass::NodeField* field = item.IsBound() ? panel.FindNode(item.parmaName) : nullptr;
        if (!field) continue;
        Ref<ui::Node> node = SkeinManager::FindNodeById(root, item.path);
        // A field that refuses its node is logged, and the remaining ones are still bound.
        if (node && !field->set(*script, node))
            Log::Error("在{}绑定类型为{}的{}变量失败 path={}", node->GetName(), panel.name, field->name, item.path);
    }
}

Ref<Component> SkeinManager::AddComponentScript(Ref<ui::Container> root, Object& object, const BindData& data)
{
    const ProfileScope scope("SkeinManager.AddComponentScript");
    const ui::PanelClass* panel = ui::PanelClass::Find(data.scriptName);
    if (!panel) {
        Log::Error("there is no panel class {}", data.scriptName);
        return {};
    }
    // Item panels and tab pages are asked for again and again. The script that is there comes back
    // as it is, because binding it twice would call its click handlers twice.
    if (Ref<Component> there = FindScript(object, *panel)) return there;
    // Checked before the script is added, so a refused panel leaves nothing behind on the object.
    if (!HasAllClicks(*panel, data)) return {};
    Ref<Component> script = panel->add(object);
    BindEvents(root, script, *panel, data);
    BindNodes(root, script, *panel, data);
    return script;
}

Ref<Component> SkeinManager::AddComponentScript(Ref<ui::Container> root, std::string_view panelName)
{
    const BindData* data = LoadBindData(panelName);
    if (!root || !data) return {};
    // Listeners hear the name of the design, not of the class, and hear it before the script is
    // added. They hear it again when the script is there already.
    Opening().Raise(data->componentName);
    return AddComponentScript(root, root->Owner(), *data);
}

Ref<Component> SkeinManager::CreateGLoaderObject(Ref<ui::Loader> loader, std::string_view panelName)
{
    if (!loader) {
        Log::Error("gLoader is null");
        return {};
    }
    const BindData* data = LoadBindData(panelName);
    if (!data) return {};
    loader->SetUrl(data->Url());
    // The root is the component that the loader has made of the address; if that is null, the call
    // ends there without a script.
    return AddComponentScript(loader->GetComponent(), panelName);
}

Ref<ui::Container> SkeinManager::AddItem(Ref<ui::List> list, const BindData& data, int32_t index)
{
    // Only an index of 1 or more is passed on; anything lower leaves the place to the list.
    const Ref<ui::Node> item = index < 1 ? list->AddItem(data.Url()) : list->AddItem(data.Url(), index);
    return item.As<ui::Container>();
}

// A step of a path: "@Index2" is the third child, whatever its id.
static Ref<ui::Node> ChildOf(ui::Container& parent, std::string_view step)
{
    constexpr std::string_view Index = "@Index";
    if (!step.starts_with(Index)) return parent.GetChildById(step);
    // What can't be read as a number counts as 0, the first child. An index outside the children
    // gives no node.
    const int index = config::ReadInt(step.substr(Index.size())).value_or(0);
    return index >= 0 && index < parent.CountChildren() ? parent.GetChild(index) : nullptr;
}

static std::vector<std::string> StepsOf(std::string_view path)
{
    std::vector<std::string> steps = config::Split(path, '/');
    // "/n1/n2" splits into "", "n1" and "n2", and the piece before the first slash goes. Without a
    // leading slash that would be a real step: "n1/n2" leaves only "n2".
    steps.erase(steps.begin());
    std::erase(steps, "");
    return steps;
}

// Of a panel that consists of tab pages: those that the player can see.
static std::vector<Ref<ui::Container>> ActivePages(Ref<ui::Container> root)
{
    std::vector<Ref<ui::Container>> active;
    // The script with the pages is looked for one object above the root's own, since OpenPanel
    // puts a window's script on the object of the host.
    const Ref<Object> above = root->Owner().Parent();
    const Ref<ITabPages> tabs = above ? above->Get<ITabPages>() : Ref<ITabPages>();
    if (!tabs) return active;
    for (const auto& [name, page] : tabs->GetPages())
        if (page && page->Owner().IsActive()) active.push_back(page);
    return active;
}

Ref<ui::Node> SkeinManager::FindNodeById(Ref<ui::Container> root, std::string_view path)
{
    if (!root) return {};
    // This is the root even in a panel with tabs, where other paths start from a page.
    if (path == "/") return root;
    Ref<ui::Node> node;
    for (const std::string& step : StepsOf(path)) {
        if (!node) {
            const std::vector<Ref<ui::Container>> pages = ActivePages(root);
            // In a panel with tabs the first visible page takes the place of the first step,
            // whatever that step names: "/n5/n7" looks for n7 in that page.
            node = pages.empty() ? ChildOf(*root, step) : Ref<ui::Node>(pages.front());
        } else if (Ref<ui::Container> parent = node.As<ui::Container>()) {
            node = ChildOf(*parent, step);
        }
        if (!node) return {};
    }
    // Empty when the path had no steps, as with "//".
    return node;
}

// Before the bundles are there, a few designs that the client brings along.
static bool LoadBuiltInPackage(const std::string& packageName)
{
    // One that is already loaded will do, wherever it came from.
    if (ui::Package::Find(packageName)) return true;
    auto description = BuiltIn::Get<TextAsset>(packageName);
    if (description) ui::Package::Add(description->bytes, packageName);
    return bool(description);
}

bool SkeinManager::LoadPackage(const std::string& packageName)
{
    auto bundle = ResourceLoader::TryGetAssetBundle(packageName);
    if (!bundle) {
        if (LoadBuiltInPackage(packageName)) return true;
        Log::Error("{} assetBundle == null", packageName);
        return false;
    }
    try {
        ui::Package* loaded = ui::Package::Find(packageName);
        // Already loaded from a bundle: it takes the bundle anew, and its dependencies aren't gone
        // through again.
        if (loaded && loaded->IsFromBundle()) {
            loaded->Reload(bundle);
            return true;
        }
        // Packages not loaded yet, and those that so far were built in, come here. The package is
        // added before its dependencies, so two that need each other end at the reload above
        // instead of loading one another for ever. A dependency that fails is only logged; this
        // package still counts as loaded.
        for (const std::string& needed : ui::Package::Add(bundle).GetDependencies())
            LoadPackage(needed);
        return true;
    } catch (const std::exception& failure) {
        // An exception from a package ends here, so callers need only look at the result.
        Log::Error("加载{}失败{}", packageName, failure.what());
        return false;
    }
}

// Something that is still there is made of it, or shows parts of it: a list takes its next items from there.
static bool IsUsed(const std::string& packageName)
{
    return std::ranges::any_of(Scene::GetAll<ISkeinPanel>(true), [&](const Ref<ISkeinPanel>& each) {
        // The way leads from the script's type to its class name, from there to the bind data and
        // so to the package. The bind data is only looked up, not loaded; a panel without any
        // doesn't count as a user.
        const ui::PanelClass* panel = ui::PanelClass::Of(typeid(*each));
        const auto data = panel ? bindDataMap.find(panel->name) : bindDataMap.end();
        if (data == bindDataMap.end()) return false;
        const ui::Package* used = ui::Package::Find(data->second.packageName);
        // A package of shared pictures is used, too, when a panel's own package depends on it.
        return used && (used->GetName() == packageName || std::ranges::count(used->GetDependencies(), packageName));
    });
}

static void Unload(const std::string& packageName)
{
    // What is still in use stays loaded, and nothing is put off: it takes another call to unload
    // it later.
    if (!ui::Package::Find(packageName) || IsUsed(packageName)) return;
    ui::Package::Remove(packageName);
    ResourceLoader::Instance()->ReloadAssetBundle(packageName);
}

void SkeinManager::RemovePackage(const std::string& packageName)
{
    // The switch is 0 unless it is set, and then nothing is unloaded this way.
    // RemovePackageByScriptName doesn't ask this switch.
    if (GameUtils::Switch("RemovePackage", 0) >= 1 && packageName != ResidentPackage) Unload(packageName);
}

void SkeinManager::RemovePackageByScriptName(std::string_view scriptName)
{
    auto entry = needRemovePackages.find(scriptName);
    // Windows without an entry have nothing to themselves, or KeepPackagesOfSwitch has taken their
    // entry out.
    if (entry == needRemovePackages.end()) return;
    for (const std::string& packageName : entry->second)
        Unload(packageName);
}

// Gives the address of a picture, from the patch package if that has it. Whether the picture
// exists in the package asked for isn't checked.
std::string SkeinManager::GetLocalUrl(const std::string& packageName, std::string resourceName)
{
    // Callers may name either form: "gun_b" and "gun_s" both become "gun".
    if (resourceName.ends_with("_b") || resourceName.ends_with("_s")) resourceName.resize(resourceName.size() - 2);
    const ui::Package* patch = ui::Package::Find(PatchPackage);
    const auto isPatched = [&](const std::string& name) { return patch && patch->Has(name); };
    const auto url = [](const std::string& package, const std::string& name) { return "ui://" + package + "/" + name; };
    // For this package a patched "gun_b" goes before a patched "gun". If neither is patched, the
    // address is "gun" in the package itself.
    if (packageName == MoreIcons && isPatched(resourceName + "_b")) return url(PatchPackage, resourceName + "_b");
    return url(isPatched(resourceName) ? PatchPackage : packageName, resourceName);
}

// Takes the name as it stands, without removing an ending as GetLocalUrl does.
bool SkeinManager::HasIcon(std::string_view resourceName)
{
    for (const char* packageName : {Icons, PatchPackage})
        if (const ui::Package* package = ui::Package::Find(packageName); package && package->Has(resourceName))
            return true;
    return false;
}

// Joins two tables: the steps, and their messages in a table of the same name with "_message"
// behind it. Without the steps the result is empty; without the messages the steps come with empty
// ones.
std::vector<GuideData> SkeinManager::LoadGuideData(const std::string& tableName)
{
    std::map<std::string, std::string, std::less<>> messages;
    if (auto text = FindText(tableName + "_message"))
        for (const std::string& line : config::Split(text->bytes, '\n')) {
            const std::vector<std::string> fields = config::Split(Trim(line), ',');
            // The first two columns together are the key, and a later line with the same key
            // replaces an earlier one. A message can't contain a comma, since only the third field
            // is read.
            if (fields.size() >= 3) messages[fields[0] + fields[1]] = Trim(fields[2]);
        }

    std::vector<GuideData> steps;
    auto text = FindText(tableName);
    if (!text) return steps;
    for (const std::string& line : config::Split(text->bytes, '\n')) {
        std::vector<std::string> fields = config::Split(Trim(line), ',');
        if (line.starts_with('#') || fields.size() < 3) continue;
        // The last two columns may be left out: "a,b,c" gets two empty fields, so reading up to
        // fields[4] stays within bounds.
        fields.resize(std::max<size_t>(fields.size(), 5));
        // A step without a message is kept, with an empty text.
        const auto message = messages.find(fields[0] + fields[1]);
        steps.push_back({.PanelName = fields[0],
                         .Messages = message == messages.end() ? "" : message->second,
                         .Url = fields[2],
                         .CustomData = fields[3],
                         .ChildUrl = fields[4]});
    }
    return steps;
}

// The first line is the least memory, or 0 if it is no number; each further line is a model.
// "3000", "A1", "" and "B2" on four lines give 3000 and the models A1 and B2.
LowDeviceData LowDeviceData::Parse(std::string_view text)
{
    LowDeviceData data;
    const std::vector<std::string> lines = config::Split(text, '\n');
    data.LeastMemory = config::ReadInt(Trim(lines.front())).value_or(0);
    for (size_t i = 1; i < lines.size(); i++)
        if (std::string model = Trim(lines[i]); !model.empty()) data.LowerDeviceList.push_back(std::move(model));
    return data;
}

LowDeviceData SkeinManager::LoadLowDeviceData()
{
    auto text = FindText("low_device");
    // Without the table the defaults hold, so a missing text is no failure.
    return text ? LowDeviceData::Parse(text->bytes) : LowDeviceData();
}
