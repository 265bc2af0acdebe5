#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/settings.h"
#include "protocol/messages/lobby/chat.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// One of the frames around chat messages: not owned, owned for a time, or for good.
class PanelChatFrameItem : public SkeinPanel {
public:
    Ref<ui::Loader> GChatFrameLoader;
    Ref<ui::Text> GTimeText;
    Ref<ui::RichText> GShowContentText;
    void OnSelectedClick(ui::Event&) { onSelected(_index); }

    void SetData(int32_t index, const ChatFrameBean& chatFrameBean, const Chatbox& chatBoxConfig,
                 int32_t curUsedChatFrameId);
    // With the item's place in the list.
    std::function<void(int32_t)> onSelected;
    const ChatFrameBean& ChatFrameBeanData() const { return _chatFrameBean; }
    const Chatbox& ChatboxConfig() const { return *_chatBoxConfig; }

    // A frame's sample in its own colour.
    static ui::Marked SampleOf(const Chatbox& frame);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void RunOut();

    int32_t _index = 0;
    ChatFrameBean _chatFrameBean;
    const Chatbox* _chatBoxConfig = nullptr;
    int32_t _curUsedChatFrameId = 0;
};
