/*
 * Shows a wall of medals in tabs with the details of the selected one, and lets the player wear or
 * share it. Data comes from the caller or from a role request, and both ways end in the first
 * SetData, which filters and sorts the medals. UpdateView fills the list for the current tab and
 * ends in Select, which draws from the tables and then asks for the achievement's progress. The
 * item list and _shown run in parallel, so an index in one is an index in the other.
 */
#include "client/profile/medals/PanelCharacterMedal.h"

#include "client/chat/ChatManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/profile/medals/Medals.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/role.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelCharacterMedal,
      nodes(TabCom, TitleResourceCom, ItemList, MedalIcon, MedalName, MedalQuantity, EffectLabel, MedalDes,
            ConditionLabel),
      clicks(OnWearBtnClick, OnShareBtnClick, OnCloseClick), controllers(Empty_Text, Wear_State, TabTips_Text));

static const LobbyAchievementMetal* Row(int32_t medal)
{
    return Config<TLobbyAchievementMetal>().Get(medal);
}

void PanelCharacterMedal::SetData(MedalList medalList, Worn actieveMedals, std::function<void()> callback)
{
    _medalList = std::move(medalList);
    // Must come before the sort: the sort, the wall and the details all use the table row of a
    // medal without checking it for null.
    std::erase_if(_medalList, [](const auto& medal) { return !Row(medal->id); });
    // Stable, so medals with the same sortNum keep the order in which they came.
    std::ranges::stable_sort(_medalList, {}, [](const auto& medal) { return Row(medal->id)->sortNum; });
    _actieveMedals = std::move(actieveMedals);
    _callback = std::move(callback);
    SkeinPanel::SetData();
}

void PanelCharacterMedal::SetData(int64_t roleId, const std::string& roleName, std::function<void()> callback)
{
    // Waits in the field until the reply, which hands it on to the other SetData. If the panel is
    // closed earlier, OnCloseClick still finds it here.
    _callback = std::move(callback);
    AskToShow<LobbyRoleInfoReq, LobbyRoleInfoRep>(
        this, {.targetRoleId = roleId, ._targetRoleName = roleName}, [this](const LobbyRoleInfoRep::Data& reply) {
            SetData(reply.medalList, reply.activeMedalList, std::move(_callback));
        });
}

void PanelCharacterMedal::Start()
{
    TabCom->GetController("Contr_Tab")->onChange.Add(this, [this](ui::Event&) {
        // No medal of the old tab stays selected, so UpdateView starts the new tab at its first
        // item.
        _selected = 0;
        TryUpdateView();
    });
    ItemList->onItemClick.Add(this, [this](ui::Event&) { Select(_shown[ItemList->GetSelectedIndex()]); });
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}

// --- The wall

bool PanelCharacterMedal::IsWorn(int32_t medal) const
{
    // The map goes from place to medal, so the medal has to be sought among the values.
    return std::ranges::any_of(_actieveMedals, [medal](const auto& worn) { return worn.second == medal; });
}

int32_t PanelCharacterMedal::Count(int32_t medal) const
{
    const auto found = std::ranges::find(_medalList, medal, [](const auto& each) { return each->id; });
    return found == _medalList.end() ? 0 : (*found)->num;
}

void PanelCharacterMedal::UpdateView()
{
    constexpr int32_t FirstSecret = 2; // these tabs hide what the player hasn't won
    const int32_t tab = TabCom->GetController("Contr_Tab")->GetSelectedIndex();
    SetPage("TabTips_Text", tab);
    _shown.clear();
    ItemList->ReturnItems();
    for (const auto& medal : _medalList) {
        const LobbyAchievementMetal* row = Row(medal->id);
        // Tabs count from 0 and types from 1, so tab 0 shows type 1. A type 3 medal with none won
        // is left out of tab 2, while a type 1 medal with none won still appears in tab 0.
        if (row->type != tab + 1 || (tab >= FirstSecret && medal->num < 1)) continue;
        const Ref<ui::Container> item = ItemList->AddItem();
        ShowIcon(item, row->icon());
        item->SetText(row->name());
        item->GetController("IsWorn")->SetSelectedIndex(IsWorn(medal->id));
        item->GetController("IsOwned")->SetSelectedIndex(medal->num > 0);
        // Added once for each item and in the same order, since a click looks its medal up here by
        // index.
        _shown.push_back(medal->id);
    }
    SetPage("Empty_Text", !_shown.empty() ? "none" : tab == FirstSecret ? "events" : "honours");
    // Without items there is no medal to select, and _shown[0] below would be out of range.
    if (_shown.empty()) return;
    // Keeps the selection when the same tab is drawn again, as after wearing a medal; otherwise
    // the first item is taken and the list goes back to its top.
    const auto found = std::ranges::find(_shown, _selected);
    const auto index = found == _shown.end() ? 0 : found - _shown.begin();
    ItemList->SetSelectedIndex(static_cast<int>(index));
    if (found == _shown.end()) ItemList->ScrollTo(0);
    Select(_shown[index]);
}

// --- One medal

void PanelCharacterMedal::Select(int32_t medal)
{
    // Progress of another medal is dropped at once. Selecting the same medal again keeps it on
    // show until the new reply replaces it.
    if (std::exchange(_selected, medal) != medal) _data = {};
    ShowSelected();
    RequestMedalInfo();
}

// What the tables know shows at once, the player's progress when it arrives.
void PanelCharacterMedal::RequestMedalInfo()
{
    AskQuietly<LobbyAchievementMetalInfoReq, LobbyAchievementMetalInfoRep>(
        this, {.metalId = _selected}, [this, medal = _selected](const auto& reply) {
            if (medal != _selected) return; // the player has turned to a page without medals
            _data = Share(reply);
            ShowSelected();
        });
}

void PanelCharacterMedal::ShowSelected()
{
    const LobbyAchievementMetal* row = Row(_selected);
    // Once progress has arrived, the achievement's finished flag decides; until then the number of
    // medals owned stands in for it.
    const bool isOwned = _data ? _data->achievementState.isFinished : Count(_selected) > 0;
    SetPage("Wear_State", !isOwned ? "locked" : IsWorn(_selected) ? "worn" : "owned");
    ShowIcon(MedalIcon, row->icon());
    MedalName->SetText(row->name());
    MedalDes->SetText(ui::Marked{row->description()});
    MedalQuantity->SetText(std::to_string(Count(_selected)));
    EffectLabel->SetText(Medals::Effect(*row));
    ConditionLabel->SetText(Medals::Conditions(*row, _data ? &_data->achievementState : nullptr));
}

void PanelCharacterMedal::OnWearBtnClick(ui::Event&)
{
    Monitor::WearMedal(_selected);
    // The captured id and wanted state are those that were sent, so the reply is applied to that
    // medal even if the player selects another meanwhile.
    Ask<LobbyAchievementMetalWearReq, LobbyAchievementMetalWearRep>(
        this, {.wearMetalId = _selected, .isWear = !IsWorn(_selected)},
        [this, medal = _selected, isWorn = !IsWorn(_selected)](const auto&) { OnWorn(medal, isWorn); });
}

void PanelCharacterMedal::OnWorn(int32_t medal, bool isWorn)
{
    if (isWorn) {
        // Takes the lowest free place, counted from 1: with places 1 and 3 in use, the medal goes
        // to 2.
        int32_t place = 1;
        while (_actieveMedals.contains(place))
            place++;
        _actieveMedals[place] = medal;
    } else {
        const auto worn = std::ranges::find(_actieveMedals, medal, &Worn::Entry::second);
        // The key is copied before the call, so erase isn't given a reference into the entry that
        // it removes.
        if (worn != _actieveMedals.end()) _actieveMedals.erase(int32_t(worn->first));
    }
    // Keeps the session's copy in step with this panel, which has changed only its own map so far.
    Session::RoleData->activeMedals = _actieveMedals;
    TryUpdateView();
}

void PanelCharacterMedal::OnShareBtnClick(ui::Event&)
{
    const std::string name = Row(_selected)->name();
    // The link carries the id and shows the name: medal 12 becomes [url=PanelMedalDetailMain=12],
    // its name, [/url].
    ChatManager::Instance()->OpenChat({}, name, fmt::format("[url=PanelMedalDetailMain={}]{}[/url]", _selected, name));
}

void PanelCharacterMedal::OnCloseClick(ui::Event&)
{
    // Taken out of the field before closing, so the call after Close needs nothing from the panel
    // and a second click can't repeat it.
    const auto closed = std::exchange(_callback, {});
    Close();
    if (closed) closed();
}
