#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/battlearrange_diplomacy.h"
#include "protocol/messages/ls/gang_relation.h"
#include "protocol/messages/ls/relation.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

// What the owner of a map object is to the player.
enum class DiplomacyType { Owner, Enemy, Friend, Neutral, Surrender, COUNT };

// Knows how every role and alliance on the battlefield stands to the player. Where the server has told nothing, the
// battlefield's own row decides.
class DiplomacyManager : public Component {
public:
    static Ref<DiplomacyManager> Instance() { return _instance; }

    // An alliance of -1 is none. Who has an alliance is judged by it alone, if the player has one too.
    DiplomacyType GetDiplomacy(int64_t owner, int64_t gangId) const;
    // Whether a facility that needs one of these kinds of ground may stand on ground of that owner. 0 owns free ground.
    bool GetRelationTypeFacilityShow(const std::vector<int32_t>& needs, int64_t owner, int64_t gangId) const;

    // Asks the other side for a new relation, by the constants of RelationType.
    static void ChangeRelation(Component* asker, const std::string& name, int32_t relation,
                               std::function<void(const AddRelationRes::Data&)> done);
    static void ChangeGangRelation(Component* asker, int64_t gangId, int32_t relation,
                                   std::function<void(const LogicDipRelationChangeRes::Data&)> done);

    // All relations are known for the first time; one has changed.
    Signal<> OnInitialized;
    Signal<> OnDiplomacyChange;

protected:
    void OnCreate() override;

private:
    // Who stands how to the player, or to the player's alliance.
    struct Relations {
        std::set<int64_t> enemies, friends, neutrals;
        std::optional<DiplomacyType> Find(int64_t id) const;
    };

    void LoadDefaultRelation();
    void TryNotifyInitEvent();
    void OnSynRelationship(const SynRelationship::Data& all);
    void OnSynGanRelationship(const SynGangRelationship::Data& all);
    void OnRelationChange(const RelationChange::Data& change);
    void OnNotifyGangRelationshipChange(const NotifyGangRelationshipChange::Data& change);

    static Ref<DiplomacyManager> _instance;

    Relations _roles, _gangs;
    std::set<int64_t> _surrender;
    // Of whom the lists don't name.
    DiplomacyType _defaultRelation = DiplomacyType::Neutral, _defaultNpcRelation = DiplomacyType::Neutral;
    DiplomacyType _defaultFactionNpcRelation = DiplomacyType::Neutral;
    DiplomacyType _defaultGangRelation = DiplomacyType::Neutral, _defaultFactionGangRelation = DiplomacyType::Neutral;
    bool _bSynPlayerOk = false, _bSynGangOk = false, _initialized = false;
};
