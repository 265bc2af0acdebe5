/*
 * Keeps a list of titled values and shows the chosen one as the button's text. A tap opens a
 * container as large as the stage, holding a list with one row an item; choosing a row closes it,
 * updates the selection and raises onChoose. Changes to the selection go through SetSelectedIndex,
 * which keeps the index and the text in step.
 */
#include "toolkit/widgets/ComboBox.h"

#include "toolkit/design/Package.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"

#include <algorithm>

namespace ui {

namespace {

// It covers the stage, so that a touch beside the list closes it.
constexpr std::string_view DropDown = R"(
    <component>
        <list name="list" look="tooltip" flow="column" scroll="down" padding="8" gap="4" at="top left"/>
    </component>)";
constexpr std::string_view Row = R"(
    <package name="ComboBox">
        <button name="Row" look="quiet" mode="radio" text="" align="start" padding="24 0"/>
    </package>)";
constexpr float Highest = 560;

}

void ComboBox::SetItems(std::vector<Item> value)
{
    items = std::move(value);
    // Keeps the old index where it still fits. With three items 5 becomes 2, and -1 becomes 0, so
    // filling an empty box selects its first item.
    SetSelectedIndex(items.empty() ? -1 : std::clamp(selectedItem, 0, static_cast<int>(items.size()) - 1));
}

void ComboBox::SetSelectedIndex(int index)
{
    // An index out of range counts as none and empties the text.
    selectedItem = index >= 0 && index < std::ssize(items) ? index : -1;
    SetText(selectedItem < 0 ? std::string() : items[selectedItem].title);
}

std::string ComboBox::GetValue() const
{
    return selectedItem < 0 ? std::string() : items[selectedItem].value;
}

void ComboBox::SetValue(std::string_view value)
{
    const auto found = std::ranges::find(items, value, &Item::value);
    SetSelectedIndex(found == items.end() ? -1 : static_cast<int>(found - items.begin()));
}

bool ComboBox::Set(std::string_view attribute, const std::string& value)
{
    if (attribute != "items") return Button::Set(attribute, value);
    std::vector<Item> read;
    for (std::string_view each : Split(value, ","))
        read.push_back({Package::Translate(std::string(each)), std::string(each)});
    return SetItems(std::move(read)), true;
}

void ComboBox::Clicked(Event&)
{
    IsOpen() ? Close() : Open();
}

void ComboBox::Open()
{
    if (!Package::Find("ComboBox")) Package::Add(Row);
    dropDown = Builder::Build(DropDown);
    dropDown->onClick.Add(this, [this](Event&) { Close(); });
    const Ref<List> list = dropDown->GetChild<List>("list");
    for (const Item& item : items)
        list->AddItem("ui://ComboBox/Row")->SetText(item.title);
    list->SetSelectedIndex(selectedItem);
    list->onItemClick.Add(this, &ComboBox::Choose);

    const Vector2 stage = Stage::GetSize();
    dropDown->SetSize(stage);
    Stage::GetRoot()->AddChild(dropDown);
    const Rect own = OnStage();
    list->SetWidth(own.width);
    // The rows must be in the list by now, as its height follows the content, up to 560.
    list->SetHeight(std::min(list->GetScroll()->GetContentSize().y, Highest));
    const float below = own.Bottom() + 6, height = list->GetHeight();
    // Below the box when the list fits there, else above. On a stage 1000 high, with the box from
    // 900 to 960 and a list of 300, 966 + 300 is too much, so the list goes to 900 - 6 - 300 =
    // 594.
    list->SetPlace({own.x, below + height <= stage.y ? below : own.y - 6 - height});
    list->ScrollTo(selectedItem);
}

void ComboBox::Close()
{
    if (dropDown) dropDown->Destroy();
    dropDown = {};
}

void ComboBox::OnDisable()
{
    Close();
}

void ComboBox::Choose(Event& event)
{
    // Read before Close, which destroys the list with the row in it.
    const int index = event.origin->GetIndex();
    event.Stop();
    Close();
    if (index == selectedItem) return;
    SetSelectedIndex(index);
    Event chosen(this);
    onChoose.Raise(chosen);
}

}
