#pragma once

#include <functional>
#include <memory>
#include <string>

// Pages of the web over the game. It is a part of the platform; a build that has one says how to make it.
class WebView {
public:
    virtual ~WebView() = default;
    // None where there is no such thing.
    static std::unique_ptr<WebView> Make() { return Maker ? Maker() : nullptr; }
    static inline std::function<std::unique_ptr<WebView>()> Maker;

    // Pages can be zoomed, run scripts and open windows. It slides in from the top with the first page.
    virtual void Load(const std::string& address, const std::string& userAgent) = 0;
    virtual void Run(const std::string& script, std::function<void()> done) = 0;
    virtual void GoForward() = 0;
    virtual void GoBack() = 0;
    virtual void Close() = 0;

    std::function<void(const std::string& address)> onPageFinished;
    std::function<void()> onClosed;
};
