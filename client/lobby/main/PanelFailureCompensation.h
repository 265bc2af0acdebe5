/*
 * A popup that claims the compensation for one failed registration and tells its opener when that
 * is done.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/freefight.h"
#include "toolkit/widgets/List.h"

// What a role gets for a registration that has failed.
class PanelFailureCompensation : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnGetRewardClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // claimed must be callable: it is invoked without a check, and an empty std::function throws.
    void SetData(int32_t registerId, std::function<void()> claimed);

protected:
    void UpdateView() override;

private:
    void OnLobbyFreeFightFailRewardRes(const LobbyFreeFightFailRewardRes::Data& reply);

    int32_t _registerId = 0;
    std::function<void()> _failureCompensationCallback;
};
