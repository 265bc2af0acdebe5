#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/TabPages.h"
#include "protocol/messages/lobby/battle_notice.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/lobby/role_activity.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <functional>
#include <map>
#include <vector>

enum class DeadlineMissionMsgType;
struct DeadlineActiveInfo;
namespace qv {
struct RandomActivity;
}

// The events: all that is there for a limited time, in groups of tabs.
//
// Each tab has a page, a panel of its own that is made by its name and takes the place of DefaultComponent, 1460 by
// 800. Whenever the tab is selected or has news, the page gets what it opens with:
//
//     class PanelTakeLeadMain : public SkeinPanel, public OpensWith<PanelEvents::Gifts>
//
// Pages of activities have a base that does this, ActivityPage, and come by the type of their row
// (DeadlineActiveInfo::GetPrefabName). Gift bags come by the type of theirs (EventTabs.cpp): their pages open with what
// is sold, and lists of them also with the bag to scroll to. Other pages get what ShowPage gives them, or ask for their
// own data.
class PanelEvents : public SkeinPanel, public ITabPages, public OpensWith<int32_t>, public OpensWith<bool, int32_t> {
public:
    Ref<ui::Container> DefaultComponent, TitleRes;
    Ref<ui::List> Tab1List, Tab2List;
    Ref<ui::Button> GCalendarBtn;
    void OnBtnCloseClick(ui::Event&) { Close(); }

    // The open one, or none.
    static Ref<PanelEvents> Instance() { return _instance; }

    // Groups. Tables name them by number.
    enum class Tab1Type : int32_t {
        None = 0,
        Notify = 1,
        Newbie = 2,
        Common = 3,
        Special = 4,
        GiftStore = 5,
        TestBattle = 6,
        Subscribe = 7,
        Recruitment = 8,
        Calendar = 9,
        GrowthFund = 10,
    };
    // Kinds of pages, also the keys of ActiviteButtonManager::GiftRedState.
    enum class Tab2Type : int32_t {
        None = 0,
        DailyCheckIn = 2,
        GiftStore = 101,
        DeadlinmeMission = 102,
        MonthCard = 104,
        ActivityCalendar = 105,
        BattleCalendar = 106,
        Subscribe = 108,
        TakeLead = 110,
        Randomdraw = 111,
        DailySignIn = 113,
        DailyDeal = 114,
        Spin = 115,
    };
    enum class TabSuperscript : int32_t { None = 0, Hot = 1, DeadLine = 2, New = 3 };
    using Gifts = std::vector<Shared<GemItemBean>>;

    struct Tab {
        std::string name;
        std::string panelName;
        int32_t priority = 0; // the lowest stands first
        Tab2Type type = Tab2Type::None;
        Tab1Type newType = Tab1Type::None;
        int32_t deadlinemission_id = 0; // the activity, or DAILY_ID
        TabSuperscript superscript = TabSuperscript::None;
        // What the page shows, when it is no activity.
        Shared<VersionNotice> notice{};
        Gifts gifts{};
        const RandomActivity* draw = nullptr;
        Shared<DeadlineActiveInfo> activity{}; // as the lobby last told of it; it may have ended since
    };
    static constexpr int32_t DAILY_ID = 999999999;

    // Selects a tab: at once, or as soon as the window has its tabs. Where there is no such tab, the first one of its
    // group, and without that group the first of all.
    void JumpTab(Tab1Type group);
    // The gift shop also scrolls to the bag.
    void JumpGiftTab(int32_t giftBagId, bool locate = false);
    // The first of them that has a tab.
    void JumpActivityTab(std::vector<int32_t> activityIds);
    void JumpRandomCard(int32_t randomActivityId);
    void JumpDailySign();
    // For lower rooms, by the window's name: a gift bag, or an activity.
    void SetData(int32_t giftBagId) override { JumpGiftTab(giftBagId); }
    void SetData(bool isGift, int32_t id) override { isGift ? JumpGiftTab(id) : JumpActivityTab({id}); }

    // Points on the tabs and their groups: for whoever has changed one of them.
    void RefreshFlipRedPoint(int32_t flipCardId, bool isHave);
    static void RefreshReds();

    // In the place of a chapter of a growth activity whose reward was taken.
    void ShowNextChapter(const DeadlineActiveInfo& claimed);
    // Asks for all activities and for what is sold. Whoever shows these hears the reply.
    static void SendLobbyActivityPageInfoReq();
    const TabPages& GetPages() const override { return _pages; }

protected:
    void OnCreate() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Tabs = std::vector<Shared<Tab>>;

    void AddGroup(Ref<ui::Button> button, Tab1Type group);
    void Add(std::vector<Tab> tabs);
    void OnLobbyActivityPageInfoRes(const Shared<LobbyActivityPageInfoRes::Data>& reply);
    void OnDeadlineMissionUpdate(DeadlineMissionMsgType, int32_t) { TryRefreshAllReds(); }
    void OnLobbyVersionNoticeRes(const LobbyVersionNoticeRes::Data& reply);
    void RequestActivities();
    template <class Request>
    void AskForPage(typename Request::Data page);
    void OnGetMonthcardListRep(const Shared<GetMonthcardListRep::Data>& reply);

    using IsWanted = std::function<bool(const Tab&)>;
    void Jump(Tab1Type group, IsWanted tab);
    void FollowJump();
    bool HasGroup(Tab1Type group) const;

    // By the player or for him, which is reported.
    void EnterGroup(Tab1Type group, Shared<Tab> tab = {}); // without one on its first
    void SelectGroup(Tab1Type group);
    void ShowTab(const Ref<ui::Button>& button, const Shared<Tab>& tab);
    void SelectTab(const Shared<Tab>& tab);
    void ShowPage(Tab& tab);
    Ref<Component> PageOf(const std::string& panelName);

    // Blue is what has to be paid for first.
    enum class Dot : uint8_t { None, Blue, Red };
    Dot DotOf(const Tab& tab) const;
    void TryRefreshAllReds();
    static void SetSeen(const Gifts& bags);
    static void ShowDot(const Ref<ui::Container>& button, Dot dot);

    static Ref<PanelEvents> _instance;
    std::map<Tab1Type, Ref<ui::Button>> _tab1Buttons;
    Tabs _allTabList;
    Tabs _tab2List; // of the selected group
    Tab1Type _group = Tab1Type::None;
    Shared<Tab> _selected;

    TabPages _pages;
    std::map<std::string, Ref<Component>> _panels;
    Ref<ui::Controller> _tab2Controller; // a page for each panel

    Tab1Type _jumpTab1Type = Tab1Type::Newbie;
    IsWanted _wanted;
    int32_t _waitJumpActivityId = 0;
    int32_t _locatetoGiftId = 0;

    Shared<LobbyActivityPageInfoRes::Data> _data;
    Shared<GetMonthcardListRep::Data> _monthCardData;
};
