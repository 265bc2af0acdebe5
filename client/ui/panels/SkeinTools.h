#pragma once

#include "client/ui/panels/SkeinManager.h"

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

    // A page in the place of another one, over it.
    static Ref<ui::Container> CreatePage(const BindData& data, Ref<ui::Container> place);

    // A role's head. The frame is an item; 0 for none.
    static void LoadCharacterIcon(Ref<ui::Loader> loader, const std::string& icon, int32_t headFrame);
    // Name and picture of a rank, on a label or in a loader.
    static void SetRoleLevelData(Ref<ui::Node> node, int32_t level);
    static void SetRoleBattleLevelData(Ref<ui::Node> node, int32_t level);

private:
    static Ref<ui::Container> CreateComponent(Ref<ui::Container> root, const BindData* data);
};
