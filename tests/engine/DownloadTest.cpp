/*
 * Tests downloads against a small HTTP server on this machine. A test gives Server a function that
 * makes the raw reply from the raw request. Run accepts connections and gives each a thread with
 * Talk, which reads requests and sends replies until one closes the connection. Meanwhile the test
 * runs frames in Finish until the download is done. The function runs on the server's threads, so
 * what it shares with the test has to allow for that.
 */
#include "tests/engine/EngineTest.h"

#include "engine/assets/Download.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <thread>
#include <utility>
#include <vector>

namespace {

// Answers each request with what a function makes of it, on 127.0.0.1. Without an answer it hangs up.
class Server {
public:
    // No port is given to bind, so the system picks a free one and getsockname tells which. The
    // socket listens before the thread starts, so a download can begin as soon as the constructor
    // returns.
    explicit Server(std::function<std::string(const std::string&)> answer) : answer(std::move(answer))
    {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address);
        socklen_t size = sizeof address;
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        listen(listener, 8);
        port = ntohs(address.sin_port);
        thread = std::thread([this] { Run(); });
    }
    // Shutting the listener down wakes accept, which ends Run. Its thread is joined before
    // `clients` is read, because Run adds to it. The connections follow in the same way, and a
    // socket is closed after its thread has ended, so that its number can't be reused under the
    // thread.
    ~Server()
    {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
        for (auto& [client, talk] : clients) {
            shutdown(client, SHUT_RDWR);
            talk.join();
            close(client);
        }
    }
    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }

private:
    void Run()
    {
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;)
            clients.emplace_back(client, [this, client] { Talk(client); });
    }
    void Talk(int client) const
    {
        for (bool isOpen = true; isOpen;) {
            const std::string request = ReadRequest(client);
            // No request means that the other side has hung up. The answer is then empty too, and
            // that ends the loop.
            const std::string reply = request.empty() ? "" : answer(request);
            // The client may have gone already, as after a timeout. MSG_NOSIGNAL keeps that from
            // ending the process with a signal.
            send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
            isOpen = !reply.empty() && reply.find("Connection: close") == std::string::npos;
        }
        // The socket is left open for the destructor, which still uses its number.
        shutdown(client, SHUT_RDWR);
    }
    static std::string ReadRequest(int client)
    {
        std::string request;
        char buffer[4096];
        // The length is unknown until the headers have come, so reading goes on until then.
        size_t whole = std::string::npos;
        while (request.size() < whole) {
            const ssize_t count = recv(client, buffer, sizeof buffer, 0);
            if (count <= 0) break;
            request.append(buffer, size_t(count));
            const size_t end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
            if (end == std::string::npos) continue;
            // The headers end with four bytes, and "Content-Length: " is 16 long. With the end at
            // 100 and a length of 5, the request is 109 bytes. A find beyond the headers, or none
            // at all, counts as no body.
            whole = end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0);
        }
        return request;
    }

    std::function<std::string(const std::string&)> answer;
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    int port = 0;
    std::thread thread;
    std::vector<std::pair<int, std::thread>> clients;
};

std::string Reply(const std::string& status, const std::string& body)
{
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
           "\r\n\r\n" + body;
}

class DownloadTest : public EngineTest {
protected:
    static void Finish(const std::shared_ptr<Download>& download)
    {
        // Waits at most 6000 times 10 ms, about a minute.
        for (int i = 0; i < 6000 && !download->IsDone(); i++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            Frame();
        }
        ASSERT_TRUE(download->IsDone());
    }
};

TEST_F(DownloadTest, EveryReplyEndsAsItShould)
{
    Server server([](const std::string& request) {
        // The path stands between "GET ", which is four characters, and the next space.
        const std::string path = request.substr(4, request.find(' ', 4) - 4);
        if (path == "/missing") return Reply("404 Not Found", "nothing");
        // The headers take 57 bytes, so the connection ends after three of the five bytes that
        // they promise.
        if (path == "/cut") return Reply("200 OK", "whole").substr(0, 60);
        if (path == "/%E5%9F%BA") return Reply("200 OK", "a name in another script");
        if (path == "/slow") std::this_thread::sleep_for(std::chrono::milliseconds(300));
        if (request.find("Range: bytes=3-") != std::string::npos) return Reply("206 Partial Content", "le");
        return Reply("200 OK", "whole");
    });
    // A status of 200 is not enough to be good: the body may exceed the limit or be cut. A timeout
    // leaves the status at 0. The path 基 has to arrive as its UTF-8 bytes, percent-encoded.
    struct {
        const char* path;
        DownloadOptions options;
        int status;
        const char* body;
        bool good;
    } const cases[] = {
        {"/", {}, 200, "whole", true},
        {"/基", {}, 200, "a name in another script", true},
        {"/", {.resumeAt = 3}, 206, "le", true},
        {"/missing", {}, 404, "", false},
        {"/", {.limit = 4}, 200, "", false},
        {"/slow", {.timeout = 0.1}, 0, "", false},
        {"/cut", {}, 200, "", false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.path);
        auto download = Download::Get(server.Address(each.path), each.options);
        Finish(download);
        EXPECT_EQ(download->Error().empty(), each.good) << download->Error();
        EXPECT_EQ(download->Status(), each.status);
        if (each.good) {
            EXPECT_EQ(download->Body(), each.body);
        }
    }
    // An address that reads a file of this machine has to be refused.
    auto local = Download::Get("file:///etc/passwd");
    Finish(local);
    EXPECT_NE(local->Error(), "");
}

TEST_F(DownloadTest, AFileGoesOnWhereItStoodOrBeginsAnew)
{
    const auto file = std::filesystem::temp_directory_path() / ("download-test-" + std::to_string(::getpid()));
    const auto read = [&] {
        std::ifstream stream(file);
        return std::string(std::istreambuf_iterator(stream), {});
    };
    Server server([](const std::string& request) {
        if (request.find(" /gone ") != std::string::npos) return Reply("404 Not Found", "nothing");
        const bool resumes = request.find(" /resumes ") != std::string::npos;
        if (resumes && request.find("Range: bytes=3-") != std::string::npos) return Reply("206 Partial Content", "le");
        return Reply("200 OK", "whole");
    });
    // The file begins with "who". A 206 adds "le" to it. A 200 brings the whole, which must
    // replace the start and not give "whowhole". An error leaves the file as it was.
    for (const auto& [path, whole] : {std::pair("/resumes", "whole"), {"/starts", "whole"}, {"/gone", "who"}}) {
        SCOPED_TRACE(path);
        std::ofstream(file) << "who";
        auto download = Download::Get(server.Address(path), {.file = file});
        Finish(download);
        EXPECT_EQ(read(), whole);
        EXPECT_EQ(download->Error().empty(), download->Status() < 400);
        EXPECT_EQ(download->Received(), download->Size());
    }
    // The file still holds "who" from the last round, and "le" alone would fit. The limit of 4
    // therefore has to count both parts, 3 + 2.
    auto large = Download::Get(server.Address("/resumes"), {.limit = 4, .file = file});
    Finish(large);
    EXPECT_NE(large->Error(), "") << "it is longer than it may be";
    std::filesystem::remove(file);
    // Writing to this device fails as on a full disk.
    auto full = Download::Get(server.Address("/"), {.file = "/dev/full"});
    Finish(full);
    EXPECT_NE(full->Error(), "") << "the disk has no room";
    auto length = Download::Head(server.Address("/"), {});
    Finish(length);
    EXPECT_EQ(length->Size(), 5);
}

TEST_F(DownloadTest, PostsSayWhatTheySend)
{
    // The request itself comes back as the body, so the test can read the headers and the content
    // that were sent.
    Server server([](const std::string& request) { return Reply("200 OK", request); });
    const auto expect = [](std::shared_ptr<Download> download, const char* type, const std::string& body) {
        Finish(download);
        EXPECT_THAT(download->Body(), testing::HasSubstr(std::string("Content-Type: ") + type + "\r\n"));
        EXPECT_TRUE(download->Body().ends_with("\r\n\r\n" + body)) << download->Body();
    };
    // The length is given because the bytes begin with a zero, which would end a C string.
    const std::string raw("\0\1\xff", 3);
    expect(Download::Post(server.Address("/"), raw), "application/octet-stream", raw);
    expect(Download::PostForm(server.Address("/"), {{"id", "a b&c=d"}, {"ver", "基"}}),
           "application/x-www-form-urlencoded", "id=a%20b%26c%3Dd&ver=%E5%9F%BA");
    expect(Download::PostJson(server.Address("/"), "{}"), "application/json", "{}");
}

// Most servers keep connections open, and may close one just as it is used again.
TEST_F(DownloadTest, WhatIsSentArrivesOnce)
{
    std::atomic<int> sent = 0;
    Server server([&](const std::string& request) -> std::string {
        // The GET leaves its connection open for the next request. The POST is counted, and then
        // the server hangs up without an answer.
        if (request.starts_with("GET")) return "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
        sent++;
        return "";
    });
    Finish(Download::Get(server.Address("/")));
    // The client can't know whether this arrived. Sending it again would make the count 2, and a
    // purchase would be made twice, so it has to report an error instead.
    const auto purchase = Download::Post(server.Address("/"), "45 gems");
    Finish(purchase);
    EXPECT_NE(purchase->Error(), "");
    EXPECT_EQ(sent, 1);
}

TEST_F(DownloadTest, ACancelledOneReportsNothing)
{
    Server server([](const std::string&) { return Reply("200 OK", "whole"); });
    auto cancelled = Download::Get(server.Address("/"), {}, [](Download&) { ADD_FAILURE(); });
    cancelled->Cancel();
    // A second download runs to its end to give the cancelled one time to call back, which would
    // fail the test.
    Finish(Download::Get(server.Address("/")));
    EXPECT_FALSE(cancelled->IsDone());
}

}
