/*
 * Lets the player pick a head and a frame, previews both and saves them together; the chat frame
 * tab is left to a panel of its own. SetData stores the present choice, Start hooks up the tabs
 * and the list and asks the lobby, and OnHeadList keeps the reply on which all checks for locked
 * heads and owned frames rest. UpdateView fills one shared list with heads or frames, depending on
 * the tab. A click changes only _headIcon or _headFrame and the preview; nothing is sent before
 * OnSaveClick.
 */
#include "client/profile/heads/PanelCharacterHeadIconMain.h"

#include "client/chat/frames/PanelChangeChatFrame.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/Countdown.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/goods.h"
#include "config/tables/role.h"
#include "engine/text/ReplaceAll.h"
#include "protocol/messages/lobby/common.h"

#include <algorithm>

PANEL(PanelCharacterHeadIconMain,
      nodes(HeadIconLoader, FrameLoader, GHeadNameText, GHeadDescText, GHeadFrameNameText, GHeadFrameDescText,
            HeadIconList, TabCom, GChatFrameCom),
      clicks(OnSaveClick, OnCloseClick), controllers(Tab_Change, ListTips_IsChange, Head_IsLocked, Frame_state));
PANEL(PanelHeadIconItem, nodes(IconLoader, ConsumeTex, TimeText), controllers(IsLocked, LimitTime, contro_nocunsume));
PANEL(PanelHeadFrameItem, nodes(IconLoader, TimeText), controllers(IsEmpty, is_get, LimitTime));

void PanelCharacterHeadIconMain::SetData(const std::string& headIcon, int32_t achievementPoints, Changed callback)
{
    _headIcon = headIcon;
    // The caller passes the head, but the frame comes from the session.
    _headFrame = Session::RoleData->headFrame;
    _achievementPoints = achievementPoints;
    _callback = std::move(callback);
}

void PanelCharacterHeadIconMain::Start()
{
    TabCom->GetController("tab")->onChange.Add(this, [this](ui::Event&) { TryUpdateView(); });
    HeadIconList->onItemClick.Add(this, [this](ui::Event&) {
        const int index = HeadIconList->GetSelectedIndex();
        // _shownFrames also tells what the list holds: ShowHeads empties it, while GetFrames
        // returns at least the entry without a frame. The index fits either vector because the
        // list is filled in the same order.
        if (_shownFrames.empty())
            _headIcon = _shownHeads[index].name;
        else
            _headFrame = _shownFrames[index].id;
        ShowChosen();
    });
    // Shows the present choice at once; OnHeadList does it again when the reply makes the locks
    // known.
    ShowChosen();
    AskToShow<LobbyRoleOfficerHeadListReq, LobbyRoleOfficerHeadListRep>(this, {},
                                                                        &PanelCharacterHeadIconMain::OnHeadList);
    SetStart();
}

void PanelCharacterHeadIconMain::OnHeadList(const LobbyRoleOfficerHeadListRep::Data& reply)
{
    _heads = reply;
    // Needs _heads, whose extra heads it reads, and has to run before the map is used for a
    // default head below.
    ReadAchievementHeads();
    // An id of 0 isn't in the list of owned frames either and simply stays 0.
    if (!OwnsFrame(_headFrame)) _headFrame = 0; // it has expired
    if (_headIcon.empty() && !_achievementHeads.empty()) _headIcon = _achievementHeads.begin()->first;
    ShowChosen();
    SkeinPanel::SetData();
}

// Builds the map from head name to price. The table gives ids separated by '|', which are turned
// into names through the role heads, since the lobby's lists and _headIcon use names.
void PanelCharacterHeadIconMain::ReadAchievementHeads()
{
    _achievementHeads.clear();
    for (const LobbyAchievementHead& row : Config<TLobbyAchievementHead>()._data)
        for (const std::string& id : config::Split(row.headIds(), '|')) {
            // An id that can't be read is looked up as -1, and one without a row is skipped.
            const auto* head = Config<TLobbyRoleHead>().Get(config::ReadInt(id).value_or(-1));
            if (head) _achievementHeads.insert(head->name(), row.achievementPoints);
        }
    // A price of 0 lets IsUnlocked accept these with any points from 0 up.
    for (const std::string& name : _heads.extraRoleHeadList)
        _achievementHeads.insert(name, 0);
}

// --- What there is

bool PanelCharacterHeadIconMain::IsUnlocked(const std::string& head) const
{
    // For a head with a price the points alone decide: at a price of 200, 200 points open it and
    // 150 don't, even if headList names it. The lobby's lists count only for heads without a
    // price.
    if (const int32_t* points = _achievementHeads.Get(head)) return _achievementPoints >= *points;
    return std::ranges::count(_heads.headList, head) > 0 || _heads.specialHeadMap.contains(head);
}

bool PanelCharacterHeadIconMain::OwnsFrame(int32_t id) const
{
    return std::ranges::any_of(_heads.headFrameList, [id](const auto& frame) { return frame->id == id; });
}

// Collects the heads of one tab, locked ones included, each tab from a source of its own: the
// price map, the lobby's full list or the config table. Prices are filled in only for e_default
// and end times only for e_special.
std::vector<PanelCharacterHeadIconMain::Head> PanelCharacterHeadIconMain::GetHeads(TabType tab) const
{
    std::vector<Head> heads;
    if (tab == e_default)
        for (const auto& [name, points] : _achievementHeads)
            heads.push_back({.name = name, .points = points});
    if (tab == e_officer)
        for (const std::string& name : _heads.allHeadList)
            heads.push_back({.name = name});
    if (tab == e_special) {
        constexpr int32_t Special = 1;
        std::vector<const LobbyRoleHead*> rows;
        for (const LobbyRoleHead& row : Config<TLobbyRoleHead>()._data)
            if (row.type == Special) rows.push_back(&row);
        std::ranges::stable_sort(rows, {}, &LobbyRoleHead::order);
        for (const LobbyRoleHead* row : rows) {
            // A special head that the lobby doesn't name gets 0, for which no time is shown.
            const int64_t* end = _heads.specialHeadMap.Get(row->name());
            heads.push_back({.name = row->name(), .end = end ? *end : 0});
        }
    }
    for (Head& head : heads)
        head.isUnlocked = IsUnlocked(head.name);
    // Open heads move to the front and both groups keep their order: with only B and D open, A, B,
    // C, D becomes B, D, A, C. The flags must be set by then.
    std::ranges::stable_partition(heads, &Head::isUnlocked);
    return heads;
}

// Also those that the player doesn't own, behind the others.
std::vector<PanelCharacterHeadIconMain::Frame> PanelCharacterHeadIconMain::GetFrames() const
{
    // In milliseconds, and 64 bits wide so that the product below is too: 597 hours are
    // 2,149,200,000 ms, more than 32 signed bits hold.
    constexpr int64_t Hour = 60 * 60 * 1000;
    std::vector<const LobbyRoleFrame*> rows;
    for (const LobbyRoleFrame& row : Config<TLobbyRoleFrame>()._data)
        rows.push_back(&row);
    std::ranges::stable_sort(rows, {}, &LobbyRoleFrame::order);
    // Starts with one default entry, id 0, which stands for wearing no frame.
    std::vector<Frame> frames{{}};
    for (const LobbyRoleFrame* row : rows) {
        // The lobby names owned frames by goods id and the table by icon key, so each is matched
        // through the key of its goods. If several owned goods share a key, the first one counts.
        const auto owned = std::ranges::find_if(_heads.headFrameList, [row](const auto& frame) {
            const Goods* goods = GoodsManager::GetGoods(frame->id);
            return goods && goods->_vKey == row->_frameIcon;
        });
        const bool isOwned = owned != _heads.headFrameList.end();
        // The owned goods are preferred because their countDown and the lobby's time give the end;
        // otherwise the goods found by icon stand in. A row with neither is left out.
        const Goods* goods =
            isOwned ? GoodsManager::GetGoods((*owned)->id) : GoodsManager::GetFrameIcon(row->_frameIcon);
        if (!goods) continue;
        // Three cases: 0 for a frame not owned, -1 for one that never ends, else the start plus
        // the hours, so 24 hours add 86,400,000 ms. The iterator is read only when the frame is
        // owned.
        const int64_t end = !isOwned ? 0 : goods->countDown < 0 ? -1 : (*owned)->time + goods->countDown * Hour;
        frames.push_back({.id = goods->id, .isOwned = isOwned, .end = end});
    }
    // The entry without a frame counts as owned, so it stays at index 0, on which ShowFrames
    // relies.
    std::ranges::stable_partition(frames, &Frame::isOwned);
    return frames;
}

// --- The view

void PanelCharacterHeadIconMain::UpdateView()
{
    // The index is cast as it is, so the pages of the tab controller must follow the order of
    // TabType.
    const auto tab = static_cast<TabType>(TabCom->GetController("tab")->GetSelectedIndex());
    SetPage("Tab_Change", tab);
    if (tab == e_chatFrame)
        SkeinManager::AddComponentScript<PanelChangeChatFrame>(GChatFrameCom)->SetData();
    else if (tab == e_frame)
        ShowFrames();
    else
        ShowHeads(tab);
}

// The page of the list's controller that says why it is empty.
static int32_t TipOf(int32_t tab, bool isEmpty)
{
    // Page 0 belongs to a filled list, so an empty e_special, which is 2, gives page 3.
    return isEmpty ? tab + 1 : 0;
}

void PanelCharacterHeadIconMain::ShowHeads(TabType tab)
{
    _shownFrames.clear();
    _shownHeads = GetHeads(tab);
    SetPage("ListTips_IsChange", TipOf(tab, _shownHeads.empty()));
    SkeinTools::SetGListData<PanelHeadIconItem>(HeadIconList, _shownHeads,
                                                [](auto& item, const Head& head, int32_t) { item.SetData(head); });
    const auto chosen = std::ranges::find(_shownHeads, _headIcon, &Head::name);
    // The chosen head may belong to another tab; then nothing is selected here, but _headIcon
    // keeps the choice.
    HeadIconList->SetSelectedIndex(chosen == _shownHeads.end() ? -1 : static_cast<int>(chosen - _shownHeads.begin()));
}

void PanelCharacterHeadIconMain::ShowFrames()
{
    _shownFrames = GetFrames();
    // A size of 1 means only the entry without a frame, which counts as empty.
    SetPage("ListTips_IsChange", TipOf(e_frame, _shownFrames.size() == 1));
    SkeinTools::SetGListData<PanelHeadFrameItem>(HeadIconList, _shownFrames,
                                                 [](auto& item, const Frame& frame, int32_t) { item.SetData(frame); });
    const auto chosen = std::ranges::find(_shownFrames, _headFrame, &Frame::id);
    // A frame that isn't listed selects the entry without one; _headFrame itself doesn't change.
    HeadIconList->SetSelectedIndex(chosen == _shownFrames.end() ? 0 : static_cast<int>(chosen - _shownFrames.begin()));
}

void PanelCharacterHeadIconMain::ShowChosen()
{
    const auto& heads = Config<TLobbyRoleHead>()._data;
    // Searched by name, because the table's own lookup goes by id.
    const auto head = std::ranges::find_if(heads, [this](const auto& row) { return row.name() == _headIcon; });
    ShowIcon(HeadIconLoader, _headIcon);
    GHeadNameText->SetText(head == heads.end() ? "" : head->headName());
    GHeadDescText->SetText(head == heads.end() ? "" : head->description());
    const bool isKnown = !_achievementHeads.empty(); // the lobby has told
    // Before the reply IsUnlocked has no data to go by and would show even the player's present
    // head as locked.
    SetPage("Head_IsLocked", isKnown && !IsUnlocked(_headIcon));

    // Goes from the goods id to the goods and by their key to the table row. Either step may find
    // nothing, and then the texts stay empty.
    const Goods* goods = _headFrame > 0 ? GoodsManager::GetGoods(_headFrame) : nullptr;
    const auto* frame = goods ? Config<TLobbyRoleFrame>().Get(goods->_vKey) : nullptr;
    SetPage("Frame_state", _headFrame > 0);
    ShowIcon(FrameLoader, goods ? goods->vKey() : "");
    GHeadFrameNameText->SetText(frame ? frame->name() : "");
    GHeadFrameDescText->SetText(frame ? frame->description() : "");
}

// Until when it can be worn.
static void ShowTime(const Ref<ui::Text>& text, int64_t end)
{
    const auto write = [](const std::string& left) { return ui::Format(Localization::Get("TIME"), {left}); };
    // A positive end counts down, a negative one shows a fixed text and 0 shows none. The writer
    // is captured by value because the countdown goes on after this function returns.
    if (end > 0)
        return Countdown::Show(text, end, {},
                               [write](int64_t seconds) { return write(UtilityTools::SetTimeText(seconds)); });
    // Ends a countdown started on this text by an earlier call, which could otherwise write over
    // the new text.
    Countdown::Stop(text);
    text->SetText(end < 0 ? Localization::Get("Act_info_time4") : "");
}

void PanelHeadIconItem::SetData(const PanelCharacterHeadIconMain::Head& head)
{
    ShowIcon(IconLoader, head.name);
    SetPage("IsLocked", !head.isUnlocked);
    // The price shows only on a locked head that has one; officer and special heads carry 0
    // points.
    SetPage("contro_nocunsume", !head.isUnlocked && head.points > 0);
    // True for a head without end as well, since its text also needs the room for the time.
    SetPage("LimitTime", head.end != 0);
    ConsumeTex->SetText(std::to_string(head.points));
    ShowTime(TimeText, head.end);
}

void PanelHeadFrameItem::SetData(const PanelCharacterHeadIconMain::Frame& frame)
{
    const Goods* goods = frame.id > 0 ? GoodsManager::GetGoods(frame.id) : nullptr;
    SetPage("IsEmpty", frame.id == 0);
    SetPage("is_get", frame.isOwned);
    SetPage("LimitTime", frame.end != 0);
    ShowIcon(IconLoader, goods ? goods->vKey() : "");
    ShowTime(TimeText, frame.end);
}

// --- The choice

void PanelCharacterHeadIconMain::OnSaveClick(ui::Event&)
{
    // The checks go from head to frame and the first failure ends the save with its own message.
    // They use the full name, under which the heads are listed, so the name is shortened only
    // afterwards.
    if (_headIcon.empty()) return Tell("SELECT_USER_ICON_ERROR");
    if (!IsUnlocked(_headIcon)) return Tell("CharacterHeadPanel_MSG");
    // Id 0 passes, as going without a frame needs no ownership.
    if (_headFrame > 0 && !OwnsFrame(_headFrame)) return Tell("CharacterHeadPanel_HEADFRAME_LOCKED_PROMPT");
    std::string head = _headIcon; // large pictures have a name of their own
    ReplaceAll(head, "_b", "");
    // Head and frame are captured by value, so the callback gets what was sent even if the player
    // clicks something else meanwhile. The panel closes only on the reply.
    Ask<LobbySaveHeadReq, LobbyRequestRes>(this, {._headId = head, .headFrameId = _headFrame},
                                           [this, head, frame = _headFrame](const auto&) {
                                               Monitor::ChangeHeadIcon(head);
                                               if (_callback) _callback(head, frame);
                                               Close();
                                           });
}
