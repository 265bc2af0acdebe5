#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/officer_activity.h"

#include <functional>
#include <optional>

class SkeinPanel;

// Draws officers: asks the lobby, keeps how far the player has come, and shows what he has drawn.
class PanelDrawOfficerManager : public Component {
public:
    enum e_drawType : int32_t { normal, specify }; // any officers; some are featured
    enum DrawType : int32_t { One = 1, Five = 2 };

    static Ref<PanelDrawOfficerManager> Instance();

    using Data = LobbyOpenDrawOfficerRep::Data;
    // None before the first answer.
    const Data* DrawOfficerData() const { return _data ? &*_data : nullptr; }
    int32_t CountOf(int32_t goodsId) const;
    // The state has changed.
    Signal<> OnRefreshDrawOfficerDataEvent;

    void OnLobbyOpenDrawOfficerReq(SkeinPanel& page, int32_t activityId);
    // What the player drew shows at once, and offers to draw again: the callback gets 1 or 5.
    void OnLobbyDoDrawOfficerReq(int32_t activityId, int32_t drawType, std::function<void(int32_t)> onAginCallback);
    // The next reward for the number of draws.
    void OnLobbyDrawOfficerReceiveReq(int32_t activityId);
    // The window has closed.
    void OnDispose() { _data.reset(); }

private:
    void OnDrawn(const LobbyDoDrawOfficerRep::Data& reply, const std::function<void(int32_t)>& again);
    void OnReceived(const LobbyDrawOfficerReceiveRep::Data& reply);

    std::optional<Data> _data;
};
