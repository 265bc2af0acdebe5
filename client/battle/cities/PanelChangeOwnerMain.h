/*
 * Declares the window that moves a village from one city to another. It keeps the village asked
 * about, the choice and the last reply apart, so a choice changes nothing in the reply.
 */
#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_village.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The city to which a village belongs. The player can give it to another one.
class PanelChangeOwnerMain : public SkeinPanel, public OpensWith<MapObjId> {
public:
    Ref<ui::List> GCityList;
    Ref<ui::Text> GCurOwnerText;
    void OnSubmitClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(MapObjId village) override;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnVillageOwnerInfoRes(const Shared<VillageOwnerInfoRes::Data>& reply);
    void OnSelectedItemCallback(const MapObjId& city);

    MapObjId _selectedBuildMapObjId;
    // Written by a click on a row, and sent as newCityId on submit.
    MapObjId _selectedOwnerMapObjId;
    // Null until the reply comes; UpdateView reads it untested.
    Shared<VillageOwnerInfoRes::Data> _ownerInfoRes;
};
