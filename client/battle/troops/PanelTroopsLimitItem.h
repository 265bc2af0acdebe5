/*
 * Keeps a city together with the reply it came in, which holds the required level and the gain per
 * city, and hands the city's position to a callback on a click.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/login_limit.h"
#include "toolkit/widgets/Text.h"

// A city, and how many troops it lets its owner have.
class PanelTroopsLimitItem : public SkeinPanel {
public:
    Ref<ui::Text> GCityNameText, GCurLevelText, GLevelText, GNumberText;
    void OnGoClick(ui::Event&) { _goCllback(_cityInfo->position); }

    void SetData(const Shared<TroopsCityInfo>& city, const Shared<TroopsMaxLimitRep::Data>& data,
                 std::function<void(const Vector2D&)> go);

protected:
    void UpdateView() override;

private:
    Shared<TroopsCityInfo> _cityInfo;
    Shared<TroopsMaxLimitRep::Data> _data;
    // Must hold a function, as OnGoClick calls it unchecked.
    std::function<void(const Vector2D&)> _goCllback;
};
