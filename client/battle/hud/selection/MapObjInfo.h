#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/messages/ls/view.h"

#include <deque>

// Asks the battle server for all about a map object. Its replies do not say which object they describe, but they come
// in the order of the questions: whoever wants to know asks here.
class MapObjInfo : public Component {
public:
    static Ref<MapObjInfo> Instance() { return _instance; }

    void Ask(const MapObjId& id);
    Event<const MapObjId&, const Shared<LCMapObjInfoRes::Data>&> OnInfo;

protected:
    void OnCreate() override;

private:
    struct Question {
        MapObjId id;
        double time;
    };
    void OnReply(const Shared<LCMapObjInfoRes::Data>& reply);

    static Ref<MapObjInfo> _instance;
    std::deque<Question> asked;
};
