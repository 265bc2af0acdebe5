#pragma once

#include "client/names.h"
#include "toolkit/stage/Node.h"

#include <functional>
#include <string>

// The time left to a moment, written on a node: a text, a label, a button. It is reckoned from the servers' clock at
// each step, so nothing that sleeps or pauses puts it out; while the node is hidden it costs nothing. When the moment
// has come it calls once: then, or as soon as the node is shown again.
//
//     Countdown::Show(GTimeText, offer.endTime, [this] { AskForOffers(); });
class Countdown : public Component {
public:
    using Format = std::function<std::string(int64_t secondsLeft)>;

    // Takes the place of the node's last countdown. The end is one of the servers' moments, in milliseconds. Without a
    // format the two largest parts show: 1D3H, 4M0S.
    static void Show(const Ref<ui::Node>& node, int64_t end, std::function<void()> over = {}, Format format = {});
    // The time that has passed since a moment, in the same way.
    static void ShowSince(const Ref<ui::Node>& node, int64_t begin);
    // The text of a key around the time: "Next fight in {0}".
    static Format In(const char* key);
    // The largest part alone: 1D, 1H, 1M, 1S. The last one stays until the caller has taken note of the end.
    static std::string InLargestPart(int64_t secondsLeft);
    // 2H for 2H0M.
    static std::string WithoutZeros(int64_t secondsLeft);
    // For a row that is used again for something without an end. Its text stays.
    static void Stop(const Ref<ui::Node>& node);

    void Update() override;

private:
    void Run(int64_t moment, bool isPast, std::function<void()> over, Format format);
    void Step();

    int64_t _moment = 0;
    bool _isPast = false;
    // Of the text that shows; below 0 when it has to be written anew.
    int64_t _seconds = -1;
    bool _isRunning = false;
    std::function<void()> _over;
    Format _format;
};
