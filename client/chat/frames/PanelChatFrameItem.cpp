/*
 * Shows one chat frame as a list row: its picture, a sample text in the frame's colour and the
 * time left. SetData stores what the list gives and hands over to SkeinPanel; UpdateView sets the
 * pages and the countdown from it, and RunOut handles the end of that time while the row is shown.
 */
#include "client/chat/frames/PanelChatFrameItem.h"

#include "client/core/time/UtilityTools.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/ShowIcon.h"
#include "toolkit/widgets/Button.h"

PANEL(PanelChatFrameItem, nodes(GChatFrameLoader, GTimeText, GShowContentText),
      controllers(chatFrame_state, usedSign_show));

void PanelChatFrameItem::SetData(int32_t index, const ChatFrameBean& chatFrameBean, const Chatbox& chatBoxConfig,
                                 int32_t curUsedChatFrameId)
{
    _index = index;
    _chatFrameBean = chatFrameBean;
    // The row keeps a pointer to the config entry, not a copy, so the entry must outlive the row.
    _chatBoxConfig = &chatBoxConfig;
    _curUsedChatFrameId = curUsedChatFrameId;
    SkeinPanel::SetData();
}

ui::Marked PanelChatFrameItem::SampleOf(const Chatbox& frame)
{
    return ui::RichText::Format("[color=#{0}]{1}[/color]", {frame.textColor(), frame.text()});
}

void PanelChatFrameItem::Start()
{
    Panel->onClick.Add(this, &PanelChatFrameItem::OnSelectedClick);
    SetStart();
}

void PanelChatFrameItem::UpdateView()
{
    const int64_t end = _chatFrameBean.time;
    ShowIcon(GChatFrameLoader, _chatBoxConfig->bgImg());
    GShowContentText->SetText(SampleOf(*_chatBoxConfig));
    SetPage("chatFrame_state", end < 0 ? "forever" : end == 0 ? "none" : "forATime");
    SetPage("usedSign_show", _chatFrameBean.chatFrameId == _curUsedChatFrameId);
    if (end > 0)
        Countdown::Show(
            GTimeText, end, [this] { RunOut(); }, [](int64_t left) { return UtilityTools::SetTimeText(left); });
    else
        Countdown::Stop(GTimeText);
}

void PanelChatFrameItem::RunOut()
{
    // With 0 stored, a later UpdateView shows the frame as not owned instead of starting the
    // countdown again.
    _chatFrameBean.time = 0;
    SetPage("chatFrame_state", "none");
    onSelected(_index);
}
