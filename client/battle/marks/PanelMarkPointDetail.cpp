#include "client/battle/marks/PanelMarkPointDetail.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/marks/PointMarks.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "engine/text/Trim.h"
#include "toolkit/design/Format.h"

PANEL(PanelMarkPointDetail, nodes(CurPosText, NameInput, DescInput, AddPosTagBtn, ChangePosTagBtn),
      clicks(OnCloseClick, OnAddPointBtnClick, OnModifyBtnClick, OnDeleteBtnClick, OnSharePointBtnClick,
             OnShareMaskClick, OnShareToBattleBtnClick, OnShareToGangBtnClick),
      controllers(Function_Change, Sort_Change, ShareList_IsShow, Contro_IsHaveGang));

enum FunctionPage { Change, Create, Read };

std::string PanelMarkPointDetail::TextOf(const Vector2D& place)
{
    const auto [x, y] = UIManager::LogicPosToUIPos(place);
    return ui::Format(Localization::Get("SITUATION_MAP_PLACE"), {x, y});
}

void PanelMarkPointDetail::SetData(bool isGang, const Shared<PointMark>& mark)
{
    _isGang = isGang;
    _mark = mark;
    const Vector3 middle = TerrainCamera::Instance()->TargetLogicPos();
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
    // Another member's mark of the alliance can still be shared.
    const bool mayChange = !_mark || PointMarks::Instance()->MayChange(*_mark);
    SetPage("Function_Change", !_mark ? Create : mayChange ? Change : Read);
    for (const auto& input : {NameInput, DescInput})
        input->SetTouchable(mayChange);
    SetPage("Sort_Change", _mark ? _mark->label : PointMark::Other);
    CurPosText->SetText(TextOf(_place));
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
    return ForbidenPhaseManager::ReplaceForbidenPhase(Trim(input->GetText()));
}

// A mark needs a name.
void PanelMarkPointDetail::OnNameChange(ui::Event&)
{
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

// None when the mark is as it was.
std::optional<PointMarkReviseReq::Data> PanelMarkPointDetail::FindChange() const
{
    const std::string name = Written(NameInput), description = Written(DescInput);
    if (name == Trim(_mark->name()) && description == Trim(_mark->description()) && Label() == _mark->label) return {};
    return PointMarkReviseReq::Data{
        .id = _mark->id, .isGangMark = _isGang, ._name = name, .label = Label(), ._description = description};
}

bool PanelMarkPointDetail::IsChanged() const
{
    if (_mark) return PointMarks::Instance()->MayChange(*_mark) && FindChange();
    return Written(NameInput) != TextOf(_place) || !Written(DescInput).empty();
}

void PanelMarkPointDetail::OnCloseClick(ui::Event&)
{
    ConfirmLoss(this, IsChanged(), [this] { Close(); });
}

void PanelMarkPointDetail::OnModifyBtnClick(ui::Event&)
{
    const auto change = FindChange();
    change ? Send<PointMarkReviseReq, PointMarkReviseRes>(*change) : Close();
}

void PanelMarkPointDetail::OnDeleteBtnClick(ui::Event&)
{
    Send<PointMarkDeleteReq, PointMarkDeleteRes>({.id = _mark->id, .isGangMark = _isGang});
}

// --- Sharing

void PanelMarkPointDetail::OnSharePointBtnClick(ui::Event&)
{
    SetPage("ShareList_IsShow", Panel->GetController("ShareList_IsShow")->GetSelectedIndex() == 0);
}

// It closes the window: what the player has written there is saved first.
void PanelMarkPointDetail::ShareTo(ChatChannel kind)
{
    const auto change =
        ChangePosTagBtn->IsEnabled() && PointMarks::Instance()->MayChange(*_mark) ? FindChange() : std::nullopt;
    if (!change) return ShareAndClose(kind);
    Ask<PointMarkReviseReq, PointMarkReviseRes>(this, *change, [this, kind](const auto&) { ShareAndClose(kind); });
}

void PanelMarkPointDetail::ShareAndClose(ChatChannel kind)
{
    ChatChannels& channels = ChatManager::Channels();
    const int64_t channel = channels.GetChannelId(kind, true);
    channels.SetCurChannelID(channel);
    const auto [x, y] = UIManager::LogicPosToUIPos(_place);
    ChatManager::Instance()->SharePosition(channel, x, y, "");
    Close();
    // The list lies over the chat, which shows it.
    BattleScreen::Current()->SetState(BattleScreen::State::Plain);
}
