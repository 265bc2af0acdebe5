#pragma once

#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

// A place in a gift bag: what is always in it, or what the player has chosen or still has to choose.
class PanelActivityCustomGiftGoods : public SkeinPanel {
public:
    Ref<ui::Loader> GItemLoader;
    void OnOpenCustomClick(ui::Event& event);

    // Without an id nothing is chosen yet.
    void SetData(const Shared<GemItemBean>& gemItembean, const ShowInfo& goods, bool isCustom,
                 std::function<void()> savecustomCallback);

protected:
    void UpdateView() override;

private:
    Shared<GemItemBean> _gemItembean;
    ShowInfo _goods;
    bool _isCustom = false;
    std::function<void()> _savecustomCallback;
};
