/*
 * Opens, stacks and closes windows, keeps one backdrop under the highest window that darkens, and
 * opens panels in the scene, some of them from a cache. Windows stand in _popupPanels in the order
 * of their opening, but which is on top is decided by depth and order of their hosts. Opening
 * takes an order above all others, then waits in a routine for the panel's start before it is
 * announced and offered input. Closing takes the window from the list first, then moves the
 * backdrop and destroys the object. The last functions format numbers, colours and the like for
 * windows.
 */
#include "client/ui/panels/UIManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/CutOut.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/goods.h"
#include "config/tables/settings.h"
#include "engine/Clock.h"
#include "engine/ProfileScope.h"
#include "engine/device/Screen.h"
#include "engine/draw/Window.h"
#include "engine/text/Culture.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/PanelClass.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

// GetMaxOrder starts here and a new window takes one more, so the first gets 11 and its backdrop
// 10.
static constexpr int32_t LowestWindow = 10;
static constexpr double PicturesSeconds = 10; // so long the pictures of closed windows stay at most

Ref<UIManager> UIManager::Instance()
{
    static Ref<UIManager> instance;
    return GameUtils::AddManager(instance);
}

void UIManager::OnCreate()
{
    _cacheRoot = Object::Make("UIManagerCacheRoot");
    Scene::Keep(*_cacheRoot);
    _backdrop = Object::Make("Backdrop", {}, false);
    Scene::Keep(*_backdrop);
    _backdrop->Add<ui::Host>()->Show(ui::Builder::Build(R"(<component look="shade"/>)"));
    Every(PicturesSeconds, PicturesSeconds, &ui::Package::ForgetHiddenPictures);
}

// --- Windows

static Ref<ui::Container> RootOf(const Ref<Object>& panel)
{
    // Gives none for no object and for one without a panel script, so callers may pass what a
    // search has found.
    const Ref<ISkeinPanel> script = panel ? panel->Get<ISkeinPanel>() : Ref<ISkeinPanel>();
    return script ? script->Panel : Ref<ui::Container>();
}

bool UIManager::IsCommonPopBg(const ISkeinPanel& panel)
{
    const Ref<Object> window = panel.Panel->Owner().Parent();
    const Ref<ui::Host> host = window ? window->Get<ui::Host>() : Ref<ui::Host>();
    // A window that doesn't fill its host's space leaves something to see around it, and that gets
    // darkened.
    return host && !host->Fills();
}

static std::pair<ui::Depth, int32_t> PlaceOf(const Ref<Object>& panel)
{
    // The pair compares by depth first and by order only within the same depth. No panel counts as
    // the screen's depth with order 0, where Highest begins.
    const Ref<ui::Host> host = panel ? panel->Get<ui::Host>() : Ref<ui::Host>();
    return host ? std::pair(host->GetDepth(), host->GetOrder()) : std::pair(ui::Depth::Screen, 0);
}

static int32_t OrderOf(const Ref<Object>& panel)
{
    return PlaceOf(panel).second;
}

int32_t UIManager::GetMaxOrder() const
{
    int32_t order = LowestWindow;
    for (const Ref<Object>& panel : _popupPanels)
        order = std::max(order, OrderOf(panel));
    return order;
}

Ref<Component> UIManager::AddPopupPanel(std::string_view panelName)
{
    static StaticProfKeyGen<std::string> popupProfKey("UIManager::Popup_");
    const ProfileScope scope(popupProfKey.getKey(std::string(panelName)));
    // With windows at 11 and 12 the new one gets 13. It joins the list only once it is made, so a
    // failed opening leaves no trace there.
    const Ref<Component> panel = SkeinManager::OpenPanel(panelName, ui::Depth::Window, GetMaxOrder() + 1);
    if (!panel) return {};
    _popupPanels.push_back(&panel->Owner());
    if (panel->Owner().Get<ui::Host>()->Fills()) KeepClearOfCutOut(RootOf(&panel->Owner()));
    PlaceBackdrop();
    StartRoutine(TellWhenStarted(panel));
    return panel;
}

Ref<Component> UIManager::FindOrOpen(std::string_view panelName)
{
    if (const Ref<Object> open = FindPopup(panelName)) {
        open->SetActive(true);
        // Only a window that has a higher one is raised: at 12 below one at 14 it goes to 15,
        // while the highest keeps its order and the numbers don't grow with each call.
        if (OrderOf(open) < GetMaxOrder()) open->Get<ui::Host>()->SetOrder(GetMaxOrder() + 1);
        return open->Get<ISkeinPanel>().As<Component>();
    }
    return AddPopupPanel(panelName);
}

Routine UIManager::TellWhenStarted(Ref<Component> panel)
{
    const Ref<SkeinPanel> waited = panel.As<SkeinPanel>();
    // A component that isn't a SkeinPanel has no start to wait for and passes at once.
    co_await Until([waited] { return !waited || waited->IsStart(); });
    // Looked up after the wait, since the window may have been closed meanwhile; then nobody is
    // told.
    const Ref<ui::Container> root = panel ? RootOf(&panel->Owner()) : Ref<ui::Container>();
    if (!root) co_return;
    SkeinManager::Opening().Raise(root->GetResourceName());
    OfferInput();
}

void UIManager::OfferInput()
{
    if (const Ref<ui::Container> top = GetTopPanel()) ui::Stage::OfferInput(*top);
}

// Also one that still waits for what it shows.
static bool IsOpen(const Ref<Object>& panel)
{
    return panel && panel->IsActive() && RootOf(panel);
}

static bool Darkens(const Ref<Object>& panel)
{
    return IsOpen(panel) && RootOf(panel)->IsVisible() && UIManager::IsCommonPopBg(*panel->Get<ISkeinPanel>());
}

// The highest of those that count; the newest among equals.
static Ref<Object> Highest(const std::vector<Ref<Object>>& panels, bool (*counts)(const Ref<Object>&))
{
    Ref<Object> top;
    // The list runs from oldest to newest, so >= lets the later of two equal places win.
    for (const Ref<Object>& panel : panels)
        if (counts(panel) && PlaceOf(panel) >= PlaceOf(top)) top = panel;
    return top;
}

// One for all: windows on windows darken the screen only once.
void UIManager::PlaceBackdrop()
{
    const Ref<Object> top = Highest(_popupPanels, Darkens);
    // LateUpdate comes here again and again; hiding and showing the backdrop is needed only when
    // the place has changed.
    if (PlaceOf(top) == _darkened) return;
    _darkened = PlaceOf(top);
    // Shown last among its equals, so it covers the window below.
    _backdrop->SetActive(false);
    _backdrop->Get<ui::Host>()->SetDepth(_darkened.first);
    // With windows at 12 and 13 the backdrop for the upper one gets 12: under 13, and level with
    // the window it has to cover.
    _backdrop->Get<ui::Host>()->SetOrder(_darkened.second - 1);
    _backdrop->SetActive(bool(top));
}

// Windows also hide themselves, and some end without a word.
void UIManager::LateUpdate()
{
    PlaceBackdrop();
    TellTooLong();
}

void UIManager::RemovePopupPanel(Ref<Object> panel)
{
    if (!panel) return;
    // Asked before the window leaves the list, as TopPopup looks only there.
    const bool wasOnTop = TopPopup() == panel;
    std::erase(_popupPanels, panel);
    PlaceBackdrop();
    ToggleSceneCamera(true);
    // Copied before the object is destroyed; the package is looked up by it afterwards.
    const std::string name = panel->Name();
    panel->Destroy();
    SkeinManager::RemovePackageByScriptName(name);
    // The player writes on in the window below, or in that to which this one has led him.
    if (wasOnTop) After(0, [this] { OfferInput(); });
}

// A window may have more to do than to vanish: to tell whoever waits for it, or to leave a battle that is over.
void UIManager::RemovePopupPanel()
{
    const Ref<Object> top = TopPopup();
    if (!top) return;
    const Ref<ISkeinPanel> window = top->Get<ISkeinPanel>();
    const Ref<Component> script = window.As<Component>();
    // typeid of the object gives the panel's actual class, whose clicks are searched, and not that
    // of Component.
    const ui::PanelClass* panel = script ? ui::PanelClass::Of(typeid(*script)) : nullptr;
    // The first handler found is called with an empty event, and closing is then left to it. A
    // window with both OnCancelClick and OnRewardClick gets OnCancelClick; one with none of the
    // three is removed directly.
    for (const char* way : {"OnCloseClick", "OnCancelClick", "OnRewardClick"})
        if (const ui::PanelClass::Click* close = panel ? panel->FindClick(way) : nullptr) {
            ui::Event click;
            return close->call(*script, click);
        }
    RemovePopupPanel(top);
}

void UIManager::RemoveAllPopPanel()
{
    // The list is emptied first, so windows that stay can be pushed back without changing what the
    // loop runs over. Those directly below the manager's own object stay, in their old order.
    for (const Ref<Object>& panel : std::exchange(_popupPanels, {}))
        if (panel && panel->Parent() == &Owner())
            _popupPanels.push_back(panel); // outlives its scene
        else if (panel)
            panel->DestroyNow();
    PlaceBackdrop();
}

int32_t UIManager::PopupNum()
{
    // Entries whose window is gone are dropped here; hidden ones stay in the list but aren't
    // counted.
    std::erase(_popupPanels, nullptr);
    return static_cast<int32_t>(std::ranges::count_if(_popupPanels, IsOpen));
}

Ref<Object> UIManager::TopPopup() const
{
    return Highest(_popupPanels, IsOpen);
}

Ref<Object> UIManager::FindPopup(std::string_view panelName) const
{
    // Goes by the object's name and also finds a hidden window, which FindOrOpen then shows again.
    // FindPopMenu goes by the design's name and skips hidden ones.
    for (const Ref<Object>& panel : _popupPanels)
        if (panel && panel->Name() == panelName) return panel;
    return {};
}

Ref<ui::Container> UIManager::FindPopMenu(std::string_view componentName) const
{
    for (const Ref<Object>& panel : _popupPanels) {
        const Ref<ui::Container> root = panel && panel->IsActive() ? RootOf(panel) : Ref<ui::Container>();
        if (root && root->GetResourceName() == componentName) return root;
    }
    return {};
}

bool UIManager::IsPopup(const Object& panel) const
{
    return std::ranges::any_of(_popupPanels, [&](const Ref<Object>& each) { return each.Get() == &panel; });
}

Ref<ui::Container> UIManager::GetTopPanel()
{
    return RootOf(TopPopup());
}

void UIManager::WhenFree(const std::string& name, std::function<void()> show)
{
    // One routine for each name: a second call before the screen is free stops the first, and only
    // the later show runs.
    Routine& routine = _waiting[name];
    routine.Stop();
    routine = StartRoutine([this, show = std::move(show)]() -> Routine {
        co_await Until([this] { return !Popuping() && PopGuidePanelManager::IsScreenFree(); });
        show();
    });
}

void UIManager::SetIsShowGuidePanel(bool shown)
{
    // Without this, showing twice would make a second object and lose hold of the first.
    if (shown == IsShowGuidePanel()) return;
    if (shown)
        _guide = Object::Make("Guide");
    else
        _guide->Destroy();
}

// --- Screens and overlays

// What stands further north is covered by what stands in front of it.
static int32_t OrderBelow(const Object& parent)
{
    constexpr int64_t Highest = std::numeric_limits<int32_t>::max();
    // Counted in 64 bits, as a negative z would overflow 32: z = -5 is clamped to the highest
    // order, z = 100 gives 100 less than that.
    return static_cast<int32_t>(std::clamp<int64_t>(Highest - ToInt(parent.Position().z), 0, Highest));
}

Ref<Component> UIManager::AddSceneUI(std::string_view panelName, Ref<Object> parent, ui::Host::Space space)
{
    static StaticProfKeyGen<std::string> sceneuiProfKey("UIManager::Scene_");
    const ProfileScope scope(sceneuiProfKey.getKey(std::string(panelName)));
    constexpr int32_t OverTheBackground = 1;
    return SkeinManager::OpenPanel(panelName, ui::Depth::Screen, parent ? OrderBelow(*parent) : OverTheBackground,
                                   parent, space);
}

// Position and scale are reset after the change of parent, which also undoes the far-off place
// that a cached panel was given.
static void PutBelow(Object& object, const Ref<Object>& parent)
{
    object.SetParent(parent);
    object.SetLocalPosition(Vector3(0));
    object.SetLocalScale(Vector3(1));
}

Ref<SkeinPanel> UIManager::AddSceneUIWithCache(std::string_view panelName, Ref<Object> parent, ui::Host::Space space)
{
    std::vector<Ref<SkeinPanel>>& cached = _uiCache[std::string(panelName)];
    Ref<SkeinPanel> panel;
    if (!cached.empty()) {
        panel = cached.back();
        cached.pop_back();
    }
    // The cached panel may have been destroyed since it was put back; then a new one is made as if
    // the cache had been empty.
    if (panel) {
        PutBelow(panel->Owner(), parent);
        // ReturnToPoolByManager has cleared the flags, so a reused panel must go through Start
        // again. OnFirstOpen is left to new ones.
        panel->TriggerStartByManager();
    } else {
        panel = AddSceneUI(panelName, parent, space).As<SkeinPanel>();
        if (!panel) return {};
        panel->CreateByManager();
    }
    panel->OpenByManager();
    return panel;
}

void UIManager::CloseSceneUIWithCache(Ref<SkeinPanel> panel)
{
    if (!panel) return;
    panel->ReturnToPoolByManager();
    Object& object = panel->Owner();
    PutBelow(object, _cacheRoot);
    // The panel isn't deactivated but moved far away. This has to follow PutBelow, which sets the
    // position to 0.
    object.SetPosition({-100000, -100000, 0});
    // Kept under the object's name, while AddSceneUIWithCache searches by panel name: a panel is
    // found again only if the two are equal.
    _uiCache[object.Name()].push_back(panel);
}

void UIManager::ClearCache()
{
    // The cache is empty before the first panel is destroyed, so nothing can be taken from it
    // meanwhile.
    for (const auto& [name, panels] : std::exchange(_uiCache, {}))
        for (const Ref<SkeinPanel>& panel : panels)
            if (panel) panel->Owner().Destroy();
}

// --- How windows show things

std::string UIManager::ChangeNumToFormatText(int32_t number, int32_t limit)
{
    constexpr size_t Longest = 5;
    const std::string text = std::to_string(number);
    const auto length = static_cast<int32_t>(text.size());
    // Numbers with fewer digits than the limit stay whole: 12500 with a limit of 6 is shown as it
    // is. Below four digits there is nothing to shorten.
    if (length < limit || length < 4) return text;

    // Full groups of three behind the leading digits: 12500 has 5, so (5 - 1) / 3 = 1 and K;
    // 1234567 has 7, so 2 and M.
    const int32_t thousands = (length - 1) / 3;
    constexpr float Scales[] = {1, 1e3f, 1e6f, 1e9f};
    const float scaled = static_cast<float>(number) / Scales[thousands];
    // Cut to five characters, not rounded: 999999 becomes 999.999, then 999.9K.
    std::string shown = fmt::format("{:.7g}", scaled).substr(0, Longest);
    // Zeros go only behind a point, or 100 would become 1. From 100050 comes 100.05, cut to 100.0,
    // then 100. and at last 100K.
    if (shown.find('.') != shown.npos) shown.erase(shown.find_last_not_of('0') + 1);
    if (shown.ends_with('.')) shown.pop_back();
    // Exchanged last, because the trimming above looks for a plain point.
    std::ranges::replace(shown, '.', engine::DecimalPoint());
    return shown + " KMG"[thousands];
}

Colour UIManager::GetQualityColor(int32_t quality)
{
    static constexpr float Common[] = {229, 229, 229};
    static constexpr float Better[][3] = {{42, 142, 47}, {62, 108, 192}, {139, 74, 170}, {255, 181, 76}, {189, 79, 79}};
    // Qualities 2 to 6 take entries 0 to 4; whatever lies outside gets the common grey.
    const float* colour = quality >= 2 && quality <= 6 ? Better[quality - 2] : Common;
    return {colour[0] / 255, colour[1] / 255, colour[2] / 255, 1};
}

bool UIManager::isWideScreen()
{
    const Vector2 size = Screen::Size();
    // Measured against 1.6, a screen of 1920 by 1080 is wide with 1.78, while 1024 by 768 is not
    // with 1.33.
    return size.x / size.y > GameUtils::Switch("wideValue", 1.6f);
}

const Chatbox* UIManager::GetChatboxConfigByGoodsId(int32_t goodsId)
{
    const Goods* goods = Config<TGoods>().Get(goodsId);
    // The goods row's vVal serves as the id in the chatbox table. Unknown goods give null, so
    // callers must check.
    return goods ? Config<TChatbox>().Get(ToInt(goods->vVal)) : nullptr;
}
