/*
 * Keeps one profile window and a map of the roles opened in it. A request shows its role in the
 * window that is there or in a new one; closing removes the role shown last and brings back one
 * that remains. With A opened and then B, closing B shows A again.
 */
#include "client/profile/CharacterInfoManger.h"

#include "client/core/Session.h"
#include "client/profile/role/PanelCharacterInfo.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/stage/Host.h"

Ref<PanelCharacterInfo> CharacterInfoManger::_panel;
Map<int64_t, CharacterInfoManger::CharacterInfoData> CharacterInfoManger::_characterInfo;

void CharacterInfoManger::RequestCharacterInfo(int64_t roleId, const std::string& roleName, int32_t depth)
{
    if (Session::IsTeachBattle) return;
    // A window that went with its scene took its roles along.
    if (!_panel) _characterInfo.clear();
    Show(roleId, {roleName, depth});
}

void CharacterInfoManger::Show(int64_t roleId, CharacterInfoData role)
{
    const auto manager = UIManager::Instance();
    if (!_panel) _panel = manager->AddPopupPanel<PanelCharacterInfo>();
    if (!_panel) return;
    if (role.Depth < 1) role.Depth = manager->GetMaxOrder() + 1;
    _panel->Owner().Get<ui::Host>()->SetOrder(role.Depth);
    // Stored after the depth is settled, so that a role that comes back gets the same order as
    // before.
    _characterInfo[roleId] = role;
    _panel->SetData(roleId, role.RoleName, [roleId] { OnClosed(roleId); });
}

void CharacterInfoManger::OnClosed(int64_t roleId)
{
    // Cleared first, so that Show opens a new window instead of filling the closed one.
    _panel = {};
    _characterInfo.erase(roleId);
    if (_characterInfo.empty()) return;
    const auto& [first, role] = *_characterInfo.begin();
    Show(first, role);
}
