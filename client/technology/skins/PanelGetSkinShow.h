/*
 * Declares the popup for one skin, which is told by id alone what to show.
 */
#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// A skin that the player has just gained.
class PanelGetSkinShow : public SkeinPanel, public OpensWith<int32_t> {
public:
    Ref<ui::Loader> SkinIconLoader;
    Ref<ui::Text> SkinName;
    Ref<ui::RichText> SkinDescription;
    void OnCloseClick(ui::Event&) { Close(); }

    // Overrides a virtual method, so a caller that knows only the base can pass the id too.
    void SetData(int32_t skinId) override;

protected:
    void UpdateView() override;

private:
    int32_t _skinId = 0;
};
