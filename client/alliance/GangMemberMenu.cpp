/*
 * Opens the popup menu for a member of an alliance, handles the alliance's own two entries through
 * the member's callbacks and passes every chosen entry to RoleMenu.
 */
#include "client/alliance/GangMemberMenu.h"

#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/panels/UIManager.h"

void GangMemberMenu::Show(engine::Vector2 place, std::vector<std::string> entries, Member member)
{
    if (!member.duties.empty()) entries.insert(entries.end(), {Duties, Kick});
    // The callback needs the menu, which the call returns only after taking the callback, so both
    // share this holder.
    const auto menu = std::make_shared<Ref<PanelCommonMenuDialog>>();
    *menu = UIManager::Instance()->ShowCommonPopUpMenu(
        place, std::move(entries), [menu, member = std::move(member)](int32_t index, const std::string& entry) {
            if (entry == Duties && *menu)
                (*menu)->ShowSecondMenu(index, member.duties, [member](int32_t duty) {
                    if (duty >= 0) member.changeDuty(duty);
                });
            if (entry == Kick) member.kick();
            RoleMenu::Choose(entry, member.role);
        });
}
