#pragma once

#include "client/ui/boxes/PanelTip.h"
#include "config/tables/goods.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// What an item is and what it is good for.
class PanelGoodsTip : public PanelTip {
public:
    Ref<ui::Text> Name;
    Ref<ui::Text> TypeName;
    Ref<ui::Text> Des;
    Ref<ui::Loader> Icon;

    void SetData(const Goods& goods, Ref<ui::Container> target);

protected:
    void UpdateView() override;

private:
    Goods _goods;
    Ref<ui::Container> _target;
};
