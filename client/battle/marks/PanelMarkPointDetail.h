#pragma once

#include "client/chat/ChatManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/TextInput.h"

// Marks the place in the middle of the screen, or changes a mark.
class PanelMarkPointDetail : public SkeinPanel {
public:
    Ref<ui::Text> CurPosText;
    Ref<ui::TextInput> NameInput, DescInput;
    Ref<ui::Button> AddPosTagBtn, ChangePosTagBtn;
    void OnCloseClick(ui::Event&) { Close(); }
    void OnAddPointBtnClick(ui::Event& event);
    void OnModifyBtnClick(ui::Event& event);
    void OnDeleteBtnClick(ui::Event& event);
    void OnSharePointBtnClick(ui::Event& event);
    void OnShareMaskClick(ui::Event&) { SetPage("ShareList_IsShow", "off"); }
    void OnShareToBattleBtnClick(ui::Event&) { ShareTo(CHAT_CHANNEL_BATTLE); }
    void OnShareToGangBtnClick(ui::Event&) { ShareTo(CHAT_CHANNEL_GANG2); }

    // Without a mark it makes a new one.
    void SetData(bool isGang, const Shared<PointMark>& mark = {});
    // As players read it.
    static std::string TextOf(const Vector2D& place);

protected:
    void Start() override;
    void UpdateView() override;

private:
    // The window closes when the server has agreed.
    template <class Request, class Reply>
    void Send(typename Request::Data change);
    void OnNameChange(ui::Event& event);
    int32_t Label() const;
    void ShareTo(ChatChannel kind);

    bool _isGang = false;
    Shared<PointMark> _mark;
    Vector2D _place;
};
