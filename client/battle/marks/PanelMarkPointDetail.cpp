/*
 * Edits one marked place in a window, or makes a new one if there is no mark. SetData fixes the
 * mode and the place, UpdateView fills the fields, and the buttons read them back through Written
 * and Label into a request. Adding, changing and deleting all go through Send, which closes the
 * window on the reply. Sharing passes the place to the chat without saving a mark.
 */
#include "client/battle/marks/PanelMarkPointDetail.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "engine/text/Trim.h"

#include <fmt/format.h>

PANEL(PanelMarkPointDetail, nodes(CurPosText, NameInput, DescInput, AddPosTagBtn, ChangePosTagBtn),
      clicks(OnCloseClick, OnAddPointBtnClick, OnModifyBtnClick, OnDeleteBtnClick, OnSharePointBtnClick,
             OnShareMaskClick, OnShareToBattleBtnClick, OnShareToGangBtnClick),
      controllers(Function_Change, Sort_Change, ShareList_IsShow, Contro_IsHaveGang));

// Page numbers of Function_Change, so the order matters: 0 for a mark that exists, 1 for a new
// one.
enum FunctionPage { Change, Create };

std::string PanelMarkPointDetail::TextOf(const Vector2D& place)
{
    const auto [x, y] = UIManager::LogicPosToUIPos(place);
    return fmt::format("X {}, Y {}", x, y);
}

void PanelMarkPointDetail::SetData(bool isGang, const Shared<PointMark>& mark)
{
    _isGang = isGang;
    _mark = mark;
    const Vector3 middle = TerrainCamera::Instance()->TargetLogicPos();
    // Read once, so the place stays the same even if the camera moves while the window is open.
    _place = mark ? mark->pos : Vector2D{middle.x, middle.z};
    SkeinPanel::SetData();
}

void PanelMarkPointDetail::Start()
{
    NameInput->onChange.Add(this, &PanelMarkPointDetail::OnNameChange);
    SetStart();
}

void PanelMarkPointDetail::UpdateView()
{
    SetPage("Function_Change", _mark ? Change : Create);
    // This controller also holds the player's choice: Label reads the selected page back as the
    // kind of mark. Another update would therefore reset what he chose.
    SetPage("Sort_Change", _mark ? _mark->label : PointMark::Other);
    CurPosText->SetText(TextOf(_place));
    // A new mark starts with its coordinates as its name, such as "X 12, Y 34", so it can be added
    // without typing.
    NameInput->SetText(_mark ? _mark->name() : TextOf(_place));
    if (_mark) DescInput->SetText(_mark->description());
    SetPage("Contro_IsHaveGang", GameUtils::HaveGang());
}

int32_t PanelMarkPointDetail::Label() const
{
    return Panel->GetController("Sort_Change")->GetSelectedIndex();
}

// Others may read it.
static std::string Written(const Ref<ui::TextInput>& input)
{
    // Blanks at the ends go first, then the forbidden phrases are replaced. What is sent can thus
    // differ from what stands in the field.
    return ForbidenPhaseManager::ReplaceForbidenPhase(Trim(input->GetText()));
}

// A mark needs a name.
void PanelMarkPointDetail::OnNameChange(ui::Event&)
{
    // Blanks alone do not count as a name.
    const bool hasName = !Trim(NameInput->GetText()).empty();
    AddPosTagBtn->SetEnabled(hasName);
    ChangePosTagBtn->SetEnabled(hasName);
}

template <class Request, class Reply>
void PanelMarkPointDetail::Send(typename Request::Data change)
{
    Ask<Request, Reply>(this, std::move(change), [this](const auto&) { Close(); });
}

void PanelMarkPointDetail::OnAddPointBtnClick(ui::Event&)
{
    Send<PointMarkAddReq, PointMarkAddRes>({.isGangMark = _isGang,
                                            ._name = Written(NameInput),
                                            .label = Label(),
                                            .pos = _place,
                                            ._description = Written(DescInput)});
}

void PanelMarkPointDetail::OnModifyBtnClick(ui::Event&)
{
    const std::string name = Written(NameInput), description = Written(DescInput);
    // Compared after cleaning, so "Camp " against "Camp" is no change, and the window closes
    // without asking the server.
    if (name == _mark->name() && description == _mark->description() && Label() == _mark->label) return Close();
    // The request has no place in it: a change leaves the mark where it is.
    Send<PointMarkReviseReq, PointMarkReviseRes>(
        {.id = _mark->id, .isGangMark = _isGang, ._name = name, .label = Label(), ._description = description});
}

void PanelMarkPointDetail::OnDeleteBtnClick(ui::Event&)
{
    // Like OnModifyBtnClick this needs a mark, and has no meaning for a new one.
    Send<PointMarkDeleteReq, PointMarkDeleteRes>({.id = _mark->id, .isGangMark = _isGang});
}

// --- Sharing

void PanelMarkPointDetail::OnSharePointBtnClick(ui::Event&)
{
    // Toggles the list: page 0 is the hidden one, so from there it opens, and from another page it
    // closes.
    SetPage("ShareList_IsShow", Panel->GetController("ShareList_IsShow")->GetSelectedIndex() == 0);
}

void PanelMarkPointDetail::ShareTo(ChatChannel kind)
{
    ChatChannels& channels = ChatManager::Channels();
    const int64_t channel = channels.GetChannelId(kind, true);
    // Made the current channel before the message goes out, so the chat stands on the channel that
    // gets the place.
    channels.SetCurChannelID(channel);
    const auto [x, y] = UIManager::LogicPosToUIPos(_place);
    ChatManager::Instance()->SharePosition(channel, x, y);
    Close();
    // The list lies over the chat, which shows it.
    BattleScreen::Current()->SetState(BattleScreen::State::Plain);
}
