/*
 * Lets the player look at the chat frames and choose one of those owned. The panel stays hidden
 * until the reply to SendProtocol arrives; OnLobbyChatFrameListRes then prepares the owned frames
 * and UpdateView builds a row for each frame of the table. A selected row runs OnSelectedCallback,
 * which sets the button's state, the preview and the frame to be saved. OnSaveClick sends that
 * frame and redraws once the reply is there.
 */
#include "client/chat/frames/PanelChangeChatFrame.h"

#include "client/chat/ChatItem.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/common.h"
#include "toolkit/design/Format.h"
#include "toolkit/widgets/Button.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelChangeChatFrame,
      nodes(GChatFrameLoader, GCurUsedFrameName, GRoleName, GHeadIconLoader, GShowChatCom, GGangFlagLoader,
            GGangNameText, GMedalList, GShowContentText, GCurUsedFrameDesc, GItemList),
      clicks(OnSaveClick), controllers(BTN_State));

static constexpr int32_t DefaultFrame = 1; // of the table; its goods have the number 0

void PanelChangeChatFrame::SetData()
{
    SetProtocol();
    SkeinPanel::SetData();
}

void PanelChangeChatFrame::Start()
{
    Panel->SetVisible(false);
    SetStart();
}

void PanelChangeChatFrame::SendProtocol()
{
    AskToShow<LobbyChatFrameListReq, LobbyChatFrameListRes>(this, {}, &PanelChangeChatFrame::OnLobbyChatFrameListRes);
}

static const Chatbox* FrameOf(const ChatFrameBean& bean)
{
    // Beans carry goods numbers and the table has its own ids, so 0 is mapped to row 1 by hand.
    // The result is null for goods that have no frame.
    return bean.chatFrameId == 0 ? Config<TChatbox>().Get(DefaultFrame)
                                 : UIManager::GetChatboxConfigByGoodsId(bean.chatFrameId);
}

void PanelChangeChatFrame::OnLobbyChatFrameListRes(const LobbyChatFrameListRes::Data& reply)
{
    _chatFrameData = Share(reply);
    auto& frames = _chatFrameData->chatFrameList;
    // Goods without a frame can't be shown.
    std::erase_if(frames, [](const auto& each) { return !FrameOf(*each); });
    // Orders by priority, then by id: (2, 5), (1, 9), (1, 4) become (1, 4), (1, 9), (2, 5). The
    // frames are dereferenced here, so those without one must be gone already.
    std::ranges::stable_sort(frames, {}, [](const auto& each) {
        const Chatbox* frame = FrameOf(*each);
        return std::pair(frame->priority, frame->id);
    });
    // The default frame is added after the sorting, to stand first. Its time of -1 marks it as
    // owned, since only 0 means not owned.
    frames.insert(frames.begin(), Share(ChatFrameBean{.chatFrameId = 0, .time = -1}));
    _curSelectedGoodsFrameId = Session::RoleData->chatMsgBgId = reply.curChatFrameId;
    UpdateAfterProtocol();
}

// Takes the table's id, not the goods number. For a frame the player lacks it returns number -1,
// which can't be mistaken for the default's 0, and time 0.
ChatFrameBean PanelChangeChatFrame::GetChatFrameBean(int32_t chatboxId) const
{
    for (const auto& bean : _chatFrameData->chatFrameList)
        if (const Chatbox* frame = FrameOf(*bean); frame && frame->id == chatboxId) return *bean;
    return {.chatFrameId = -1, .time = 0};
}

void PanelChangeChatFrame::UpdateView()
{
    Panel->SetVisible(true);
    ShowPlayer();
    const int32_t used = _chatFrameData->curChatFrameId;
    // The first row is selected if no row carries the frame in use.
    int32_t selected = 0;
    SkeinTools::SetGListData<PanelChatFrameItem>(
        GItemList, Config<TChatbox>()._data, [&](PanelChatFrameItem& item, const Chatbox& frame, int32_t index) {
            const ChatFrameBean bean = GetChatFrameBean(frame.id);
            item.onSelected = [this](int32_t chosen) { OnSelectedCallback(chosen); };
            item.SetData(index, bean, frame, used);
            if (bean.chatFrameId == used) selected = index;
        });
    // Selects by code once the rows exist, so that the button and the preview match the frame in
    // use.
    OnSelectedCallback(selected);
}

void PanelChangeChatFrame::ShowPlayer()
{
    const auto& role = *Session::RoleData;
    SkeinTools::LoadCharacterIcon(GHeadIconLoader, role._headId, role.headFrame);
    GRoleName->SetText(role._roleName);
    const GangFlagBean& flag = role.honorInfo.gangFlagBean;
    GShowChatCom->GetController("League_IsShow")->SetSelectedIndex(!flag._gangIcon.empty());
    GGangNameText->SetText(fmt::format("<{}>", role._gangName));
    SkeinManager::CreateGLoaderObject<PanelGangFlag>(GGangFlagLoader)->SetData(flag);
    ChatItem::UpdateChatMedalView(GMedalList, role.activeMedals);
}

void PanelChangeChatFrame::ShowFrame(const Chatbox& frame)
{
    ShowIcon(GChatFrameLoader, frame.bgImg());
    GCurUsedFrameName->SetText(frame.name());
    GCurUsedFrameDesc->SetText(frame.desc());
    GShowContentText->SetText(PanelChatFrameItem::SampleOf(frame));
}

void PanelChangeChatFrame::OnSelectedCallback(int32_t index)
{
    const auto node = GItemList->GetChild(index);
    const auto item = node ? node->Owner().Get<PanelChatFrameItem>() : Ref<PanelChatFrameItem>();
    // Without a row at this index, the selection, button and preview stay as they were.
    if (!item) return;
    GItemList->SetSelectedIndex(index);
    const ChatFrameBean& bean = item->ChatFrameBeanData();
    const bool isUsed = bean.chatFrameId == _chatFrameData->curChatFrameId;
    // Ownership is tested first. With frame 0 in use, the default's bean {0, -1} gives "used", a
    // missing frame's {-1, 0} gives "notOwned", and any other owned one gives "owned".
    SetPage("BTN_State", bean.time == 0 ? "notOwned" : isUsed ? "used" : "owned");
    // Looking at a frame that isn't owned, or is already in use, doesn't change what OnSaveClick
    // would send.
    if (bean.time != 0 && !isUsed) _curSelectedGoodsFrameId = bean.chatFrameId;
    ShowFrame(item->ChatboxConfig());
}

void PanelChangeChatFrame::OnSaveClick(ui::Event&)
{
    // The number is copied, so selecting another row before the reply comes doesn't change what is
    // recorded as saved.
    const int32_t frame = _curSelectedGoodsFrameId;
    Ask<LobbySaveChatFrameReq, LobbyRequestRes>(this, {.chatFrameId = frame}, [this, frame](const auto&) {
        // The session and the list's own data must agree, as UpdateView marks the used row from
        // the latter.
        Session::RoleData->chatMsgBgId = _chatFrameData->curChatFrameId = frame;
        UpdateView();
    });
}
