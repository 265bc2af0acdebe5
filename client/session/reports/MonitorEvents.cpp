// What the analytics service is told. The names of events and values are those under which its readers know them.

#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/reports/Monitor.h"
#include "client/session/reports/MonitorTexts.h"
#include "engine/maths/Vector.h"
#include "protocol/messages/common/map.h"

using enum DataAnalysisMonitorEvent;
using Names = TDParamString;

// Fills in the four values that describe the battle and overwrites any of the same name already
// there, so callers add their own values afterwards, as InBattle does.
void Monitor::SetBattleCommonProperties(ReportValues& values)
{
    // There may be no entry data. The two ids are then reported as 0, while time and day are still
    // asked of CurrentBattle.
    const auto& entry = Session::EnterBattleData;
    // The two ids are easily confused: entry->id is that of this one battle, entry->battleId that
    // of the battlefield it is played on. With id 5012 on battlefield 106 the report says battleId
    // 5012 and battleProtoId 106.
    values[Names::battle_id] = entry ? entry->id : 0;
    values[Names::battle_proto_id] = entry ? entry->battleId : 0;
    values[Names::battle_time] = CurrentBattle::getBattleTime();
    values[Names::battle_day] = int64_t{CurrentBattle::getBattleDay()};
}

// With the battle that the player is in, or was in last.
static ReportValues InBattle(const ReportValues& own)
{
    // The order matters: the common values go in first and the caller's are copied over them, so a
    // caller can replace a common value by giving the same name. DataChanged depends on this for
    // its battle id.
    ReportValues values;
    Monitor::SetBattleCommonProperties(values);
    for (const auto& [name, value] : own)
        values[name] = value;
    return values;
}

// Activities have one name in all reports, whatever the player's language.
static std::string InChinese(const std::string& name)
{
    // The key is handed to the lookup along with the name and serves as the fallback when no
    // Chinese text comes back, so a missing translation does not stop the report. It starts empty,
    // and stays a usable name only if the lookup fills it.
    std::string key;
    const std::string text = Localization::GetChineseValue(name, key);
    return text.empty() ? key : text;
}

// --- Start and login

void Monitor::SetStartLoadAssetBundle()
{
    AddDataEvent(e_startLoadAssetBundle);
}

// No state is kept between the start and the end of loading, so an end is sent even if no start
// was. The bundle milestones of the social service differ: there an end without a beginning is
// dropped.
void Monitor::SetEndLoadAssetBundle()
{
    AddDataEvent(e_endLoadAssetBundle);
}

void Monitor::SetConfirmUpdateAssetBundle()
{
    AddDataEvent(e_confirmUpdateAssetBundle);
}

void Monitor::SetStartDownLoadUpdateAssetBundle()
{
    AddDataEvent(e_startDownLoadUpdateAssetBundle);
}

void Monitor::SetEndDownLoadUpdateAssetBundle()
{
    AddDataEvent(e_endDownLoadUpdateAssetBundle);
}

void Monitor::SetAccountLoginPlatform(const std::string& platform)
{
    AddDataEvent(e_accountPlatfrom, {{"accountPlatfrom", platform}});
}

void Monitor::SetLoginUserAgreement(bool isSelected)
{
    AddDataEvent(e_loginUserAgreement, {{"isSelected", isSelected}});
}

// Opening and closing are two separate events without values, not one event with a flag.
void Monitor::SetAnnouncementInfo(bool isOpen)
{
    AddDataEvent(isOpen ? e_openAnnouncement : e_closeAnnouncement);
}

// Does nothing for an account that the session does not mark as new, so the caller need not check
// that first.
void Monitor::SetNewLoginEnter()
{
    if (Session::IsNewAccount) AddDataEvent(e_newLoginEnter);
}

// --- Lobby, shop and activities

void Monitor::SetOpenPayStore()
{
    AddDataEvent(e_openPaystore);
}

void Monitor::SetChangePayStore(const std::string& tabType)
{
    AddDataEvent(e_changePaystoreTab, {{"tabType", tabType}});
}

void Monitor::SetOpenAcivity(const std::string& activityType)
{
    // Lobby is turned into a bool so that the report says whether there is a lobby at this moment.
    // The same flag goes with both tab events below.
    AddDataEvent(e_openActivity, {{"activityType", activityType}, {"isInLobby", bool(Session::Lobby)}});
}

void Monitor::SetChangeAcivityTab1(int32_t activityId)
{
    AddDataEvent(e_activityTab1, {{"activityId", activityId}, {"isInLobby", bool(Session::Lobby)}});
}

// Unlike the first tab, which is reported by number, this one is reported by name and therefore
// has to pass through InChinese to be the same for players of different languages.
void Monitor::SetChangeAcivityTab2(const std::string& activityName)
{
    AddDataEvent(e_activityTab2, {{"activityName", InChinese(activityName)}, {"isInLobby", bool(Session::Lobby)}});
}

// Only the activity's name is translated. The button's name is sent as given, so callers should
// pass a fixed text such as those in TDActivityButtonString and not the label on the screen.
void Monitor::SetActivityBtnClick(const std::string& activityName, const std::string& buttonName)
{
    AddDataEvent(e_clickActivityButton, {{"activityName", InChinese(activityName)}, {"buttonname", buttonName}});
}

void Monitor::GetRewardSevenDaysLogin(int32_t day)
{
    AddDataEvent(e_getRewardSevenDaysLogin, {{"day", day}});
}

void Monitor::FinishedGrowthActivity(int32_t activityId)
{
    AddDataEvent(e_finishedGrowthActivity, {{"activityId", activityId}});
}

void Monitor::FinishedGrowthActivityTask(int32_t taskId)
{
    AddDataEvent(e_finishedGrowthActivityTask, {{"taskId", taskId}});
}

void Monitor::SetSelectTree(int32_t treeType)
{
    // The tree type goes out as text, so 3 arrives as "3", whereas activity and task ids are sent
    // as numbers. Changing the kind of value would change what readers receive.
    AddDataEvent(e_techTreeSelect, {{"treeType", std::to_string(treeType)}});
}

void Monitor::SetCloseTechTreeSelect()
{
    AddDataEvent(e_closeTechTreeSelect);
}

void Monitor::SetEntryLinkClick(int32_t entryId, bool isNew, bool hasRedDot, bool isListFolded, int32_t battleId,
                                int32_t battleProtoId, int64_t battleTime, int64_t battleDay)
{
    // The battle passed in goes under battleid, battleprotoid, battletime and battleday. These
    // differ in case from the names that InBattle sets, so both groups stand side by side in the
    // report and the caller's values do not replace the session's.
    AddDataEvent(e_entry_click, InBattle({{"entry_id", entryId},
                                          {"entry_is_new", isNew},
                                          {"entry_has_red_dot", hasRedDot},
                                          {"entry_list_folded", isListFolded},
                                          {"battleid", battleId},
                                          {"battleprotoid", battleProtoId},
                                          {"battletime", battleTime},
                                          {"battleday", battleDay}}));
}

// --- Tutorial

void Monitor::SetGuideStep(int32_t step, int32_t stepPart)
{
    // The two overloads send different events: with a part it is e_guide, without one
    // e_triggerGuide, whose step is named triggerStep. Leaving out the second argument therefore
    // changes the event and not just its detail.
    AddDataEvent(e_guide, {{"step", step}, {"stepPart", stepPart}});
}

void Monitor::SetGuideStep(int32_t step)
{
    AddDataEvent(e_triggerGuide, {{"triggerStep", step}});
}

// --- Alliances

static ReportValues OfGang(int64_t gangId, const std::string& gangName, ReportValues own)
{
    // The caller's values are taken by value and extended here, then InBattle adds the battle
    // around them. Ids are written as text, which keeps each digit: 9007199254740993 read as a
    // double would turn into 9007199254740992.
    own[Names::gang_id] = std::to_string(gangId);
    own[Names::gang_name] = gangName;
    return InBattle(own);
}

void Monitor::ApplyJoinGang(int64_t gangId, const std::string& gangName, const std::string& uiPos)
{
    AddDataEvent(e_applyJoinGang, OfGang(gangId, gangName, {{Names::ui_pos, uiPos}}));
}

void Monitor::ApplyJoinGangResult(int64_t gangId, const std::string& gangName, EJoinGangApplyResult result)
{
    // The result passes through GetEventTypeStr, so the enum itself is not handed over as a value.
    AddDataEvent(e_applyJoinGangResult, OfGang(gangId, gangName, {{Names::apply_result, GetEventTypeStr(result)}}));
}

void Monitor::InviteJoinGang(int64_t gangId, const std::string& gangName, int64_t invitedRoleId,
                             const std::string& uiPos)
{
    AddDataEvent(
        e_inviteJoinGang,
        OfGang(gangId, gangName, {{Names::invited_role_id, std::to_string(invitedRoleId)}, {Names::ui_pos, uiPos}}));
}

// A refusal is reported as well as a consent: the flag is sent as a value and does not decide
// whether the event goes out. AgreeGangInvite works the same way.
void Monitor::ApproveGangApply(int64_t gangId, const std::string& gangName, int64_t invitedRoleId, bool agrees,
                               const std::string& uiPos)
{
    AddDataEvent(e_approveGangApply, OfGang(gangId, gangName,
                                            {{Names::invited_role_id, std::to_string(invitedRoleId)},
                                             {Names::agree_or_not, agrees},
                                             {Names::ui_pos, uiPos}}));
}

void Monitor::AgreeGangInvite(int64_t gangId, const std::string& gangName, bool agrees, const std::string& uiPos)
{
    AddDataEvent(e_agreeGangInvite, OfGang(gangId, gangName, {{Names::agree_or_not, agrees}, {Names::ui_pos, uiPos}}));
}

void Monitor::QuitGang(int64_t gangId, const std::string& gangName, const std::string& uiPos)
{
    AddDataEvent(e_quitGang, OfGang(gangId, gangName, {{Names::ui_pos, uiPos}}));
}

// The kicked player's id comes first here, while InviteJoinGang and ApproveGangApply take the
// player after the gang's name. Both ids are int64_t, so the compiler does not notice if they are
// swapped.
void Monitor::KickGangMember(int64_t kickedRoleId, int64_t gangId, const std::string& gangName,
                             const std::string& uiPos)
{
    AddDataEvent(
        e_kickGangMember,
        OfGang(gangId, gangName, {{Names::kicked_role_id, std::to_string(kickedRoleId)}, {Names::ui_pos, uiPos}}));
}

void Monitor::CreateGang(int64_t gangId, const std::string& gangName, int64_t badgeId, EGangOptionJoinType joinType,
                         int32_t minBattleScoreLevel)
{
    // Badge and join type are sent as text, the lowest level allowed as a number.
    AddDataEvent(e_createGang, OfGang(gangId, gangName,
                                      {{Names::gang_badge_id, std::to_string(badgeId)},
                                       {Names::gang_option_join_type, GetEventTypeStr(joinType)},
                                       {Names::gang_option_min_battlescore_level, minBattleScoreLevel}}));
}

// --- Battles

void Monitor::SetEnterBattleScene(int32_t battleId)
{
    // Sends the id it is given and adds nothing from the session, so it does not depend on the
    // entry data being set.
    AddDataEvent(e_enterBattle, {{"battleId", battleId}});
}

void Monitor::SetEnterGame()
{
    AddDataEvent(e_enterGame);
}

void Monitor::ClaimBattleTask(int32_t taskId, int32_t tabId)
{
    AddDataEvent(e_claimBattleTask, InBattle({{Names::battle_task_id, taskId}, {Names::battle_task_tab_id, tabId}}));
}

void Monitor::DataChanged(const std::string& title, const std::string& param, int32_t weaponType)
{
    // Without entry data the user and the battle are both reported as 0, and the event is still
    // sent.
    const auto& entry = Session::EnterBattleData;
    // The battle id given below wins because InBattle copies the caller's values last. For battle
    // 5012 on battlefield 106, battleId and battleProtoId both say 106 in this report.
    AddDataEvent(e_dataChanged, InBattle({{"title", title},
                                          {"parma", param},
                                          {"weaponType", weaponType},
                                          {"userId", int64_t{entry ? entry->userId : 0}},
                                          // Of the battlefield, unlike that of all other reports.
                                          {Names::battle_id, int64_t{entry ? entry->battleId : 0}},
                                          {"serverTime", ReportTime{ServerClock::Calendar()}}}));
}

// --- Orders

static ReportValues OfCommand(int32_t command, int32_t selected, const Vector2D& place)
{
    // Clicked and confirmed orders both take their values from here, so a change shows in both
    // events. The place is cut down to whole numbers by ToInt.
    return InBattle({{Names::command_type_id, command},
                     {Names::selected_unit_num, selected},
                     {Names::map_pos_x, ToInt(place.x)},
                     {Names::map_pos_y, ToInt(place.y)}});
}

void Monitor::SetCommandClicked(int32_t command, int32_t selected, const Vector2D& place)
{
    AddDataEvent(e_commandClicked, OfCommand(command, selected, place));
}

// Nothing ties a confirmation to the click before it: each call is a report of its own, and a
// click that is never confirmed simply stays alone.
void Monitor::SetCommandComfirmed(int32_t command, int32_t selected, const Vector2D& place)
{
    AddDataEvent(e_commandComfirmed, OfCommand(command, selected, place));
}

// Button and facility command are both strings and stand in the opposite order in
// SetFacilityChoose, so a call copied from one to the other still compiles with the two mixed up.
void Monitor::SetFacilityBuildQueue(int32_t weaponId, int32_t level, int32_t queueCount, const std::string& buttonId,
                                    const std::string& facilityCmdId, int32_t facilityType, int32_t facilityLevel)
{
    AddDataEvent(e_facilityBuildQueue, InBattle({{"weaponId", int64_t{weaponId}},
                                                 {"troop_level", level},
                                                 {"queue_item_num", queueCount},
                                                 {"button_id", buttonId},
                                                 {"facility_cmd_id", facilityCmdId},
                                                 {"facilitytype", facilityType},
                                                 {"facilitylevel", facilityLevel}}));
}

void Monitor::SetFacilityChoose(int32_t facilityType, int32_t facilityLevel, const std::string& facilityCmdId,
                                const std::string& buttonId, bool isTop, int32_t weaponId, int32_t level,
                                int32_t queueCount, int32_t distance)
{
    // The weapon is called weaponid here and weaponId in SetFacilityBuildQueue. Readers know each
    // event by its own names, so bringing them into line would break what they look for.
    AddDataEvent(e_facilityChooseEngineering, InBattle({{"facilitytype", facilityType},
                                                        {"facilitylevel", facilityLevel},
                                                        {"facility_cmd_id", facilityCmdId},
                                                        {"button_id", buttonId},
                                                        {"set_as_top_priority", isTop},
                                                        {"weaponid", weaponId},
                                                        {"troop_level", level},
                                                        {"queue_item_num", queueCount},
                                                        {"troop_distance", distance}}));
}
