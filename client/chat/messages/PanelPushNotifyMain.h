#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// A push message that slides in at the top. A tap leads to what it tells of.
class PanelPushNotifyMain : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> Title, GTimeText;
    Ref<ui::RichText> Content;
    void OnCloseClick(ui::Event& event);
    void OnJumpClick(ui::Event& event);

    void SetData(const Shared<LobbyPushInfo>& message);
    float GetInAniTimeLength() const;
    // Slides out and is gone.
    void Close();

protected:
    void UpdateView() override;

private:
    Shared<LobbyPushInfo> _pushInfo;
    bool _isClose = false;
};
