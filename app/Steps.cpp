/*
 * Plays a file of steps against the running client. Read joins the files to one list of lines, and
 * Run goes through it as a routine: Plan turns a line into attempts, and each is tried again and
 * again until it works or its time is up. Touches and typed text enter as input events, at places
 * where FindPlace says that a finger would reach the node. What "see" and "paid" compare with is
 * noted just before a deed. The first failure is printed, remembered and ends the client.
 */
#include "app/Steps.h"

#include "app/InOwnLanguage.h"
#include "client/core/loading/GameDataLoadManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"
#include "engine/text/Trim.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/stage/Touch.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <set>
#include <sstream>

void Steps::Update()
{
    // A notice is put down to the last deed and not to the step that plays now, which may only be
    // waiting.
    if (isPlaying) notices.Read(deed);
}

void Steps::Play(const std::string& file)
{
    isPlaying = true;
    // Read has already called Fail when a file is missing; then no step is played at all.
    if (const std::vector<std::string> lines = Read(file); !hasFailed) StartRoutine(Run(lines));
}

// The lines of a file that is played take the place of its "play" line, and its path starts at the
// folder of the file that names it. "play" has to stand at the very start of a line, because Plan
// knows no such step.
std::vector<std::string> Steps::Read(const std::filesystem::path& file)
{
    const std::optional<std::string> text = Files::Read(file);
    if (!text) Fail("there is no file " + file.string());
    std::vector<std::string> lines;
    for (const std::string& line : config::Split(text.value_or(""), '\n')) {
        if (line.starts_with("play "))
            std::ranges::move(Read(file.parent_path() / Trim(line.substr(5))), std::back_inserter(lines));
        else
            lines.push_back(line);
    }
    return lines;
}

// Doesn't stop the caller: a routine has to return by itself after it. The main loop sees that the
// device quits, and the exit code comes from hasFailed.
void Steps::Fail(const std::string& line)
{
    std::fprintf(stderr, "failed: %s\n", line.c_str());
    hasFailed = true;
    Device::Quit();
}

// A hidden panel is none: the player could not do anything with it.
Ref<ISkeinPanel> Steps::FindPanel(const std::string& name)
{
    for (const Ref<ISkeinPanel>& panel : Scene::GetAll<ISkeinPanel>()) {
        // Not each panel has a known class. Those without one are passed over, so whoever gets a
        // panel from here may use its class unchecked.
        const ui::PanelClass* known = ui::PanelClass::Of(typeid(*panel));
        if (known && known->name == name && panel->Panel && panel->Panel->IsShown()) return panel;
    }
    return {};
}

// Without a window nobody else hands it on.
static void Push(const InputEvent& event)
{
    // A window keeps the event until the main loop takes it. Without one the order is the same as
    // there: first the stage, then the device.
    if (Window* window = Window::Current())
        window->Push(event);
    else if (!ui::Stage::Take(event))
        Device::Handle(event);
}

// Takes pixels of the screen, while places of nodes are in units of the stage; Press converts
// them.
void Steps::Tap(Vector2 pixels)
{
    ui::Touch::Forget(); // a player looks first
    for (const auto kind : {InputEvent::Kind::TouchBegin, InputEvent::Kind::TouchEnd})
        Push({.kind = kind, .place = pixels});
}

// Where the class finds it, also beside the pages of a tabbed window.
static Ref<ui::Node> FindBound(Ref<ui::Node> node, const std::string& path)
{
    // Goes down one id at a time and skips empty parts, so an empty path gives the node itself. An
    // id that isn't there leaves nothing.
    for (const std::string& id : config::Split(path, '/')) {
        if (id.empty()) continue;
        const Ref<ui::Container> parent = node.As<ui::Container>();
        node = parent ? parent->GetChildById(id) : nullptr;
    }
    return node;
}

// That of a click, that of a class, or by its path or name.
static Ref<ui::Node> FindNode(const Ref<ISkeinPanel>& panel, const std::string& name)
{
    const BindData* data = SkeinManager::LoadBindData(ui::PanelClass::Of(typeid(*panel))->name);
    for (const auto* items : {&data->EventBindData, &data->PropertyBindData})
        for (const BindDataItem& item : *items) {
            // Several items may have the same name, so a hidden one doesn't end the search.
            const auto node = item.parmaName == name ? FindBound(panel->Panel, item.path) : Ref<ui::Node>();
            if (node && node->IsShown()) return node;
        }
    // A list keeps items that it doesn't show, with the names that they had.
    if (const size_t slash = name.find('/'); slash != name.npos) {
        // "ItemList/8" looks for ItemList in this same way and then for its child "8". It must be
        // a child of that list, as another one may have an "8" too.
        const auto list = FindNode(panel, name.substr(0, slash)).As<ui::Container>();
        return list ? list->GetChild<ui::Node>(name.substr(slash + 1)) : Ref<ui::Node>();
    }
    // What is found by its name alone may be hidden; FindPlace turns that down later.
    const Ref<Object> found = panel->Panel->Owner().FindFirst(name);
    return found ? found->Get<ui::Node>() : Ref<ui::Node>();
}

// A node counts as within itself. Nothing is within a missing node.
static bool IsWithin(Ref<ui::Node> inner, const Ref<ui::Node>& outer)
{
    while (inner && inner != outer)
        inner = inner->GetParent();
    return bool(inner);
}

// A text doesn't take touches: what it is written on does.
static bool IsBehind(const Ref<ui::Node>& touched, Ref<ui::Node> node)
{
    // Climbs until the parent holds the touched node as well. Then node and other are brothers
    // under that parent, and the one with the higher index lies in front. With a background at 0
    // and its label at 1, a touch on the background counts for the label; a cover at 2 would not.
    while (node && !IsWithin(touched, node->GetParent()))
        node = node->GetParent();
    Ref<ui::Node> other = touched;
    while (node && other && other->GetParent() != node->GetParent())
        other = other->GetParent();
    return node && other && other->GetIndex() < node->GetIndex();
}

// Lends access to protected members: they can be named through a derived class, and the pointer to
// them then works on any ui::Text. No object of this type is made.
struct Written : ui::Text {
    static const TextLayout& LayoutOf(const ui::Text& text) { return (text.*&Written::GetLayout)(); }
    static Vector2 PlaceOf(const ui::Text& text) { return (text.*&Written::GetTextPlace)(); }
};

// What is typed into an input stands behind what is there, also in Arabic.
static Vector2 EndOf(const ui::TextInput& input)
{
    const Rect place = input.OnStage();
    const TextLayout& laid = Written::LayoutOf(input);
    // Compares the caret behind the last letter with the one before the first. At 40 and 200 the
    // text runs to the left, and the touch goes one unit inside the left edge.
    const bool endsAtLeft = laid.CaretAt(UINT32_MAX).x < laid.CaretAt(0).x;
    return {endsAtLeft ? place.x + 1 : place.Centre().x, place.Centre().y};
}

// A text is touched where its link is.
static Vector2 MiddleOf(const Ref<ui::Node>& node)
{
    if (const auto input = node.As<ui::TextInput>()) return EndOf(*input);
    if (const auto text = node.As<ui::Text>())
        if (const auto& links = Written::LayoutOf(*text).GetLinks(); !links.empty())
            return text->ToStage(Written::PlaceOf(*text) + links.front().rect.Centre());
    return node->OnStage().Centre();
}

// Where a finger would touch it, unless something else lies over it.
static std::optional<Vector2> FindPlace(const Ref<ui::Node>& node)
{
    // The result is in units of the stage. Callers use it also as the test whether the player can
    // see and reach a node.
    if (!node || !node->IsShown()) return {};
    const Vector2 place = MiddleOf(node);
    const Ref<ui::Node> touched = ui::Stage::NodeAt(place);
    // Three nodes may take the touch: a part of this one, such as a button's icon; one that this
    // is a part of; or one that lies behind it. Anything else covers it.
    if (!touched || (!IsWithin(touched, node) && !IsWithin(node, touched) && !IsBehind(touched, node))) return {};
    return place;
}

static Ref<ui::Node> FindText(const std::set<std::string>& texts)
{
    // The whole text has to be the same, not just a part. Nodes that are covered are passed over,
    // so the same words further back do no harm.
    for (const Ref<ui::Node>& node : Scene::GetAll<ui::Node>())
        if (texts.contains(AsRead(node->GetText())) && FindPlace(node)) return node;
    return {};
}

// What the player has typed is nothing that he was told.
static std::set<std::string> ReadScreen()
{
    std::set<std::string> texts;
    // Asks FindPlace as FindText does. Otherwise a text that was covered before a deed would count
    // as read, and "see" would refuse it when it comes to the front.
    for (const Ref<ui::Node>& node : Scene::GetAll<ui::Node>())
        if (!node->GetText().empty() && !node.As<ui::TextInput>() && FindPlace(node))
            texts.insert(AsRead(node->GetText()));
    return texts;
}

static std::string CloseButtonOf(const Ref<ISkeinPanel>& panel)
{
    const std::string& name = ui::PanelClass::Of(typeid(*panel))->name;
    // The first event with "Close" in its name counts.
    for (const BindDataItem& item : SkeinManager::LoadBindData(name)->EventBindData)
        if (item.parmaName.find("Close") != std::string::npos) return item.parmaName;
    return {};
}

bool Steps::Press(const Ref<ui::Node>& node)
{
    // Without a place nothing is tapped, and the false makes Run try again.
    const std::optional<Vector2> place = FindPlace(node);
    if (place) Tap(*place * ui::Stage::GetScale());
    return place.has_value();
}

bool Steps::Click(const Ref<ISkeinPanel>& panel, const std::string& name)
{
    return panel && Press(FindNode(panel, name));
}

bool Steps::Scroll(const Ref<ISkeinPanel>& panel, const std::string& name)
{
    const auto list = panel ? FindNode(panel, name).As<ui::Container>() : Ref<ui::Container>();
    // False also for a list that is there but has nothing to scroll with yet; Run then asks again.
    if (!list || !list->IsShown() || !list->GetScroll()) return false;
    list->GetScroll()->ScrollToBottom(false);
    return true;
}

// False while a node that it names can't be touched, or when it has failed.
static bool RunCommand(std::string command)
{
    // Each pair of braces gives way to two whole numbers. With a scale of 2, a node at 100, 50
    // turns "click {PanelChat Input}" into "click 200 100". The command is a copy, so a later try
    // looks for the places afresh.
    for (size_t begin = 0; (begin = command.find('{', begin)) != command.npos;) {
        const size_t end = command.find('}', begin);
        std::istringstream words(command.substr(begin + 1, end - begin - 1));
        std::string panel, name;
        words >> panel >> name;
        const auto found = Steps::FindPanel(panel);
        const std::optional<Vector2> place = found ? FindPlace(FindNode(found, name)) : std::nullopt;
        if (!place || end == command.npos) return false;
        const Vector2 pixels = *place * ui::Stage::GetScale();
        command.replace(begin, end + 1 - begin,
                        std::to_string(ToInt(pixels.x)) + " " + std::to_string(ToInt(pixels.y)));
    }
    // The client stands still until the command ends. One that ends with another code than 0 is
    // run again by the next try, so it should bear being repeated.
    return std::system(command.c_str()) == 0;
}

// A list shortens names, which are not made smaller first.
static bool IsMeantToBeShort(const ui::Text& text)
{
    bool isInList = false;
    for (Ref<ui::Node> node = text.GetParent(); node && !isInList; node = node->GetParent())
        isInList = bool(node.As<ui::List>());
    // The same size as in its own style means that the layout hasn't shrunk the text to make it
    // fit. One that was shrunk and is still cut is reported, even in a list.
    return isInList && Written::LayoutOf(text).GetStyles().front().size == text.GetStyle().size;
}

// MESSAGEBOX_YES: nobody has written the text.
static bool IsKey(std::string_view text)
{
    constexpr std::string_view InKeys = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_";
    // The underscore is required, or "OK" would be taken for a key.
    return text.find('_') != text.npos && text.find_first_not_of(InKeys) == text.npos;
}

// What the player can't read, or not to its end.
static std::string FindUnreadable()
{
    std::set<std::string> texts;
    for (const Ref<ui::Text>& text : Scene::GetAll<ui::Text>()) {
        const bool isServers = text->GetText().starts_with("##"); // they have no words for it
        if (!text->IsShown() || isServers) continue;
        if (IsKey(text->GetText())) texts.insert('"' + text->GetText() + "\" is no text");
        if (Written::LayoutOf(*text).WasCut() && !IsMeantToBeShort(*text))
            texts.insert('"' + text->GetText() + "\" is cut off");
    }
    // Empty when all can be read, which is how "picture" tells that it has worked. The set names a
    // text once, however many nodes show it.
    return fmt::format("{}", fmt::join(texts, ", "));
}

bool Steps::IsDeed(const std::string& line)
{
    static constexpr std::string_view Deeds[] = {"press", "click", "tap", "type", "script"};
    // Compares the whole first word, so the line has to be trimmed.
    return std::ranges::count(Deeds, line.substr(0, line.find(' '))) > 0;
}

// Does nothing yet but read the line; the deeds are in the functions that Run calls. They outlive
// this call and therefore hold copies of what was read. A line with an unknown word, or one that
// lacks a part, falls through to the empty list at the end, and Run fails with it.
std::vector<Steps::Attempt> Steps::Plan(const std::string& line)
{
    constexpr double Endless = INFINITY;
    std::istringstream words(line);
    std::string step, name, handler, text;
    double seconds = 0;
    float amount = 0;
    Vector2 place;
    words >> step;
    // Sees the variables as they are when it is called, so name and handler must have been read by
    // then. The inner function copies them.
    const auto click = [&]() -> Attempt { return {[=] { return Click(FindPanel(name), handler); }}; };
    const auto once = [](auto act) -> Attempt {
        return {[act] {
            act();
            return true;
        }};
    };
    // The pause counts from the moment of planning. Endless keeps the time limit from cutting it
    // short.
    if (step == "pause" && words >> seconds)
        return {{[end = Clock::Now() + seconds] { return Clock::HasCome(end); }, Endless}};
    // The name goes straight into the member. The main loop takes it away with TakePicture, and
    // that it is empty again shows that the frame was taken. The second attempt has no time to
    // wait: a text that can't be read then is a failure.
    if (step == "picture" && words >> picture)
        return {{[this] { return picture.empty(); }, Endless},
                {[] { return FindUnreadable().empty(); }, 0, FindUnreadable}};
    if (step == "wait" && words >> name)
        return {{[name] { return bool(FindPanel(name)); }, words >> seconds ? seconds : 30}};
    // "tap 0.5 0.4" on a screen of 1600 by 900 touches 800, 360.
    if (step == "tap" && words >> place.x >> place.y) return {once([place] { Tap(place * Screen::Size()); })};
    if (step == "pinch" && words >> amount)
        return {once([amount] {
            const Vector2 middle = Screen::Size() * 0.5f;
            Push({.kind = InputEvent::Kind::Pinch, .place = middle, .amount = amount});
        })};
    if (step == "click" && words >> name >> handler) return {click()};
    if (step == "scroll" && words >> name >> handler) return {{[=] { return Scroll(FindPanel(name), handler); }}};
    // The wordings are looked up once, here, and not in each frame, as that reads all the tables.
    if (step == "press" && std::getline(words, text))
        return {{[texts = InOwnLanguage(Trim(text))] { return Press(FindText(texts)); }}};
    if ((step == "see" || step == "await") && std::getline(words, text)) {
        const bool isOld = step == "see" && read.contains(Trim(text));
        // Notices are asked first: one that has floated by counts even if the same words could be
        // read before the deed.
        return {{[=, this, texts = InOwnLanguage(Trim(text))] {
                     return notices.Take(texts) || (!isOld && FindText(texts));
                 },
                 step == "see" ? 5. : 60.,
                 [=, this] { return isOld ? "could be read before: " + deed : "isn't there"; }}};
    }
    if (step == "allow" && std::getline(words, text))
        return {once([this, texts = InOwnLanguage(Trim(text))] { notices.Allow(texts); })};
    // Names and amounts come in pairs. With none, the price is empty and nothing may have gone.
    if (step == "paid") {
        Wealth::Price price;
        while (words >> name)
            words >> price[name];
        // Once the price is right, counting starts anew, so a second "paid" doesn't find the same
        // loss again.
        return {{.works = [this, price] { return before.HasPaid(price); },
                 .why = [this] { return "had " + before.Tell() + "; has " + Wealth::Now().Tell(); }},
                once([this] { before = Wealth::Now(); })};
    }
    // Pressing and being gone are two attempts, each with its own five seconds, so the button
    // isn't pressed again while the panel closes.
    if (step == "close" && words >> name)
        return {{[name] {
                    const auto panel = FindPanel(name);
                    return panel && Click(panel, CloseButtonOf(panel));
                }},
                {[name] { return !FindPanel(name); }}};
    if (step == "run" && std::getline(words, text)) return {{[text] { return RunCommand(text); }}};
    if (step == "script" && std::getline(words, text))
        return {once([text] { GameDataLoadManager::Instance()->LoadLuaEvent(text); })};
    // The click comes first, to make the input the one that gets the text. Run leaves a few frames
    // between the two.
    if (step == "type" && words >> name >> handler && std::getline(words, text))
        return {click(), once([text = Trim(text)] { Push({.kind = InputEvent::Kind::Text, .text = text}); })};
    return {};
}

// Takes the lines by value: a routine goes on after Play has returned, and a reference would then
// point to nothing.
Routine Steps::Run(std::vector<std::string> lines)
{
    for (const std::string& each : lines) {
        const std::string line = Trim(each);
        if (line.empty() || line.starts_with('#')) continue;
        if (onStep && !onStep(line)) {
            isPlaying = false;
            co_return;
        }
        std::printf("%s\n", line.c_str());
        std::fflush(stdout);
        if (IsDeed(line)) {
            deed = line;
            // Has to happen before the deed is planned and done, or its own results would count as
            // old.
            read = ReadScreen();
            // It ends what another deed has begun, and the lobby may have told the purse before.
            if (line != "press OK") before = Wealth::Now();
        }
        const std::vector<Attempt> attempts = Plan(line);
        if (attempts.empty()) co_return Fail(line);
        for (const Attempt& attempt : attempts) {
            // Limits run on the real clock, while "pause" asks Clock::Now.
            const double latest = Clock::RealNow() + attempt.seconds;
            bool hasWorked = false;
            // Tries before it looks at the time, so an attempt with 0 seconds still gets its
            // chance.
            const Until isOver([&] { return (hasWorked = attempt.works()) || Clock::RealNow() > latest; });
            co_await isOver;
            // The reason is asked for only now, so it tells how things stand at the end.
            if (!hasWorked) co_return Fail(attempt.why ? line + ": " + attempt.why() : line);
            // Gives the client a few frames to answer before the next attempt looks at it.
            co_await Frames(3);
        }
    }
    // Waits for the last step, because a later "see" or "allow" may still name an earlier notice.
    if (const std::string rest = notices.Unexpected(); !rest.empty()) co_return Fail(rest);
    Device::Quit();
}
