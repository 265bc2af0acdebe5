#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/Loader.h"

#include <optional>

// A place in a gift bag, with what the player has chosen for it.
class PanelCustomGiftPopSlotItem : public SkeinPanel {
public:
    Ref<ui::Loader> GItemLoader;
    void OnDelClick(ui::Event& event);

    // The next choice goes to the first free place.
    void SetData(std::optional<CustomGoodsBean> goods, bool isNext, std::function<void(int32_t pos)> deleted);

protected:
    void UpdateView() override;

private:
    std::optional<CustomGoodsBean> _customGoodsBean;
    bool _isNext = false;
    std::function<void(int32_t)> _delCallback;
};
