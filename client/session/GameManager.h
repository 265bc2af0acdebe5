#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/ls/battlearrange.h"


// The role's rank on the battlefield, the points where enemies appear, and the effects of policies.
class GameManager : public Component {
public:
    static Ref<GameManager> Instance() { return _instance; }

    const LogicRankRep::Data& RankData() const { return _rankData; }
    // Also each time the remaining time is counted down.
    Event<> OnSynLogicRankData;
    void RequestLogicRank();
    void RequestSceneNpcRefreshInfo();
    // Ranks that a window has learnt by itself.
    void SetRankData(int32_t myRank, int32_t gangRank);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnSynCityList(const SynCityList::Data& list);
    void OnLogicRankRep(const LogicRankRep::Data& reply);
    Routine CountDown();

    static Ref<GameManager> _instance;
    LogicRankRep::Data _rankData;
    bool _first = true;
    Routine countdown;
};
