#pragma once

#include "client/core/Manager.h"
#include "client/ui/panels/BindData.h"
#include "client/ui/panels/GuideData.h"
#include "toolkit/stage/Host.h"
#include "toolkit/stage/PanelClass.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"

#include <memory>

namespace engine {
class Bundle;
}

// What the device must have to be shown the rich picture.
struct LowDeviceData {
    int32_t LeastMemory = 2048; // MB
    std::vector<std::string> LowerDeviceList;

    static LowDeviceData Parse(std::string_view text);
};

// Makes panels: a class, its design, and the nodes and clicks that join them.
class SkeinManager {
public:
    // The common pictures.
    static constexpr const char* Icons = "图标";

    static void Init();
    // After the bundles have been loaded, and again after each later load.
    static void InitPackages();
    // The language of designs. Again when the player has chosen another one.
    static void InitLocalization();

    // Gives the panel's class, on an object of its own. None, and nothing is left of it, when its bind data, its
    // package or what it binds is missing.
    static Ref<Component> OpenPanel(std::string_view panelName, ui::Depth depth, int32_t order = 0,
                                    Ref<Object> parent = {}, ui::Host::Space space = ui::Host::Space::Screen);
    // Over the screen, neither window nor screen of its own.
    template <class T>
    static Ref<T> OpenPanelByScriptName(ui::Depth depth, int32_t order = 0)
    {
        return OpenPanel(GameUtils::ClassName<T>(), depth, order).template As<T>();
    }

    // The design of a panel that comes on the screen, by name. The tutorial waits for some.
    static Signal<const std::string&>& Opening();

    // None, with an error in the log, when the panel has none.
    static const BindData* LoadBindData(std::string_view panelName);
    template <class T>
    static const BindData* LoadBindData()
    {
        return LoadBindData(GameUtils::ClassName<T>());
    }

    // Puts the panel's class on an object and binds it. One that is there already is given as it is.
    static Ref<Component> AddComponentScript(Ref<ui::Container> root, Object& object, const BindData& data);
    // On the component's own object: for list items, tab pages and parts of a window.
    template <class T>
    static Ref<T> AddComponentScript(Ref<ui::Container> root)
    {
        if (!root) return {};
        if (Ref<T> there = root->Owner().Get<T>()) return there;
        return AddComponentScript(root, GameUtils::ClassName<T>()).template As<T>();
    }
    // Fills a slot of a window with a panel.
    template <class T>
    static Ref<T> CreateGLoaderObject(Ref<ui::Loader> loader)
    {
        return CreateGLoaderObject(loader, GameUtils::ClassName<T>()).template As<T>();
    }
    // At the end, or for an index of 1 and more before that child.
    template <class T>
    static Ref<T> GListAddItemFromPool(Ref<ui::List> list, int32_t index = 0)
    {
        const BindData* data = LoadBindData<T>();
        return data ? AddComponentScript<T>(AddItem(list, *data, index)) : Ref<T>();
    }

    static Ref<ui::Node> FindNodeById(Ref<ui::Container> root, std::string_view path);

    // With the packages that it needs.
    static bool LoadPackage(const std::string& packageName);
    // When the switch "RemovePackage" asks for it, and nothing on the screen needs it any more.
    static void RemovePackage(const std::string& packageName);
    // The same for what this window brings along, whatever the switch says.
    static void RemovePackageByScriptName(std::string_view scriptName);

    // The address of a picture. The patch package is asked first.
    static std::string GetLocalUrl(const std::string& packageName, std::string resourceName);
    // Whether there is such an icon.
    static bool HasIcon(std::string_view resourceName);

    static std::vector<GuideData> LoadGuideData(const std::string& tableName);
    static LowDeviceData LoadLowDeviceData();

private:
    static Ref<Component> AddComponentScript(Ref<ui::Container> root, std::string_view panelName);
    static Ref<Component> CreateGLoaderObject(Ref<ui::Loader> loader, std::string_view panelName);
    static Ref<ui::Container> AddItem(Ref<ui::List> list, const BindData& data, int32_t index);
};
