/*
 * Holds one table for each name in Order and fills them either file by file through ParseConfig or
 * all at once from a cache file. The place of a table in _tables is its place in ConfigTables(),
 * and lookups by type or by file name both come down to that index. A filled set is given to Use,
 * which makes it the current one and keeps the set before alive. The code takes no locks, so calls
 * that replace or clear sets must not overlap with readers on other threads.
 */
#include "client/core/ConfigSets.h"

#include "config/tables/Table.h"
#include "engine/Log.h"
#include "engine/files/Files.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

using engine::Files;
using engine::Log;
using qvio::ByteView;

namespace {

// In the order in which the cache file holds them.
constexpr const char* Order = R"(
    tcombatarmytype tgoods tech tbuilding_cost drops tpolicy tbuff tlobbygangbuild tlobbygangbuildlevel
    tlobbyganglevel tlobbytechlevel tgangduty tgangfirstfunction tgangprivilege trolelevel tlobbyrandom tofficer
    tofficer_skill tofficer_enhance tofficer_enhance_level tofficerrank tofficerequiment tofficer_rank_pro
    tlobby_gang_refit_tech tlobby_gang_refit_tech_level tcomponent_enhance tcombat_army_group tarmy_product_cost
    tweapon_product_cost tcommand_type tarmy_organization tforbidden_phrase tterrain_decoration tmission
    tmission_chapter tcurrency_cost tlobby_gang_award_level tlobby_gang_techinfo tgang_member_share_goods
    tlobby_achievement tlobby_achievement_steps tlobby_achievement_metal tarmy_designation tlobby_achievement_head
    tlobby_role_head tinput_guide tinput_loadingtip tpush_switch tMilitaryTraining tfunctionOpenLimit
    tbattlefield_end_description tlobby_tech_cost tlobby_tech_info tcombat_defence_type taudio_effect_cmd
    tlobby_gang_badge_enum tlobby_role_level tkill_rewards tmap_terrain_effect tlobby_role_battlescore_level
    tlobby_gang_battlescore_level tcity_product_rate tbattlefield_camp_stage_prize tarmy_building_product
    tclient_config tdevice_unsupported tbattlefield_cup tBattlefield_prize_poor_distributionl tweapon_lock_cost
    tleader_ship_point_level tbattlefield tdaily_sign tofficer_info_new tofficer_level_new tofficer_property_new
    tpay_prototype tbattlefield_giftpackage tbattlefield_giftpackage_info tlobby_giftbag tlobby_shop
    tbattle_tech_trees_cost tbattle_tech_trees_info tbattle_tech_trees_level tskill_weapon ttech_trees_info
    ttech_trees_level ttech_trees_cost tcombat_weapon_skin tguide_config tcombat_expression tweapon_map_effect
    tmissionguide_config tinit_g_config ttech_skin_info ttech_skin_property tactivity_info tactivity_task
    tfacilities_classified_labels tfacilities_build_condition tcombat_weapon_info teffect tskills trank_activity
    tactivity_hint trank_type trank_reward tdiploma_ranking_list tcompetition_season_reward
    tcompetition_season_rating tcompetition_season tcity_logo tprompt_window tjump_logic texchange_task tvideo_index
    tcolor_number tbattle_plot tleague_match_active tbattlefield_activity tbattlefield_reward
    tbattlefield_day_reward tentry_index tsurvey tmap_data_editor tspecial_city_rules tmonthcard
    tcondition_giftpackage tplayintro tdan_match_active tskin_set tskin_set_effect tactivity_lobby_calendar
    tactivity_battlefield_calendar tbattlefield_marking tmarquee tchatbox tleague_match_time tguide_effect_dialogue
    tguide_effect_tap tguide_main tactivity_sevendays_login tguide_effect_point_dialogue tcompetition_season_intro
    tbattlepass_reward tbattlepass tpay_prototype_rmb_translate trandom_activity trandom_goods tactivity_ranking
    tlobby_shop_show_type_time tlobby_role_frame tdaily_sign_total tactivity_flip_card tcombo_giftbag
    tactivity_spinner tgoods_type tofficer_quality_enum tofficer_star_lv tofficer_tag_enum tactivity_draw_officer
    tactivity_draw_officer_frequency_reward tactivity_draw_officer_preview tofficer_return tdaily_merit_task
    tentry_links tcombat_army_type_display tbuilding_state_display tlog_template tnpc_refresh tbattlefield_first_win
    trole_level tarmy_upLevel_cost tcombat_army_type_new
)";

// Brings the entries of config::ConfigFiles() into the order of the names above. This is done
// once, and each set uses the same result, so an index means the same table in all of them.
std::span<const config::ConfigFile> ConfigTables()
{
    static const std::vector<config::ConfigFile> tables = [] {
        const auto files = config::ConfigFiles();
        std::vector<config::ConfigFile> ordered;
        // Extraction splits at any white space, so the line breaks in Order have no meaning. The
        // sequence has: a name added, removed or moved changes the layout of the cache file.
        std::istringstream order(Order);
        for (std::string name; order >> name;)
            ordered.push_back(*std::ranges::find(files, name, &config::ConfigFile::file));
        return ordered;
    }();
    return tables;
}

// Only a view: the text must outlive whatever reads from it.
ByteView Bytes(const std::string& text)
{
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

}

std::unique_ptr<const ConfigSets> ConfigSets::current;
std::vector<std::unique_ptr<const ConfigSets>> ConfigSets::replaced;

void ConfigSets::Use(std::unique_ptr<const ConfigSets> set)
{
    // The set is moved and not destroyed, so references to its tables stay valid. Each replacement
    // therefore holds its memory until Clear.
    if (current) replaced.push_back(std::move(current));
    current = std::move(set);
}

void ConfigSets::Clear()
{
    // References and pointers into the current and the replaced sets end here. Config() then
    // answers from the empty set.
    current.reset();
    replaced.clear();
}

const ConfigSets& ConfigSets::CurrentOrEmpty()
{
    // Lets Config() return a reference before anything is loaded. A caller who keeps that
    // reference goes on seeing the empty table after Use, so it should be fetched anew.
    static const ConfigSets empty;
    return current ? *current : empty;
}

ConfigSets::ConfigSets()
{
    for (const config::ConfigFile& table : ConfigTables())
        _tables.emplace_back(table.type->make(false));
}

size_t ConfigSets::PlaceOf(const qvio::Type& type)
{
    const auto all = ConfigTables();
    // Compares the addresses of the type descriptions, not their names. GetConfig keeps the place
    // in a static, so the search runs once for each table type and the answer serves every set.
    const auto found = std::ranges::find(all, &type, &config::ConfigFile::type);
    if (found == all.end()) throw std::logic_error(std::string(type.name) + " is no config table");
    return static_cast<size_t>(found - all.begin());
}

const void* ConfigSets::Find(std::string_view file, const qvio::Type*& type) const
{
    const auto all = ConfigTables();
    const auto found = std::ranges::find(all, file, &config::ConfigFile::file);
    if (found == all.end()) return nullptr;
    // Set only when the table is found; otherwise the caller's pointer is left as it was. The
    // table comes back untyped, so this is what tells the caller how to treat it.
    type = found->type;
    return _tables[static_cast<size_t>(found - all.begin())].get();
}

bool ConfigSets::ParseConfig(std::string_view file, ByteView bytes)
{
    const qvio::Type* type = nullptr;
    // Find is const and gives a const pointer. The set is not const in this method, so its table
    // may be written to.
    void* table = const_cast<void*>(Find(file, type));
    if (!table) {
        Log::Warning("table:{} do not exsit in client", file);
        // Counts as success, so that one file without a table doesn't make the caller take the
        // archive for a bad one.
        return true;
    }
    try {
        qvio::OctetsStream os(bytes);
        // Reads straight into the table of the set, so after an exception the table may be partly
        // filled.
        type->unmarshal(table, os);
        return true;
    } catch (const std::exception& failure) {
        Log::Error("{}", failure.what());
        return false;
    }
}

void ConfigSets::LoadFromFile(const std::string& fileName)
{
    const auto file = Files::Read(Files::DataFolder() / fileName);
    if (!file) throw std::runtime_error(fileName + " can't be read");
    // The stream reads from the bytes of file, which therefore has to live until the last table is
    // done.
    qvio::OctetsStream os(Bytes(*file));
    // The version comes first, then the tables without names or a count, just as SaveToFile writes
    // them. Nothing but the order tells which table the next bytes belong to.
    os.Unmarshal(_version);
    // Reading beyond the end gives empty tables: they must not pass for the real ones.
    for (size_t i = 0; i < _tables.size(); ++i) {
        // Asked before each table: when the bytes end after the second of three tables, the third
        // round throws instead of leaving that table empty.
        if (os.Eos()) throw std::runtime_error(fileName + " is cut");
        ConfigTables()[i].type->unmarshal(_tables[i].get(), os);
    }
    // Bytes that are left over come, for example, from a file written with more tables than this
    // client has.
    if (!os.Eos()) throw std::runtime_error(fileName + " holds other tables");
}

bool ConfigSets::SaveToFile(const std::string& fileName) const
{
    qvio::OctetsStream os;
    os.Marshal(_version);
    for (size_t i = 0; i < _tables.size(); ++i)
        ConfigTables()[i].type->marshal(_tables[i].get(), os);
    // A view of what os holds, so os must stay until Write has returned.
    const ByteView bytes = os.Written();
    return Files::Write(Files::DataFolder() / fileName, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}
