#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

// A technology in its place in a tree, of the lobby or of a battlefield. A tap selects it.
class TechItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;

    using Clicked = std::function<void(int32_t tech)>;
    void OnSelected(int32_t tech) { SetPage("Contro_IsSelected", _tech == tech); }

protected:
    void Start() override;
    void SetData(int32_t tech, Clicked clicked);

private:
    int32_t _tech = 0;
    Clicked _clicked;
};
