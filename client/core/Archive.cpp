#include "client/core/Archive.h"

#include "engine/Log.h"
#include "engine/files/Files.h"

#include <openssl/evp.h>
#include <zip.h>
#include <zlib.h>

#include <memory>
#include <stdexcept>

using engine::Files;
using engine::Log;

namespace {

constexpr uint64_t LargestFile = 256 << 20;
constexpr size_t LargestText = 32 << 20;

using Zip = std::unique_ptr<zip_t, void (*)(zip_t*)>;

// The archive stays where it is: it must outlive the zip.
Zip Open(std::string_view archive)
{
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(archive.data(), archive.size(), 0, &error);
    zip_t* zip = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    if (!zip) {
        zip_source_free(source);
        throw std::runtime_error(std::string("no zip archive: ") + zip_error_strerror(&error));
    }
    return Zip(zip, zip_discard);
}

std::string ReadFile(zip_t* zip, uint64_t index)
{
    zip_stat_t about;
    if (zip_stat_index(zip, index, 0, &about) != 0 || about.size > LargestFile)
        throw std::runtime_error("a file of the archive is broken or too large");
    std::string bytes(about.size, '\0');
    zip_file_t* file = zip_fopen_index(zip, index, 0);
    const bool whole = file && zip_fread(file, bytes.data(), bytes.size()) == static_cast<int64_t>(bytes.size());
    // Closing tells whether the file's check number was right.
    if (!file || zip_fclose(file) != 0 || !whole) throw std::runtime_error("a file of the archive is broken");
    return bytes;
}

}

std::string Utils::MD5Hash(std::string_view bytes)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("no digest can be made");
    std::string text;
    for (unsigned int i = 0; i < size; ++i)
        text += fmt::format("{:02x}", digest[i]);
    return text;
}

bool Utils::Unzip(std::string_view archive, const std::function<void(const std::string&, std::string)>& receive)
{
    try {
        const Zip zip = Open(archive);
        const int64_t count = zip_get_num_entries(zip.get(), 0);
        for (int64_t i = 0; i < count; ++i) {
            // Names are UTF-8, whether the archive says so or not.
            const char* name = zip_get_name(zip.get(), static_cast<uint64_t>(i), ZIP_FL_ENC_RAW);
            receive(name ? name : "", ReadFile(zip.get(), static_cast<uint64_t>(i)));
        }
        return true;
    } catch (const std::exception& failure) {
        Log::Error("{}", failure.what());
        return false;
    }
}

bool Utils::UnzipToDataFolder(std::string_view archive)
{
    return Unzip(archive, [](const std::string& name, std::string bytes) {
        if (name.ends_with('/')) return;
        Log::Info("unzip {} ok! saving it ...", name);
        const auto file = Files::Inside(Files::DataFolder(), name);
        if (!file) throw std::runtime_error(name + " leads out of the data folder");
        if (!Files::Write(*file, bytes)) throw std::runtime_error(name + " could not be written");
    });
}

std::string Utils::JoinUrl(std::string folder, std::string_view file)
{
    if (!folder.ends_with('/')) folder += '/';
    return folder.append(file);
}

std::string Utils::BrindleDecompress(std::string_view packed)
{
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) throw std::runtime_error("no memory to unpack");
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());

    std::string text;
    char chunk[32 << 10];
    for (int result = Z_OK; result != Z_STREAM_END;) {
        stream.next_out = reinterpret_cast<Bytef*>(chunk);
        stream.avail_out = sizeof chunk;
        result = inflate(&stream, Z_NO_FLUSH);
        text.append(chunk, sizeof chunk - stream.avail_out);
        if ((result != Z_OK && result != Z_STREAM_END) || text.size() > LargestText)
            throw std::runtime_error("a packed text is broken or too large");
    }
    return text;
}
