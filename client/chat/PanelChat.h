#pragma once

#include "client/chat/ChatManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/TextInput.h"

class PanelChatOptionMenu;

// The chat's window, in both scenes: the player's channels, and what was said in one of them.
// ChatManager::OpenChat opens it.
class PanelChat : public SkeinPanel {
public:
    Ref<ui::Container> TabCom, OptionMenu;
    Ref<ui::List> TabList, MessageList, EmojiList;
    Ref<ui::TextInput> Input;
    Ref<ui::Loader> GEmojiBg;
    Ref<ui::Text> GroupName, GroupNum;

    void OnSendBtnClick(ui::Event& event);
    void OnSharePositionClick(ui::Event& event);
    void OnCreateGroupClick(ui::Event& event);
    void OnOptionClick(ui::Event& event);
    void OnShowLastMessageClick(ui::Event& event);
    void OnDeleteGroupClick(ui::Event& event);
    void OnEmotionClick(ui::Event&) { SetPage("Emotion_IsShow", "on"); }
    void OnCloseClick(ui::Event&) { CloseChat(); }

    static Ref<PanelChat> Instance();

    // `message` stands in the input. When the player sends it as it is, `sendMessage` goes in its place, if there is
    // one.
    void SetData(std::function<void()> onCloseClick, const std::string& message, const std::string& sendMessage);

    int64_t CurChatChannelId() const { return _curChatChannelId; }
    void CloseChat();
    // Asks first. It is the channel that is asked about which the player leaves.
    static void AskToQuit(int64_t channelId, const char* title = "MESSAGE_BOX_TITLE");

    // Shows what the chat keeps of a channel. The newest message comes into sight, unless the player reads what was
    // said earlier.
    static void UpdateMessageList(const Ref<ui::List>& list, int64_t channelId);

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;
    void ShowConnection();

private:
    void DoEmojiBgClick(ui::Event&) { SetPage("Emotion_IsShow", "off"); }
    void OnInputChange(ui::Event& event);
    void Write(const std::string& text, const std::string& hidden = {});

    void UpdateTab();
    void OnTabChanged(ui::Event& event);
    void ShowChannel(int64_t channelId);
    void UpdateOptionsView();
    void UpdateRed();
    void OnHasNewChanged(int64_t, bool) { UpdateRed(); }
    void OnReceiveMsg(int64_t channelId, const ChatManager::Messages& messages);
    void OnChatManagerChangedChannel(int64_t channelId);

    std::vector<ChatChannels::Channel> _channels; // as the tabs show them
    int64_t _curChatChannelId = -1;
    std::string _sendMessage; // goes out in place of what stands in the input
    std::function<void()> _onCloseClick;
    Ref<PanelChatOptionMenu> _panelChatOptionMenu;
};
