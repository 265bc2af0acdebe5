#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <optional>

namespace qv {
struct OfficerInfoNew;
}

// What an officer costs now.
struct OfficerOffer {
    enum Kind { Money, Gems, Gold, Owned } kind = Owned;
    Shared<GemItemBean> item{};    // of the store
    Shared<GemItemBean> regular{}; // while that one is cheaper
    std::optional<int64_t> end{};  // of the lower price, or of the sale
};

// An officer in the shop.
class PanelOfficersShopItem : public SkeinPanel {
public:
    Ref<ui::Loader> GQualityBgLoader, GIconLoader, GFrameLoader, GLetterIconLoader;
    Ref<ui::Text> GNameText, GTimeText, GPriceText, GDiscountText, GOtherBuyConsumeText;
    void OnShowDetailClick(ui::Event&) { _actions.showDetail(*_officerInfo, _offer); }
    void OnBuyClick(ui::Event& event);

    struct Actions {
        std::function<void(const OfficerInfoNew&, const OfficerOffer&)> showDetail, buy;
        std::function<void()> over; // the price has changed, or the sale has ended
    };
    void SetData(const OfficerInfoNew& officer, OfficerOffer price, Actions actions);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowPrice();
    void BeginCountDown();

    const OfficerInfoNew* _officerInfo = nullptr;
    OfficerOffer _offer;
    Actions _actions;
    std::string _orginalNameText;
};
