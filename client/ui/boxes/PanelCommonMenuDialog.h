#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// A menu where the player has tapped, on a name in the chat for example. Opened by UIManager::ShowCommonPopUpMenu.
class PanelCommonMenuDialog : public SkeinPanel {
public:
    Ref<ui::Container> GMenu;
    Ref<ui::List> GItemList;
    Ref<ui::Container> GSecondBg;
    Ref<ui::List> GSecondItemList;
    void OnCloseClick(ui::Event& event);

    // Told the chosen entry and its key; -1 and no key when the player taps elsewhere.
    using Chosen = std::function<void(int32_t index, const std::string& key)>;
    // An entry is a text key. One that ends in "_Second" leaves the menu open: its owner then calls ShowSecondMenu.
    void SetData(Vector2 place, std::vector<std::string> items, Chosen chosen);
    // Beside an entry of the first menu. The menu closes with the choice, or with -1.
    void ShowSecondMenu(int32_t entry, const std::vector<std::string>& items, std::function<void(int32_t)> chosen);
    void OnHideMenu() { Close(); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnSelectedClick(ui::Event& event);
    void OnSelectedSecondClick(ui::Event& event);
    void PlaceIn(const Ref<ui::Container>& box, Vector2 place, float roomBeside = 0);

    Vector2 _position{};
    std::vector<std::string> _items;
    Chosen _onSelCallback;
    std::function<void(int32_t)> _onSelSecondCallback;
};
