/*
 * Gathers reports from the features and hands them to the analytics and social services. Init
 * starts the service and sets IsInit; until then events are dropped, not kept for later. Named
 * events end in TaAddDataEvent or AddFacebookEvent, while Login tells the service who plays and on
 * what. The last part turns loading steps and opened windows into reports, so that the code below
 * needn't know this class.
 */
#include "client/session/reports/Monitor.h"

#include "client/core/ChannelManager.h"
#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/loading/LoadingStep.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/time/ServerClock.h"
#include "engine/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"

bool Monitor::IsInit = false;
Monitor::MonitorContext Monitor::context;
// By order id, so that a later step of the purchase can find what was ordered.
std::map<std::string, Monitor::ChargeInfo> Monitor::chargeDic;

// --- The services

void Monitor::Init()
{
    IsInit = true;
    const CommonConfig& build = CommonConfig::Instance();
    AnalyticsService& service = AnalyticsService::Instance();
    // The switch can replace the app id that the build carries; the address comes from the build
    // alone.
    service.Start(GameUtils::Switch("TaAppId", build.Get("analyticsAppId", "")), build.Get("analyticsUrl", ""),
                  Clock::DeviceZone());
    service.TrackAutomatically(AnalyticsService::AppStart | AnalyticsService::AppEnd | AnalyticsService::AppInstall);
}

void Monitor::AddDataEvent(DataAnalysisMonitorEvent event, const ReportValues& values)
{
    TaAddDataEvent(GetEventTypeStr(event), values);
}

void Monitor::TaAddDataEvent(const std::string& event, const ReportValues& values)
{
    // The one check for all named events, so a feature may report without asking whether Init has
    // run.
    if (IsInit) AnalyticsService::Instance().Track(event, values);
}

void Monitor::AddFacebookEvent(MonitorEvent event, const std::optional<ReportValues>& values, float sum)
{
    AddFacebookEvent(GetEventTypeStr(event), values, sum);
}

void Monitor::AddFacebookEvent(const std::string& event, const std::optional<ReportValues>& values, float sum)
{
    // Builds for these two channels send nothing to the social service.
    if (!IsInit || ChannelManager::GetIsHuaiwei() || ChannelManager::GetIsLunsha()) return;
    // The sum is handed over even when the caller gave none, so the service gets 0 and not an
    // empty value.
    FacebookManager::Instance().LogAppEvent(event, sum, values);
}

std::string Monitor::ToStr(const std::string& affix, const std::string& id)
{
    return (affix.empty() ? "default" : affix) + "_" + id;
}

std::string Monitor::RequestAdChannel()
{
    // Builds that aren't for release report under a name of their own, apart from the stores'
    // figures.
    if (!CommonConfig::Instance().BRelease()) return "Debug";
    const AppChannel* channel = ChannelManager::GetAppChannel();
    // Without a known channel the name is empty.
    return channel ? channel->storeChannel : "";
}

// --- Who plays

void Monitor::Login()
{
    const auto& entry = Session::EnterBattleData;
    // Needs a started service and a real account: an id of 0 or less counts as none. Register
    // comes through here too, so all of the steps below can run more than once in a session.
    if (!IsInit || !entry || entry->userId <= 0) return;
    // The account goes first, ahead of the properties and events that belong to it.
    SetUserId(std::to_string(entry->userId));
    SetIsHDProperty();
    SetVersionProperty();
    SetNewLoginInfo();
    SetDeviceModel();
}

void Monitor::CalibrateTime()
{
    // Gives the service the servers' time, so that its reports don't depend on the device's clock.
    AnalyticsService::Instance().CalibrateTime(ServerClock::Now());
}

void Monitor::SetUserId(const std::string& userId)
{
    AnalyticsService::Instance().SetAccountId(userId);
}

void Monitor::SetIsHDProperty()
{
    AnalyticsService::Instance().SetUserProperties({{"isHD", ResourceLoader::IsHD()}});
}

void Monitor::SetVersionProperty()
{
    // Sent twice on purpose: as a property it tells the player's present version, as an event it
    // marks the moment.
    const ReportValues version{{"gameversion", CommonConfig::Instance().DisplayVersion()}};
    AnalyticsService::Instance().SetUserProperties(version);
    AddDataEvent(DataAnalysisMonitorEvent::e_version, version);
}

void Monitor::SetNewLoginInfo()
{
    // Goes through AddDataEvent without values; an account that isn't new reports nothing here.
    if (Session::IsNewAccount) AddDataEvent(DataAnalysisMonitorEvent::e_newLogin);
}

void Monitor::SetDeviceModel()
{
    // A super property, so that it goes with every later event and features needn't add it.
    SetSuperProperties({{"deviceModel", Device::Id()}});
}

void Monitor::SetSuperProperties(const ReportValues& values)
{
    AnalyticsService::Instance().SetSuperProperties(values);
}

// --- Purchases

void Monitor::ChargeRequest(const std::string& orderId, const std::string& iapId, double currencyAmount,
                            const std::string& currencyType, double virtualCurrencyAmount,
                            const std::string& paymentType)
{
    if (!IsInit) return;
    // try_emplace keeps the first entry: a second request with the same order id changes neither
    // its price nor its state. A new entry starts with success false.
    chargeDic.try_emplace(orderId,
                          ChargeInfo{orderId, iapId, currencyAmount, currencyType, virtualCurrencyAmount, paymentType});
}

// --- What the rooms below tell of themselves

void Monitor::FreshPlayerLoginDetail(FreshPlayerOp step)
{
    const std::string key = GetEventTypeStr(step);
    // Marks on the device that this step has been reached. A repeated step finds its key and
    // writes nothing.
    if (!Preferences::Has(key)) Preferences::SetInt(key, 1);
}

void Monitor::OnLoadingStep(LoadingStep step)
{
    using Step = LoadingStep;
    // Both begin steps lead to the same report and differ in the flag for the first download. The
    // three steps at the top leave just a mark on the device.
    switch (step) {
    case Step::PrepareData:
        return FreshPlayerLoginDetail(FreshPlayerOp::PrepareData);
    case Step::DownloadLanguageErr:
        return FreshPlayerLoginDetail(FreshPlayerOp::DownloadLanguageErr);
    case Step::DownloadConfigErr:
        return FreshPlayerLoginDetail(FreshPlayerOp::DownloadConfigErr);
    case Step::BeginFirstDownloadConfig:
        return BeginDownloadConfig(true);
    case Step::BeginDownloadConfig:
        return BeginDownloadConfig(false);
    case Step::EndDownloadConfig:
        return EndDownloadConfig();
    case Step::StartLoadAssetBundle:
        return SetStartLoadAssetBundle();
    case Step::StartDownLoadUpdateAssetBundle:
        return SetStartDownLoadUpdateAssetBundle();
    case Step::EndDownLoadUpdateAssetBundle:
        return SetEndDownLoadUpdateAssetBundle();
    case Step::EndLoadAssetBundle:
        return SetEndLoadAssetBundle();
    case Step::EndDownloadBundles:
        return EndDownloadBundles();
    case Step::ConfirmUpdateAssetBundle:
        return SetConfirmUpdateAssetBundle();
    // Steps without a report of their own pass silently, so a new LoadingStep needs a case here to
    // be told.
    default:
        return;
    }
}

void Monitor::OnPanelOpening(const std::string& design)
{
    // Compares the window's design name, so renaming that design would end this report without an
    // error.
    if (design == "PanelShopMain") SetOpenPayStore();
}
