/*
 * Asks whether a transport line runs once or repeats, and at what interval. SetData gives the
 * starting rate; _cacheSetValue is the working copy that the buttons change and the confirmation
 * returns. Pressing a button steps at once through Hold, and Update goes on stepping until the
 * finger is lifted.
 */
#include "client/battle/transport/PanelTransportRateDialog.h"

#include "engine/Clock.h"

#include <algorithm>

PANEL(PanelTransportRateDialog, nodes(GTimeText, GSubBtn, GAddBtn), clicks(OnConfirmClick, OnCloseClick),
      controllers(isSingle, isRepeat));

void PanelTransportRateDialog::SetData(std::function<void(int32_t)> confirm, int32_t rate)
{
    _confirmCallback = std::move(confirm);
    _resourceSetValue = rate;
    SkeinPanel::SetData();
}

void PanelTransportRateDialog::Start()
{
    GSubBtn->onTouchBegin.Add(this, [this](ui::Event&) { Hold(-1); });
    GAddBtn->onTouchBegin.Add(this, [this](ui::Event&) { Hold(1); });
    for (const Ref<ui::Container>& button : {GSubBtn, GAddBtn})
        button->onTouchEnd.Add(this, [this](ui::Event&) { _held = 0; });
    Panel->GetController("isSingle")->onChange.Add(this, [this](ui::Event&) { OnRateChanged(); });
    SetStart();
}

void PanelTransportRateDialog::UpdateView()
{
    SetPage("isSingle", _resourceSetValue != Once);
    // Called directly too, so that the working copy is set even if the page was already the right
    // one.
    OnRateChanged();
}

void PanelTransportRateDialog::OnRateChanged()
{
    const bool repeats = Panel->GetController("isSingle")->GetSelectedIndex() != 0;
    SetPage("isRepeat", repeats);
    // Each switch starts again from the given rate: opened with 6 and stepped to 9, it is back at
    // 6 after a change to once and back. A given Once is -1, which max turns into 1.
    _cacheSetValue = repeats ? std::max(1, _resourceSetValue) : Once;
    if (repeats) GTimeText->SetText(std::to_string(_cacheSetValue));
}

void PanelTransportRateDialog::Hold(int32_t direction)
{
    _held = direction;
    _heldSince = Clock::Now();
    _frames = 0;
    Step();
}

void PanelTransportRateDialog::Step()
{
    constexpr int32_t MAXTIME = 72;
    // At 72 a further step up changes nothing, nor does a step down at 1.
    _cacheSetValue = std::clamp(_cacheSetValue + _held, 1, MAXTIME);
    GTimeText->SetText(std::to_string(_cacheSetValue));
}

void PanelTransportRateDialog::Update()
{
    constexpr int32_t FramesPerStep = 5;
    constexpr double Patience = 1;
    // Frames count from the press on, but every fifth one steps just after Patience has passed.
    if (_held != 0 && ++_frames % FramesPerStep == 0 && Clock::Now() - _heldSince > Patience) Step();
}

void PanelTransportRateDialog::OnConfirmClick(ui::Event&)
{
    const bool repeats = Panel->GetController("isSingle")->GetSelectedIndex() != 0;
    // Callback and rate are taken before Close, so nothing is read from the dialog once it has
    // closed.
    const auto confirm = std::move(_confirmCallback);
    const int32_t rate = repeats ? _cacheSetValue : Once;
    Close();
    if (confirm) confirm(rate);
}
