/*
 * Gathers the keys under which the client finds its texts about connecting, as constants that need
 * no object. Each value is the member's own name after "ConnectError_", so a renamed key must be
 * renamed wherever the texts are kept.
 */
#pragma once

// Keys of the texts that tell what went wrong on the way to the servers, or what the client waits for.
struct ConnectErrorCode {
    // These are plain C strings: comparing two with == compares addresses, not letters.
    static constexpr const char* LobbySessionErr = "ConnectError_LobbySessionErr";
    // The endings differ between Err and Error, so a key can't be derived from its neighbours.
    static constexpr const char* LobbyLoginError = "ConnectError_LobbyLoginError";
    static constexpr const char* LobbySynPoolErr = "ConnectError_LobbySynPoolErr";
    static constexpr const char* WaitingTimeOut = "ConnectError_WaitingTimeOut";
    static constexpr const char* NoConnection = "ConnectError_NoConnection";
    static constexpr const char* RequestDataUrl = "ConnectError_RequestDataUrl";
    static constexpr const char* RequestLogin = "ConnectError_RequestLogin";
    static constexpr const char* GateWay = "ConnectError_GateWay";
    static constexpr const char* AuthReq = "ConnectError_AuthReq";
    static constexpr const char* LobbyCreateRoleReq = "ConnectError_LobbyCreateRoleReq";
    static constexpr const char* LobbyGetRoleIdReq = "ConnectError_LobbyGetRoleIdReq";
    static constexpr const char* DownloadTranslateErr = "ConnectError_DownloadTranslateErr";
    static constexpr const char* TranslateMd5Err = "ConnectError_TranslateMd5Err";
    static constexpr const char* UnzipTranslateErr = "ConnectError_UnzipTranslateErr";
    // Config has separate keys for download, unzip, MD5 and parse failures, so the text shown can
    // tell which step failed.
    static constexpr const char* DownloadConfigErr = "ConnectError_DownloadConfigErr";
    static constexpr const char* UnzipConfigErr = "ConnectError_UnzipConfigErr";
    static constexpr const char* ConfigMd5Err = "ConnectError_ConfigMd5Err";
    static constexpr const char* ConfigParseErr = "ConnectError_ConfigParseErr";
    static constexpr const char* DownloadMapTransErr = "ConnectError_DownloadMapTransErr";
};
