/*
 * Holds the fixed texts for the analytics reports as constants that need no object.
 * MonitorEvents.cpp uses TDParamString, under the short name Names, as keys of the values it
 * sends; the other three structs hold texts for buttons and facility commands. The right-hand
 * texts are what leaves the program, so a constant can be renamed freely, but a changed text
 * changes the report.
 */
#pragma once

// The names of what reports tell, and of the buttons they tell of.

struct TDParamString {
    // This text and the next are told apart by their constants: battle_id is normally the single
    // battle, battle_proto_id the battlefield. DataChanged puts the battlefield under both.
    static constexpr const char* battle_id = "battleId";
    static constexpr const char* battle_proto_id = "battleProtoId";
    static constexpr const char* battle_time = "battleTime";
    static constexpr const char* battle_day = "battleDay";
    static constexpr const char* map_pos_x = "map_pos_x";
    static constexpr const char* map_pos_y = "map_pos_y";
    static constexpr const char* selected_unit_num = "selected_unit_num";
    static constexpr const char* command_type_id = "command_type_id";
    static constexpr const char* battle_task_id = "battle_task_id";
    static constexpr const char* battle_task_tab_id = "battle_task_tab_id";
    static constexpr const char* gang_id = "gangId";
    static constexpr const char* gang_name = "gangName";
    static constexpr const char* apply_result = "apply_result";
    static constexpr const char* agree_or_not = "agree_or_not";
    static constexpr const char* invited_role_id = "invited_role_id";
    static constexpr const char* ui_pos = "ui_pos";
    static constexpr const char* kicked_role_id = "kicked_role_id";
    static constexpr const char* gang_badge_id = "gang_badge_id";
    static constexpr const char* gang_option_join_type = "gang_option_join_type";
    static constexpr const char* gang_option_min_battlescore_level = "gang_option_min_battlescore_level";
};

struct TDActivityButtonString {
    static constexpr const char* ResetRoulette = "ResetRoulette";
};

struct TDFacilityBuildQueueString {
    static constexpr const char* clearQueue = "ClearQueue";
    static constexpr const char* removeCommand = "RemoveCommand";
    static constexpr const char* topPriority = "TopPriority";
    static constexpr const char* viewFacility = "ViewFacility";
    // The three facilityCmd texts are repeated in TDFacilityBuildChooseString and should stay
    // equal there, so that a command reads the same in both groups.
    static constexpr const char* facilityCmdBuild = "build";
    static constexpr const char* facilityCmdUpgrade = "upgrade";
    static constexpr const char* facilityCmdRepair = "repair";
};

struct TDFacilityBuildChooseString {
    static constexpr const char* cancel = "Cancel";
    static constexpr const char* topPriority = "TopPriority";
    static constexpr const char* facilityUpgrade = "Upgrade";
    static constexpr const char* facilityRepaire = "Repaire";
    // Differs from the command below only in its capital letter, so the two constants are not
    // interchangeable in a report.
    static constexpr const char* facilityBuild = "Build";
    static constexpr const char* facilityCmdBuild = "build";
    static constexpr const char* facilityCmdUpgrade = "upgrade";
    static constexpr const char* facilityCmdRepair = "repair";
};
