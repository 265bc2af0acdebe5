#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/facilities_nuclear.h"

// Keeps how the battlefield's nuclear city stands.
class NuclearAnnouncementManager : public Component {
public:
    // None outside a battle.
    static Ref<NuclearAnnouncementManager> Instance() { return _instance; }

    // Nothing in it counts before the first news.
    const NuclearCityMessageBroadcastRes::Data& NuclearCityInfo() const { return _nuclearCityInfo; }
    enum TimeType { Runs, StandsStill };
    // Milliseconds; below 0 since it has struck, 0 when nothing is known of a strike.
    int64_t UntilStrike() const;
    Signal<> nuclearCityInfoChangeEvent;

protected:
    void OnCreate() override;

private:
    void OnNuclearCityMessageBroadcastRes(const NuclearCityMessageBroadcastRes::Data& news);

    static Ref<NuclearAnnouncementManager> _instance;
    NuclearCityMessageBroadcastRes::Data _nuclearCityInfo;
};
