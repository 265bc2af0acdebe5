#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace content {

// The files of a bundle by name, and bundles by theirs: "data", "Skein/好友".
using Files = std::map<std::string, std::string>;
using Bundles = std::map<std::string, Files>;

// A file of content/. Throws when it can't be read.
std::string ReadFile(const std::filesystem::path& file);

// A zip file that is the same whenever its files are.
std::string Zip(const Files& files);

// 32 hexadecimal digits: what changes gets another version.
std::string VersionOf(std::string_view bytes);

// What a file server hands out: each bundle as a zip file, and for each folder "PackageSize.txt" and a bundle that
// lists the others with their versions in the text "AssetBundleManifest", a line "NAME;HASH" for each.
void WriteBundles(const Bundles& bundles, const std::filesystem::path& folder);

}
