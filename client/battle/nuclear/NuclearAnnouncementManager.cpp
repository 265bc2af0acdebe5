/*
 * Receives the broadcasts about the nuclear city, passes announcements to the marquee and keeps
 * the latest state for others to read. Listeners are told by an event and then fetch the state
 * themselves.
 */
#include "client/battle/nuclear/NuclearAnnouncementManager.h"

#include "client/core/network/SocketWorker.h"
#include "client/core/time/ServerClock.h"
#include "client/session/notices/MarqueeManager.h"

Ref<NuclearAnnouncementManager> NuclearAnnouncementManager::_instance;

void NuclearAnnouncementManager::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<NuclearCityMessageBroadcastRes>(
        this, &NuclearAnnouncementManager::OnNuclearCityMessageBroadcastRes);
}

int64_t NuclearAnnouncementManager::UntilStrike() const
{
    const auto& city = _nuclearCityInfo;
    if (city.timeType == StandsStill) return city.restTime;
    const bool isKnown = city.restTime > 0 && city.lastUpdateTime > 0;
    // A running countdown is measured from its last update: restTime 60,000 with lastUpdateTime
    // 1,000,000 leaves 40,000 when the clock shows 1,020,000.
    return isKnown ? city.restTime + city.lastUpdateTime - ServerClock::Now() : 0;
}

void NuclearAnnouncementManager::OnNuclearCityMessageBroadcastRes(const NuclearCityMessageBroadcastRes::Data& news)
{
    using Kind = NuclearCityMessageBroadcastRes;
    const bool isAnnouncement = news.messageType >= Kind::Occupy && news.messageType <= Kind::Donate;
    if (isAnnouncement) MarqueeManager::Instance()->AddNuClearMarquee(news);
    // Not every announcement tells how the city stands.
    if (isAnnouncement && news.restTime <= 0 && news.resource < 1) return;
    // Stored before the event is raised, because listeners read it through NuclearCityInfo.
    _nuclearCityInfo = news;
    nuclearCityInfoChangeEvent.Raise();
}
