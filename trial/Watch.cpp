/*
 * Judges from inside a copy how the client bears a fault. The constructor arms the wire and
 * listens to requests and errors, so it has to run before the step that is tried. Look then
 * gathers boxes and notices in each frame until IsOver, and Judge turns it all into lines.
 * Findings go into one set, so a repeated one counts once, and an empty result means that the try
 * has passed.
 */
#include "trial/Watch.h"

#include "client/core/texts/Localization.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Waiting.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "protocol/codec/Registry.h"
#include "trial/Clocks.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

// Seconds: until what was done before has ended, for reading a box, and from then on.
static constexpr double Settled = 5, TimeToRead = 3, IdleMinute = 60, Length = 75;

static int32_t IdOf(const std::string& name)
{
    const auto& all = qvio::ProtocolConfig::LoadPrococols();
    const auto found = std::ranges::find(all, name, &qvio::ProtocolItem::_name);
    return found == all.end() ? 0 : found->_id;
}

static bool HasClock(std::string_view request)
{
    return std::ranges::count(Clocks, request, &Clocked::request) > 0;
}

// The request is looked up in the member, as the argument has been moved from by then, so the
// member must stay declared before it.
Watch::Watch(Try tried, standin::Wire& wire)
    : what(std::move(tried)), began(Clock::RealNow()), before(Wealth::Now()), request(IdOf(what.request))
{
    for (const Ref<PanelConsumeDialog>& box : Scene::GetAll<PanelConsumeDialog>())
        boxes.push_back(box);
    notices.Read("");
    if (what.fault != Try::Idle)
        wire.fault = {what.fault == Try::Lost ? standin::Fault::Lost : standin::Fault::Refused, request};
    wire.onRequest = [this](int32_t id) { OnRequest(id); };
    // An error is a fault, unless it names the request that is tried, or comes from the screen of a battle that is over
    // and asks on without a connection.
    Log::Listen([this, lost = '[' + what.request + ']'](std::string_view message, std::string_view, LogLevel level) {
        // The brackets keep a longer name from matching: [Buy] isn't found in [BuyAll].
        const auto names = [&](std::string_view known) { return message.find(known) != message.npos; };
        if (level >= LogLevel::Error && !names(lost) && !names("there is no connection"))
            wrong.insert(fmt::format("is logged: {}", message));
    });
}

void Watch::OnRequest(int32_t id)
{
    const auto* item = qvio::ProtocolConfig::Find(id);
    // Those in Clocks neither count as repeated nor spoil isFirst.
    if (!item || HasClock(item->_name)) return;
    if (id == request)
        wasSent = true;
    else if (!wasSent)
        isFirst = false;
    if (what.fault != Try::Idle || Clock::RealNow() < began + Settled) return;
    const Ref<ui::Container> top = UIManager::Instance()->GetTopPanel();
    asked[fmt::format("{} asks {}", top ? top->GetName() : "the screen", item->_name)]++;
}

void Watch::Look()
{
    const double passed = Clock::RealNow() - began;
    notices.Read("");
    for (const Ref<PanelConsumeDialog>& box : Scene::GetAll<PanelConsumeDialog>()) {
        // A new box puts off every tap: one that opens at 10 is confirmed after 13, but if another
        // follows at 12, both stay until 15.
        if (std::ranges::count(boxes, box) == 0) {
            boxes.push_back(box);
            told.push_back(box->ContentText->GetText());
            readAt = passed + TimeToRead;
        }
        // A question waits for its answer.
        ui::Event tap;
        if (passed > readAt && !box->CancelBtn->IsShown()) box->OnConfirmClick(tap);
    }
    // Each frame of this second overwrites the one before, so a wait that has ended by then isn't
    // held against a lost request.
    if (passed > Settled && passed < Settled + 1) hasWaited = Waiting::IsAny();
}

bool Watch::IsOver() const
{
    // That is 65 seconds for an idle try and 75 for the others.
    return Clock::RealNow() - began > (what.fault == Try::Idle ? Settled + IdleMinute : Length);
}

void Watch::JudgeWords()
{
    // This adds to what was told, so a second call would find each notice twice: Judge is good for
    // one call.
    std::ranges::copy(notices.Texts(), std::back_inserter(told));
    for (const std::string& text : told) {
        if (std::ranges::count(told, text) > 1) wrong.insert("is told more than once: " + text);
        // A key that has no text.
        if (text.find('_') != text.npos) wrong.insert("is told without words: " + text);
    }
    if (!wasSent) return;
    const auto isRefusal = [reason = Localization::GetErrMsg(standin::Wire::NotNow)](const std::string& text) {
        return text.find(reason) != text.npos;
    };
    // A lost request needs words only if the player was kept waiting; after a refusal some text
    // must contain the server's reason.
    if (what.fault == Try::Lost ? hasWaited && told.empty() : std::ranges::none_of(told, isRefusal))
        wrong.insert("nobody tells the player");
}

std::string Watch::Judge()
{
    if (what.fault == Try::Idle) {
        // Once, something may have ended meanwhile: work, or an offer.
        for (const auto& [question, times] : asked)
            if (times > 1) wrong.insert(fmt::format("{} {} times", question, times));
    } else {
        JudgeWords();
        if (hadPurse && what.fault == Try::Refused && wasSent && isFirst && before.HasLost())
            wrong.insert(fmt::format("had {}; has {}", before.Tell(), Wealth::Now().Tell()));
    }
    if (Waiting::IsAny()) wrong.insert("the player still waits");
    return fmt::format("{}", fmt::join(wrong, "\n"));
}
