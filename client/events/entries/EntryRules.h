#pragma once

#include "client/names.h"

#include <cstdint>
#include <string>
#include <vector>

namespace qv {
struct EntryIndex;
struct EntryLinks;
}

// Which buttons lead to events, and where each leads. All days are those of the servers' calendar.
namespace EntryRules {

// Kinds of links: `entryType` of their rows.
enum EntryType : int32_t { Several = 8, ConditionGift = 9, Questionnaire = 10, BattleMerit = 11, SeasonMission = 12 };

// In the order of the entry; those that no table knows are left out.
std::vector<const EntryLinks*> GetEntryLinksList(const EntryIndex& entry);
bool HasLink(const EntryIndex& entry, EntryType type);

// Now, for this role, where the player is.
bool IsShown(const EntryIndex& entry);

// Of a link that names one id for each day since the entry began, the one of today; below 0: none.
int32_t GetJumpId(const std::string& startTime, const EntryLinks& link);
// The first package of a link that is for the battlefield in which the player is; below 0: none.
int32_t GetBattleGiftId(const EntryLinks& link);

// The player has done all that there is in an activity.
void SetActiviteIdFinish(int32_t activiteId, bool isFinish);

}
