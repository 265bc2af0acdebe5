/*
 * Declares a list row for one deal, which shares ownership of its bean and so can be drawn again
 * after the page has dropped its list.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// A deal in the list.
class PanelCrazyGoodItem : public SkeinPanel {
public:
    Ref<ui::RichText> GNormalNumText, GTitleDescText;
    Ref<ui::Text> GPriceText;
    Ref<ui::Loader> GIconLoader;

    void SetData(const Shared<GemItemBean>& itemBean);

protected:
    void UpdateView() override;

private:
    Shared<GemItemBean> _itemBean;
};
