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
    Ref<ui::Text> DutyText;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    // Who leads the alliance may write; for others the lobby decides. The call comes once it has taken the text.
    using Confirmed = std::function<void(const std::string& announcement)>;
    void SetData(const std::string& curAnnouncement, bool isLeader, Confirmed confirmCallback);

protected:
    void Start() override;
    void UpdateView() override;
    void OnDestroy() override;

private:
    void OnChangeText();
    void Finish();

    // What was being written when a battle began or the connection was lost, by whom, and the announcement at that time.
    struct Draft {
        int64_t author;
        std::string before, text;
    };
    static inline Draft _draft;

    std::string _curAnnouncement;
    bool _isLeader = false;
    Confirmed _ConfirmCallback;
};
