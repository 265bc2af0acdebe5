/*
 * Shows an icon and runs the action that came with it on a tap.
 */
#include "client/battle/view/PanelSceneSingleIcon.h"

#include "client/battle/camera/TouchManager.h"

PANEL(PanelSceneSingleIcon, nodes(Icon), clicks(OnIconClick));

void PanelSceneSingleIcon::SetData(std::string url, std::function<void()> onClick)
{
    _url = std::move(url);
    _callback = std::move(onClick);
    SkeinPanel::SetData();
}

void PanelSceneSingleIcon::Start()
{
    TouchManager::Instance()->TakeSwipes(Panel);
    SetStart();
}

// The action may take the icon away.
void PanelSceneSingleIcon::OnIconClick(ui::Event&)
{
    // Runs a copy, because _callback goes if the action destroys the panel. An empty action does
    // nothing.
    if (const auto act = _callback) act();
}
