/*
 * Declares the dismantling dialog, which counts in portions throughout and multiplies by the
 * portion sizes only for display. The small handlers here bound the number before SetPortions
 * stores it.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Slider.h"
#include "toolkit/widgets/Text.h"

// Takes an item apart into other goods, some pieces at a time.
class PanelDismantleMain : public SkeinPanel {
public:
    Ref<ui::Text> GOrginalNameText, GResultNameText, GOrgianlNumText, GCurOrgianlNumText, GResultNumText, GRatioText;
    Ref<ui::Loader> GOrginalItemLoader, GResultItemLoader;
    Ref<ui::Slider> GPortionSlider;
    // Stops at the top: with _maxNum at 3, a tap at 3 stays at 3.
    void OnAddClick(ui::Event&) { SetPortions(std::min(_curPortionNum + 1, _maxNum)); }
    // Stops at 1, as taking apart zero portions would be an empty request.
    void OnDelClick(ui::Event&) { SetPortions(std::max(_curPortionNum - 1, 1)); }
    void OnMaxClick(ui::Event&) { SetPortions(_maxNum); }
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    using Dismantled = std::function<void(int32_t goodsId, int32_t goodsNum)>;
    void SetData(int32_t goodsId, int32_t goodsCount, Dismantled dismantled);

protected:
    void Start() override;
    void UpdateView() override;

private:
    // The slider's range begins at 0, but its left end counts as 1. If at least one portion is
    // affordable, Refresh then moves the slider to 1 as well.
    void OnPortionChange(ui::Event&) { SetPortions(std::max(1, ToInt(GPortionSlider->GetValue()))); }
    void SetPortions(int32_t portions);
    void Refresh();
    void OnLobbyDismantleGoodsReq();
    void OnLobbyDismantleGoodsRep(const LobbyDismantleGoodsRep::Data& reply);

    int32_t _goodsId = 0;
    int32_t _goodsCount = 0; // owned
    Dismantled _dismantleSuccessCallback;
    // A portion: how many pieces it takes, and what they give.
    int32_t _orginalItemNum = 0;
    int32_t _resultItemId = 0;
    int32_t _resultItemNum = 0;
    // Owned pieces divided by the pieces of a portion, rounded down; 0 means not enough for one.
    int32_t _maxNum = 0; // portions
    int32_t _curPortionNum = 1;
};
