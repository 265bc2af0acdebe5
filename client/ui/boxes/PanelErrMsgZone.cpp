#include "client/ui/boxes/PanelErrMsgZone.h"

#include "client/core/texts/Localization.h"
#include "client/ui/AudioManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/widgets/TextInput.h"

#include <fmt/ranges.h>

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
    if (_items.empty()) return;
    // Who presses a refused button again and again reads the reason once, for as long as he does. So does who gives an
    // order to many troops, each of which has its reason.
    for (const std::string& text : std::exchange(_items, {}))
        if (std::ranges::count(_told, text) == 0) _told.push_back(text);
    Message->SetText(fmt::format("{}", fmt::join(_told, "\n")));
    Panel->GetTransition("t1")->Play([this] { Owner().Destroy(); });
}

void UIManager::ShowErrorMessage(const std::string& text)
{
    if (const Ref<PanelErrMsgZone> zone = PanelErrMsgZone::Instance()) zone->AddMessage(text);
    AudioManager::Instance()->PlayEffect("menu_warning");
}

static const auto inputs = ui::TextInput::TellFull = [](int maxLength) {
    UIManager::Instance()->ShowErrorMessage(ui::Format(Localization::Get("INPUT_FULL"), {maxLength}));
};
