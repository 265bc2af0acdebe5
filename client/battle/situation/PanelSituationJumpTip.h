#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/situation.h"
#include "toolkit/widgets/Text.h"

// What the player has tapped on the map of the situation: whose it is, and where. A tap goes there.
class PanelSituationJumpTip : public SkeinPanel {
public:
    Ref<ui::Text> CityName, RoleName, GangName, GDescText, Position;

    // Without a description a territory tells its own. The type is a page of the design. It lies over the map, beside
    // the place.
    void SetData(const CityBelongInfoRes::Data& place, const std::string& description, int32_t type, Ref<ui::Node> map);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnJumpClick(ui::Event& event);
    std::string Describe() const;
    void Place();

    CityBelongInfoRes::Data _data;
    std::string _tips;
    int32_t _type = 0;
    Ref<ui::Node> _map;
};
