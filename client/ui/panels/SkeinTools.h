#pragma once

#include "client/ui/panels/SkeinManager.h"
#include "protocol/codec/Map.h"
#include "toolkit/widgets/Button.h"

// The pages of a window with tabs, by the names of their designs.
using TabPages = Map<std::string, Ref<ui::Container>>;
// A window that consists of such pages.
class ITabPages {
public:
    virtual ~ITabPages() = default;
    // Those that it has made so far.
    virtual const TabPages& GetPages() const = 0;
};
// The class of the page for each tab.
using TabTypes = Map<int32_t, std::string>;

// What windows do with lists, tabs and parts of themselves.
class SkeinTools {
public:
    // As the last child of a component, or over everything.
    template <class T>
    static Ref<T> CreateGComponentWithScript(Ref<ui::Container> root = {})
    {
        return SkeinManager::AddComponentScript<T>(CreateComponent(root, SkeinManager::LoadBindData<T>()));
    }

    // Refills a list: one item panel an entry, which `fill` gives its data.
    //     SetGListData<PanelFriendsItem>(GItemList, reply->friends,
    //                                    [](auto& item, auto& entry, int32_t index) { item.SetData(*entry); });
    // What can get long is for SetGListRows: here a server that sends thousands is cut short.
    template <class T, class Entries, class Fill>
    static void SetGListData(Ref<ui::List> list, Entries&& entries, Fill&& fill)
    {
        constexpr int32_t Most = 500;
        list->ReturnItems();
        int32_t index = 0;
        for (auto&& entry : entries) {
            if (index == Most) break;
            if (Ref<T> item = SkeinManager::GListAddItemFromPool<T>(list)) fill(*item, entry, index);
            index++;
        }
    }

    // The same with items that the player ticks.
    template <class T, class Entries, class Fill>
    static void SetTabGListData(Ref<ui::List> list, Entries&& entries, Fill&& fill)
    {
        SetGListData<T>(list, entries, [&](T& item, auto& entry, int32_t index) {
            if (Ref<ui::Button> button = item.Panel.template As<ui::Button>()) button->SetMode(ui::Button::Mode::Check);
            fill(item, entry, index);
        });
    }

    // The page of a tab: made the first time, then shown again. `force` makes another one of the same class.
    template <class T>
    static Ref<T> CreateTabPanel(Ref<ui::Controller> controller, int32_t tab, TabPages& pages, bool force = false)
    {
        return SkeinManager::AddComponentScript<T>(
            CreateTabPage(controller, tab, pages, force, SkeinManager::LoadBindData<T>()));
    }
    using TabChanged = std::function<void(ui::Event&)>;
    using MakePage =
        std::function<void(Ref<ui::Controller> pages, const std::string& panelName, int32_t tab, TabPages&)>;
    // Makes the pages of all tabs. Another controller follows the tabs and tells `owner` of each change.
    static void InitTabs(Ref<ui::Container> root, TabPages& pages, const TabTypes& types, Ref<ui::Controller> tabs,
                         const Tracked* owner, TabChanged changed, const MakePage& make);
    static Ref<ui::Controller> ConnectTabs(Ref<ui::Container> root, Ref<ui::Controller> tabs, const Tracked* owner,
                                           TabChanged changed);
    // The design may have fewer pages than there are tabs.
    static void MakeRoomFor(int32_t tab, std::initializer_list<Ref<ui::Controller>> controllers);

    // A role's head. The frame is an item; 0 for none.
    static void LoadCharacterIcon(Ref<ui::Loader> loader, const std::string& icon, int32_t headFrame);
    // Name and picture of a rank, on a label or in a loader.
    static void SetRoleLevelData(Ref<ui::Node> node, int32_t level);
    static void SetRoleBattleLevelData(Ref<ui::Node> node, int32_t level);

private:
    static Ref<ui::Container> CreateComponent(Ref<ui::Container> root, const BindData* data);
    static Ref<ui::Container> CreateTabPage(Ref<ui::Controller> controller, int32_t tab, TabPages& pages, bool force,
                                            const BindData* data);
};
