#pragma once

#include <string>

class Utility {
public:
    // The two largest parts: 1D3H, 2H, 4M0S. "--" when there is no time left.
    static std::string SecondsToTimeLeftString(double seconds);
    // Without seconds: 1D3H, 2H, 4M, <1M. Empty when there is no time left.
    static std::string SecondsToTimeLeftMinuteString(double seconds);

    // Of the client, with its kind of pictures: V1.2.3 HD.
    static std::string GetBundleVersion();
    static std::string GetDisplayVersion();

    static void CopyToClipborad(const std::string& text);
};
