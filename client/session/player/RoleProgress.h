#pragma once

#include "client/names.h"
#include "engine/object/Signal.h"

#include <cstdint>

// How far the player's role has come, and what the lobby's gifts for it wait for.
class RoleProgress {
public:
    // By the servers' calendar, as ServerClock::Calendar; 0 before the login.
    static int64_t RegisterTime();

    static bool IsNewRookie();
    static bool IsFinishGuide();
    static bool GetFinishByGuideId(int32_t guideId);

    // The gifts for the first seven days. A day's state is one of PanelSevendaysLoginItem.
    static bool IsShowSevendayaLogin();
    static void RefreshSevendaysLogionState(int32_t day, int32_t state);
    static int32_t OnGetSevendaysLogionStateByday(int32_t day);
    static inline Signal<> OnSevenLogindaysStateChanged;

    // There is a reward for the first alliance that a role joins.
    static void RefreshFirstJoinGangState();
    static inline Signal<> OnLobbyLogionReqEvent;

    static int64_t TechTreeFreeTime();
    static void SetTechTreeFreeTime(int64_t time);
    static inline Signal<> OnTechTreeFreeTimeChanged;

    // A login tells the rank twice. Whoever rises has it at once, not only from the next login on.
    static void SetRank(int32_t rank);

    // The daily sign-in: done by the old way, and waiting by the calendar. The buttons that lead there write them.
    static inline bool CheckedIn = false;
    static inline bool SignInPoint = false;
    static bool CheckIfShowDailyCheckIn();
};
