#pragma once

// Milestones on the way to a playable client, for whoever measures how far players get.
enum class LoadingStep {
    BeginDownloadResource,
    PrepareData,
    DownloadLanguageErr,
    BeginFirstDownloadConfig, // the player had no config yet
    BeginDownloadConfig,
    DownloadConfigErr,
    EndDownloadConfig,
    CheckAllMapVersionOK,
    StartLoadAssetBundle,
    StartDownLoadUpdateAssetBundle,
    EndDownLoadUpdateAssetBundle,
    EndLoadAssetBundle,
    EndDownloadBundles,
    ConfirmUpdateAssetBundle,
    EndDownloadResource,
    BeginDownloadBattle,
    EndDownloadBattle,
};
