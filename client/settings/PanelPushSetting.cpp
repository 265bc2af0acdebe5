/*
 * Fetches the player's message settings from the lobby, shows a switch for each inner one and
 * sends everything back when the window is destroyed. Each switch writes straight into the copy
 * held in _innerSettings, so OnDestroy finds the latest states there. The outer settings get no
 * switch; they are kept only to be sent along.
 */
#include "client/settings/PanelPushSetting.h"

#include "client/chat/messages/PanelPushMessages.h"
#include "client/core/ConfigSets.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/settings.h"
#include "engine/Log.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>

PANEL(PanelPushSetting, nodes(PushList), clicks(OnCloseClick));

void PanelPushSetting::Start()
{
    AskToShow<LobbyPushSettingsReq, LobbyPushSettingsRep>(this, {}, &PanelPushSetting::OnSettings);
    SetStart();
}

void PanelPushSetting::OnSettings(const LobbyPushSettingsRep::Data& reply)
{
    if (_hasSettingChanged) return; // what the player has switched stays
    for (int32_t group = 0; group < PushList->CountChildren(); group++)
        ListOf(group)->ReturnItems();
    // Copies of its own: the player may go back on a change.
    const auto keep = [](Settings& settings, const auto& list) {
        // The map is keyed by type: of two entries with the same type the later one stays, and the
        // switches are added in the order of their types.
        for (const Shared<LobbyPushSetting>& each : list)
            settings[each->type] = Share(LobbyPushSetting(*each));
    };
    keep(_innerSettings, reply.innerSettingsList);
    keep(_outSettings, reply.outSettingsList);
    for (const auto& [type, setting] : _innerSettings)
        AddSwitch(setting);
}

void PanelPushSetting::AddSwitch(const Shared<LobbyPushSetting>& setting)
{
    const PushSwitch* kind = Config<TPushSwitch>().Get(setting->type);
    // A type without a row in the table is logged and still gets its switch, in the battle group.
    if (!kind) engine::Log::Error("GetMsgGroup error {}", setting->type);
    const auto button = ListOf(kind ? kind->type : e_battle)->AddItem().As<ui::Button>();
    button->SetText(PanelPushMessages::GetTitle(static_cast<PushMsgType>(setting->type)));
    button->SetSelected(setting->state);
    button->onChange.Clear();
    button->onChange.Add(this, [this, button, setting](ui::Event&) {
        setting->state = button->IsSelected();
        _hasSettingChanged = true;
    });
}

Ref<ui::List> PanelPushSetting::ListOf(int32_t group) const
{
    // A group's number is also its place in PushList. With four children the last place is min(5,
    // 3) = 3, so group 4 is shown in the battle group instead of reaching past the end.
    const int32_t last = std::min<int32_t>(e_productAndBuild, PushList->CountChildren() - 1);
    return PushList->GetChild(group < 0 || group > last ? e_battle : group)
        .As<ui::Container>()
        ->GetChild("List")
        .As<ui::List>();
}

void PanelPushSetting::OnCloseClick(ui::Event&)
{
    Close();
}

// The lobby takes both lists whole.
void PanelPushSetting::OnDestroy()
{
    // A switch that was flipped and flipped back counts as a change too.
    if (!_hasSettingChanged) return;
    LobbyPushSettingChangeReq::Data changes;
    for (const auto& [type, setting] : _innerSettings)
        changes.innerChangeList.push_back(setting);
    for (const auto& [type, setting] : _outSettings)
        changes.outChangeList.push_back(setting);
    LobbyRequest<LobbyPushSettingChangeReq>(std::move(changes));
}
