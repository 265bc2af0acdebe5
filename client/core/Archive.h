#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace Utils {

// 32 hexadecimal digits in lower case.
std::string MD5Hash(std::string_view bytes);

// Hands over the files of a zip archive, one after the other. False when the archive is damaged or unpacks to
// more than it may, or the receiver failed.
bool Unzip(std::string_view archive, const std::function<void(const std::string& name, std::string bytes)>& receive,
           uint64_t mostBytes = 256 << 20);

// Follows UnzipFile.
struct UnzipCallback {
    virtual ~UnzipCallback() = default;
    // Whether this file or folder is wanted.
    virtual bool OnPreUnzip(const std::string&) { return true; }
    virtual void OnPostUnzip(const std::string&) {}
    virtual void OnFinished(bool) {}
};

// Puts a whole archive into a folder. False, with what was written until then, when it is damaged, holds a path that
// leads out of the folder, or there is no room.
bool UnzipFile(const std::filesystem::path& archive, const std::filesystem::path& folder,
               UnzipCallback* callback = nullptr);

// Puts an archive's files of texts, "txt_*.csv", into a folder, and nothing else that it holds.
enum class Unpacked { Whole, Damaged, NoRoom };
Unpacked UnpackTexts(std::string_view archive, const std::filesystem::path& folder);

// A file in a folder of a server, whose address may end in "/" or not.
std::string JoinUrl(std::string folder, std::string_view file);

}
