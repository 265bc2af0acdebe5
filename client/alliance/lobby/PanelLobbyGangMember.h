#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// The members of an alliance, with their duties.
class PanelLobbyGangMember : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Text> Number;
    void OnJoinGangClick(ui::Event& event);

    void SetData(const Shared<LobbySelfGangInfoRep::Data>& data, bool isShowJoin, std::function<void()> onJoinCallback);
    // The record is out of date.
    Signal<> OnChanged;

    // For the members shown, on the player's behalf.
    void ChangeDuty(int64_t gangId, int64_t memberId, int32_t duty);
    void Kick(int64_t gangId, int64_t memberId);

protected:
    void UpdateView() override;

private:
    Shared<LobbySelfGangInfoRep::Data> _myGangData;
    bool _isShowJoin = false;
    std::function<void()> _onJoinCallback;
};
