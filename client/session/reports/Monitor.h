#pragma once

#include "client/session/reports/AnalyticsService.h"
#include "client/session/reports/MonitorEvent.h"
#include "client/session/reports/SilentReports.h"

enum class LoadingStep;
namespace qv {
struct Mission;
struct Vector2D;
}

// Tells the makers what players do. A feature reports each moment that has a method here with one call, where it
// happens: Monitor::SetSelectTree(type). What a report has in common with others (the battle, its day) is added by
// itself. A test that derives from AnalyticsService reads what was sent.
class Monitor : public SilentReports {
public:
    // Each time the client starts anew.
    static void Init();
    static bool IsInit;

    // Who plays. After the lobby's login, and after that of the account.
    static void Login();
    static void Register() { Login(); }
    static void CalibrateTime();
    static void SetUserId(const std::string& userId);
    static void SetIsHDProperty();
    static void SetVersionProperty();
    static void SetNewLoginInfo();
    static void SetDeviceModel();
    static void SetSuperProperties(const ReportValues& values);

    // The alliance that a feature has asked something of, until the answer is reported.
    struct MonitorContext {
        struct GangContext {
            int64_t GangId = 0;
            std::string GangName = "Default";
        };
        GangContext gangContext;
    };
    static MonitorContext context;

    // Purchases: the order, and what it costs in the store's currency.
    struct ChargeInfo {
        std::string orderId, iapId;
        double currencyAmount = 0;
        std::string currencyType;
        double virtualCurrencyAmount = 0; // diamonds
        std::string paymentType;
        bool success = false;
    };
    static std::map<std::string, ChargeInfo> chargeDic;
    static void ChargeRequest(const std::string& orderId, const std::string& iapId, double currencyAmount,
                              const std::string& currencyType, double virtualCurrencyAmount,
                              const std::string& paymentType);

    // --- Start and login
    static void FreshPlayerLoginDetail(FreshPlayerOp step);
    static void SetStartLoadAssetBundle();
    static void SetEndLoadAssetBundle();
    static void SetConfirmUpdateAssetBundle();
    static void SetStartDownLoadUpdateAssetBundle();
    static void SetEndDownLoadUpdateAssetBundle();
    static void BeginDownloadConfig(bool isFirstTime);
    static void EndDownloadConfig();
    static void BeginDownloadBundles();
    static void EndDownloadBundles();
    static void SetAccountLoginPlatform(const std::string& platform);
    static void SetLoginUserAgreement(bool isSelected);
    static void BeginLogin(const std::string& loginType);
    static void LoginSuccess();
    static void SetAnnouncementInfo(bool isOpen);
    static void SetNewLoginEnter();

    // --- Lobby, shop and activities
    static void EnterLobby();
    static void ChangeName();
    static void SetOpenPayStore();
    static void SetChangePayStore(const std::string& tabType);
    static void SetOpenAcivity(const std::string& activityType);
    static void SetChangeAcivityTab1(int32_t activityId);
    static void SetChangeAcivityTab2(const std::string& activityName);
    static void SetActivityBtnClick(const std::string& activityName, const std::string& buttonName);
    static void GetRewardSevenDaysLogin(int32_t day);
    static void FinishedGrowthActivity(int32_t activityId);
    static void FinishedGrowthActivityTask(int32_t taskId);
    static void SetSelectTree(int32_t treeType);
    static void SetCloseTechTreeSelect();
    // Whether the player has opened it before, whether its red point shows, and whether the list is unfolded.
    static void SetEntryLinkClick(int32_t entryId, bool isNew, bool hasRedDot, bool isListFolded, int32_t battleId,
                                  int32_t battleProtoId, int64_t battleTime, int64_t battleDay);
    static void MissionCompleted(const qv::Mission& mission);
    static void MissionCompleted(const std::string& missionId);

    // --- Tutorial
    static void SetGuideStep(int32_t step, int32_t stepPart);
    static void SetGuideStep(int32_t step);
    static void SkipTeachBattle();
    static void FreshmanClickStart();

    // --- Alliances. `uiPos` is the class of the window.
    static void ApplyJoinGang();
    static void ApplyJoinGang(int64_t gangId, const std::string& gangName, const std::string& uiPos);
    static void ApplyJoinGangResult(int64_t gangId, const std::string& gangName, EJoinGangApplyResult result);
    static void InviteJoinGang(int64_t gangId, const std::string& gangName, int64_t invitedRoleId,
                               const std::string& uiPos);
    static void ApproveGangApply(int64_t gangId, const std::string& gangName, int64_t invitedRoleId, bool agrees,
                                 const std::string& uiPos);
    static void AgreeGangInvite(int64_t gangId, const std::string& gangName, bool agrees, const std::string& uiPos);
    static void QuitGang() {}
    static void QuitGang(int64_t gangId, const std::string& gangName, const std::string& uiPos);
    static void KickGangMember(int64_t kickedRoleId, int64_t gangId, const std::string& gangName,
                               const std::string& uiPos);
    static void CreateGang(int64_t gangId, const std::string& gangName, int64_t badgeId, EGangOptionJoinType joinType,
                           int32_t minBattleScoreLevel);

    // --- Battles
    static void SetEnterBattleScene(int32_t battleId);
    static void SetEnterGame();
    static void EnterGameScene();
    static void EnterBattle(int32_t battleProtoId, int32_t battleLevel, int32_t cityCount, int32_t otherDistrictCount,
                            int32_t troopCount);
    static void ClaimBattleTask(int32_t taskId, int32_t tabId);
    static void CompleteBattleMission(int32_t missionId, int32_t battleId);
    static void Rebirth(int32_t elapsedTime);
    static void Surrendered(int32_t elapsedTime);
    static void GetBattleResultRewards(int32_t battleId, BattleResult result, int32_t duration);
    // An answer of the server is not what it was when it was sent.
    static void DataChanged(const std::string& title, const std::string& param, int32_t weaponType);

    // --- Orders
    static void SetCommandClicked(int32_t command, int32_t selected, const qv::Vector2D& place);
    static void SetCommandComfirmed(int32_t command, int32_t selected, const qv::Vector2D& place);
    static void Move();
    static void Attack(int32_t targetType, bool hasSpecialTarget);
    static void Occupy(int32_t buildingType);
    static void BuildOrUpgradeBuilding(const std::string& buildName, int32_t level);
    static void BuildOrUpgradeGangBuilding(const std::string& buildName, int32_t level);
    static void ProduceWeapon(int32_t weaponType);
    static void TrainTroop(int32_t weaponType);
    // The first three are of the engineers.
    static void SetFacilityBuildQueue(int32_t weaponId, int32_t level, int32_t queueCount, const std::string& buttonId,
                                      const std::string& facilityCmdId, int32_t facilityType, int32_t facilityLevel);
    static void SetFacilityChoose(int32_t facilityType, int32_t facilityLevel, const std::string& facilityCmdId,
                                  const std::string& buttonId, bool isTop, int32_t weaponId, int32_t level,
                                  int32_t queueCount, int32_t distance);
    // These look at what is selected: client/battle, which calls them, has their code.
    static void SendSelectionStatsOnCommandClick(int32_t command);
    static void SendSelectionStatsOnCommandComfirmed(int32_t command);
    static void GuideStepFinished(int32_t guideId, int32_t stepId);

    // --- What all of these end in
    static void AddDataEvent(DataAnalysisMonitorEvent event, const ReportValues& values = {});
    static void TaAddDataEvent(const std::string& event, const ReportValues& values);
    static void AddFacebookEvent(MonitorEvent event, const std::optional<ReportValues>& values = {}, float sum = 0);
    static void AddFacebookEvent(const std::string& event, const std::optional<ReportValues>& values = {},
                                 float sum = 0);
    template <class Event>
    static std::string GetEventTypeStr(Event event)
    {
        return ReportName(event);
    }
    static void SetBattleCommonProperties(ReportValues& values);
    // "default_12" without an affix.
    static std::string ToStr(const std::string& affix, const std::string& id);
    // The store that has brought the player.
    static std::string RequestAdChannel();

    // What the rooms below tell of themselves.
    static void OnLoadingStep(LoadingStep step);
    static void OnPanelOpening(const std::string& design);
};
