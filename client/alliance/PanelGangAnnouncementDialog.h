#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/TextInput.h"

#include <functional>

// What the player's alliance tells everybody.
class PanelGangAnnouncementDialog : public SkeinPanel {
public:
    Ref<ui::TextInput> InputText;
    Ref<ui::RichText> InputCountText;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // The call comes once the lobby has taken the text.
    using Confirmed = std::function<void(const std::string& announcement)>;
    void SetData(const std::string& curAnnouncement, Confirmed confirmCallback);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnChangeText();

    std::string _curAnnouncement;
    Confirmed _ConfirmCallback;
};
