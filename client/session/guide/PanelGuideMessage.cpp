/*
 * Splits a localized text into messages and steps through them by tap, closing after the last.
 */
#include "client/session/guide/PanelGuideMessage.h"

#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "engine/text/Trim.h"
#include "toolkit/design/Values.h"

PANEL(PanelGuideMessage, nodes(Message), clicks(OnPanelClick));

void PanelGuideMessage::SetData(const std::string& key, int32_t step, std::function<void()> closed)
{
    const std::string text = Localization::Get(std::string(Trim(key)));
    for (std::string_view message : ui::Split(text, ";"))
        _messages.emplace_back(message);
    _guideStep = step;
    _callback = std::move(closed);
    SkeinPanel::SetData();
}

void PanelGuideMessage::UpdateView()
{
    // With three messages the taps raise the index to 1, 2 and 3; at 3 nothing is left and the
    // panel closes.
    if (_index < _messages.size())
        Message->SetText(_messages[_index]);
    else
        Close();
}

void PanelGuideMessage::OnPanelClick(ui::Event&)
{
    // Reports the message just read, since the index rises only after its value is taken.
    Monitor::SetGuideStep(_guideStep, static_cast<int32_t>(_index++));
    UpdateView();
}

void PanelGuideMessage::OnDestroy()
{
    // Called on destruction, not on the last tap.
    if (_callback) _callback();
}
