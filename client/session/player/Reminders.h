#pragma once

#include "client/names.h"
#include "client/session/player/RemindType.h"
#include "engine/object/Signal.h"
#include "protocol/codec/Map.h"
#include "protocol/messages/lobby/common.h"

// What the lobby's regular poll reminds the player of, mostly by red points.
class Reminders {
public:
    static bool Has(RemindType type);
    // The lobby has told of it at all, as something that waits or as something that is done.
    static bool IsTold(RemindType type) { return RemindMap.Get(static_cast<int32_t>(type)); }
    // What the player has just done or found, before the next poll tells it.
    static void Set(RemindType type, bool isOn);

    static void TakeReminders(const LobbySynPoolRep::Data& reply);
    static inline Map<int32_t, uint8_t> RemindMap; // by RemindType
    static inline Signal<const Map<int32_t, uint8_t>&> OnRemindMapChange;
    // There is a notice about a new version.
    static inline bool HasNotify = false;
};
