#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/facilities.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A facility: what it is at, and what its next level needs.
class PanelInternalAffarisFacilityItem : public SkeinPanel {
public:
    Ref<ui::Text> FacilityName, FacilityLevel, FacilityPoint;
    Ref<ui::RichText> FacilityCondition;
    Ref<ui::Button> FacilityPos;
    Ref<ui::Loader> Icon;
    Ref<ui::ProgressBar> Hp;
    void OnFindClick(ui::Event& event);

    void SetData(const Shared<FacilityBuildInfo>& facility, std::function<void()> select);

    // It counts already as what it will be.
    static int32_t PointsOf(const FacilityBuildInfo& facility);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<FacilityBuildInfo> CenterBuildInfo;
    std::function<void()> _select;
};
