/*
 * Lists texts at a point on the screen and reports the index of the one tapped, after closing.
 */
#include "client/ui/boxes/PanelPopMenu.h"

PANEL(PanelPopMenu, nodes(ItemList), clicks(OnCloseClick));

void PanelPopMenu::SetData(Vector2 place, std::vector<std::string> names, std::function<void(int32_t)> chosen)
{
    _position = place;
    _itemNames = std::move(names);
    _callback = std::move(chosen);
    SkeinPanel::SetData();
}

void PanelPopMenu::Start()
{
    ItemList->onItemClick.Add(this, &PanelPopMenu::OnSelectedClick);
    SetStart();
}

void PanelPopMenu::OnSelectedClick(ui::Event& event)
{
    // Copied before Close, which may take the member away with the panel.
    const auto chosen = _callback;
    const int32_t index = event.origin->GetIndex();
    Close();
    if (chosen) chosen(index);
}

void PanelPopMenu::UpdateView()
{
    ItemList->ReturnItems();
    for (const std::string& name : _itemNames)
        ItemList->AddItem()->SetText(name);
    // In a panel 800 high, a list of 300 starts at 500 at the lowest, and never above 0.
    const Vector2 last = Panel->GetSize() - ItemList->GetSize();
    ItemList->SetPlace(glm::max(glm::min(Panel->FromStage(_position), last), Vector2(0)));
}
