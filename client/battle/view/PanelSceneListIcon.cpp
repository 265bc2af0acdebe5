/*
 * Keeps the addresses of some icons and fills a row with them, giving back the old items first so
 * that they don't pile up.
 */
#include "client/battle/view/PanelSceneListIcon.h"

PANEL(PanelSceneListIcon, nodes(IconList));

void PanelSceneListIcon::SetData(std::vector<std::string> urls)
{
    _urls = std::move(urls);
    SkeinPanel::SetData();
}

void PanelSceneListIcon::UpdateView()
{
    IconList->ReturnItems();
    for (const std::string& url : _urls)
        IconList->AddItem()->SetIcon(url);
}
