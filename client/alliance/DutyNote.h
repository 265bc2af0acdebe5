#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// What the player's duty allows him in his alliance, for pages that offer to change something. The lobby alone knows
// which request each privilege is for, so it is told in the lobby's words, and everything stays on offer.
class DutyNote {
public:
    // The chief reads none, and nobody does about another alliance.
    static void Show(SkeinPanel& page, const Ref<ui::Text>& note, const LobbySelfGangInfoRep::Data& gang);
    // For pages that don't know the lobby's record. Until it comes, the note stays as it is.
    static void Show(SkeinPanel& page, const Ref<ui::Text>& note);
    // Servers may name by this switch which privilege a change needs. Then nobody chooses or writes in vain.
    static void IfAllowed(SkeinPanel& page, const char* privilege, std::function<void()> change);
};
