/*
 * Adds a harbour's name and level to the shared shield window. The name is handed in by the
 * opener, while the level is read from the actor on the map.
 */
#include "client/battle/cities/PanelHarborProtectMain.h"

#include "client/battle/objects/ActorManager.h"
#include "client/core/texts/NumberText.h"

#include <fmt/format.h>

PANEL(PanelHarborProtectMain, nodes(GHarborNameText, GLevelText, GTimeText, CDText, GItemList), clicks(OnCloseClick),
      controllers(ProtectTime_ColorChange, cooldownTime_show));

void PanelHarborProtectMain::SetData(const MapObjId& id, const std::string& buildingName, std::function<void()> action)
{
    // Stored before the base is told, since UpdateView reads it.
    _buildingName = buildingName;
    ProtectionPanel::SetData(id, std::move(action));
}

void PanelHarborProtectMain::UpdateView()
{
    ProtectionPanel::UpdateView();
    GHarborNameText->SetText(_buildingName);
    const Ref<Actor> harbour = ActorManager::Instance()->TryGetActor(_mapObjId);
    // Blank when the map has no actor for the harbour.
    GLevelText->SetText(harbour ? LevelText(harbour->InstLevel()) : "");
}
