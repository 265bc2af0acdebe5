#pragma once

#include "client/session/notices/CommonMarqueeInfoStruct.h"
#include "client/session/notices/PanelCommonMarquee.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/policy_notice.h"
#include "protocol/messages/ls/facilities_nuclear.h"
#include "protocol/messages/ls/giftPackage.h"

#include <optional>

// Collects announcements, of the operators and of what happens in the game, and plays them one at a time on the strip
// of the screen that is there.
class MarqueeManager : public Component {
public:
    static Ref<MarqueeManager> Instance();

    // A screen has come and plays what waits.
    void StartShowPanelMarquee(Ref<PanelCommonMarquee> strip);
    void AddNuClearMarquee(const NuclearCityMessageBroadcastRes::Data& news);

protected:
    void OnCreate() override;

private:
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnGmLobbyMarqueeRes(const LobbyMarqueeRes::Data& reply);
    void OnLogicConditionMarqueeRes(const LogicConditionMarqueeRes::Data& news);
    void AddConditionMarquee(int32_t id, const std::string& text);
    Routine Repeat(CommonMarqueeInfoStruct marquee, int32_t times, int32_t seconds);
    void Add(CommonMarqueeInfoStruct marquee);
    void PlayNext();
    void PlayFinished();

    Ref<PanelCommonMarquee> _strip;
    std::vector<CommonMarqueeInfoStruct> _waiting;
    int64_t _lastOrder = 0;
    // What runs across the strip, or none.
    std::optional<CommonMarqueeInfoStruct> _playing;
};
