/*
 * Shows one alliance mark with its place, author and description, and lets the player delete it,
 * share it or close the view. SetData takes a copy of the mark, so a later revision in PointMarks
 * doesn't alter an open view. Delete and share each ask for confirmation first. Leaving the view
 * means putting BattleScreen back to Plain, which closing and sharing do here, and deleting does
 * through PointMarks.
 */
#include "client/battle/marks/PanelViewGangMarking.h"

#include "client/battle/marks/PointMarks.h"
#include "client/chat/ChatManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelViewGangMarking, nodes(Pos, Name, Des), clicks(OnDeleteClick, OnShareClick, OnCloseClick),
      controllers(state));

void PanelViewGangMarking::SetData(const PointMark& mark)
{
    _pointMark = mark;
    SkeinPanel::SetData();
}

void PanelViewGangMarking::UpdateView()
{
    const auto [x, y] = UIManager::LogicPosToUIPos(_pointMark.pos);
    Pos->Fill({x, y});
    Name->SetText(_pointMark.roleName());
    Des->SetText(_pointMark.description());
    const bool isOwn = _pointMark.roleId == PlayerManager::MainPlayer()._id;
    // The author may delete his own mark even without the right to edit those of others.
    SetPage("state", isOwn || PointMarks::Instance()->MayEdit());
}

void PanelViewGangMarking::OnDeleteClick(ui::Event&)
{
    Confirm(this, "GANG_MARKING_DELETE_TITLE", Localization::Get("GANG_MARKING_DELETE_TIP"),
            [this, id = _pointMark.id] {
                // The handler is empty because PointMarks listens for the same reply: it removes
                // the mark and sets the screen to Plain. On a refusal it does neither, so the view
                // stays.
                Ask<PointMarkDeleteReq, PointMarkDeleteRes>(this, {.id = id, .isGangMark = true}, [](const auto&) {});
            });
}

void PanelViewGangMarking::OnShareClick(ui::Event&)
{
    // The mark is captured by value, so the answer to the question needs nothing from this panel.
    Confirm(this, "GANG_MARKING_SHARE_TITLE", Localization::Rich("GANG_MARKING_SHARE_TIP"), [mark = _pointMark] {
        ChatChannels& channels = ChatManager::Channels();
        const int64_t channel = channels.GetChannelId(CHAT_CHANNEL_GANG2, true);
        // The shared channel becomes the current one, so that the chat is on it when the view
        // gives way.
        channels.SetCurChannelID(channel);
        const auto [x, y] = UIManager::LogicPosToUIPos(mark.pos);
        ChatManager::Instance()->ShareGangMarking(channel, x, y, mark.label);
        // The chat, which shows it, is on the panel below.
        BattleScreen::Current()->SetState(BattleScreen::State::Plain);
    });
}

void PanelViewGangMarking::OnCloseClick(ui::Event&)
{
    BattleScreen::Current()->SetState(BattleScreen::State::Plain);
}
