#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

class BattleTechs;
namespace qv {
struct BattleTechTreesInfo;
}

// A technology of the battlefield.
class PanelBattleTreeLayerItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;

    using Clicked = std::function<void(int32_t tech)>;
    void SetData(const BattleTechTreesInfo& techData, const BattleTechs& techs, Clicked clicked);
    void OnSelected(int32_t tech);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event& event);

    const BattleTechTreesInfo* _techData = nullptr;
    const BattleTechs* _data = nullptr;
    Clicked _clickCallback;
};
