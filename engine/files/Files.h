#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The client's own files. Nobody ever finds one half written.
class Files {
public:
    // Where everything lies that outlives a run; the current folder unless told otherwise.
    static const std::filesystem::path& DataFolder();
    static void SetDataFolder(std::filesystem::path folder);
    // Where the system wants the files of a program with that name. Makes the folder.
    static std::filesystem::path FolderOf(const std::string& program);

    // A name that came from outside, as a path inside the folder. None when it would lead out or names no file.
    static std::optional<std::filesystem::path> Inside(const std::filesystem::path& folder, std::string_view name);

    static std::optional<std::string> Read(const std::filesystem::path& file);
    // Makes the folders that are missing, writes beside the old file and takes its place. False when that failed: the
    // old file is still there. A secret file can be read by its owner alone.
    static bool Write(const std::filesystem::path& file, std::string_view bytes, bool secret = false);
};

}
