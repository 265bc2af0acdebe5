#include "client/ui/effects/Card.h"

void Card::Turn(std::function<void()> finished)
{
    if (_tween.IsRunning()) return;
    const bool toFront = !_front->IsVisible();
    _tween = Tween::Run(this, "turn", 0.f, 180.f, TurnSeconds,
                        [this, toFront](float degrees) { TurnInTween(degrees, toFront); })
                 .SetEase(Ease::QuadOut)
                 .OnEnd(std::move(finished));
}

void Card::Show(bool front)
{
    _tween.Stop();
    TurnInTween(180, front);
}

// One face turns away, the other one in; half-way only the new one is seen.
void Card::TurnInTween(float degrees, bool toFront)
{
    (toFront ? _back : _front)->SetTurn(degrees);
    (toFront ? _front : _back)->SetTurn(degrees - 180);
    if (degrees <= 90) return;
    _front->SetVisible(toFront);
    _back->SetVisible(!toFront);
}
