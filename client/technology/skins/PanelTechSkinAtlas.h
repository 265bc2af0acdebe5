/*
 * Declares the page of all skins, with one list for each way of grouping them and a detail part
 * for the selected skin. Bag, collection and selection are kept apart, so each can change without
 * the others being lost.
 */
#pragma once

#include "client/technology/skins/PanelTechSkinAtlasTitleItem.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/lobby/shop.h"
#include "toolkit/widgets/RichText.h"

// All skins there are, by what the player has of them or by what the units are made of, and one of them in detail.
class PanelTechSkinAtlas : public SkeinPanel {
public:
    Ref<ui::List> GDefaultItemList, GDefenceItemList;
    Ref<ui::Text> GSkinName, GLeftTime;
    Ref<ui::RichText> GDescText;
    Ref<ui::Loader> GSkinIcon;
    void OnUnlockedClick(ui::Event& event);
    void OnOpenShopClick(ui::Event& event);

protected:
    void Start() override;
    void OnEnable() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Skins = std::vector<const TechSkinInfo*>;

    void OnLobbyBagListRep(const Shared<LobbyBagListRep::Data>& reply);
    // A purchase may change both the bag and the skins, so both are asked for again.
    void OnLobbyPurchaseItemRep(const LobbyPurchaseItemRep::Data&) { SendProtocol(); }
    void OnListStateChanged(ui::Event&) { TryUpdateView(); }
    void OnSkinAtlasChange() { UpdateAfterProtocol(); }

    bool IsHaveGoodsById(int32_t skinId) const;
    std::map<int32_t, Skins> GetLockStateSort() const;
    static std::map<int32_t, Skins> GetDefenceTypeSort();
    void Select(const TechSkinInfo& skin);
    void MarkSelected();
    void OnRefreshDetailPart();

    // Shares the reply instead of copying it, and is null until the first one comes.
    Shared<LobbyBagListRep::Data> _bagData;
    std::vector<Ref<PanelTechSkinAtlasTitleItem>> _panelTechSkinAtlasTitleItemList;
    // Points into the config table and is null until a redraw finds a skin.
    const TechSkinInfo* _selected = nullptr;
};
