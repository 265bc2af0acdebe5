/*
 * Moves data to and from an FTP server with libcurl, blocking the calling thread until the
 * transfer ends. Each call sets up a fresh handle with the login and time limits, adds its own
 * callback for the bytes and then runs it; no connection is kept between calls. Downloads gather
 * in a string, uploads are read from a stream, and libcurl's failures turn into exceptions that
 * only UploadFile catches.
 */
#include "client/core/network/BasicFTPClient.h"

#include "client/core/CommonConfig.h"
#include "engine/Log.h"
#include "engine/files/Files.h"

#include <curl/curl.h>

#include <fstream>
#include <memory>
#include <sstream>

namespace {

using Transfer = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;

// If libcurl gives no handle, the options do nothing and Run throws, so the null needs no check
// here. The strings passed may be temporary, because libcurl copies them.
Transfer Prepare(const BasicFTPClient& client, const std::string& path)
{
    constexpr long ConnectSeconds = 10, SilentSeconds = 30;
    Transfer transfer(curl_easy_init(), curl_easy_cleanup);
    CURL* curl = transfer.get();
    curl_easy_setopt(curl, CURLOPT_URL, client.BuildServerUri(path).c_str());
    // Keeps a URL with another scheme from being fetched.
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "ftp,ftps");
    curl_easy_setopt(curl, CURLOPT_USERNAME, client.Username.c_str());
    curl_easy_setopt(curl, CURLOPT_PASSWORD, client.Password.c_str());
    // Keeps libcurl from using signals for its timeouts, which would be unsuitable in a program
    // with several threads.
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, ConnectSeconds);
    // There is no limit on the whole time, so large files may take long. A transfer is given up
    // when it stays below one byte a second for 30 seconds.
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, SilentSeconds);
    return transfer;
}

void Run(const Transfer& transfer)
{
    const CURLcode result = curl_easy_perform(transfer.get());
    if (result != CURLE_OK) throw std::runtime_error(curl_easy_strerror(result));
}

// libcurl always passes 1 as the size, so the count alone is the number of bytes. Returning any
// other number would abort the transfer.
size_t Take(char* bytes, size_t, size_t count, void* to)
{
    static_cast<std::string*>(to)->append(bytes, count);
    return count;
}

size_t Give(char* bytes, size_t size, size_t count, void* from)
{
    auto& stream = *static_cast<std::istream*>(from);
    stream.read(bytes, static_cast<std::streamsize>(size * count));
    // A short read at the end of the stream is not bad: with 10 bytes left those 10 are sent, and
    // the next call returns 0, which tells libcurl that the upload is complete.
    return stream.bad() ? CURL_READFUNC_ABORT : static_cast<size_t>(stream.gcount());
}

}

BasicFTPClient::BasicFTPClient() : BasicFTPClient("anonymous", CommonConfig::Instance().Get("ftpGuestPassword", ""), "")
{
}

BasicFTPClient::BasicFTPClient(std::string theUser, std::string thePassword, std::string theHost)
    : Username(std::move(theUser)), Password(std::move(thePassword)), Host(std::move(theHost))
{
}

// The whole file is held in memory. The string must outlive Run, as the callback appends to it.
std::string BasicFTPClient::DownloadData(const std::string& path) const
{
    std::string data;
    const Transfer transfer = Prepare(*this, path);
    curl_easy_setopt(transfer.get(), CURLOPT_WRITEFUNCTION, Take);
    curl_easy_setopt(transfer.get(), CURLOPT_WRITEDATA, &data);
    Run(transfer);
    return data;
}

// The file is written only after the download has succeeded, so a failed transfer leaves an
// existing one untouched.
void BasicFTPClient::DownloadFile(const std::string& ftppath, const std::string& destfile) const
{
    if (!engine::Files::Write(destfile, DownloadData(ftppath)))
        throw std::runtime_error(destfile + " can't be written");
}

// Sends from the stream's current position to its end, with no size announced beforehand.
void BasicFTPClient::Upload(const std::string& path, std::istream& from) const
{
    const Transfer transfer = Prepare(*this, path);
    curl_easy_setopt(transfer.get(), CURLOPT_UPLOAD, 1L);
    curl_easy_setopt(transfer.get(), CURLOPT_READFUNCTION, Give);
    curl_easy_setopt(transfer.get(), CURLOPT_READDATA, &from);
    Run(transfer);
}

void BasicFTPClient::UploadData(const std::string& path, const std::string& data) const
{
    std::istringstream from(data);
    Upload(path, from);
}

// Streams the file instead of loading it. Its own failure to open goes the same way as one of the
// transfer: into the log, then false.
bool BasicFTPClient::UploadFile(const std::string& ftppath, const std::string& srcfile) const
{
    try {
        // Binary, so that no platform changes line ends on the way.
        std::ifstream from(srcfile, std::ios::binary);
        if (!from) throw std::runtime_error("it can't be read");
        Upload(ftppath, from);
        return true;
    } catch (const std::exception& failure) {
        engine::Log::Error("file:{},error:{}", srcfile, failure.what());
        return false;
    }
}
