#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct Policy;
}

// Names the policy that the player has just released, for a moment.
class PanelPolicyAnim : public SkeinPanel {
public:
    Ref<ui::Text> GNameText;
    Ref<ui::Loader> GIconLoader;

    void SetData(const Policy& policy);

protected:
    void Start() override;
    void UpdateView() override;

private:
    const Policy* _shown = nullptr;
};
