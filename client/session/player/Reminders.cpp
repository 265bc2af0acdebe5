/*
 * Stores the lobby's reminders by type and tells listeners after each change.
 */
#include "client/session/player/Reminders.h"

bool Reminders::Has(RemindType type)
{
    // Get gives null for an unknown type, so unknown and 0 both answer false; IsTold tells them
    // apart.
    const uint8_t* isOn = RemindMap.Get(static_cast<int32_t>(type));
    return isOn && *isOn;
}

void Reminders::Set(RemindType type, bool isOn)
{
    RemindMap[static_cast<int32_t>(type)] = isOn;
    OnRemindMapChange.Raise(RemindMap);
}

void Reminders::TakeReminders(const LobbySynPoolRep::Data& reply)
{
    HasNotify = !reply.versionNotcie.empty();
    RemindMap = reply.remindMap;
    // Must follow the assignment, which would otherwise wipe this entry. Set also raises the one
    // event for the whole answer.
    Set(RemindType::PushMessage, reply.totalPushNum > 0);
}
