/*
 * Declares the row that shows one candidate city and passes a click on to its list.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_village.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A city that could own the village.
class PanelChangeOwnerItem : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText, GLevelText, GDistenceText, GAreaText;

    void SetData(const Shared<OwnerCityInfo>& city, std::function<void()> select);

protected:
    void Start() override;
    void UpdateView() override;

private:
    // Shared with the reply it came from, so the row can redraw from it at any time.
    Shared<OwnerCityInfo> _cityInfo;
    std::function<void()> _select;
};
