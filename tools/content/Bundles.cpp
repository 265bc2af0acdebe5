/*
 * Packs bundles into zip files and writes them out with lists of their sizes and versions.
 * WriteBundles goes folder by folder, zips each bundle that belongs there, and derives its version
 * from the packed bytes. Equal contents therefore have to give equal bytes, which Zip sees to.
 */
#include "tools/content/Bundles.h"

#include "engine/files/Files.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <zip.h>

#include <memory>
#include <stdexcept>

namespace content {

namespace {

// Its list of bundles is a bundle too, named after the folder.
struct Folder {
    std::string_view name, manifest;
};
// The prefix is what a bundle's name has up to its first slash. A bundle is written only if its
// prefix stands here.
constexpr Folder Folders[] = {{"", "Android"}, {"Skein/", "Skein/Skein"}, {"hd/", "hd/hd"}};

void Write(const std::filesystem::path& file, std::string_view bytes)
{
    // A file that already holds these bytes isn't touched.
    if (engine::Files::Read(file) == bytes) return;
    if (!engine::Files::Write(file, bytes)) throw std::runtime_error("can't write " + file.string());
}

}

std::string ReadFile(const std::filesystem::path& file)
{
    auto bytes = engine::Files::Read(file);
    if (!bytes) throw std::runtime_error("can't be read: " + file.string());
    return std::move(*bytes);
}

std::string VersionOf(std::string_view bytes)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_md5(), nullptr);
    // An MD5 digest fills 16 bytes of the larger buffer, two digits for each.
    return fmt::format("{:02x}", fmt::join(digest, digest + 16, ""));
}

std::string Zip(const Files& files)
{
    zip_error_t error;
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
    // Closing the archive gives up one reference to the buffer; this second one lets it be read
    // afterwards.
    zip_source_keep(target);
    zip_t* zip = zip_open_from_source(target, ZIP_TRUNCATE, &error);
    // The entries point at the map's bytes without a copy, so the files must stay unchanged until
    // zip_close has read them.
    for (const auto& [name, bytes] : files) {
        const auto index =
            zip_file_add(zip, name.c_str(), zip_source_buffer(zip, bytes.data(), bytes.size(), 0), ZIP_FL_ENC_UTF_8);
        if (index < 0) throw std::runtime_error("can't pack " + name);
        // A fixed time for each entry: with the current one, every build would give other bytes
        // and another version.
        zip_file_set_dostime(zip, static_cast<zip_uint64_t>(index), 0, 0x21, 0);
    }
    if (zip_close(zip) != 0) throw std::runtime_error("can't pack a bundle");
    zip_stat_t size;
    zip_source_open(target);
    zip_source_stat(target, &size);
    std::string packed(size.size, '\0');
    zip_source_read(target, packed.data(), packed.size());
    zip_source_close(target);
    zip_source_free(target);
    return packed;
}

void WriteBundles(const Bundles& bundles, const std::filesystem::path& folder)
{
    for (const auto& [prefix, manifest] : Folders) {
        std::string sizes, versions;
        for (const auto& [name, files] : bundles) {
            const size_t slash = name.find('/');
            // "Skein/a" gives "Skein/" and is listed as "a"; "data" has no slash and gives the
            // empty prefix.
            if (name.substr(0, slash == name.npos ? 0 : slash + 1) != prefix) continue;
            const std::string packed = Zip(files), own = name.substr(prefix.size());
            sizes += fmt::format("{};{}\n", own, packed.size());
            versions += fmt::format("{};{}\n", own, VersionOf(packed));
            Write(folder / name, packed);
        }
        Write(folder / prefix / "PackageSize.txt", sizes);
        Write(folder / manifest, Zip({{"AssetBundleManifest.txt", versions}}));
    }
}

}
