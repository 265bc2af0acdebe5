#pragma once

#include <iosfwd>
#include <string>

// Moves files to and from an FTP server. Each call returns when its transfer has ended, and throws when that failed.
class BasicFTPClient {
public:
    // A guest, with the password that this build has for guests.
    BasicFTPClient();
    BasicFTPClient(std::string theUser, std::string thePassword, std::string theHost);

    std::string Username;
    std::string Password;
    std::string Host; // stands before every path: ftp://files.example/

    std::string BuildServerUri(const std::string& path) const { return Host + path; }
    std::string DownloadData(const std::string& path) const;
    void DownloadFile(const std::string& ftppath, const std::string& destfile) const;
    void UploadData(const std::string& path, const std::string& data) const;
    // Of any size. False, with the reason in the log, when it failed.
    bool UploadFile(const std::string& ftppath, const std::string& srcfile) const;

private:
    void Upload(const std::string& path, std::istream& from) const;
};
