/*
 * Converts between the rule's values, which count from 1, and the indices of the boxes, which
 * count from 0.
 */
#include "client/alliance/JoinRule.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "config/tables/role.h"

void JoinRule::Fill(ui::ComboBox& strategies, ui::ComboBox& levels)
{
    strategies.SetItems({{Localization::Get("APPLY_OP_LB1"), ""}, {Localization::Get("APPLY_OP_LB2"), ""}});
    std::vector<ui::ComboBox::Item> names;
    for (int32_t i = 1; i <= MAXLEVEL; i++) {
        // A level without a row still gets an item, so that index 4 remains level 5.
        const LobbyRoleLevel* row = Config<TLobbyRoleLevel>().Get(i);
        names.push_back({row ? row->name() : "", ""});
    }
    levels.SetItems(std::move(names));
}

void JoinRule::ShowIn(ui::ComboBox& strategies, ui::ComboBox& levels) const
{
    // A value of 0 becomes index -1, and ReadFrom turns -1 back into 0.
    strategies.SetSelectedIndex(strategy - 1);
    levels.SetSelectedIndex(level - 1);
}

JoinRule JoinRule::ReadFrom(const ui::ComboBox& strategies, const ui::ComboBox& levels)
{
    return {strategies.GetSelectedIndex() + 1, levels.GetSelectedIndex() + 1};
}
