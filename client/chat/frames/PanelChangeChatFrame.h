#pragma once

#include "client/chat/frames/PanelChatFrameItem.h"
#include "toolkit/widgets/List.h"

// The player chooses the frame around his chat messages. A page of the window for heads.
class PanelChangeChatFrame : public SkeinPanel {
public:
    Ref<ui::Loader> GChatFrameLoader, GHeadIconLoader, GGangFlagLoader;
    Ref<ui::Text> GCurUsedFrameName, GRoleName, GGangNameText, GCurUsedFrameDesc;
    Ref<ui::Container> GShowChatCom;
    Ref<ui::List> GMedalList, GItemList;
    Ref<ui::RichText> GShowContentText;
    void OnSaveClick(ui::Event& event);

    // At each opening: asks for the frames anew.
    void SetData();

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnLobbyChatFrameListRes(const LobbyChatFrameListRes::Data& reply);
    ChatFrameBean GetChatFrameBean(int32_t chatboxId) const;
    void ShowPlayer();
    void ShowFrame(const Chatbox& frame);
    void OnSelectedCallback(int32_t index);

    Shared<LobbyChatFrameListRes::Data> _chatFrameData;
    int32_t _curSelectedGoodsFrameId = 0; // what the button saves
};
