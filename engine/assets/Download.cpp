/*
 * Runs HTTP requests with libcurl on one background thread and reports their ends in the loop's
 * messages. The functions that start a request fill a Download and pass it to Begin, which gives
 * it to the thread's queue or to a function that has taken the servers' place. The thread moves
 * waiting downloads into running transfers, Take stores what arrives in memory or in a file, and
 * the result is posted to the loop, where Download::Finish calls the callback. Shared pointers
 * keep a Download alive on this way, even if the caller drops it.
 */
#include "engine/assets/Download.h"

#include "engine/Loop.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <deque>
#include <mutex>
#include <thread>

namespace engine {

namespace {

constexpr long ConnectSeconds = 15;
// A request without a time-out of its own ends when nothing arrives for so long.
constexpr long SilentSeconds = 30;
constexpr const char* NoRoom = "there is no room for the file";

// Addresses may hold names in any script.
std::string Escape(std::string_view text, bool everything)
{
    std::string escaped;
    // Unsigned, because isalnum must not get a negative value and a byte has to give two digits.
    for (const unsigned char c : text) {
        // For a part of a form, everything but letters, digits and four signs is escaped. A whole
        // address keeps its slashes, colons and percent signs, so what is escaped already isn't
        // escaped twice. In both, a space becomes "%20".
        const bool plain = everything
                               ? std::isalnum(c) || std::string_view("-._~").find(char(c)) != std::string_view::npos
                               : c > 32 && c < 127;
        if (plain)
            escaped += char(c);
        else
            escaped += fmt::format("%{:02X}", c);
    }
    return escaped;
}

std::string StatusError(int status)
{
    return fmt::format("the server answered with status {}", status);
}

// What libcurl needs while a request runs.
struct Transfer {
    std::shared_ptr<Download> download;
    CURL* curl = nullptr;
    curl_slist* headers = nullptr;
    // libcurl writes the text of a failure here, so the address must not change during the
    // transfer. That is why transfers are held by unique_ptr.
    char reason[CURL_ERROR_SIZE] = "";

    ~Transfer()
    {
        // The handle goes before the list of headers that it points to. It must have left the
        // multi handle by then.
        curl_easy_cleanup(curl);
        curl_slist_free_all(headers);
    }
};

}

// All requests, on one thread of their own.
class Downloads {
public:
    static Downloads& Get()
    {
        static Downloads downloads;
        return downloads;
    }
    void Add(std::shared_ptr<Download> download);
    void Wake() { curl_multi_wakeup(multi); }
    std::atomic<size_t> mostAtOnce = 8;

private:
    Downloads();
    ~Downloads();
    void Run();
    void StartWaiting();
    void DropCancelled();
    void CollectFinished();
    std::unique_ptr<Transfer> Prepare(std::shared_ptr<Download> download);
    void Finish(Transfer& transfer, CURLcode result);
    static size_t Take(const char* data, size_t size, size_t count, void* download);
    static bool OpenFile(Download& download);

    CURLM* multi;
    // Guards waiting alone. The running transfers belong to the thread, and others may touch them
    // only after it has been joined.
    std::mutex mutex;
    std::deque<std::shared_ptr<Download>> waiting;
    std::vector<std::unique_ptr<Transfer>> running;
    std::atomic<bool> ending = false;
    std::thread thread;
};

Downloads::Downloads()
{
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = curl_multi_init();
    // Started last, since Run uses the multi handle at once.
    thread = std::thread([this] { Run(); });
}

Downloads::~Downloads()
{
    // The flag comes before the wake-up, or the thread could look at it too early and sleep on.
    // Unfinished transfers are dropped without a report.
    ending = true;
    Wake();
    thread.join();
    for (const auto& transfer : running)
        curl_multi_remove_handle(multi, transfer->curl);
    // The single handles are cleaned up before the multi handle, as libcurl demands.
    running.clear();
    curl_multi_cleanup(multi);
}

void Downloads::Add(std::shared_ptr<Download> download)
{
    std::unique_lock lock(mutex);
    waiting.push_back(std::move(download));
    lock.unlock();
    Wake();
}

void Downloads::Run()
{
    while (!ending) {
        // Comes before StartWaiting, so that the places of cancelled transfers are filled in the
        // same turn.
        DropCancelled();
        StartWaiting();
        int count = 0;
        curl_multi_perform(multi, &count);
        CollectFinished();
        // Sleeps until a connection has something to do, Wake is called, or a second has passed. A
        // wake-up from before this call isn't lost: the poll then returns at once.
        curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
}

void Downloads::DropCancelled()
{
    std::erase_if(running, [&](const auto& transfer) {
        if (!transfer->download->cancelled) return false;
        curl_multi_remove_handle(multi, transfer->curl);
        // Finish doesn't run for a cancelled transfer, so its file is closed here. What has
        // arrived stays on disk, and a later request for the same file goes on from there.
        transfer->download->file.close();
        return true;
    });
}

void Downloads::StartWaiting()
{
    std::lock_guard lock(mutex);
    std::erase_if(waiting, [&](std::shared_ptr<Download>& next) {
        if (next->cancelled) return true;
        // One that finds no room stays in its place, but the search goes on behind it. With 8
        // allowed and 8 running, an urgent one still starts as the ninth.
        if (running.size() >= mostAtOnce && !next->options.urgent) return false;
        running.push_back(Prepare(std::move(next)));
        curl_multi_add_handle(multi, running.back()->curl);
        return true;
    });
}

void Downloads::CollectFinished()
{
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        // Copied now, because the message is no longer valid once its handle is removed.
        const CURLcode result = message->data.result;
        const auto found =
            std::ranges::find(running, message->easy_handle, [](const auto& each) { return each->curl; });
        curl_multi_remove_handle(multi, message->easy_handle);
        // Still needs the handle for status and size, so the transfer is erased afterwards.
        Finish(**found, result);
        running.erase(found);
        // There is room for the next one.
        Wake();
    }
}

std::unique_ptr<Transfer> Downloads::Prepare(std::shared_ptr<Download> download)
{
    auto transfer = std::make_unique<Transfer>();
    CURL* curl = transfer->curl = curl_easy_init();
    DownloadOptions& options = download->options;
    std::error_code missing;
    // What an earlier attempt left in the file is not fetched again. When there is no such file,
    // resumeAt stays as the caller set it.
    if (const auto size = std::filesystem::file_size(options.file, missing); !missing) options.resumeAt = int64_t(size);
    const auto addHeader = [&](const std::string& line) {
        transfer->headers = curl_slist_append(transfer->headers, line.c_str());
    };

    // libcurl copies strings like this one, so a temporary will do. The body and the list of
    // headers below are not copied and must outlive the transfer.
    curl_easy_setopt(curl, CURLOPT_URL, Escape(download->address, false).c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    // A redirect can't lead to another protocol, such as a local file.
    curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 10L);
    // Keeps libcurl from using signals for its time-outs, which doesn't go together with several
    // threads.
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, transfer->reason);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, Take);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, download.get());
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, ConnectSeconds);
    // The caller's time-out covers the whole request, in seconds: 2.5 becomes 2500 ms. Without
    // one, a long download may take as long as it likes while bytes keep coming.
    if (options.timeout > 0) {
        curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, long(options.timeout * 1000));
    } else {
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, SilentSeconds);
    }
    if (options.direct) curl_easy_setopt(curl, CURLOPT_PROXY, "");
    // A range like "100-" asks for everything from byte 100 on, counted from 0.
    if (options.resumeAt > 0) curl_easy_setopt(curl, CURLOPT_RANGE, fmt::format("{}-", options.resumeAt).c_str());
    if (download->isHead) curl_easy_setopt(curl, CURLOPT_NOBODY, 1L);
    // A content type is what makes a request a POST, even when its body is empty.
    if (!download->kind.empty()) {
        // The size is given explicitly, because the body may contain zero bytes.
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(download->sent.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, download->sent.data());
        // When the server hangs up on a used connection, libcurl sends once more: what pays would pay twice.
        curl_easy_setopt(curl, CURLOPT_FRESH_CONNECT, 1L);
        curl_easy_setopt(curl, CURLOPT_FORBID_REUSE, 1L);
        addHeader("Content-Type: " + download->kind);
        // No question first whether the server wants the body.
        addHeader("Expect:");
    }
    for (const auto& [name, value] : options.headers)
        addHeader(name + ": " + value);
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, transfer->headers);
    // Lets Take ask for length and status, as libcurl passes it nothing but the Download. The move
    // below leaves that object where it is, so the pointer given as WRITEDATA stays right.
    download->transfer = curl;
    transfer->download = std::move(download);
    return transfer;
}

// libcurl calls this for each piece that arrives. Any result other than count ends the transfer
// with an error. A reason stored here stays, because Finish fills in its own only where there is
// none. The second parameter is always 1.
size_t Downloads::Take(const char* data, size_t, size_t count, void* to)
{
    auto& download = *static_cast<Download*>(to);
    curl_off_t size = -1;
    curl_easy_getinfo(download.transfer, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    const int64_t limit = download.options.limit;
    const auto refuse = [&] {
        download.error = "the reply is too long";
        return 0;
    };
    if (!download.options.file.empty()) {
        if (!download.file.is_open() && !OpenFile(download)) return 0;
        // For a resumed file the server tells the length of the rest: 100 bytes on disk and 50 to
        // come make 150. OpenFile must have run before, as it sets resumeAt to 0 when the server
        // starts from the beginning.
        if (size > 0) download.size = download.options.resumeAt + size;
        // A length that is known in advance is refused before the first write. The count of bytes
        // catches replies that don't tell their length.
        if (download.size > limit || download.received + int64_t(count) > limit) return refuse();
        download.file.write(data, std::streamsize(count));
        download.received += int64_t(count);
        if (!download.file) download.error = NoRoom;
        return download.file ? count : 0;
    }
    if (size > 0) download.size = size;
    if (size > limit || int64_t(download.body.size() + count) > limit) return refuse();
    download.body.append(data, count);
    download.received = int64_t(download.body.size());
    return count;
}

// A server that can't go on sends everything, and so does one for which the file is new.
bool Downloads::OpenFile(Download& download)
{
    long status = 0;
    curl_easy_getinfo(download.transfer, CURLINFO_RESPONSE_CODE, &status);
    // The body of a failed request is no part of the file, so what is there already stays
    // untouched.
    if (status >= 400) return false;
    constexpr long OnlyTheRest = 206;
    if (status != OnlyTheRest) download.options.resumeAt = 0;
    // Progress and the limit count the part that is on disk already.
    download.received = download.options.resumeAt;
    download.file.open(download.options.file,
                       std::ios::binary | (status == OnlyTheRest ? std::ios::app : std::ios::trunc));
    return true;
}

void Downloads::Finish(Transfer& transfer, CURLcode result)
{
    Download& download = *transfer.download;
    if (download.file.is_open()) {
        // Its last bytes may have waited until now.
        download.file.close();
        // Closing writes what is still buffered, so a full disk may show only here.
        if (!download.file) download.error = NoRoom;
    }
    curl_off_t size = -1;
    curl_easy_getinfo(transfer.curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    // Such a request has no body, so Take never ran to note the size.
    if (download.isHead && size > 0) download.size = size;
    long status = 0;
    curl_easy_getinfo(transfer.curl, CURLINFO_RESPONSE_CODE, &status);
    download.status = int(status);
    // The first reason wins: the one that Take stored, then libcurl's detailed text, then its
    // general one. A status of 400 or more counts as a failure although the transfer itself went
    // well.
    if (result != CURLE_OK && download.error.empty())
        download.error = transfer.reason[0] ? transfer.reason : curl_easy_strerror(result);
    else if (result == CURLE_OK && status >= 400)
        download.error = StatusError(download.status);
    // The callback must run in the loop, not on this thread. The captured pointer keeps the
    // download alive when its transfer is erased.
    Loop::Post([ended = transfer.download] { ended->Finish(); });
}

std::shared_ptr<Download> Download::Start(const std::string& address, std::string kind, std::string sent,
                                          DownloadOptions options, Ended ended)
{
    auto download = std::make_shared<Download>();
    download->address = address;
    download->kind = std::move(kind);
    download->sent = std::move(sent);
    download->options = std::move(options);
    download->ended = std::move(ended);
    return Begin(std::move(download));
}

static Download::Servers& TakenServers()
{
    // Never destroyed, so it can still be asked while other static objects go at the program's
    // end.
    static auto& servers = *new Download::Servers;
    return servers;
}

void Download::Take(Servers servers)
{
    TakenServers() = std::move(servers);
}

std::shared_ptr<Download> Download::Begin(std::shared_ptr<Download> download)
{
    // A function that was set with Take gets the download instead of the thread, and can end it
    // with Answer. Setting an empty function leads back to the network.
    if (const Servers& servers = TakenServers())
        servers(download);
    else
        Downloads::Get().Add(download);
    return download;
}

void Download::Answer(int replyStatus, std::string reply, std::string failure)
{
    status = replyStatus;
    error = std::move(failure);
    if (error.empty() && status >= 400) error = StatusError(status);
    size = received = int64_t(reply.size());
    // A reply with an error doesn't go into the file but into the body. For a HEAD request just
    // its size is kept.
    if (error.empty() && !options.file.empty())
        std::ofstream(options.file, std::ios::binary) << reply;
    else if (!isHead)
        body = std::move(reply);
    // Ends by way of the loop like a real request, so the callback doesn't run inside Answer.
    Loop::Post([self = shared_from_this()] { self->Finish(); });
}

std::shared_ptr<Download> Download::Get(const std::string& address, DownloadOptions options, Ended ended)
{
    // The empty content type makes this a GET.
    return Start(address, {}, {}, std::move(options), std::move(ended));
}

std::shared_ptr<Download> Download::Head(const std::string& address, Ended ended)
{
    auto download = std::make_shared<Download>();
    download->address = address;
    download->isHead = true;
    download->ended = std::move(ended);
    return Begin(std::move(download));
}

std::shared_ptr<Download> Download::Post(const std::string& address, std::string body, DownloadOptions options,
                                         Ended ended)
{
    return Start(address, "application/octet-stream", std::move(body), std::move(options), std::move(ended));
}

std::shared_ptr<Download> Download::PostForm(const std::string& address, const Fields& fields, DownloadOptions options,
                                             Ended ended)
{
    std::string body;
    // Names and values are escaped in full, so their own signs can't be taken for separators: a =
    // "x y" and b = "1&2" give "a=x%20y&b=1%262".
    for (const auto& [name, value] : fields)
        body += (body.empty() ? "" : "&") + Escape(name, true) + "=" + Escape(value, true);
    return Start(address, "application/x-www-form-urlencoded", std::move(body), std::move(options), std::move(ended));
}

// A line between the parts that stands in none of them.
static std::string BoundaryFor(const std::string& bytes)
{
    std::string boundary = "part-of-a-form";
    // Grows by a random letter while the bytes contain it. This ends, at the latest when the line
    // is longer than they are.
    while (bytes.find(boundary) != bytes.npos)
        boundary += char('a' + std::rand() % 26);
    return boundary;
}

std::shared_ptr<Download> Download::PostFile(const std::string& address, const Fields& fields, const File& file,
                                             DownloadOptions options, Ended ended)
{
    // Serves just the search for a boundary. A match across two values that meet here does no
    // harm: the boundary becomes longer.
    std::string all = file.bytes;
    for (const auto& [name, value] : fields)
        all += value;
    const std::string boundary = BoundaryFor(all);
    const auto begin = [&](const std::string& name) {
        return "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name + "\"";
    };
    std::string body;
    for (const auto& [name, value] : fields)
        body += begin(name) + "\r\n\r\n" + value + "\r\n";
    // The empty line ends the part's headers, and the two dashes after the last boundary end the
    // whole form.
    body += begin(file.field) + "; filename=\"" + file.name + "\"\r\nContent-Type: " + file.type + "\r\n\r\n" +
            file.bytes + "\r\n--" + boundary + "--\r\n";
    return Start(address, "multipart/form-data; boundary=" + boundary, std::move(body), std::move(options),
                 std::move(ended));
}

std::shared_ptr<Download> Download::PostJson(const std::string& address, std::string json, DownloadOptions options,
                                             Ended ended)
{
    return Start(address, "application/json", std::move(json), std::move(options), std::move(ended));
}

void Download::SetMostAtOnce(int requests)
{
    // At least one, or nothing but urgent requests would ever start. Those that are running
    // already go on when the number sinks.
    Downloads::Get().mostAtOnce = size_t(std::max(requests, 1));
}

void Download::Cancel()
{
    cancelled = true;
    // Frees at once what the callback holds. The thread drops the transfer on its next turn, for
    // which it is woken.
    ended = nullptr;
    if (!TakenServers()) Downloads::Get().Wake();
}

float Download::Progress() const
{
    // A finished download counts as whole even when its size was never known. While it runs, 50 of
    // 200 bytes give 0.25, and an unknown size gives 0.
    if (done) return error.empty() ? 1 : 0;
    return size > 0 ? float(double(received) / double(size)) : 0;
}

void Download::Finish()
{
    // Cancel may have come after this call was posted.
    if (cancelled) return;
    done = true;
    // The callback is moved out before it runs: it can't be called twice, may call Cancel itself,
    // and lets go of what it holds afterwards.
    if (const Ended report = std::exchange(ended, nullptr)) report(*this);
}

}
