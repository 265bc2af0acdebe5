#include "client/core/network/BasicFTPClient.h"
#include "tests/core/NetworkTest.h"

#include <asio/ip/tcp.hpp>

#include <map>

using asio::ip::tcp;

// Serves one client after the other, as far as the test needs it.
class FtpServer {
public:
    FtpServer() : thread([this] { Serve(); }) {}
    ~FtpServer()
    {
        isClosing = true;
        tcp::iostream("127.0.0.1", std::to_string(port));
        thread.join();
    }

    std::string Address() const { return "ftp://127.0.0.1:" + std::to_string(port) + "/"; }
    std::map<std::string, std::string> files;

private:
    void Serve()
    {
        while (!isClosing) {
            tcp::iostream client;
            control.accept(client.socket());
            if (!isClosing) Talk(client);
        }
    }

    void Talk(tcp::iostream& client)
    {
        const auto say = [&client](const std::string& line) { client << line << "\r\n" << std::flush; };
        say("220 ready");
        for (std::string word, rest; client >> word && std::getline(client, rest);) {
            const std::string name = rest.substr(std::min<size_t>(1, rest.size()), rest.find('\r') - 1);
            if (word == "USER")
                say("331 password?");
            else if (word == "PASS")
                say(name == "secret" ? "230 welcome" : "530 no");
            else if (word == "PWD")
                say("257 \"/\"");
            else if (word == "EPSV")
                say("229 (|||" + std::to_string(data.local_endpoint().port()) + "|)");
            else if (word == "TYPE")
                say("200 yes");
            else if (word == "QUIT")
                return say("221 bye");
            else if (word == "STOR" || (word == "RETR" && files.contains(name)))
                Move(word == "STOR", files[name], say);
            else
                say(word == "RETR" ? "550 no such file" : "502 no");
        }
    }

    template <class Say>
    void Move(bool isStored, std::string& file, Say say)
    {
        tcp::iostream stream;
        data.accept(stream.socket());
        say("150 now");
        if (isStored)
            file.assign(std::istreambuf_iterator<char>(stream), {});
        else
            stream << file << std::flush;
        stream.close();
        say("226 done");
    }

    asio::io_context context;
    tcp::acceptor control{context, {asio::ip::address_v4::loopback(), 0}};
    tcp::acceptor data{context, {asio::ip::address_v4::loopback(), 0}};
    const uint16_t port = control.local_endpoint().port();
    std::atomic<bool> isClosing = false;
    std::thread thread;
};

class FtpTest : public NetworkTest {};

TEST_F(FtpTest, FilesGoThereAndBack)
{
    FtpServer server;
    const BasicFTPClient client("ann", "secret", server.Address());
    const std::string large(300000, 'x'), file = Files::DataFolder() / "file";
    Files::Write(file, large);
    EXPECT_TRUE(client.UploadFile("large", file));
    client.UploadData("small", std::string("a\0b", 3));
    client.DownloadFile("small", file);
    EXPECT_EQ(Files::Read(file), std::string("a\0b", 3));
    EXPECT_EQ(client.DownloadData("large"), large);

    EXPECT_THROW(client.DownloadData("other"), std::runtime_error);
    EXPECT_FALSE(BasicFTPClient("ann", "wrong", server.Address()).UploadFile("x", file));
    EXPECT_FALSE(client.UploadFile("x", file + "2"));
    EXPECT_EQ(TakeFailures().size(), 2);
    EXPECT_THROW(BasicFTPClient("ann", "secret", "file://").DownloadData(file), std::runtime_error);
    EXPECT_EQ(Files::Read(file), std::string("a\0b", 3));
}
