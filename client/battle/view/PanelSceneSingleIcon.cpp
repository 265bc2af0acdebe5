#include "client/battle/view/PanelSceneSingleIcon.h"

PANEL(PanelSceneSingleIcon, nodes(Icon), clicks(OnIconClick));

void PanelSceneSingleIcon::SetData(std::string url, std::function<void()> onClick)
{
    _url = std::move(url);
    _callback = std::move(onClick);
    SkeinPanel::SetData();
}

// The action may take the icon away.
void PanelSceneSingleIcon::OnIconClick(ui::Event&)
{
    if (const auto act = _callback) act();
}
