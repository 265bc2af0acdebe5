#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

namespace qv {
struct CityLogo;
}

// An emblem, and how long the player has it.
class PanelCityFrameItem : public SkeinPanel {
public:
    Ref<ui::Text> NameText, TimeText;
    Ref<ui::Loader> IconLoader;

    // Milliseconds; negative: for ever.
    void SetData(const CityLogo& logo, int64_t time, std::function<void()> select);

protected:
    void Start() override;
    void UpdateView() override;

private:
    const CityLogo* _cityLogo = nullptr;
    int64_t _time = 0;
    std::function<void()> _select;
};
