#pragma once

#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/facilities.h"
#include "standin/battle/field/Marches.h"

#include <optional>

namespace standin {

// What engineers have to do at the front, one thing after the other.
class Engineers {
public:
    struct Job {
        int32_t idx = 0;
        qv::MapObjId army{};
        int32_t type = qv::FacilityWorkType::Create;
        int32_t weapon = 0;
        qv::Vector2D place{};
        qv::MapObjId facility{}; // none yet when they are to build it
        Purse::Goods paid{};
    };

    Engineers(Forces& forces, Marches& marches, Works& works) : forces(forces), marches(marches), works(works) {}

    // Only the side's engineers take a job, and only so many at a time.
    bool AreOf(const Side& side, const qv::MapObjId& army) const;
    bool HavePlace(const Side& side, const qv::MapObjId& army) const;
    int32_t most = 5;
    // Some of the side's have still to come and do it.
    bool WillUpgrade(const Side& side, const qv::MapObjId& facility) const;
    static constexpr float FacilityHalf = 16; // of its side
    // No other facility stands there.
    bool IsFree(const qv::Vector2D& place) const;
    // The map shows such a place as free.
    bool WillBuildWithin(const Side& side, const qv::Vector2D& place, float reach) const;
    void Assign(Side& side, Job job, bool isFirst);
    // Without an index they forget everything. So they do when they are sent elsewhere.
    void Drop(Side& side, const qv::MapObjId& army, std::optional<int32_t> idx = {});
    // They have got another order, and wait no longer where they have come.
    void Recall(const qv::MapObjId& army);
    void MoveToTop(Side& side, const qv::MapObjId& army, int32_t idx);
    qv::FacilityBuildQueue QueueOf(const Side& side, const qv::MapObjId& army) const;
    // By the constants of FacilityWorkState; 0: nothing to do.
    int32_t StateOf(const qv::MapObjId& army) const;
    // Where those of all friends will build next.
    std::vector<qvio::Shared<qv::FacilityShadowBean>> Plans(const Side& side) const;

    // Some have come to where the job is to be done. They begin with the next step.
    void Come(int64_t side, int32_t idx) { come.emplace_back(side, idx); }
    void Pass();
    std::function<void(Side& side)> onNewPlans;
    // What has been paid for work that won't be done.
    std::function<void(int64_t side, const Purse::Goods& paid)> onForgotten;

private:
    bool Begin(Side& side, const Job& job);
    bool IsOnItsWay(const Job& job) const;
    // Whoever has come for it has brought what it takes, but something else is still being done there.
    bool Waits(const Side& side, const Job& job) const;
    bool HasCome(int64_t side, const Job& job) const;
    // Tells whether there were any.
    bool Forget(int64_t side, const std::function<bool(const Job&)>& isMeant);
    // Their orders on the map follow their jobs.
    void Dispatch(Side& side, const qv::MapObjId& army);

    Forces& forces;
    Marches& marches;
    Works& works;
    std::map<int64_t, std::vector<Job>> jobs; // by side
    int32_t last = 0;
    std::vector<std::pair<int64_t, int32_t>> come;
};

}
