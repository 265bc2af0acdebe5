#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/view.h"

#include <optional>

// Asks the battle server for all about a map object. Its replies do not say which object they describe, so one question
// is under way at a time: whoever wants to know asks here. Of those that wait meanwhile only the last one counts; the
// player has selected something else since.
class MapObjInfo : public Component {
public:
    static Ref<MapObjInfo> Instance() { return _instance; }

    void Ask(const MapObjId& id);
    Signal<const MapObjId&, const Shared<LCMapObjInfoRes::Data>&> OnInfo;
    Signal<const MapObjId&> OnNoInfo; // it was waited for in vain

protected:
    void OnCreate() override;

private:
    void Send(const MapObjId& id);
    void SendNext();
    void AskAnew();
    void OnReply(const Shared<LCMapObjInfoRes::Data>& reply);
    Routine GiveUp();

    static Ref<MapObjInfo> _instance;
    std::optional<MapObjId> _asked, _next;
    Routine _patience;
};
