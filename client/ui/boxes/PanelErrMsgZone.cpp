#include "client/ui/boxes/PanelErrMsgZone.h"

#include "client/core/texts/Localization.h"
#include "client/ui/AudioManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/Clock.h"
#include "toolkit/stage/Transition.h"
#include "toolkit/widgets/TextInput.h"

#include <algorithm>

PANEL(PanelErrMsgZone, nodes(Message), transitions(t1));

Ref<PanelErrMsgZone> PanelErrMsgZone::Instance()
{
    static Ref<PanelErrMsgZone> instance;
    if (!instance) instance = SkeinManager::OpenPanelByScriptName<PanelErrMsgZone>(ui::Depth::Notice);
    return instance;
}

void PanelErrMsgZone::Update()
{
    const Ref<ui::Transition> shown = Panel->GetTransition("t1");
    // Each is read for the same time: a refusal would stand beside what has worked since.
    const auto isOver = [&](const Told& told) { return told.time + shown->GetLength() <= Clock::Now(); };
    if (std::erase_if(_told, isOver) == 0 && _items.empty()) return;
    if (!_items.empty()) shown->Play([this] { Owner().Destroy(); });
    // Who presses a refused button again and again reads the reason once, for as long as he does. So does who gives an
    // order to many troops, each of which has its reason.
    for (const std::string& text : std::exchange(_items, {})) {
        const auto known = std::ranges::find(_told, text, &Told::text);
        if (known == _told.end())
            _told.push_back({text, Clock::Now()});
        else
            known->time = Clock::Now();
    }
    std::string all;
    for (const Told& told : _told)
        all += (all.empty() ? "" : "\n") + told.text;
    Message->SetText(all);
}

void UIManager::ShowErrorMessage(const std::string& text)
{
    if (const Ref<PanelErrMsgZone> zone = PanelErrMsgZone::Instance()) zone->AddMessage(text);
    AudioManager::Instance()->PlayEffect("menu_warning");
}

static const auto inputs = ui::TextInput::TellFull = [](int maxLength) {
    UIManager::Instance()->ShowErrorMessage(ui::Format(Localization::Get("INPUT_FULL"), {maxLength}));
};
