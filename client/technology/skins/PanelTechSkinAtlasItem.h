#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

namespace qv {
struct TechSkinInfo;
}

// A skin of the collection.
class PanelTechSkinAtlasItem : public SkeinPanel {
public:
    Ref<ui::Loader> GSkinIcon;
    Ref<ui::Text> GLeftTimeLabel;

    using Clicked = std::function<void(const TechSkinInfo& skin)>;
    // `canUnlock`: the bag has what it takes. `over` comes when the player's time with it ends.
    void SetData(const TechSkinInfo& skin, bool canUnlock, Clicked clicked, std::function<void()> over);
    void SetSelectedState(bool isSelected);
    const TechSkinInfo& Skin() const { return *_skin; }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event&) { _clickCallback(*_skin); }

    const TechSkinInfo* _skin = nullptr;
    bool _canUnlock = false;
    Clicked _clickCallback;
    std::function<void()> _over;
};
