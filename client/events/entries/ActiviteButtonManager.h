#pragma once

#include "client/core/Manager.h"
#include "client/events/DeadlineMissionManager.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "protocol/messages/lobby/tournament.h"
#include "protocol/messages/ls/bubble_gift.h"

#include <set>
#include <string>
#include <vector>

namespace qv {
struct EntryIndex;
struct EntryLinks;
}

// The buttons that lead to events, on the lobby's and the battle's screen: which there are, where each leads and
// whether something waits there. PanelActivityEntries shows them.
class ActiviteButtonManager : public Component {
public:
    static Ref<ActiviteButtonManager> Instance();

    // Asks the lobby for what the buttons depend on.
    void Request();
    // For whoever shows the buttons: any of them may be another one now.
    Signal<> Changed;

    // Every entry has a button of its own. Else those of a group take turns in one.
    bool IsUnfold = false;
    using Entries = std::vector<const EntryIndex*>;
    std::vector<Entries> GetGroups() const;

    enum class Dot { None, Red, Blue }; // what is blue has to be paid for first
    struct JumpData {
        const EntryLinks* entryLink = nullptr;
        int32_t jumpId = 0;
        Dot dot = Dot::None;
        bool isForSale = false; // and nothing more: what waits behind another link comes first
    };
    // The first link behind which something waits, else the first of all.
    JumpData GetJumpData(const EntryIndex& entry) const;
    // Reports the tap, and opens what the entry leads to.
    void OnJumpClick(const EntryIndex& entry);

    // On a device where the role plays for the first time, all that shows is known already.
    void BeginSeen();
    // The player has not tapped it yet.
    bool IsNew(int32_t entryIndexId) const;
    void AddEntryIndexId(int32_t entryIndexId);

    // Points of the events' tabs, by their kind. Without a kind it only looks at everything again.
    Map<int32_t, uint8_t> GiftRedState;
    void RefreshView(int32_t type = -1, bool state = false);
    // What leads to events and shows a point at each login; see EntryRedPoint.
    std::set<std::string> SeenSinceLogin;
    // The gift store's entry.
    static void FreshMainUILobbyGiftRed(bool state);
    // A reward of the season's pass can be claimed.
    bool HasSeasonReward() const { return _hasSeasonReward; }
    // Rewards of the gift pack of this battle that the player has.
    size_t GiftPackageRecieveCount() const;

protected:
    void OnCreate() override;

private:
    JumpData Look(const EntryIndex& entry, const EntryLinks& link) const;
    JumpData LookAtActivity(const EntryIndex& entry, const EntryLinks& link) const;
    void JumpEntryLink(const JumpData& jump);

    void OnActivities(DeadlineMissionMsgType, int32_t) { Changed.Raise(); }
    void OnLobbyRedSignRes(const LobbyRedSignRes::Data& reply);
    void OnSeasonRewardListRep(const SeasonRewardListRep::Data& reply);
    void OnActivityPassGetRewardRes(const ActivityPassGetRewardRes::Data&) { Changed.Raise(); }
    void OnGiftPackageRecieveListRep(const GiftPackageRecieveListRep::Data& reply);

    bool _hasSeasonReward = false;
};
