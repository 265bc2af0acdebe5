#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"

#include <map>

// The shop, in the lobby and in battles: a page for each kind of goods.
//     UIManager::Instance()->ShowPayStore(PanelShopMain::e_officers);
class PanelShopMain : public PanelTabs, public OpensWith<int32_t> {
public:
    Ref<ui::Container> TitleResourceCom;
    // The windows below may show what the player has spent or bought.
    void OnCloseClick(ui::Event&);

    enum EShopTabType : int32_t {
        e_diamondShop,
        e_valuePack,
        e_limitedStates,
        e_specialOffers,
        e_customGift,
        e_drawOfficerStore,
        e_officers,
        e_premiumStore,
        e_skinStore,
        e_battlePassGoodsStore,
        e_activityGoodsStore,
    };
    void SetData(int32_t showTab) override;

    // Hides the tabs that have nothing to sell now. A page calls it when it has learnt more.
    void RefreshTabState();

protected:
    void Start() override;
    void UpdateView() override;
    void OnTabChanged() override;

private:
    bool IsOpen(int32_t tab) const;
    Ref<ui::Node> GetButton(int32_t tab) const;

    int32_t _showTab = e_diamondShop;
    std::map<int32_t, Ref<SkeinPanel>> _shopPages;
};
