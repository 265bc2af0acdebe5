#pragma once

#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

namespace ui {

// A button that drops down a list to choose from. Filling it or choosing from code raises nothing.
class ComboBox : public Button {
public:
    struct Item {
        std::string title, value;
    };

    const std::vector<Item>& GetItems() const { return items; }
    void SetItems(std::vector<Item> value);
    // -1 for none.
    int GetSelectedIndex() const { return selectedItem; }
    void SetSelectedIndex(int index);
    // The chosen item's value, or empty.
    std::string GetValue() const;
    void SetValue(std::string_view value);

    void Open();
    void Close();
    bool IsOpen() const { return bool(dropDown); }

    // The player has chosen.
    Signal onChoose;

    bool Set(std::string_view attribute, const std::string& value) override;

protected:
    void Clicked(Event& event) override;
    void OnDisable() override;

private:
    void Choose(Event& event);

    std::vector<Item> items;
    int selectedItem = -1;
    Ref<Container> dropDown;
};

}
