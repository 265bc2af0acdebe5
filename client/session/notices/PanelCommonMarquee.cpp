/*
 * Runs one announcement across the strip at an even speed and reports when it has passed. SetData
 * copies the announcement, shows the strip and has it drawn; the tween then moves the text and, at
 * its end, hides the strip and calls back. A tap uses the same copy to move the view to the place
 * that the announcement tells of.
 */
#include "client/session/notices/PanelCommonMarquee.h"

#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/ui/boxes/Confirm.h"
#include "engine/object/Tween.h"
#include "protocol/messages/common/map.h"

PANEL(PanelCommonMarquee, nodes(ContentsText), clicks(OnClickMarquee), controllers(warning_show, button_show));

void PanelCommonMarquee::SetData(const CommonMarqueeInfoStruct& info, std::function<void()> finished)
{
    _infoStruct = info;
    _finishedCallback = std::move(finished);
    Panel->SetVisible(true);
    SkeinPanel::SetData();
}

void PanelCommonMarquee::UpdateView()
{
    constexpr float Speed = 150;
    Panel->GetController("warning_show")->SetSelectedIndex(_infoStruct.type == MarqueeType::e_nuclear);
    // A zero place means none, here and in OnClickMarquee.
    Panel->GetController("button_show")->SetSelectedIndex(_infoStruct.jumpPos != Vector2(0));
    ContentsText->SetText(ui::Marked{_infoStruct.content});
    const float strip = Panel->GetWidth(), text = ContentsText->GetTextSize().x;
    // Some languages are read from right to left.
    const bool toRight = Localization::CurLanguage() == Language::ar;
    // The way is the strip plus the text, so that the text starts and ends out of sight. A strip
    // of 600 and a text of 300 make 900, which takes 6 seconds at a speed of 150.
    Tween::Run(this, "run", toRight ? -text : strip, toRight ? strip : -text, (strip + text) / Speed,
               [this](float x) { ContentsText->SetX(x); })
        .SetEase(Ease::Linear)
        .OnEnd([this] {
            // Hidden before the callback, which may start the next announcement and show the strip
            // again at once.
            Panel->SetVisible(false);
            _finishedCallback();
        });
}

void PanelCommonMarquee::OnClickMarquee(ui::Event&)
{
    if (_infoStruct.jumpPos == Vector2(0)) return;
    if (Session::Battle)
        BattleScene::Current().LookAtLogicPos({.x = _infoStruct.jumpPos.x, .y = _infoStruct.jumpPos.y});
    else
        Tell("CHAT_POS_ERR_NOT_IN_BATTLE");
}
