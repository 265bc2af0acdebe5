/*
 * Exercises windows from opening to unloading: binding a panel to its design, asking a server for
 * data, removing packages, finding nodes by path, building picture URLs and shortening numbers.
 * PanelSquad is the sample window: SetData gives it an id, SendProtocol asks for the list, OnList
 * keeps the reply and UpdateView fills the rows. The fixture's server answers with two units until
 * a test sets another answer. Switches outlast a test, so those set here are put back.
 */
#include "client/ui/panels/SkeinManager.h"

#include "client/core/GameSwitches.h"
#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "engine/draw/Texture.h"
#include "engine/files/Files.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/lobby/social.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/Text.h"
#include "tools/folders/Folders.h"

class PanelSquadItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText;
    Ref<ui::Text> GFrameText;

    void SetData(const LobbyFriendResume& unit)
    {
        GNameText->SetText(unit.name());
        GFrameText->SetText(std::to_string(unit.headFrame));
    }
};
PANEL(PanelSquadItem, nodes(GNameText, GFrameText));

// What a window usually is: it asks the lobby for a list, shows it, and sends what the player does.
class PanelSquad : public SkeinPanel {
public:
    Ref<ui::Text> GCountText;
    Ref<ui::List> GItemList;
    void OnAddClick(ui::Event&)
    {
        Ask<LobbyAddFriendReq, LobbyRequestRes>(this, {.roleId = roleId, ._targetName = "Cid"}, ForWhoListens());
    }
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int64_t id)
    {
        // Stored before the base call, because SendProtocol puts it into the request.
        roleId = id;
        SkeinPanel::SetData();
    }

protected:
    void Start() override
    {
        Listen<LobbyFriendListRes>(&PanelSquad::OnList); // it comes unasked, too
        SetProtocol();
        SetStart();
    }
    void SendProtocol() override { AskToShow<LobbyFriendListReq, LobbyFriendListRes>(this, {.roleId = roleId}); }
    // Dereferences list, which is null until OnList has stored a reply, so it must not run before
    // that.
    void UpdateView() override
    {
        GCountText->SetText(std::to_string(list->friendsList.size()));
        SkeinTools::SetGListData<PanelSquadItem>(GItemList, list->friendsList,
                                                 [](auto& item, const auto& unit, int32_t) { item.SetData(*unit); });
    }

private:
    // Keeps the shared reply, so the rows' data lives as long as list refers to it. It has to be
    // stored before UpdateAfterProtocol, which leads to UpdateView.
    void OnList(const Shared<LobbyFriendListRes::Data>& reply)
    {
        list = reply;
        UpdateAfterProtocol();
    }

    int64_t roleId = 0;
    Shared<LobbyFriendListRes::Data> list;
};
PANEL(PanelSquad, nodes(GCountText, GItemList), clicks(OnAddClick, OnCloseClick));

// Its design names a handler, OnNothingClick, that this class doesn't offer, so binding fails.
class PanelBroken : public SkeinPanel {};
PANEL(PanelBroken);

class SkeinManagerTest : public ClientTest {
protected:
    SkeinManagerTest()
    {
        Content::Add(InSource("tests/fixtures/content"));
        server.Answer<LobbyFriendListReq>(Squad({{"Ann", 7}, {"Bo", 12}}));
    }

    static LobbyFriendListRes::Data Squad(const std::vector<std::pair<std::string, int32_t>>& units)
    {
        LobbyFriendListRes::Data list;
        for (const auto& [name, frame] : units)
            list.friendsList.push_back(qvio::Share(LobbyFriendResume{._name = name, .headFrame = frame}));
        return list;
    }
};

TEST_F(SkeinManagerTest, AWindowAsksShowsAndSends)
{
    const Ref<PanelSquad> panel = Open<PanelSquad>(5);
    EXPECT_EQ(server.Last<LobbyFriendListReq>()->roleId, 5);
    EXPECT_EQ(Text(panel->GCountText), "2");
    EXPECT_EQ(Texts(panel->GItemList), (Lines{"Ann  7", "Bo  12"}));

    // Somebody else asked: the list is filled again, from the pool.
    const Ref<ui::Node> first = panel->GItemList->GetChild(0);
    server.Send(Squad({{"Cid", 3}}));
    Settle();
    EXPECT_EQ(Texts(panel->GItemList), Lines{"Cid  3"});
    EXPECT_EQ(panel->GItemList->GetChild(0), first);

    Click(panel, "OnAddClick");
    EXPECT_EQ(server.Last<LobbyAddFriendReq>()->targetName(), "Cid");
    Picture("squad.png");
    Click(panel, "OnCloseClick");
    EXPECT_FALSE(IsOpen<PanelSquad>());
    // A list that arrives after closing must not reach the removed window.
    server.Send(Squad({}));
    Settle();
}

// Once nothing will come, and never over what it shows already.
TEST_F(SkeinManagerTest, AWindowThatHasNothingToShowCloses)
{
    enum Answer { Here, Refused, Lost };
    // A refusal closes an empty window, while a lost reply leaves it open for a second try and
    // closes it only if that is lost too. Once a list has been shown, neither a refusal nor two
    // lost replies close the window or clear its count of 2.
    const struct {
        std::vector<Answer> answers;
        bool isOpen;
        const char* shown;
    } cases[] = {
        {{Refused}, false, ""},    {{Lost}, true, ""},           {{Lost, Lost}, false, ""},
        {{Lost, Here}, true, "2"}, {{Here, Refused}, true, "2"}, {{Here, Lost, Lost}, true, "2"},
    };
    const LobbyRequestRes::Data refusal{.reqType = LobbyFriendListReq::PROTOCOL_TYPE, .ret = 5};
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        const Ref<PanelSquad> panel = UIManager::Instance()->AddPopupPanel<PanelSquad>();
        panel->SetData(5);
        for (const Answer answer : each.answers) {
            if (answer == Here) server.Answer<LobbyFriendListReq>(Squad({{"Ann", 7}, {"Bo", 12}}));
            if (answer == Refused) server.Answer<LobbyFriendListReq>(refusal);
            if (answer == Lost) server.Ignore<LobbyFriendListReq>();
            AskAgain(); // nothing, the first time
            Settle();
            // Longer than the wait for a reply, so the request counts as lost.
            if (answer == Lost) Pass(31);
        }
        EXPECT_EQ(IsOpen<PanelSquad>(), each.isOpen);
        if (panel) {
            EXPECT_EQ(Text(panel->GCountText), each.shown);
        }
        UIManager::Instance()->RemoveAllPopPanel();
        Settle();
        TakeNotice();
    }
}

TEST_F(SkeinManagerTest, NothingIsLeftOfAWindowThatCantBeBound)
{
    Expect("PanelBroken has no handler OnNothingClick");
    // A failed binding returns nothing and leaves neither an object in the scene nor an entry
    // among the popups.
    EXPECT_FALSE(UIManager::Instance()->AddPopupPanel("PanelBroken"));
    EXPECT_FALSE(Scene::Find("PanelBroken"));
    EXPECT_FALSE(UIManager::Instance()->Popuping());
}

TEST_F(SkeinManagerTest, PackagesAreUnloadedWhenTheServersWantIt)
{
    const std::string package = "成就";
    // Loads the package, tries to remove it under the given switches and tells whether it is gone.
    // Without the switch, or with 0, it stays.
    const auto remove = [&package](const char* switches) {
        SkeinManager::LoadPackage(package);
        GameSwitches::Set(switches);
        SkeinManager::RemovePackage(package);
        GameSwitches::Set("{}");
        return !ui::Package::Find(package);
    };
    EXPECT_FALSE(remove("{}"));
    EXPECT_FALSE(remove(R"({"RemovePackage": 0})"));
    EXPECT_TRUE(remove(R"({"RemovePackage": 1})"));
    EXPECT_TRUE(SkeinManager::LoadPackage(package));
    EXPECT_TRUE(ui::Package::Find(package));
}

TEST_F(SkeinManagerTest, APackageStaysAsLongAsAWindowNeedsIt)
{
    const Ref<PanelSquad> panel = Open<PanelSquad>(5);
    const std::string package = SkeinManager::LoadBindData<PanelSquad>()->packageName;
    GameSwitches::Set(R"({"RemovePackage": 1})");
    SkeinManager::RemovePackage(package);
    // Three units need one row more than the two shown before, so a row has to be built after the
    // package's removal was asked for.
    server.Send(Squad({{"Cid", 3}, {"Dan", 4}, {"Eve", 5}}));
    Settle();
    EXPECT_EQ(panel->GItemList->CountChildren(), 3);
    Click(panel, "OnCloseClick");
    UIManager::Instance()->Init(); // shows how the package is loaded again
    // With the window closed, the same call now unloads it.
    SkeinManager::RemovePackage(package);
    EXPECT_FALSE(ui::Package::Find(package));
    GameSwitches::Set("{}");
}

TEST_F(SkeinManagerTest, APictureOutlivesItsPackage)
{
    ui::Package::Add(R"(<package name="shapes"><picture name="roof" path="M2 14 L12 4 L22 14 Z"/></package>)");
    const Ref<ui::Container> root =
        ui::Builder::Build(R"(<component size="400 400"><image icon="ui://shapes/roof" size="300 300"/></component>)");
    ui::Stage::GetRoot()->AddChild(root);
    // The picture is drawn after its package is gone, so the image has to keep what it needs.
    ui::Package::Remove("shapes");
    Picture("roof.png");
    const std::string file = *Files::Read(InBuild("pictures/roof.png"));
    const auto drawn = Texture::FromPng({reinterpret_cast<const uint8_t*>(file.data()), file.size()});
    // A pixel near the lower left corner serves as background. The loop walks the left quarter of
    // the row 150 above the bottom, and one pixel of another colour there proves that the roof was
    // drawn.
    const Colour beside = drawn->GetPixel(1, drawn->GetHeight() - 2);
    bool isThere = false;
    for (int x = 0; x < drawn->GetWidth() / 4; x++)
        isThere |= !(drawn->GetPixel(x, drawn->GetHeight() - 150) == beside);
    EXPECT_TRUE(isThere);
    root->Destroy();
}

TEST_F(SkeinManagerTest, PathsLeadThroughIdsAndPlaces)
{
    const Ref<ui::Container> root = ui::Builder::Build(R"(
        <component id="root"><component id="a"><text id="x"/><text id="y"/><component id="z"><text id="b"/></component>
        </component></component>)");
    // @Index counts children from 0: under a, number 2 is z, which holds b, and 9 is past the end
    // and finds nothing. Empty steps are skipped, as in //a//x, and what stands before the first
    // slash is ignored, as in q/a. A lone slash is the root, but an empty path finds nothing.
    const struct {
        const char* path;
        const char* id;
    } cases[] = {{"/a/@Index2/b", "b"}, {"/a/@Index9/b", ""}, {"/a/y", "y"}, {"//a//x", "x"},
                 {"q/a", "a"},          {"/q", ""},           {"", ""},      {"/", "root"}};
    for (const auto& each : cases) {
        const Ref<ui::Node> found = SkeinManager::FindNodeById(root, each.path);
        EXPECT_EQ(found ? found->GetId() : "", each.id) << each.path;
    }
    root->Destroy();
}

TEST_F(SkeinManagerTest, ThePatchPackageComesFirst)
{
    // The ending _s or _b is dropped, or exchanged for one the patch package has: tank_b finds
    // tank there and ship_s finds ship_b. A name without an ending must match exactly, so ship
    // stays with its own package.
    EXPECT_EQ(SkeinManager::GetLocalUrl("图标", "tank_s"), "ui://图标/tank");
    ui::Package::Add(R"(<package name="补丁包"><component name="tank"/><component name="ship_b"/></package>)");
    EXPECT_EQ(SkeinManager::GetLocalUrl("图标", "tank"), "ui://补丁包/tank");
    EXPECT_EQ(SkeinManager::GetLocalUrl("图标2", "tank_b"), "ui://补丁包/tank");
    EXPECT_EQ(SkeinManager::GetLocalUrl("图标2", "ship_s"), "ui://补丁包/ship_b");
    EXPECT_EQ(SkeinManager::GetLocalUrl("图标", "ship"), "ui://图标/ship");
    ui::Package::Remove("补丁包");
}

TEST_F(SkeinManagerTest, LargeNumbersAreShort)
{
    // limit is the number of digits from which a number is shortened: 1500 is with 4 but not with
    // 5, while 999 stays whole even with 1. The figure is cut, not rounded, to five characters
    // with sign and point, so 12345 gives 12.34K and -1234 gives -1.23K.
    const struct {
        int32_t number, limit;
        const char* text;
    } cases[] = {{1500, 4, "1.5K"}, {12345, 5, "12.34K"}, {100000, 6, "100K"},  {2000000, 1, "2M"},
                 {999, 1, "999"},   {1500, 5, "1500"},    {-1234, 4, "-1.23K"}, {2147483647, 4, "2.147G"}};
    for (const auto& each : cases)
        EXPECT_EQ(UIManager::ChangeNumToFormatText(each.number, each.limit), each.text);
}
