/*
 * Turns a value of a report enum into the name written for it in the source. REPORT_NAMES takes
 * one list and makes two things of it: the enum and an AllNames overload that returns the same
 * list as text. ReportName picks the overload by the type of its argument and walks the text to
 * the wanted name, so enum and text cannot drift apart. This holds while a value equals its place
 * in the list, so an enumerator with an explicit number would break it. The macro is undefined
 * after the last list, so new lists belong above that point.
 */
#pragma once

#include <string>
#include <string_view>

// The names under which reports arrive: those who read them know them by these.
#define REPORT_NAMES(Type, ...)                                                                                        \
    enum class Type { __VA_ARGS__ };                                                                                   \
    constexpr std::string_view AllNames(Type)                                                                          \
    {                                                                                                                  \
        return #__VA_ARGS__;                                                                                           \
    }

// To the analytics service.
REPORT_NAMES(DataAnalysisMonitorEvent, e_deviceModel, e_openActivity, e_activityTab1, e_activityTab2, e_openPaystore,
             e_changePaystoreTab, e_guide, e_enterBattle, e_enterGame, e_techTreeSelect, e_closeTechTreeSelect,
             e_startLoadAssetBundle, e_endLoadAssetBundle, e_confirmUpdateAssetBundle, e_startDownLoadUpdateAssetBundle,
             e_endDownLoadUpdateAssetBundle, e_version, e_openAnnouncement, e_newLogin, e_newLoginEnter,
             e_accountPlatfrom, e_loginUserAgreement, e_closeAnnouncement, e_triggerGuide, e_getRewardSevenDaysLogin,
             e_finishedGrowthActivity, e_finishedGrowthActivityTask, e_commandClicked, e_commandComfirmed,
             e_claimBattleTask, e_applyJoinGang, e_applyJoinGangResult, e_inviteJoinGang, e_approveGangApply,
             e_agreeGangInvite, e_quitGang, e_kickGangMember, e_createGang, e_dataChanged, e_clickActivityButton,
             e_facilityBuildQueue, e_facilityChooseEngineering, e_entry_click)

// To the social service. Most of these go nowhere any more.
REPORT_NAMES(
    MonitorEvent, BattleMissionCompleted, BattleLevelUp_new, Build_new, BuildGangBuilding, RemoveBuilding_new,
    RemoveAllianceBuilding_new, RepairBuilding_new, RepairAllianceBuilding_new, ProduceWeapon, CancelProduceWeapon,
    ChargeOpenStoreSuccess, ChargeOpenStoreFail, TrainTroop, CancelTrainTroop, Move_new, Attack_new, Enter_new,
    SetOut_new, SetOutFromCarrier_new, Occupy_new, Pacify_new, Abandon_new, Detect_new, ProduceSupply,
    CancelProduceSupply, Supply, AirDropSupply, AppointOfficer, UseTactic, RefillTacticPoint, ViewRewards,
    PurchaseInTradeStore, PurchaseInRookieStore, BackToLobby, DesertBattle, ChooseSection, CallForHelp_new, Transport,
    TransportAlliance, ViewMiniMap, DirectOnMiniMap, DirectToCoords, AddCoords, DeleteCoords, AddAllianceCoords,
    DeleteAllianceCoords, ScrollScreen, AddToGroup_new, DeleteFromGroup_new, NormalRecruit, NormalRecruit10,
    SpecialRecruit, SpecialRecruit10, EnhanceOfficer, EquipOfficer, DismissOfficer, LearnTactic, ResetTactic,
    CreateGang, DonateToAlliance, GetDonateBox_new, UpgradeAllianceBuilding_new, UpgradeScience_new, ChooseeScience_new,
    UpgradeWeaponTech_new, ModifyWeapon, RefreshAllianceRandomStore, BuyInAllianceRandomStore, ApplyLoots,
    CancelApplyLoots, DistributeLoots, BuyInLootStore, ProduceAllianceItem, CancelProduceAllianceItem, OpenAllianceGift,
    OpenAllianceGiftAll, DeleteAllianceGift, ExamineMember, SetAlliancePosition, ExamineAllianceHelp, ChooseBattleMode,
    ChooseStartNow_new, ChooseBattleServer_new, ChooseBattleServerEnter_new, RoleBattleCancelMatch,
    RoleBattleCreateGangRoom, RoleBattleEnterGangRoom, RoleBattleOpenGangRoom, RoleBattleCloseGangRoom,
    RoleBattleGangRoomStart, RoleBattleGangRoomCancelStart, RoleBattleGangRoomEnter, OpenChooseTacticUI_new,
    ChooseTactic_new, OpenChooseOfficersUI_new, ChooseOfficers_new, EnterBattleOk_new, EnterBattleBack_new,
    ActiveAllianceBattle_new, EnterAllianceBattleRoom_new, ViewAllianceBattleRoom_new, QuitAllianceBattleRoom_new,
    StartAllianceBattle_new, CancelStartAllianceBattle_new, EnterAllianceBattle_new, ProposeChallenge_new,
    ExamineChallenge_new, CompleteBattleTask_new, CompleteAchievement_new, FillTroop_new, CancelFillTroop_new,
    ExpandTroop_new, CancelExpandTroop_new, CmdAirDrop, CmdLanding, CmdCannonade, CmdCancelCannonade, CmdSetup,
    CmdCancelSetup, CmdCovert, CmdCancelCovert, CmdStrategyMove, CmdCancelStrategyMove, CmdAssault, CmdCancelAssault,
    CmdBomb, CmdCancelBomb, CmdGuardAir, CmdCancelGuardAir, CmdPatrol, CmdCancelPatrol, CmdGuard, CmdCancelGuard,
    CmdActorDetail, CmdHold, RoleRongYuLevel, GangZhanJiLevel, QuitGang, DissolveGang, BackToBattleFromGangBattleUI,
    DissolveTroop, RebuiltGangCity, ChangeName, AddFriend, ChangeHeadIcon, ChangeGangBadge, WearMedal, SendMail,
    SendGangMail, GetDayResultRewards, GetBattleResultRewards, ClickBBS, ClickFAQ, ClickContact, ClickFB, ClickTwitter,
    ClickZhanKuang, GuideStepFinished, SendChat, ChooseChatTab, UseChatEmotion, SkipTeachBattle, FirstEnterBattle,
    BeginDownloadConfig, EndDownloadConfig, BeginDownloadBundles, EndDownloadBundles, BeginGetGameCenterAccount,
    EndGetGameCenterAccount, BeginDownloadBattle, EndDownloadBattle, FreshmanLogin, FreshmanBeginDownloadBattle,
    FreshmanEndDownloadBattle, FreshmanClickStart, GetCDKey, ShareCDKey, OpenGame, ConnectGatewayOK, GetDataUrlOK,
    CheckAllMapVersionOK, CheckBundleVersionOK, ConnectError, ChatConnectFailed, FreshmanBattleStart,
    FreshmanBattleClosed, StartRoleBattle, StartGangBattle, RequestDiplomacy, ResponseRelationAlliance,
    ResponseRelationNeutrality, ApplyJoinGang, EnterLobby, EnterBattle, Surrendered, Rebirth,
    FirstTimeBeginDownloadConfig, FirstTimeEndDownloadConfig, FirstTimeBeginDownloadBundles,
    FirstTimeEndDownloadBundles, BeginLogin, LoginSuccess, FirstTimeBeginLogin, FirstTimeLoginSuccess,
    BeginLobbyTechGuide, BeginBattlefieldTechGuide, BeginBattlefieldGangGuide, BeginLobbyGangGuide, StopLobbyTechGuide,
    StopBattlefieldTechGuide, StopBattlefieldGangGuide, StopLobbyGangGuide, FreshPlayer_FirstOpenGame,
    FreshPlayer_PrepareData, FreshPlayer_ConfigDataReady, FreshPlayer_LanguageDataReady, FreshPlayer_AssetBundleReady,
    FreshPlayer_DownloadConfigErr, FreshPlayer_DownloadLanguageErr, FreshPlayer_DownloadBundleErr,
    FreshPlayer_ChooseLoginType, EnterGame, BeginDownloadResource, EndDownloadResource, CompleteTutorial, SkipTutorial,
    GetDeadlineReward, OpenVideoUrl, OpenVideoTab, VideoClick, VideoDownload)

// Steps of the first start on a device.
REPORT_NAMES(FreshPlayerOp, FirstOpenGame, PrepareData, ConfigDataReady, LanguageDataReady, AssetBundleReady,
             DownloadConfigErr, DownloadLanguageErr, DownloadBundleErr, ChooseLoginType)

REPORT_NAMES(RewardType, Achievement, DiamondBox, DayDiamonds, ExtraDayDiamonds, DayResult, Mail)

REPORT_NAMES(BattleResult, None, Champion, Win, Lose)

REPORT_NAMES(EJoinGangApplyResult, None, Success, Wait, Fail)
REPORT_NAMES(EGangOptionJoinType, None, Auto, Need_Approval)

#undef REPORT_NAMES

// The number of a value without a name.
template <class Type>
std::string ReportName(Type value)
{
    // AllNames ignores the value: its type alone selects the list, and an enum without such an
    // overload does not compile here. The view points into a string literal, so it can be
    // shortened step by step without copying and stays valid throughout.
    std::string_view names = AllNames(value);
    // Each round drops one name from the front, so after as many rounds as the value says, the
    // wanted name stands first. For BattleResult::Win, which is 2, "None, Champion, Win, Lose"
    // becomes "Champion, Win, Lose" and then "Win, Lose". The test for empty ends the loop early
    // when the value lies beyond the list.
    for (int i = 0; i < static_cast<int>(value) && !names.empty(); i++) {
        // Finding no comma means that the last name is in front and that this round would step
        // past it.
        const size_t comma = names.find(',');
        // The cut is two characters on because the preprocessor turns the space or line break
        // between two names into a single blank. A list written without that space would lose the
        // first letter of the next name. A comma after the last name, legal in an enum, would put
        // the cut beyond the end, where substr throws.
        names = comma == names.npos ? std::string_view() : names.substr(comma + 2);
    }
    // A value past the end has used up the text: for a BattleResult of 4 the fourth round finds no
    // comma after "Lose" and leaves nothing, so "4" is returned. Negative values need their own
    // test because they skip the loop with the text untouched: -1 would otherwise come out as
    // "None".
    if (static_cast<int>(value) < 0 || names.empty()) return std::to_string(static_cast<int>(value));
    // Behind the last name there is no comma; find then gives npos and substr takes the whole
    // rest, so "Lose" comes out complete.
    return std::string(names.substr(0, names.find(',')));
}
