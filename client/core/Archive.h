#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace Utils {

// 32 hexadecimal digits in lower case.
std::string MD5Hash(std::string_view bytes);

// Hands over the files of a zip archive, one after the other. False when the archive is damaged or the receiver failed.
bool Unzip(std::string_view archive, const std::function<void(const std::string& name, std::string bytes)>& receive);

// Puts an archive's files of texts, "txt_*.csv", into a folder, and nothing else that it holds.
enum class Unpacked { Whole, Damaged, NoRoom };
Unpacked UnpackTexts(std::string_view archive, const std::filesystem::path& folder);

// A file in a folder of a server, whose address may end in "/" or not.
std::string JoinUrl(std::string folder, std::string_view file);

}
