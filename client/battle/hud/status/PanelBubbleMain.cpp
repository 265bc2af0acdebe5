/*
 * Queues news and departures and lets the row change one step at a time. TakeNews and Remove add
 * to a queue and call MoveNext, which does one step and starts a timer that calls it again, until
 * there is nothing to do. A bubble's place follows from its index and the size of the list, so the
 * list must be changed before MakeRoom.
 */
#include "client/battle/hud/status/PanelBubbleMain.h"

#include "client/battle/hud/status/PanelBubbleItem.h"
#include "client/chat/logs/LogManager.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/settings.h"

#include <algorithm>

PANEL(PanelBubbleMain, nodes(GDefaultItem));

static constexpr size_t BUBBLE_MAXCOUNT = 4;
static constexpr float COLUMNGAP = 10;
static constexpr float BUBBLE_STARTPOS_X = 220; // from where one comes

void PanelBubbleMain::Start()
{
    GDefaultItem->SetVisible(false);
    SetStart();
    LogManager::Instance()->OnNews.Add(this, &PanelBubbleMain::TakeNews);
    // Fetches what had come in before the listener was added.
    TakeNews();
}

void PanelBubbleMain::TakeNews()
{
    for (const qv::Log& log : LogManager::Instance()->TakeNews())
        if (const LogTemplate* row = Config<TLogTemplate>().Get(log.template_); row && !row->icon().empty())
            _waiting.push_back(log);
    MoveNext();
}

void PanelBubbleMain::Remove(Ref<PanelBubbleItem> bubble)
{
    _leaving.push_back(bubble);
    MoveNext();
}

void PanelBubbleMain::MoveNext()
{
    if (IsMoving()) return;
    // Leaving goes first, so that with four shown a waiting event gets its place one step later.
    if (!_leaving.empty()) {
        const Ref<PanelBubbleItem> bubble = _leaving.front();
        _leaving.pop_front();
        std::erase(_csBubbleItemList, bubble);
        if (bubble) bubble->Leave();
    } else if (!_waiting.empty() && _csBubbleItemList.size() < BUBBLE_MAXCOUNT) {
        const auto bubble = SkeinTools::CreateGComponentWithScript<PanelBubbleItem>(Panel);
        bubble->SetData(*this, _waiting.front());
        _waiting.pop_front();
        bubble->Panel->SetPlace({BUBBLE_STARTPOS_X, 0});
        bubble->Panel->SetScale({0, 0}); // it starts to grow with the next frame
        _csBubbleItemList.insert(_csBubbleItemList.begin(), bubble);
    } else
        return;
    MakeRoom();
    _step = After(PanelBubbleItem::MoveSeconds, [this] {
        // Cleared first, so that MoveNext doesn't find the row still moving and stop.
        _step = {};
        MoveNext();
    });
}

// The middle of the row stays where a single one stands.
float PanelBubbleMain::PlaceOf(size_t index) const
{
    // With a width of 50 the step is 60: three bubbles stand at -60, 0 and 60, two at -30 and 30.
    // The list must not be empty, since size() - 1 would wrap round.
    const float width = GDefaultItem->GetWidth() + COLUMNGAP;
    return width * (static_cast<float>(index) - static_cast<float>(_csBubbleItemList.size() - 1) / 2);
}

void PanelBubbleMain::MakeRoom()
{
    for (size_t i = 0; i < _csBubbleItemList.size(); i++)
        _csBubbleItemList[i]->MoveTo(PlaceOf(i));
}
