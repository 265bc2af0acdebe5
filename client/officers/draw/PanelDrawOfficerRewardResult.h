#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <functional>

// What a draw has brought: first the card of each officer, then everything, one after the other. A tap shows the
// rest at once.
class PanelDrawOfficerRewardResult : public SkeinPanel {
public:
    enum eActivateType : int32_t { DrawOfficer = 1, Spin };
    using Rewards = std::vector<Shared<DrawRewardBean>>;

    Ref<ui::List> RewardList;
    Ref<ui::Button> DrawBtn1, DrawBtn5;
    void OnConfirmClick(ui::Event&) { Close(); }
    void OnReDrawOneClick(ui::Event&) { DrawAgain(1); }
    void OnReDrawFiveClick(ui::Event&) { DrawAgain(5); }
    void OnShowAllClick(ui::Event& event);

    // What the draw cost, how much of it is left, and what draws again. Without goods nothing offers to.
    void SetData(Rewards data, int32_t activateType, int32_t drawGoodsId, int32_t drawGoodsNum,
                 std::function<void(int32_t)> drawCallback, int32_t drawType);

protected:
    void UpdateView() override;

private:
    void ShowDrawAgain();
    void DrawAgain(int32_t count);
    Routine Present();
    void AddRewardItem(const Shared<DrawRewardBean>& reward);

    Rewards _data;
    int32_t _activateType = DrawOfficer, _drawGoodsId = 0, _drawGoodsNum = 0, _drawType = 1;
    std::function<void(int32_t)> _drawCallback;
    float _waitTime = 0.3f; // between two rewards
    Routine _presentation;
};
