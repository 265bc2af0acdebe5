#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

class TechTrees;
namespace qv {
struct TechTreesInfo;
}

// A technology in its place.
class PanelTreeLayerItem : public SkeinPanel {
public:
    Ref<ui::Text> GLevelText;
    Ref<ui::Loader> GIconLoader;

    using Clicked = std::function<void(int32_t tech)>;
    void SetData(const TechTreesInfo& techInfo, const TechTrees& trees, Clicked clicked);
    void OnSelected(int32_t tech);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event& event);

    const TechTrees* _data = nullptr;
    const TechTreesInfo* _techInfo = nullptr;
    Clicked _onClickCallback;
};
