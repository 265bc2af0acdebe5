/*
 * Unpacks zip archives held in memory or on disk, and hashes bytes and joins addresses besides.
 * Unzip hands each entry to a receiver, while UnzipFile writes the entries below a folder and
 * tells a callback about them. Both catch the exceptions raised on the way, log them and return
 * false. UnpackTexts is built on Unzip, with a receiver that filters the names and remembers
 * whether writing worked.
 */
#include "client/core/Archive.h"

#include "engine/Log.h"
#include "engine/files/Archive.h"
#include "engine/files/Files.h"

#include <openssl/evp.h>

#include <stdexcept>

using engine::Files;
using engine::Log;

std::string Utils::MD5Hash(std::string_view bytes)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("no digest can be made");
    // Two digits for each byte, padded with zero: 10 becomes "0a". Without the padding the length
    // would vary.
    std::string text;
    for (unsigned int i = 0; i < size; ++i)
        text += fmt::format("{:02x}", digest[i]);
    return text;
}

bool Utils::Unzip(std::string_view archive, const std::function<void(const std::string&, std::string)>& receive,
                  uint64_t mostBytes)
{
    try {
        const engine::Archive files(archive);
        // Checked before the first entry is read, so a receiver gets nothing from an archive that
        // is too large. Exactly mostBytes still passes.
        if (files.CountBytes() > mostBytes) throw std::runtime_error("an archive is too large");
        for (size_t i = 0; i < files.Names().size(); ++i)
            receive(files.Names()[i], files.Read(i));
        return true;
    } catch (const std::exception& failure) {
        Log::Error("{}", failure.what());
        return false;
    }
}

static void Unpack(const engine::Archive& files, const std::filesystem::path& folder, Utils::UnzipCallback& callback)
{
    for (size_t i = 0; i < files.Names().size(); ++i) {
        const std::string& name = files.Names()[i];
        // Folders are made with what they hold.
        if (name.ends_with('/') || !callback.OnPreUnzip(name)) continue;
        // The name comes from the archive and may climb with "..", so it is resolved before
        // anything is written for it. Entries written earlier stay where they are.
        const auto path = Files::Inside(folder, name);
        if (!path) throw std::runtime_error(name + " leads out of the folder");
        if (!Files::Write(*path, files.Read(i))) throw std::runtime_error(name + " can't be written");
        callback.OnPostUnzip(name);
    }
}

bool Utils::UnzipFile(const std::filesystem::path& archive, const std::filesystem::path& folder,
                      UnzipCallback* callback)
{
    UnzipCallback nobody;
    if (!callback) callback = &nobody;
    bool whole = false;
    try {
        Unpack(engine::Archive(archive), folder, *callback);
        whole = true;
    } catch (const std::exception& failure) {
        Log::Error("[ZipUtility.UnzipFile]: {}", failure.what());
    }
    // Called after success and failure alike, and outside the try: what the callback throws here
    // reaches the caller.
    callback->OnFinished(whole);
    return whole;
}

// Archives may come without proof of their sender, and the client keeps files of its own beside the texts.
static bool IsTextFile(std::string_view name)
{
    // UnpackTexts joins the name to its folder without Files::Inside, so the ban on both slashes
    // is what keeps "txt_a/b.csv" from choosing another folder.
    return name.starts_with("txt_") && name.ends_with(".csv") && name.find_first_of("/\\") == name.npos;
}

Utils::Unpacked Utils::UnpackTexts(std::string_view archive, const std::filesystem::path& folder)
{
    constexpr uint64_t MostTexts = 64 << 20; // ours come to 4 MB in all languages
    bool hasRoom = true;
    const auto save = [&](const std::string& name, const std::string& bytes) {
        if (!IsTextFile(name)) return Log::Warning("{} is no file of texts", name);
        Log::Info("unzip {} ok! saving it ...", name);
        // After the first failed write the && skips all further ones, though Unzip still goes
        // through the rest of the archive.
        hasRoom = hasRoom && Files::Write(folder / name, bytes);
    };
    const bool whole = Unzip(archive, save, MostTexts);
    // Damage goes before lack of room. Texts saved before the damage was met are not removed.
    if (!whole) return Unpacked::Damaged;
    return hasRoom ? Unpacked::Whole : Unpacked::NoRoom;
}

std::string Utils::JoinUrl(std::string folder, std::string_view file)
{
    if (!folder.ends_with('/')) folder += '/';
    // "a" and "a/" both give "a/b" for the file "b"; an empty folder gives "/b".
    return folder.append(file);
}
