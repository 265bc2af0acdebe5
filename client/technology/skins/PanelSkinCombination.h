#pragma once

#include "client/technology/skins/PanelSkinCombinationListItem.h"
#include "toolkit/widgets/Text.h"

// The sets of skins. One whose skins the player has for good can be opened, and then has an effect of its own.
class PanelSkinCombination : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GSkinCombinationName, GCombinationConditionDesc, GCombinationEffectDesc;
    void OnGetClick(ui::Event& event);

    static bool IsHaveAllPermanentSkinAtlas(const SkinSet& set);

protected:
    void Start() override;
    void OnEnable() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnChanged() { UpdateAfterProtocol(); }
    void OnGetSkinCombination(int32_t id);
    void Select(const SkinSet& set);

    std::vector<Ref<PanelSkinCombinationListItem>> _csItemList;
    const SkinSet* _selected = nullptr;
};
