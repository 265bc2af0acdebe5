#pragma once

// A window of a feature that lower rooms open by its name: it says what it wants to know.
//
//     class PanelShopMain : public PanelTabs, public OpensWith<int32_t> {
//         void SetData(int32_t tab) override;
//
//     UIManager::Instance()->OpenPanel("PanelShopMain", tab);
template <class... Data>
class OpensWith {
public:
    virtual ~OpensWith() = default;
    virtual void SetData(Data... data) = 0;
};
