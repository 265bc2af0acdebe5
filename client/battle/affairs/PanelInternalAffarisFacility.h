#pragma once

#include "client/battle/affairs/AffairsCommands.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The player's facilities, those of a kind together, with the points that they take up, and what can be done with the
// selected one.
class PanelInternalAffarisFacility : public SkeinPanel {
public:
    Ref<ui::List> TabList, ItemList, CmdList;
    Ref<ui::Text> SumFacilityCount;
    void OnDescClick(ui::Event& event);

    // What the page that is shown knows of a facility; none when it doesn't.
    static const FacilityBuildInfo* Find(const MapObjId& id);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Facility = Shared<FacilityBuildInfo>;

    void OnFacilityListInfoRes(const Shared<FacilityListInfoRes::Data>& reply);
    void OnRequestRes(const RequestRes::Data& result);
    void OnDelFacility(const DelFacility::Data& gone);
    std::vector<Facility> OfKind(int32_t kind) const;
    void UpdateTab();
    void UpdateFacilityList();
    void OnFacilityItemClick(const Facility& facility);
    void UpdateCommands();

    static Ref<PanelInternalAffarisFacility> _instance;
    Shared<FacilityListInfoRes::Data> _data;
    int32_t _kind = 0;        // that is shown
    MapObjId _curSelectBuild; // none until the player selects one
    AffairsCommands _commands;
};
