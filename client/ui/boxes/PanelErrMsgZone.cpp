/*
 * Gathers notices in a queue and shows them together in one floating text. AddMessage fills the
 * queue, Update adds it to what is on the screen and plays the transition, and the end of that
 * destroys the panel.
 */
#include "client/ui/boxes/PanelErrMsgZone.h"

#include "client/ui/AudioManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/stage/Transition.h"

#include <utility>

PANEL(PanelErrMsgZone, nodes(Message), transitions(t1));

Ref<PanelErrMsgZone> PanelErrMsgZone::Instance()
{
    static Ref<PanelErrMsgZone> instance;
    if (!instance) instance = SkeinManager::OpenPanelByScriptName<PanelErrMsgZone>(ui::Depth::Notice);
    return instance;
}

void PanelErrMsgZone::AddMessage(const std::string& text)
{
    // Compared with the last waiting text alone: A, A, B waits as A, B.
    if (_items.empty() || _items.back() != text) _items.push_back(text);
}

void PanelErrMsgZone::Update()
{
    if (_items.empty()) return;
    std::string shown = Message->GetText();
    for (const std::string& text : std::exchange(_items, {}))
        shown += (shown.empty() ? "" : "\n") + text;
    Message->SetText(shown);
    Panel->GetTransition("t1")->Play([this] { Owner().Destroy(); });
}

void UIManager::ShowErrorMessage(const std::string& text)
{
    if (const Ref<PanelErrMsgZone> zone = PanelErrMsgZone::Instance()) zone->AddMessage(text);
    AudioManager::Instance()->PlayEffect("menu_warning");
}
