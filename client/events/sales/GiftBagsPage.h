#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/List.h"

// Base of the pages that sell the gift bags of a tab, a card for each.
class GiftBagsPage : public SkeinPanel, public OpensWith<std::vector<Shared<GemItemBean>>, int32_t> {
public:
    Ref<ui::List> GItemList;

    // The second names a gift bag to show, by its row; 0 for none.
    void SetData(std::vector<Shared<GemItemBean>> gemItemList, int32_t waitJumpGiftId) override;

    // Without those that the lobby doesn't offer any more.
    static void KeepOffered(std::vector<Shared<GemItemBean>>& bags);

protected:
    void Start() override;
    void UpdateView() override;
    virtual void AddCard(const Shared<GemItemBean>& bag) = 0;

private:
    void OnCatalogueChanged();

    std::vector<Shared<GemItemBean>> _gemItemList;
    int32_t _waitJumpGiftId = 0;
};
