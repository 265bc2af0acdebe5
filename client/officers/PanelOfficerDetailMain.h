#pragma once

#include "client/officers/OwnedOfficers.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/officer.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <functional>

namespace qv {
struct OfficerStarLv;
}

// One officer in full: who he is, what he does, and how to have him.
class PanelOfficerDetailMain : public SkeinPanel {
public:
    Ref<ui::List> GTagList, GEffectList;
    Ref<ui::Loader> GIconLoader, GFrameLoader, GLetterIconLoader, GFragmentIcon;
    Ref<ui::RichText> GOfficerNameText, GNickNameText;
    Ref<ui::Text> GCurLevelText, GCurFragmentText, GNeedFragmentText;
    Ref<ui::ProgressBar> GLevelProgress;
    Ref<ui::Button> GDiamondBtn, GMoneyBtn, GDollarBtn, GTipsBtn, GUnlockBtn;
    void OnDiamondBuyClick(ui::Event&) { ConfirmPrice(Gems); }
    void OnGoldClick(ui::Event&) { ConfirmPrice(Gold); }
    void OnUSDClick(ui::Event& event);
    void OnFragmentUnlockClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // As most windows show him: `owned` is none when the role doesn't have him.
    static void Open(const OfficerInfoNew& officer, Shared<OfficerInfo> owned = {}, bool isOther = false);
    static void Open(Shared<OfficerInfo> owned);
    // The shop also sells him: `price` is what the store takes for `gem`, and the callback hears that it was bought.
    // The effects are those of the two levels.
    void SetData(const std::string& price, Shared<GemItemBean> gem, const OfficerInfoNew& officer, int32_t curLevel,
                 int32_t nexLevel, bool isOther, Shared<OfficerInfo> info, std::function<void(bool)> callback = {});

protected:
    void UpdateView() override;

private:
    enum BuyType : int32_t { Gold = 1, Gems, Fragments };
    enum Offer : int32_t { Level, Prices, Unlocking, Nothing }; // pages of "tips"

    Offer WhatIsOffered() const;
    void ShowOfficer();
    void ShowTags();
    void ShowOwnLevel();
    void ShowPrices();
    void ShowFragments();
    const OfficerStarLv* UnlockCost() const; // none when it isn't known
    void ConfirmPrice(BuyType type);
    void Buy(BuyType type);
    void OnLobbyBuyOfficerRep(const LobbyBuyOfficerRep::Data& reply);

    std::string _price;
    Shared<GemItemBean> _gemBean;
    const OfficerInfoNew* _officerInfo = nullptr;
    int32_t _curLevel = 1, _nextLevel = 1;
    bool _isOther = false;
    Shared<OfficerInfo> _info;
    std::function<void(bool)> _callback;
};
