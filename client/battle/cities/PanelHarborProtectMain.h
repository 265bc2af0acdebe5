/*
 * Declares the harbour's form of the shield window, which stays open after an item in stock is
 * used; a purchase with gems closes it.
 */
#pragma once

#include "client/battle/cities/ProtectionPanel.h"

// The shield of a harbour.
class PanelHarborProtectMain : public ProtectionPanel {
public:
    Ref<ui::Text> GHarborNameText;

    void SetData(const MapObjId& id, const std::string& buildingName, std::function<void()> action);

protected:
    void UpdateView() override;
    const char* GetQuestion() const override { return "Harbour_Protect_Tip"; }
    // Shows the new shield.
    void OnUsed() override { SetProtocol(); }

private:
    std::string _buildingName;
};
