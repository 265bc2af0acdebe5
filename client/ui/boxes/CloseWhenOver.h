#pragma once

#include <functional>

// Right after a question has been opened: it closes by itself as soon as what it asks about no longer lasts. Whoever
// says yes in the same moment still has to be checked.
//
//     Confirm(this, "", Localization::Get("LAB_CANCEL"), [this] { Cancel(); });
//     CloseWhenOver([this] { return IsAtWork(); });
void CloseWhenOver(std::function<bool()> lasts);
