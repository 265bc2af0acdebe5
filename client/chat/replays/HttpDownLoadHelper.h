#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

// Files that arrive in the background while the player does other things. One that is paused, or was cut, goes on where
// it stood, also in another run of the client. Until a file is whole it has another name.
class HttpDownLoadHelper {
public:
    // Nothing when it runs already. `ended` is told what went wrong, or an empty text.
    static void StartDownLoad(const std::string& url, const std::filesystem::path& savePath,
                              std::function<void(const std::string& error)> ended);
    static void PauseDownLoad(const std::filesystem::path& savePath);
    static void Delete(const std::filesystem::path& savePath);

    static bool IsThere(const std::filesystem::path& savePath);
    static bool IsRunning(const std::filesystem::path& savePath);
    // Bytes that have arrived so far. The whole is 0 while it isn't known.
    struct Progress {
        int64_t received = 0, whole = 0;
    };
    static Progress GetProgress(const std::filesystem::path& savePath);
    // How long a file is, without fetching it; 0 when the server doesn't tell.
    static void GetLength(const std::string& url, const std::filesystem::path& savePath,
                          std::function<void(int64_t length)> told);
    // 512B, 1.50K, 2.37M.
    static std::string GetFileSize(int64_t bytes);
};
