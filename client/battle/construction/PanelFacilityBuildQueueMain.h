/*
 * Declares the window for one army's queue, opened with the army's id; the entries use its public
 * part to learn the army, move the camera and report taps.
 */
#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/facilities.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// What engineers are still to do, in their order. The player can change it.
class PanelFacilityBuildQueueMain : public SkeinPanel, public OpensWith<MapObjId> {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GCurQueueCountText, GMaxQueueCountText;
    void OnCloseClick(ui::Event&) { Close(); }
    void OnClearQueueClick(ui::Event& event);

    void SetData(MapObjId engineers) override;

    // For the entries.
    const MapObjId& Army() const { return _army; }
    void LookAt(const Vector2D& place);
    // The defaults fit a tap that concerns the whole queue, such as clearing it; the entries pass
    // the work, the facility and its level.
    void TDSetFacilityBuildQueue(const char* button, const std::string& command = {}, int32_t facility = 0,
                                 int32_t level = 0);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Queue = std::vector<Shared<FacilityBuildQueueInfo>>;
    Queue Shown() const;

    MapObjId _army;
};
