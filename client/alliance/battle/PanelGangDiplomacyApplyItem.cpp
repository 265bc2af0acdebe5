/*
 * Shows one application, either a question from another alliance or its answer, and hands the
 * player's yes or no to the callback from SetData. The row itself sends nothing. GetDipMsg picks
 * the wording, also for the question asked before a new relation is proposed.
 */
#include "client/alliance/battle/PanelGangDiplomacyApplyItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/GreyToRead.h"
#include "engine/Clock.h"
#include "protocol/messages/common/kinds.h"
#include "toolkit/design/Format.h"

PANEL(PanelGangDiplomacyApplyItem, nodes(Button1, Button2, Context, Time), clicks(OnAgreeClick, OnRefuseClick),
      controllers(Button_Change));

void PanelGangDiplomacyApplyItem::SetData(bool may, const Shared<ForeignApplyBean>& data, Answered callback)
{
    // This has to compare before _apply is replaced. A first filling, or a redraw of the same
    // application, leaves the buttons alone.
    if (_apply && _apply->id != data->id) GreyToRead(*this, {Button1, Button2}); // the next ones have moved up
    _mayAnswer = may;
    _apply = data;
    _answered = std::move(callback);
    SkeinPanel::SetData();
}

// One text serves for both relations from which friends or enemies are made.
std::string PanelGangDiplomacyApplyItem::GetDipMsg(int32_t from, int32_t to, const std::string& kind)
{
    // Only a change to Neutrality depends on the old relation. For Alliance the first part is "13"
    // whatever came before.
    const std::string before = to == RelationType::Hostile    ? "23"
                               : to == RelationType::Alliance ? "13"
                                                              : std::to_string(from);
    return Localization::Get(ui::Format("WarNews_ChangeDiplomacy_Msg_{0}_{1}_{2}", {before, to, kind}));
}

// By the device's calendar.
static std::string LocalTime(const char* format, int64_t time)
{
    // The zone is in minutes and the time in milliseconds: a zone of 120 adds 7,200,000.
    constexpr int64_t Minute = 60'000;
    return ui::Format(format, {ui::Moment{time + Clock::DeviceZone(time) * Minute}});
}

void PanelGangDiplomacyApplyItem::UpdateView()
{
    const bool isHostile = _apply->relationType == RelationType::Hostile, isQuestion = _apply->type == OPERRATIONTYPE;
    Time->SetText(LocalTime("{0:yyyy-MM-dd  HH:mm}", _apply->time));
    // Hostility shows the hour at which it begins, the time of sending plus the delay; other
    // changes show the yes or no.
    const std::string detail = isHostile
                                   ? LocalTime("{0:HH:mm}", _apply->time + _apply->delay)
                                   : Localization::Get(_apply->result ? "WarNews_MsgBox_Yes" : "WarNews_MsgBox_No");
    Context->SetText(ui::Format(GetDipMsg(_apply->originalType, _apply->relationType, isQuestion ? "Req" : "Res"),
                                {_apply->name(), detail}));
    SetPage("Button_Change", _apply->type == READTYPE);
    // Hostility needs no consent and has no buttons. Other questions have both, and an answer only
    // the first, to mark it as seen.
    Button1->SetVisible(_mayAnswer && !isHostile);
    Button2->SetVisible(_mayAnswer && !isHostile && isQuestion);
}

void PanelGangDiplomacyApplyItem::Answer(ui::Event& event, bool isAgree)
{
    event.Stop();
    // The callback may lead back into SetData, which overwrites _answered and _apply. Both are
    // copied first, so that neither the running function nor its argument is replaced under it.
    const auto answer = _answered; // which gives the row new data
    answer(Shared<ForeignApplyBean>(_apply), isAgree);
}
