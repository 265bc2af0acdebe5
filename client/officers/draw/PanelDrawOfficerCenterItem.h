#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "engine/object/Timer.h"
#include "engine/object/Tween.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct OfficerInfoNew;
}

// An officer whom a draw features: a card that floats. A tap tells more.
class PanelDrawOfficerCenterItem : public SkeinPanel {
public:
    // How it floats, as the design says: {"rotationY": -12, "delPosY": 16, "delay": 0.4, "duration": 2}
    struct TweenInfo {
        double rotationX = 0, rotationY = 0; // degrees
        double delPosY = 0;
        double delay = 0, duration = 0; // seconds
    };

    Ref<ui::Text> GNameText;
    Ref<ui::Loader> GIconLabel, GLetterIconLoader;
    Ref<ui::Container> GPlayCom;
    void OnDetailClick(ui::Event& event);

    void SetData(int32_t officerId, const std::string& tweenDataInfo);

protected:
    void UpdateView() override;

private:
    void PlayTween();

    const OfficerInfoNew* _officer = nullptr;
    std::string _tweenDataInfo;
    Timer _start;
    Tween _floating;
};
