#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/view.h"

// Asks the battle server for all about a map object. Its replies do not say which object they describe: it is the last
// one that somebody has asked about here.
class MapObjInfo : public Component {
public:
    static Ref<MapObjInfo> Instance() { return _instance; }

    void Ask(const MapObjId& id);
    Signal<const MapObjId&, const Shared<LCMapObjInfoRes::Data>&> OnInfo;

protected:
    void OnCreate() override;

private:
    void OnReply(const Shared<LCMapObjInfoRes::Data>& reply);

    static Ref<MapObjInfo> _instance;
    MapObjId _asked;
};
