#pragma once

#include "client/names.h"
#include "toolkit/widgets/ComboBox.h"

// How an alliance takes new members, and from which level on: what the player chooses in two boxes. Both values count
// from 1, as the servers have them; 0 for none.
struct JoinRule {
    int32_t strategy = 0; // as in LobbyGangSetApplyStrategy
    int32_t level = 0;    // of the lobby's roles

    static constexpr int32_t MAXLEVEL = 30;

    // What is chosen in them stays.
    static void Fill(ui::ComboBox& strategies, ui::ComboBox& levels);
    void ShowIn(ui::ComboBox& strategies, ui::ComboBox& levels) const;
    static JoinRule ReadFrom(const ui::ComboBox& strategies, const ui::ComboBox& levels);
};
