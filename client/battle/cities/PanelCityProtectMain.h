/*
 * Declares the city's form of the shield window, with its own question before a purchase.
 */
#pragma once

#include "client/battle/cities/ProtectionPanel.h"
#include "toolkit/widgets/Loader.h"

// The shield of a city.
class PanelCityProtectMain : public ProtectionPanel {
public:
    Ref<ui::Text> GCityNameText;
    Ref<ui::Loader> GIconLoader;

    using ProtectionPanel::SetData;

protected:
    void UpdateView() override;
    const char* GetQuestion() const override { return "City_Protect_Tip"; }
    // Closes the window and runs the opener's action.
    void OnUsed() override { Finish(); }
};
