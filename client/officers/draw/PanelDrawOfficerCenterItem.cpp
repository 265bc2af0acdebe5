/*
 * Shows a featured officer as a card and moves it by a JSON text. SetData looks up the officer and
 * keeps the text. UpdateView starts the motion before it tests the officer, so it doesn't depend
 * on the officer being found. PlayTween sets the fixed tilt at once and begins the endless up and
 * down after the delay.
 */
#include "client/officers/draw/PanelDrawOfficerCenterItem.h"

#include "client/core/ConfigSets.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/officer.h"

#include <nlohmann/json.hpp>

#include <cmath>
#include <numbers>

PANEL(PanelDrawOfficerCenterItem, nodes(GNameText, GIconLabel, GLetterIconLoader, GPlayCom), clicks(OnDetailClick));

// A key missing from the JSON keeps its default from TweenInfo, which is 0.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PanelDrawOfficerCenterItem::TweenInfo, rotationX, rotationY, delPosY,
                                                delay, duration)

void PanelDrawOfficerCenterItem::SetData(int32_t officerId, const std::string& tweenDataInfo)
{
    _officer = Config<TOfficerInfoNew>().Get(officerId);
    _tweenDataInfo = tweenDataInfo;
    SkeinPanel::SetData();
}

void PanelDrawOfficerCenterItem::UpdateView()
{
    PlayTween();
    if (!_officer) return;
    GNameText->SetText(_officer->name());
    PanelPartOfficer::Show(*_officer, GIconLabel, {}, GLetterIconLoader);
    GPlayCom->GetController("quality")->SetSelectedIndex(_officer->qualityAssets);
}

// Drawn anew it floats on.
void PanelDrawOfficerCenterItem::PlayTween()
{
    // While the float runs, a new text is not read either.
    if (_tweenDataInfo.empty() || _floating.IsRunning()) return;
    const auto info = nlohmann::json::parse(_tweenDataInfo).get<TweenInfo>();
    GPlayCom->SetTurn(static_cast<float>(info.rotationY));
    // Leaning about the x axis is imitated by flattening: at 60 degrees the cosine is 0.5 and the
    // card is half as high, at 0 it keeps its height.
    GPlayCom->SetScale({1, static_cast<float>(std::cos(info.rotationX * std::numbers::pi / 180))});
    // A redraw during the delay would otherwise leave two timers, each starting a float.
    _start.Stop();
    // The values are captured by copy, because the local is gone when the timer fires.
    _start = After(info.delay, [this, info] {
        _floating = Tween::Run(GPlayCom.Get(), "float", 0.f, static_cast<float>(info.delPosY),
                               static_cast<float>(info.duration), [this](float y) {
                                   GPlayCom->SetShift({0, y});
                               });
        _floating.SetEase(Ease::Linear).ThereAndBack().Endless();
    });
}

void PanelDrawOfficerCenterItem::OnDetailClick(ui::Event&)
{
    if (_officer) PanelOfficerDetailMain::Open(*_officer);
}
