#pragma once

#include "protocol/codec/Octets.h"

#include <functional>
#include <string>
#include <string_view>

namespace Utils {

// 32 hexadecimal digits in lower case.
std::string MD5Hash(std::string_view bytes);

// Hands over the files of a zip archive, one after the other. False when the archive is damaged or the receiver failed.
bool Unzip(std::string_view archive, const std::function<void(const std::string& name, std::string bytes)>& receive);

// The same into the data folder. False when a file leads out of it or can't be written.
bool UnzipToDataFolder(std::string_view archive);

// A file in a folder of a server, whose address may end in "/" or not.
std::string JoinUrl(std::string folder, std::string_view file);

// One zlib stream. Throws when it is cut or broken.
std::string BrindleDecompress(std::string_view packed);

}
