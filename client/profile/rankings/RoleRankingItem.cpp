/*
 * Draws the part that player rows share and opens a menu on a tap. SetRole stores place and bean
 * for UpdateView, which a derived row can extend with its own texts.
 */
#include "client/profile/rankings/RoleRankingItem.h"

#include "client/chat/friends/RoleMenu.h"
#include "client/core/Session.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"

void RoleRankingItem::SetRole(int32_t place, const Shared<RoleRankListBean>& bean)
{
    _id = place;
    _rankBean = bean;
    SetData();
}

void RoleRankingItem::UpdateView()
{
    ShowPlace(_id, GRankText);
    ShowChange(_rankBean->fluctuate);
    SkeinTools::LoadCharacterIcon(GIconLoader, _rankBean->head(), _rankBean->headFrame);
    GRoleNameText->SetText(_rankBean->roleName());
    GGangNameText->SetText(_rankBean->gangName());
    SkeinTools::SetRoleLevelData(GLevelLabel, _rankBean->level);
    SkeinTools::SetRoleBattleLevelData(GRatingGradeLabel, _rankBean->battlescoreLevel);
    // Clears a highlight that a menu opened on the earlier content may have left.
    RefreshSelected(false);
}

void RoleRankingItem::OnItemClick(ui::Event& event)
{
    constexpr const char* WithoutGang = "--";
    if (_rankBean->roleId == Session::RoleId()) return;
    std::vector<std::string> entries{RoleMenu::Details, RoleMenu::PrivateChat, RoleMenu::AddFriend, RoleMenu::Block,
                                     RoleMenu::Mail};
    // Inviting needs a gang of one's own and a player whose raw name field holds "--".
    if (Session::EnterBattleData->gangId > 0 && _rankBean->_gangName == WithoutGang)
        entries.push_back(RoleMenu::InviteToGang);
    RefreshSelected(true);
    // The callback shares ownership of the bean, so the choice goes to the player tapped even if
    // the row shows another by then.
    UIManager::Instance()->ShowCommonPopUpMenu(
        event.place, std::move(entries), [self = Ref(this), role = _rankBean](int32_t, const std::string& entry) {
            if (self) self->RefreshSelected(false);
            RoleMenu::Choose(entry, {.id = role->roleId, .name = role->roleName()});
        });
}
