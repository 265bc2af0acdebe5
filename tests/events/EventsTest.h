#pragma once

#include "client/core/Session.h"
#include "client/events/PanelEvents.h"
#include "config/tables/activity.h"
#include "protocol/messages/lobby/compress.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

// A role that is logged in and looks at the lobby's activities.
class EventsTest : public LoggedIn {
protected:
    using Group = PanelEvents::Tab1Type;

    EventsTest() : LoggedIn({.isCheckServer = false})
    {
        Content::SetRows<TRandomActivity>({}); // they have a red point each day
        server.Answer<CompressLobbyActivityPageInfoReq>(LobbyActivityPageInfoRes::Data());
    }

    // With the states of its tasks, by their ids.
    static Shared<ActivityData> Activity(int32_t id, const std::map<int32_t, int32_t>& tasks, int32_t state = 0)
    {
        ActivityData activity{.activityId = id, .state = state};
        for (const auto& [task, taskState] : tasks)
            activity.taskMap[task] = Share(TaskData{.taskId = task, .state = taskState, .progress = taskState ? 5 : 2});
        return Share(activity);
    }
    void Answer(std::vector<Shared<ActivityData>> activities)
    {
        server.Answer<LobbyRoleActivityListReq>(LobbyRoleActivityListRep::Data{.activityList = activities});
        LobbyActivityPageInfoRes::Data page;
        page.activity.activityList = std::move(activities);
        server.Answer<CompressLobbyActivityPageInfoReq>(page);
    }

    // What stands in the list of the selected group.
    static Lines Tabs() { return Texts(PanelEvents::Instance()->Tab2List); }
    static Ref<ui::Button> ButtonOf(Group group)
    {
        return PanelEvents::Instance()->Tab1List->GetChild<ui::Button>(std::to_string(static_cast<int32_t>(group)));
    }
    static std::string DotOf(const Ref<ui::Container>& button)
    {
        return button->GetController("RedPoint_IsShow")->GetSelectedPage();
    }
    // The page that shows.
    template <class Page>
    static Ref<Page> PageOf()
    {
        return PanelEvents::Instance()
            ->GetPages()
            .at(std::string(GameUtils::ClassName<Page>()))
            ->Owner()
            .template Get<Page>();
    }
};
