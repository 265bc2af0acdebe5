#pragma once

#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "toolkit/widgets/List.h"

// What the player has just received, one after the other. Opened by UIManager::ShowGoodsResultShowDialog.
class PanelGoodsResultShowDialog : public SkeinPanel {
public:
    Ref<ui::List> RewardList;
    // While they still appear it only shows them all at once.
    void OnRewardClick(ui::Event& event);
    void OnShowAll(ui::Event& event);

    // Without any entry the window closes at once.
    void SetData(std::vector<ShowInfo> showInfoList, std::function<void()> confirm = {});
    void SetData(const LobbyExchangeGoodsRep::Data& reply, std::function<void()> confirm = {});

protected:
    void OnDestroy() override;

private:
    void Finish();
    void ShowRest();
    void ShowNext();
    Routine ShowOneByOne();

    std::vector<ShowInfo> _showInfoList;
    std::function<void()> _ConfirmCallback;
    size_t _shown = 0;
    Routine _showAnimationRewardCoroutine;
};
