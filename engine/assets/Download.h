#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

struct DownloadOptions {
    double timeout = 0;        // seconds for the whole request; 0 waits as long as something arrives
    int64_t limit = 512 << 20; // a longer reply fails
    int64_t resumeAt = 0;      // leaves out what is there already; Status is 206 when the server did
    bool direct = false;       // past the system's proxy
    bool urgent = false;       // runs at once, however many others do
    std::vector<std::pair<std::string, std::string>> headers;
    // What arrives goes there at once instead of into the body, behind what an earlier request has left. Whoever
    // cancels keeps it and can go on later.
    std::filesystem::path file;
};

// One request over HTTP. It runs off the main thread; its end arrives with the messages of a frame, and a routine can
// wait for it: co_await download.
class Download : public std::enable_shared_from_this<Download> {
public:
    using Fields = std::vector<std::pair<std::string, std::string>>;
    using Ended = std::function<void(Download&)>;

    static std::shared_ptr<Download> Get(const std::string& address, DownloadOptions options = {}, Ended ended = {});
    // Only how long the reply to Get would be: Size.
    static std::shared_ptr<Download> Head(const std::string& address, Ended ended);
    static std::shared_ptr<Download> Post(const std::string& address, std::string body, DownloadOptions options = {},
                                          Ended ended = {});
    static std::shared_ptr<Download> PostForm(const std::string& address, const Fields& fields,
                                              DownloadOptions options = {}, Ended ended = {});
    // A form that carries a file behind its fields.
    struct File {
        std::string field, name, type, bytes;
    };
    static std::shared_ptr<Download> PostFile(const std::string& address, const Fields& fields, const File& file,
                                              DownloadOptions options = {}, Ended ended = {});
    static std::shared_ptr<Download> PostJson(const std::string& address, std::string json,
                                              DownloadOptions options = {}, Ended ended = {});
    // Requests that run at the same time: the others wait in their order.
    static void SetMostAtOnce(int requests);

    // A test takes the place of all servers: it gets each request, and ends it with Answer, now or later. Without an
    // error there is a reply.
    using Servers = std::function<void(const std::shared_ptr<Download>&)>;
    static void Take(Servers servers);
    const std::string& Address() const { return address; }
    const std::string& Sent() const { return sent; }
    void Answer(int replyStatus, std::string reply, std::string failure = {});

    // No end is reported after this.
    void Cancel();

    bool IsDone() const { return done; }
    // Empty after success. A status of 400 and above is an error too.
    const std::string& Error() const { return error; }
    int Status() const { return status; }
    const std::string& Body() const { return body; }
    std::string TakeBody() { return std::move(body); }

    // May be asked while it runs.
    int64_t Received() const { return received; }
    // 0 while it isn't known.
    int64_t Size() const { return size; }
    float Progress() const;

private:
    friend class Downloads;
    static std::shared_ptr<Download> Start(const std::string& address, std::string kind, std::string sent,
                                           DownloadOptions options, Ended ended);
    static std::shared_ptr<Download> Begin(std::shared_ptr<Download> download);
    void Finish();

    std::string address;
    // Of what is posted; empty for a GET.
    std::string kind;
    std::string sent;
    DownloadOptions options;
    Ended ended;
    void* transfer = nullptr;
    bool isHead = false;
    std::string body;
    std::ofstream file;
    std::string error;
    int status = 0;
    bool done = false;
    std::atomic<bool> cancelled = false;
    std::atomic<int64_t> received = 0;
    std::atomic<int64_t> size = 0;
};

}
