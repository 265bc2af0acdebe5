#include "client/core/loading/ResourceLoader.h"

#include "client/core/Archive.h"
#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "client/core/ILoadingProgressBar.h"
#include "client/core/Manager.h"
#include "client/core/Session.h"
#include "client/core/Shell.h"
#include "client/core/loading/GameDataLoadManager.h"
#include "client/core/loading/LocalizationAssistant.h"
#include "client/core/texts/Localization.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"
#include "engine/text/ReplaceAll.h"
#include "engine/text/Trim.h"
#include "protocol/codec/Registry.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

namespace {

constexpr const char* ConfigFileCache = "configsets.dat";
constexpr int MostAttempts = 2;

void Reach(LoadingStep step)
{
    ResourceLoader::Steps().Raise(step);
}

// The servers name an archive by its digest, "_" and more.
std::string VersionOf(const std::string& archiveName)
{
    return archiveName.substr(0, archiveName.find('_'));
}

void UploadLog()
{
    if (CommonConfig::Instance().Get("bRelease", "") == "True") Shell::Current().UploadLastLog();
}

}

std::string ResourceLoader::StreamFolder;
std::string ResourceLoader::_urlAssetroot;
std::string ResourceLoader::_assetVerInUrl;
std::string ResourceLoader::_urlBundleRoot;
std::string ResourceLoader::_urlPatchBundleRoot;
bool ResourceLoader::IsForceNoPause = false;

ILoadingProgressBar& ResourceLoader::Bar()
{
    return Shell::Current().ProgressBar();
}

Ref<ResourceLoader> ResourceLoader::Instance()
{
    static Ref<ResourceLoader> instance;
    return GameUtils::AddManager(instance);
}

void ResourceLoader::OnCreate()
{
    Device::Paused().Add(this, &ResourceLoader::OnPaused);
}

Signal<LoadingStep>& ResourceLoader::Steps()
{
    static auto& steps = *new Signal<LoadingStep>;
    return steps;
}

bool ResourceLoader::IsReady()
{
    return ConfigSets::IsReady;
}

void ResourceLoader::SetIsReady(bool ready)
{
    ConfigSets::IsReady = ready;
}

// "VERSION@BUNDLES@PATCHES", or the bundles' address alone.
void ResourceLoader::InitAssetRoot(const std::string& gatewayUrl)
{
    const CommonConfig& build = CommonConfig::Instance();
    _urlAssetroot = gatewayUrl.empty() ? build.URLAssets() + build.DisplayVersion() + "/" : gatewayUrl;
    const auto parts = config::Split(_urlAssetroot, '@');
    const bool versioned = parts.size() > 1;
    _assetVerInUrl = versioned ? parts[0] : "";
    _urlBundleRoot = (versioned ? Trim(parts[1]) : _urlAssetroot) + "Android";
    _urlPatchBundleRoot = parts.size() == 3 ? parts[2] + "Android" : "";
}

void ResourceLoader::LoadConfigAndBundles(const Shared<DataURLRep::Data>& urls)
{
    const auto loader = Instance();
    Reach(LoadingStep::BeginDownloadResource);
    loader->StopRoutines();
    loader->ClearAllBundles();
    loader->_lastDataUrl = urls;
    loader->StartRoutine(loader->ProcessLoadConfigAndBundles());
}

void ResourceLoader::Restart()
{
    LoadConfigAndBundles(_lastDataUrl);
}

Routine ResourceLoader::ProcessLoadConfigAndBundles()
{
    SetIsReady(false);
    Reach(LoadingStep::PrepareData);
    Bar().ShowLogo();
    Bar().ShowProgress();
    Bar().Label(Localization::Get("Waiting_Loading"));
    Log::Info("Start loading config and bundles, config version: {}", _lastDataUrl->_dataFolder);

    co_await LoadLanguageData();
    co_await LoadConfig();

    Bar().SetPercentLimit(0.05f);
    co_await LocalizationAssistant::Instance()->LoadAllMapVersions();
    if (!LocalizationAssistant::Instance()->Error().empty())
        co_await ShowLoadBundleErrorBox(Localization::Get("ConnectError_DownloadMapTransErr"));
    Reach(LoadingStep::CheckAllMapVersionOK);

    co_await LoadAllBundles();
    Bar().SetPercentLimit(1);
    co_await Frames(2);
    SetIsReady(true);
    Bar().HideProgress();
    Log::Info("Finish loading config and bundles");
    Reach(LoadingStep::EndDownloadResource);
}

Routine ResourceLoader::LoadLanguageData()
{
    Bar().SetPercentLimit(0.01f);
    Bar().Label(Localization::Get("ResourceLoader_UpdatingCfg"));
    const std::string version = VersionOf(_lastDataUrl->_translateFolder);
    std::string error;
    for (int attempt = 0; attempt < MostAttempts && Localization::Version() != version; ++attempt) {
        const std::string url = Utils::JoinUrl(_lastDataUrl->_urlPrefix, _lastDataUrl->_translateFolder);
        Log::Info("Downloading language at {}, attempt {}", url, attempt);
        const auto archive = Download::Get(url);
        co_await archive;
        if (!archive->Error().empty()) {
            Log::Error("{}: {}", url, archive->Error());
            error = "ConnectError_DownloadTranslateErr";
        } else {
            error = UnpackLanguage(archive->Body(), version);
        }
        if (error.empty()) break;
    }
    if (!error.empty()) {
        Reach(LoadingStep::DownloadLanguageErr);
        UploadLog();
        co_await ShowLoadBundleErrorBox(Localization::Get(error));
    }
    co_await Localization::Instance()->Load(version);
}

// Gives the key of what went wrong.
std::string ResourceLoader::UnpackLanguage(const std::string& archive, const std::string& version) const
{
    const std::string digest = Utils::MD5Hash(archive);
    if (digest != version) {
        Log::Error("language archive: expected {}, received {}", version, digest);
        return "ConnectError_TranslateMd5Err";
    }
    // Until all files are written, those on the device count as no version.
    Preferences::Remove("LanguageConfigVersion");
    const Utils::Unpacked unpacked = Utils::UnpackTexts(archive, Files::DataFolder());
    if (unpacked == Utils::Unpacked::NoRoom) return "ResourceLoader_cache_Config_Error";
    return unpacked == Utils::Unpacked::Whole ? "" : "ConnectError_UnzipTranslateErr";
}

Routine ResourceLoader::LoadConfig()
{
    if (!::ConfigSets::Current()) LoadCachedConfig();
    const std::string serverVersion = VersionOf(_lastDataUrl->_dataFolder);
    const std::string key = serverVersion + "_" + qvio::ProtocolAndConfigVersion::Version;
    if (!::ConfigSets::Current() || ::ConfigSets::Current()->_version != key)
        co_await DownloadConfig(serverVersion, key);
}

void ResourceLoader::LoadCachedConfig()
{
    if (!std::filesystem::exists(Files::DataFolder() / ConfigFileCache)) return;
    try {
        auto cached = std::make_unique<::ConfigSets>();
        cached->LoadFromFile(ConfigFileCache);
        ::ConfigSets::Use(std::move(cached));
    } catch (const std::exception& failure) {
        Log::Error("{} failed loading cached config, download from server...", failure.what());
    }
}

Routine ResourceLoader::DownloadConfig(std::string serverVersion, std::string key)
{
    Reach(::ConfigSets::Current() ? LoadingStep::BeginDownloadConfig : LoadingStep::BeginFirstDownloadConfig);
    MoveToOtherHost();
    Bar().Label(Localization::Get("ResourceLoader_UpdatingCfg"));
    Bar().SetPercentLimit(0.05f);
    co_await Seconds(1);

    const std::string url = Utils::JoinUrl(_lastDataUrl->_urlPrefix, _lastDataUrl->_dataFolder);
    std::unique_ptr<::ConfigSets> set;
    std::string error;
    for (int attempt = 0; attempt < MostAttempts; ++attempt) {
        set = std::make_unique<::ConfigSets>();
        set->_version = key;
        Log::Info("Downloading config at {}, attempt {}", url, attempt);
        const auto archive = Download::Get(url);
        co_await archive;
        error = archive->Error().empty() ? UnpackConfig(archive->Body(), serverVersion, *set)
                                         : "ConnectError_DownloadConfigErr";
        if (error.empty()) break;
        Log::Error("{} {}: {}", error, url, archive->Error());
    }
    if (!error.empty()) {
        Reach(LoadingStep::DownloadConfigErr);
        UploadLog();
        _useNewCdnAdress = true;
        co_await ShowLoadBundleErrorBox(Localization::Get(error));
    }
    if (!set->SaveToFile(ConfigFileCache)) {
        ::ConfigSets::Use(nullptr);
        co_await ShowLoadBundleErrorBox(Localization::Get("ResourceLoader_cache_Config_Error"));
    }
    ::ConfigSets::Use(std::move(set));
    Reach(LoadingStep::EndDownloadConfig);
}

std::string ResourceLoader::UnpackConfig(const std::string& archive, const std::string& version,
                                         ::ConfigSets& set) const
{
    const std::string digest = Utils::MD5Hash(archive);
    if (digest != version) {
        Log::Error("download config's md5 is error! server:{},downloadFile:{}", version, digest);
        return "ConnectError_ConfigMd5Err";
    }
    bool parsed = true;
    const bool read = Utils::Unzip(archive, [&](const std::string& name, const std::string& bytes) {
        if (set.ParseConfig(name, {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()})) return;
        Log::Error("table:{} parse error!", name);
        parsed = false;
    });
    if (!read) return "ConnectError_UnzipConfigErr";
    return parsed ? "" : "ConnectError_ConfigParseErr";
}

// After the usual host has failed: the same path on another one.
void ResourceLoader::MoveToOtherHost()
{
    std::string host;
    if (!_useNewCdnAdress || !GameUtils::TryGetValueInGameJson("cdn", host)) return;
    _useNewCdnAdress = false;
    std::string& prefix = _lastDataUrl->_urlPrefix;
    const size_t scheme = prefix.find("//");
    const size_t path = prefix.find('/', scheme == prefix.npos ? 0 : scheme + 2);
    prefix = host + (path == prefix.npos ? "" : prefix.substr(path));
}

Routine ResourceLoader::LoadAllBundles()
{
    int32_t megabytes = 0;
    if (GameUtils::TryGetValueInGameJson("maximumAvailableDiskSpace", megabytes))
        Bundles::SetMostBytes(int64_t{megabytes} << 20);
    int32_t version = 0;
    const std::string text = Trim(_assetVerInUrl);
    std::from_chars(text.data(), text.data() + text.size(), version);

    GameDataLoadManager::Source source;
    source.assetUrl = _urlBundleRoot;
    source.assetPatchUrl = _urlPatchBundleRoot;
    source.streamFolder = StreamFolder;
    source.assetBundleVersion = version;
    const auto bundles = GameDataLoadManager::Instance();
    bundles->StartLoadAssetBundle(std::move(source),
                                  [this](const auto& bundle, const AssetBundleData& data) { AddBundle(bundle, data); });
    co_await Until([] { return GameDataLoadManager::IsReady(); });
    Reach(LoadingStep::EndDownloadBundles);
    Preferences::SetInt("IsLoadAllBundles", 1);
    Shell::Current().InitPackages();
}

// The road ends here: the box's button begins it anew.
Routine ResourceLoader::ShowLoadBundleErrorBox(std::string error)
{
    SendErrorReport(2, error);
    Shell::Current().ShowMessageBox(Localization::Get("ERROR"), error.empty() ? "Unknown error occured." : error,
                                    Localization::Get("CONNECTING_AGAIN"), [self = Ref(this)] { self->Restart(); });
    co_await Until([] { return false; });
}

void ResourceLoader::ShowAssetDownLoadError(const std::string& error)
{
    SendErrorReport(2, error);
    std::string text = Localization::Get("ResourceLoader_Updating_Error");
    ReplaceAll(text, "{0}", "");
    Shell::Current().ShowMessageBox(Localization::Get("ERROR"), text, Localization::Get("CONNECTING_AGAIN"),
                                    [self = Ref(this)] { self->Restart(); });
}

void ResourceLoader::ShowUpdateBundleBox()
{
    Shell::Current().ShowMessageBox("", Localization::Get("ResourceLoader_New_Update"), Localization::Get("OK"),
                                    [self = Ref(this)] {
                                        Reach(LoadingStep::ConfirmUpdateAssetBundle);
                                        self->Restart();
                                    });
}

static void TellOfLongPause()
{
    constexpr const char* SessionLost = "100154";
    // The connection tells of its loss too, and the player is to reconnect once.
    if (Session::Battle) return Shell::Current().ShowConnectionError(SessionLost);
    Shell::Current().ShowMessageBox(Localization::Get("ERROR"), Localization::Get(SessionLost),
                                    Localization::Get("CONNECTING_AGAIN"), {});
}

// The connections have long been dropped by then.
void ResourceLoader::OnPaused(bool paused)
{
    if (paused) {
        _lastPauseTime = Clock::Elapsed();
        return;
    }
    const int64_t allowed = int64_t{1000} * GameUtils::Switch("pauseTime", 60);
    const bool tooLong = _lastPauseTime > 0 && Clock::Elapsed() - _lastPauseTime > allowed;
    if (tooLong && IsReady() && !IsForceNoPause) TellOfLongPause();
    IsForceNoPause = false;
}

void ResourceLoader::ClearCache()
{
    Preferences::Clear();
    Bundles::Clear();
}

std::shared_ptr<Bundle> ResourceLoader::TryGetAssetBundle(const std::string& package)
{
    return package.empty() ? nullptr : Instance()->_allBundles.Find(package);
}

std::shared_ptr<Bundle> ResourceLoader::FindKernelBundle(const std::string& bundleName)
{
    return Instance()->_allBundles.FindKernel(bundleName, IsHD());
}

std::shared_ptr<Bundle> ResourceLoader::FindBundleOf(const std::string& assetName)
{
    return Instance()->_allBundles.FindWith(assetName, IsHD());
}

void ResourceLoader::AddBundle(const std::shared_ptr<Bundle>& bundle, const AssetBundleData& data)
{
    _allBundles.Add(bundle, data);
}

void ResourceLoader::ReloadAssetBundle(const std::string& package)
{
    if (const AssetBundleData* data = _allBundles.RecordOf("Skein/" + package))
        GameDataLoadManager::Instance()->Reload(*data);
}

void ResourceLoader::ClearAllBundles()
{
    Clearing().Raise();
    _allBundles.Clear();
}

Signal<>& ResourceLoader::Clearing()
{
    static auto& clearing = *new Signal<>;
    return clearing;
}
