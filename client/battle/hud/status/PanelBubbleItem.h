#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/login_log.h"
#include "toolkit/widgets/Loader.h"

class PanelBubbleMain;

// An event of the battle. It leaves after a while, blinking at the end, or when the player has gone to see it.
class PanelBubbleItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;

    static constexpr float MoveSeconds = 0.5f;

    void SetData(PanelBubbleMain& row, const Log& log);
    void MoveTo(float x);
    void Leave();

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnJumpClick(ui::Event& event);
    void PlayAlpha();

    Ref<PanelBubbleMain> _row;
    Log _logInfo;
};
