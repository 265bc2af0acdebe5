/*
 * Declares the row for a city in the study list, sharing the city's record with the panel that
 * owns the list.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/login_limit.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A city whose goods can be spent on study.
class PanelLeaderImprovementCityItem : public SkeinPanel {
public:
    Ref<ui::Text> GCityNameText, GLevelText;

    // A click runs the callback unchecked, so it must not be empty.
    void SetData(const Shared<StudyCityInfo>& city, std::function<void()> click);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<StudyCityInfo> _info;
    std::function<void()> _clickCallback;
};
