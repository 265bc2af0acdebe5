#pragma once

#include "protocol/messages/lobby/log.h"
#include "protocol/messages/ls/login_log.h"
#include "standin/world/Outcome.h"
#include "standin/world/World.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace standin {

// Whoever opens an entry of his log or of his alliance's tells its id alone: no two have the same.
int32_t NextLogId();

// What there is to know of an alliance beside its members: for the lobby and for battles.
struct AllianceRecord {
    enum Rule { JoinsAtOnce = 1, WaitsForApproval = 2 };
    static constexpr int32_t MostMembers = 20;
    static constexpr int32_t Price = 5000; // of a new alliance

    std::string notice = "##LOGIN_WELCOME";
    int32_t rule = JoinsAtOnce, lowestLevel = 1;
    int64_t founded = Now();
    // What its battles have brought, also before this game began.
    struct Past {
        int32_t level = 1, experience = 0, score = 0;
        int32_t battles = 0, firstPlaces = 0, secondPlaces = 0, thirdPlaces = 0, cities = 0;
    } past;
    static constexpr int32_t ExperiencePerLevel = 1000;
    void CountBattle(const Outcome::Gang& gained);
    std::vector<int64_t> applicants;                                    // roles
    std::map<int32_t, std::vector<qvio::Shared<qv::LobbyLog>>> log;     // by type
    std::map<int32_t, std::map<int32_t, bool>> privileges = Defaults(); // by duty

    // What the duties may do, as far as the stand-in asks.
    enum Privilege {
        AnswerApplications = 11,
        GiveDuties,
        Expel,
        WriteNotice = 21,
        ChangeBadge,
        SetRule,
        Negotiate = 31,
        CallToBattle
    };
    static std::map<int32_t, std::map<int32_t, bool>> Defaults();

    void Tell(int32_t type, const char* text, const std::string& name, const std::string& what = "");
    // All that was told, as battles show it. The newest comes first.
    std::vector<qvio::Shared<qv::Log>> Notices() const;
    bool Has(int64_t role) const { return std::ranges::find(applicants, role) != applicants.end(); }

    static AllianceRecord& Of(World& world, const Alliance& alliance);
    // Of each duty. Where nobody plays the chief, who would never call, all members may.
    static std::map<int32_t, std::map<int32_t, bool>> PrivilegesIn(World& world, const Alliance& alliance);
    static bool May(World& world, int64_t role, Privilege privilege);
    // Why the role may not do that to this member of its alliance; 0 when it may.
    static int32_t WhyNotTo(World& world, int64_t role, Privilege privilege, int64_t member);
    static bool IsLedByPlayer(World& world, const Alliance& alliance);
    static qv::GangFlagBean FlagOf(World& world, const Alliance& alliance);
    // By its chief's name.
    static std::string LeaderOf(World& world, const Alliance& alliance);
    // With that role as its chief.
    static Alliance& Found(World& world, const Role& chief, const std::string& name, const std::string& badge,
                           int32_t rule, int32_t lowestLevel);
    static void ChangeRule(World& world, Alliance& alliance, int32_t rule, int32_t lowestLevel);
    static bool IsFull(const Alliance& alliance) { return alliance.members.size() >= MostMembers; }
    // Why it takes no application of that role; 0 when it does.
    static int32_t WhyNot(World& world, const Alliance& alliance, const Role& applicant);
    // Lets a role in that asks for it, or has it wait for an answer. Tells whether it is a member now.
    static bool Apply(World& world, Alliance& alliance, int64_t role);
    // Lets a role in that has applied, or turns it away. Gives 0, or why it can't come in.
    static int32_t Decide(World& world, Alliance& alliance, int64_t role, bool agrees);
    // Whoever may answer has news of each who waits, until that one has his answer.
    static void TellOfApplicants(World& world, Role& role);
    static void Quit(World& world, int64_t role);
    static void ExpelMember(World& world, int64_t role);
    // Tells the role's client that its alliance is another one now, or none. The player reads what others have decided.
    static void TellMembership(World& world, int64_t role, bool byOthers = true);
};

}
