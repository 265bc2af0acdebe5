/*
 * Shows what a duty may do, one group of switches after another, and lets the chief save or reset
 * it. The tab picks the duty, and UpdateView builds the groups for it from the lobby's last
 * answer. Ticks live in the switches alone until they are saved, so an answer or new alliance data
 * is not drawn over them. Saving writes the ticks into the record and sends them to the lobby.
 */
#include "client/alliance/lobby/PanelLobbyGangPrivilege.h"

#include "client/alliance/lobby/PanelLobbyGangPrivilegeItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelLobbyGangPrivilege, nodes(ItemList, TabCom, ClearBtn), clicks(OnBtSaveClick, OnBtClearClick),
      controllers(Save_IsGrayed, IsChief));

void PanelLobbyGangPrivilege::Start()
{
    // Another tab means another duty, so the groups are built anew and unsaved ticks are dropped.
    TabCom->GetController("Contro_GangType")->onChange.Add(this, [this](ui::Event&) { TryUpdateView(); });
    SetStart();
    Request();
}

void PanelLobbyGangPrivilege::SetData(const Shared<LobbySelfGangInfoRep::Data>& gang)
{
    const std::string& own = Session::RoleData->_roleName;
    _isLeader = gang->_leaderName == own;
    for (const auto& member : gang->memberList)
        if (member->_name == own) _myDuty = member->duty.value;
    // The duty and the chief's flag are taken over in any case, but the redraw is skipped while
    // there are unsaved ticks, since it would wipe them out.
    if (!IsChanged()) SkeinPanel::SetData();
}

void PanelLobbyGangPrivilege::Request()
{
    AskToShow<LobbyGangPrivilegeReq, LobbyGangPrivilegeRep>(this, {}, [this](const LobbyGangPrivilegeRep::Data& reply) {
        // An answer that comes while the player is ticking is dropped as a whole. Storing it would
        // change the record that IsChanged compares the switches with.
        if (IsChanged()) return;
        _gangPrivilegeData = Share(reply);
        TryUpdateView();
    });
}

void PanelLobbyGangPrivilege::UpdateView()
{
    SetPage("IsChief", _isLeader);
    ClearBtn->SetGrey(_myDuty < ShownDuty()); // it works all the same
    _items.clear();
    ItemList->ReturnItems();
    // Null before the first answer, or when the answer doesn't have this duty. The list then stays
    // empty, and IsChanged is false without items.
    const auto* duty = _gangPrivilegeData ? _gangPrivilegeData->jobPrivilege.Get(ShownDuty()) : nullptr;
    if (!duty) return;
    for (const auto& [id, group] : (*duty)->groupPrivilege) {
        _items.push_back(SkeinManager::GListAddItemFromPool<PanelLobbyGangPrivilegeItem>(ItemList));
        _items.back()->SetData(group, [this] { ChangeSelectedState(); });
    }
    ChangeSelectedState();
}

bool PanelLobbyGangPrivilege::IsChanged() const
{
    return std::ranges::any_of(_items, [](const auto& item) { return item->OnChangeState(); });
}

void PanelLobbyGangPrivilege::ChangeSelectedState()
{
    SetPage("Save_IsGrayed", IsChanged());
}

void PanelLobbyGangPrivilege::OnBtSaveClick(ui::Event&)
{
    if (!_isLeader || !_gangPrivilegeData) return;
    Map<int32_t, int32_t> wanted;
    // Puts the switches of all groups into one map by privilege id, with 1 for on and 0 for off.
    for (const auto& item : _items)
        for (const auto& [id, isOpen] : item->GetTargetPrivilege())
            wanted[id] = isOpen;
    // The record takes the new values without waiting for an answer. After this the switches agree
    // with it, so IsChanged turns false and later answers are accepted again.
    Take(ShownDuty(), wanted);
    LobbyRequest<LobbyChangeDutyPrivilegeReq>(
        {.gangId = Session::RoleData->gangId, .targetDuty = ShownDuty(), .targetPrivilege = wanted});
    ChangeSelectedState();
}

void PanelLobbyGangPrivilege::Take(int32_t duty, const Map<int32_t, int32_t>& privileges)
{
    const auto* changed = _gangPrivilegeData->jobPrivilege.Get(duty);
    if (!changed) return;
    for (const auto& [groupId, group] : (*changed)->groupPrivilege)
        for (const auto& [id, privilege] : group->usablePrivilege)
            if (const int32_t* isOpen = privileges.Get(id)) privilege->isOpen = *isOpen;
}

void PanelLobbyGangPrivilege::OnBtClearClick(ui::Event&)
{
    if (!_isLeader) return;
    // The duty is fixed at the moment of the click, so a change of tab before the confirmation
    // doesn't reset another one.
    Confirm(
        this, "GANG_TIPS", Localization::Rich("GANG_TIPS_PRI"), [this, duty = ShownDuty()] { RestoreDefaults(duty); },
        OkOrNo);
}

void PanelLobbyGangPrivilege::RestoreDefaults(int32_t duty)
{
    Ask<LobbyDefaultDutyPrivilegeReq, LobbyDefaultDutyPrivilegeRep>(
        this, {.gangId = Session::RoleData->gangId, .targetDuty = duty}, [this](const auto&) {
            // Must come before Request: the redraw sets the switches back to the record, so that
            // IsChanged is false and the new answer isn't dropped.
            TryUpdateView();
            Request();
        });
}
