#pragma once

#include "client/technology/skins/PanelSelectSkinFromPackageItem.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

#include <functional>

// What the bag has that unlocks a skin. The player uses one of them.
class PanelSelectSkinFromPackage : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GGoodsName, GCurValueText, GNeedValueText, GDesc;
    Ref<ui::Loader> GItemLoader;
    Ref<ui::TextInput> GUseNumInput;
    void OnSubClick(ui::Event&) { SetOperateNum(OperateNum() - 1); }
    void OnAddClick(ui::Event&) { SetOperateNum(OperateNum() + 1); }
    void OnMaxClick(ui::Event&) { SetOperateNum(NumOfSelected()); }
    void OnUseClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // The callback comes once the skin is unlocked. Then it is shown.
    void SetData(int32_t requestSkinId, std::function<void()> callback);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnLobbyBagListRep(const LobbyBagListRep::Data& reply);
    void OnLobbyExchangeGoodsRep(const LobbyExchangeGoodsRep::Data& reply);
    void Select(int32_t goodsId);
    void ShowSelected();

    int32_t OperateNum() const;
    void SetOperateNum(int32_t num);
    int32_t NumOfSelected() const;

    int32_t _requestSkinId = 0;
    std::function<void()> _callback;
    Map<int32_t, int32_t> _bagData; // numbers of those that are for this skin, by goods
    std::vector<Ref<PanelSelectSkinFromPackageItem>> _csItemList;
    int32_t _selectedGoods = 0;
};
