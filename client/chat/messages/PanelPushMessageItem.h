/*
 * Declares a list line that shows one push message and leaves the handling of answers to its list.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

class PanelPushMessageListMain;

// News, or a question that the player answers here.
class PanelPushMessageItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GTitleText, GTimeText;
    Ref<ui::RichText> GContentText;
    void OnLookBtnClick(ui::Event& event);
    void OnAcceptBtnClick(ui::Event&) { Answer(true); }
    void OnRefuseBtnClick(ui::Event&) { Answer(false); }

    // UpdateView reads both values without a check, so neither may be null when the line is drawn.
    void SetData(const Shared<LobbyPushInfo>& message, Ref<PanelPushMessageListMain> list);

protected:
    void UpdateView() override;

private:
    void Answer(bool accepts);

    Shared<LobbyPushInfo> _data;
    // Receives the answer and knows which ids are answered.
    Ref<PanelPushMessageListMain> _csMain;
};
