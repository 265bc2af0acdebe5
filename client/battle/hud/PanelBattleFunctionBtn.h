/*
 * Declares the fold-out panel, which holds no battle state of its own and reaches its opener only
 * through three callbacks.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"

#include <functional>

// What the player needs less often: it folds out beside the commands.
class PanelBattleFunctionBtn : public SkeinPanel {
public:
    Ref<ui::Button> GTechTreeBtn;
    void OnSettingClick(ui::Event& event);
    void OnTechTreeMainClick(ui::Event& event);
    void OnTacticMainClick(ui::Event& event);
    void OnBagClick(ui::Event& event);
    void OnSavePointClick(ui::Event&) { _savePointCallback(); }
    void OnFriendClick(ui::Event&) { _friendCallback(); }

    void SetData(std::function<void()> close, std::function<void()> showPlaces, std::function<void()> showFriends);

protected:
    void Start() override;

private:
    void OnTechTreeFreeTimeChanged();

    // Called without a check, so each needs a target before its button can be clicked.
    std::function<void()> _closeCallback, _savePointCallback, _friendCallback;
};
