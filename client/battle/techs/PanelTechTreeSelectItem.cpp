/*
 * Draws one tree of the choice. SetData keeps the tree's state and two callbacks, UpdateView turns
 * that state into controller pages and a title with the points, and a click on the panel or on its
 * skip button runs the callback that belongs to it.
 */
#include "client/battle/techs/PanelTechTreeSelectItem.h"

#include "client/core/texts/Localization.h"
#include "toolkit/design/Format.h"

PANEL(PanelTechTreeSelectItem, nodes(TitleText), clicks(OnSkipClick),
      controllers(Contro_type, Contro_isSelected, Gray));

void PanelTechTreeSelectItem::SetData(const Choice& data, std::function<void()> clicked, std::function<void()> skip)
{
    _choice = data;
    _clickCallback = std::move(clicked);
    _clickSkipCallback = std::move(skip);
    SkeinPanel::SetData();
}

void PanelTechTreeSelectItem::Start()
{
    Panel->onClick.Add(this, &PanelTechTreeSelectItem::OnClick);
    SetStart();
}

void PanelTechTreeSelectItem::UpdateView()
{
    static constexpr const char* titles[] = {"PanelTechTreeNewSelect_AirmanName", "PanelTechTreeNewSelect_TankerName",
                                             "PanelTechTreeNewSelect_CannooneerName"};
    // Trees count from 1, pages and titles from 0: tree 2 gives index 1, the Tanker title. Only
    // trees 1 to 3 have a title.
    const int32_t index = static_cast<int32_t>(_choice.tree) - 1;
    SetPage("Contro_type", index);
    SetPage("Contro_isSelected", _choice.isSelected);
    SetPage("Gray", _choice.isGrey);
    TitleText->SetText(ui::Format(Localization::Get(titles[index]), {_choice.points}));
}

void PanelTechTreeSelectItem::OnSkipClick(ui::Event& event)
{
    // Keeps the click from also reaching the panel, where OnClick would run the other callback.
    event.Stop();
    _clickSkipCallback();
}
