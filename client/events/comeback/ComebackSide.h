#pragma once

#include "client/events/DeadlineActiveInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

#include <functional>

// Base of the two sides of the comeback activity: whoever returns, and whoever invites, has tasks of his own. To the
// others they are shown as they will be.
class ComebackSide : public SkeinPanel {
public:
    Ref<ui::List> GTaskList;

    using Tasks = std::vector<Shared<DeadlineMissionInfo>>;
    using Claim = std::function<void(const Tasks& tasks)>;
    void SetData(Shared<DeadlineActiveInfo> info, Claim claim);

    static constexpr int32_t Returned = 1;        // _invitePlayerType
    enum Kind : int32_t { Invitation, Comeback }; // ActivityTask.type

protected:
    // Those of one kind: the player's own, or else those of a list of ids.
    Tasks GetTasks(Kind kind, bool isOwn, const std::string& ids) const;
    void CreateTaskList(const Tasks& tasks);

    Shared<DeadlineActiveInfo> _activeInfo;

private:
    Claim _claim;
};
