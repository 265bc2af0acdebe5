#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/client/effect.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/situation.h"

// The role's rank on the battlefield, the points where enemies appear, and the effects of policies.
class GameManager : public Component {
public:
    static Ref<GameManager> Instance() { return _instance; }

    const LogicRankRep::Data& RankData() const { return _rankData; }
    // Also each time the remaining time is counted down.
    Signal<> OnSynLogicRankData;
    void RequestLogicRank();
    void RequestSceneNpcRefreshInfo();
    // Ranks that a window has learnt by itself.
    void SetRankData(int32_t myRank, int32_t gangRank);

protected:
    void OnCreate() override;

private:
    void OnSynCityList(const SynCityList::Data& list);
    void OnLogicRankRep(const LogicRankRep::Data& reply);
    void OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& notice);
    void OnPolicyShowEffectRes(const PolicyShowEffectRes::Data& effect);
    void OnSceneNpcRefreshInfoRes(const SceneNpcRefreshInfoRes::Data& reply);

    static Ref<GameManager> _instance;
    LogicRankRep::Data _rankData;
    bool _first = true;
    Timer _countdown;
};
