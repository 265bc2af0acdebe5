/*
 * Shows one mark as a row of the list; a tap on the row moves the camera to the mark, and the
 * button opens the window that edits it.
 */
#include "client/battle/marks/PanelMarkPointsItem.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/marks/PanelMarkPointDetail.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelMarkPointsItem, nodes(NameText), clicks(OnChangeClick), controllers(Contro_type));

void PanelMarkPointsItem::SetData(const Shared<PointMark>& mark)
{
    _mark = mark;
    SkeinPanel::SetData();
}

void PanelMarkPointsItem::Start()
{
    Panel->onClick.Add(this, &PanelMarkPointsItem::OnItemClick);
    SetStart();
}

void PanelMarkPointsItem::UpdateView()
{
    // Marks of the alliance have no name, and need no description.
    const std::string name = _mark->name().empty() ? _mark->description() : _mark->name();
    // Name, then description, then coordinates, so a row is never blank.
    NameText->SetText(name.empty() ? PanelMarkPointDetail::TextOf(_mark->pos) : name);
    SetPage("Contro_type", _mark->label);
}

void PanelMarkPointsItem::OnItemClick(ui::Event&)
{
    TerrainCamera::Instance()->LookAtLogicPos({_mark->pos.x, 0, _mark->pos.y});
}

void PanelMarkPointsItem::OnChangeClick(ui::Event& event)
{
    // The button lies within the row. Without this the click would go on to OnItemClick and move
    // the camera as well.
    event.Stop();
    UIManager::Instance()->AddPopupPanel<PanelMarkPointDetail>()->SetData(_mark->isGangMark, _mark);
}
