#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/ls/login.h"

// What opens before a player who comes into a battle: the battle's screen, and what helps him to begin.
class BattleOpening : public Component {
protected:
    void Start() override;

private:
    void OnSynRoleInfo(const SynRoleInfo::Data& role);
    void OnSynCityList(const SynCityList::Data& list);
    void ShowSituationOnce();
    void AskWhereToStart(bool born);

    bool _isShowSituation = true;
    bool hasSendToMonitor = false;
};
