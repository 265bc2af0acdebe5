/*
 * Writes small designs, texts, tables and code into a temporary folder, lets the content tools
 * turn them into bundles, and compares the faults and warnings that come back. Most tests write
 * their input and call Make; some call a tool directly to get its warnings or to check code. Files
 * stay in the folder until the fixture goes, so a second Write replaces one file and leaves the
 * others as they were.
 */
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/assets/Bundle.h"
#include "engine/files/Files.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/PanelClass.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/List.h"
#include "tools/content/Code.h"
#include "tools/content/Panels.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <unistd.h>

namespace {

namespace fs = std::filesystem;

// Designs named PanelFriends are held against this class: GItemList has to be bound to a list, and
// the click OnAddClick and the controller IsEmpty have to be there.
class PanelFriends : public engine::Component {
public:
    engine::Ref<ui::List> GItemList;
    void OnAddClick(ui::Event&) {}
};
PANEL(PanelFriends, nodes(GItemList), clicks(OnAddClick), controllers(IsEmpty));

class ContentTest : public testing::Test {
protected:
    // The process id keeps test processes that run at the same time out of each other's files.
    ContentTest() : folder(fs::temp_directory_path() / ("content-" + std::to_string(getpid()))) {}
    ~ContentTest() override
    {
        engine::Scene::Clear();
        fs::remove_all(folder);
    }
    void Write(const char* file, std::string_view text) const { engine::Files::Write(folder / file, text); }
    // Runs the panel maker on whatever the folder holds now and returns its faults. The bundles
    // are emptied first, so that what a test finds in them comes from this run.
    std::vector<std::string> Make()
    {
        content::Faults faults;
        bundles.clear();
        content::MakePanels(folder, bundles, faults);
        return faults.All();
    }

    const fs::path folder;
    content::Bundles bundles;
};

TEST_F(ContentTest, EveryFaultHasItsFileAndLine)
{
    Write("texts/friend.csv", "FRIEND_ADD,Add\n");
    // Each row repeats the button for OnAddClick: without it the design would also lack a click it
    // needs, and the check below admits exactly one fault. A null fault marks a design that has to
    // pass.
    const struct {
        const char* line;
        const char* fault;
    } cases[] = {
        {R"(<button click="OnAddClick" title="FRIEND_ADD" icon="add"/>)", nullptr},
        {R"(<button click="OnAddClick" title="FRIEND_AD"/>)", "there is no text FRIEND_AD"},
        {R"(<button click="OnAddClick" icon="picture"/>)", "there is no picture picture"},
        {R"(<button click="OnAddClick" icon="add"/><button click="OnAdd" icon="add"/>)",
         "PanelFriends answers no click OnAdd"},
        {R"(<button click="OnAddClick" icon="add"/><text bind="GCount"/>)", "PanelFriends has no node GCount"},
        {R"(<button click="OnAddClick" icon="add" show="IsFull:full"/>)", "there is no controller \"IsFull\""},
        {R"(<button click="OnAddClick" icon="add" colr="dim"/>)", "has no \"colr\""},
        {R"(<button click="OnAddClick" icon="add"/><txt/>)", "<txt> is no kind of node"},
        {R"(<button click="OnAddClick" icon="add"/><text><text/></text>)", "<text> can't stand in this <text>"},
        {R"(<button click="OnAddClick" icon="add"/><row><controller name="a" pages="b"/></row>)",
         "<controller> belongs to a component, not to a <row>"},
    };
    for (const auto& [line, fault] : cases) {
        Write("panels/PanelFriends.xml", std::string(R"(<panel name="PanelFriends" package="好友">
    <controller name="IsEmpty" pages="filled empty"/><list bind="GItemList"/>
    )") + line + "\n</panel>");
        const auto faults = Make();
        if (!fault) {
            EXPECT_THAT(faults, testing::IsEmpty());
        } else {
            EXPECT_THAT(faults, testing::ElementsAre(testing::AllOf(testing::StartsWith("panels/PanelFriends.xml:3: "),
                                                                    testing::HasSubstr(fault))));
        }
    }

    // Three mistakes on one line show that checking goes on after the first. ElementsAre also
    // fixes their order.
    Write("panels/PanelFriends.xml", R"(<panel name="PanelFriends" package="好友"><text bind="GItemList"/></panel>)");
    EXPECT_THAT(Make(), testing::ElementsAre("panels/PanelFriends.xml:1: GItemList of PanelFriends is of another kind",
                                             "panels/PanelFriends.xml:1: PanelFriends needs a click OnAddClick",
                                             "panels/PanelFriends.xml:1: PanelFriends needs a controller IsEmpty"));
}

TEST_F(ContentTest, ABlockStandsForNodesThatTheDesignNames)
{
    // This design is whole so that PanelFriends adds no fault of its own; a run without one
    // reports that it has no design.
    Write("panels/PanelFriends.xml", R"(
        <panel name="PanelFriends" package="好友"><controller name="IsEmpty" pages="a"/>
        <list bind="GItemList"/><button click="OnAddClick" icon="add"/></panel>)");
    // The attributes of a block are its parameters with their defaults, and $name takes the value
    // given at the use. So the first price below keeps the icon coin, and the second gets gem. The
    // block named again holds itself, which is no fault until a panel uses it.
    Write("blocks/Goods.xml", R"(<blocks>
    <block name="price" bind="" icon="coin" lacking="" item="">
        <controller name="Purse" pages="enough lacking"/>
        <row><image icon="$icon"/><text bind="$bind" colour="text"><on if="$lacking" page="$lacking" colour="danger"/></text>
            <loader if="$item" bind="$item"/><slot/></row>
    </block>
    <block name="again"><row><again/></row></block>
</blocks>)");
    Write("panels/PanelShop.xml", R"(<panel name="PanelShop" package="商店">
    <price bind="GPrice" lacking="Purse:lacking" gap="10"><text text="!"/></price>
    <price bind="GOther" icon="gem" item="GItem"/>
</panel>)");
    EXPECT_THAT(Make(), testing::IsEmpty());
    const auto shop = ui::Builder::CreateFrom("ui://商店/PanelShop");
    // Only direct children are gathered, so the nodes in the block's row are expected right under
    // the panel.
    std::string names;
    for (int i = 0; i < shop->CountChildren(); i++)
        names += shop->GetChild(i)->GetName() + " ";
    EXPECT_THAT(
        names, testing::AllOf(testing::HasSubstr("GPrice"), testing::HasSubstr("GOther"), testing::HasSubstr("GItem")));
    EXPECT_NE(bundles["data"]["panelshop.json"].find("GOther"), std::string::npos);
    // A $ left here would be a parameter that was never filled in.
    EXPECT_EQ(bundles["Skein/商店"]["package.txt"].find("$"), std::string::npos);

    // The endless block is told once, at the line of its use in the panel, instead of being
    // unfolded for ever.
    Write("panels/PanelShop.xml", R"(<panel name="PanelShop" package="商店">
    <again/></panel>)");
    EXPECT_THAT(Make(), testing::ElementsAre("panels/PanelShop.xml:2: <again> contains itself"));
}

TEST_F(ContentTest, DesignsAreTriedWithLongTextsAndFullLists)
{
    Write("texts/friend.csv", "ADD,Add\nNONE,Nobody is here yet\n");
    // A null warning marks a design that has to pass. Neighbouring rows often differ only in what
    // cures the warning: the Row below is 200 wide, so a list 600 wide passes with most="3", as 3
    // * 200 is just 600, or when it scrolls across.
    const struct {
        const char* line;
        const char* warning;
    } cases[] = {
        {R"(<row width="300"><text text="ADD" lines="1" grow="1"/><text bind="A" style="number"/></row>)", nullptr},
        {R"(<stack size="60 60"><text bind="A" style="number" text="1"/></stack>)", "breaks inside a word"},
        {R"(<stack size="60 60"><text bind="A" style="number" text="1" most="99"/></stack>)", nullptr},
        {R"(<row size="200 40"><text text="NONE"/></row>)", "leaves its row by"},
        {R"(<column size="200 60"><text text="ADD"/><text text="ADD"/><text text="ADD"/></column>)",
         "even with short texts, <text> ADD leaves its column by"},
        {R"(<row size="270 40"><text text="NONE" lines="1" shrink="true"/></row>)", nullptr},
        {R"(<component size="200 100"><text text="ADD" at="left"/><text text="ADD" at="right"/></component>)",
         "covers"},
        {R"(<list item="Row" flow="row" size="600 50"/>)", "leaves its list by"},
        {R"(<list item="Row" flow="row" size="600 50" scroll="across"/>)", nullptr},
        {R"(<list item="Row" flow="row" size="600 50" most="3"/>)", nullptr},
        {R"(<component look="window" at="fill" show="IsEmpty:b"><text text="ADD"/></component>)", nullptr},
    };
    for (const auto& [line, warning] : cases) {
        Write("panels/PanelTried.xml", fmt::format(R"(<package name="试">
<panel name="PanelTried" size="900 600"><controller name="IsEmpty" pages="a b"/><text text="NONE"/>
<column at="left" y="100">{}</column></panel>
<component name="Row" size="200 50"/></package>)",
                                                   line));
        // Make is not used, since its list would also hold that PanelFriends has no design. Fresh
        // faults for each row keep warnings from carrying over.
        content::Faults faults;
        content::MakePanels(folder, bundles, faults);
        if (warning)
            EXPECT_THAT(faults.Warnings(),
                        testing::ElementsAre(testing::AllOf(testing::StartsWith("panels/PanelTried.xml:3: warning: "),
                                                            testing::HasSubstr(warning))))
                << line;
        else
            EXPECT_THAT(faults.Warnings(), testing::IsEmpty()) << line;
    }
}

TEST_F(ContentTest, EveryLanguageCanBeReadOnAPhone)
{
    Write("texts/friend.csv", "SEND,Send\nGOODS_1,Steel\n");
    Write("texts/ru/friend.csv", "SEND,Отправить всем\nGOODS_1,Боеприпасы\n");
    Write("tables/tgoods.csv", "id,name\n1,##GOODS_1\n");
    Write("panels/PanelTried.xml", R"(<package name="试"><component name="Tried" size="400 300"><column across="start">
<text text="SEND" lines="1" shrink="true" width="100"/>
<text text="SEND" lines="2" shrink="true" width="180"/>
<text bind="Goods" lines="1" shrink="true" width="100" says="tgoods.name"/>
</column></component></package>)");
    EXPECT_THAT(Make(),
                testing::UnorderedElementsAre(testing::HasSubstr("PanelTried.xml:2: can't be read on a phone: ru"),
                                              testing::HasSubstr("PanelTried.xml:4: can't be read on a phone: ru"),
                                              testing::HasSubstr("PanelFriends has no design")));
}

TEST_F(ContentTest, TheTopOfADesignCanBeClicked)
{
    Write("panels/PanelFriends.xml", R"(<button name="PanelFriends" package="好友" click="OnAddClick">
        <controller name="IsEmpty" pages="a"/><list bind="GItemList"/></button>)");
    EXPECT_THAT(Make(), testing::IsEmpty());
    // The click of the top itself is kept under the path /.
    EXPECT_THAT(bundles["data"]["panelfriends.json"], testing::HasSubstr(R"("path": "/")"));
    Write("panels/PanelFriends.xml", R"(<button name="PanelFriends" package="好友" click="OnAddClick" show="IsEmpty:a">
        <controller name="IsEmpty" pages="a"/><list bind="GItemList"/></button>)");
    EXPECT_THAT(Make(), testing::ElementsAre(testing::HasSubstr("\"show\" is for what stands in a design")));
}

TEST_F(ContentTest, ATextStandsInOnePlace)
{
    Write("panels/PanelFriends.xml", R"(
        <panel name="PanelFriends" package="好友"><controller name="IsEmpty" pages="a"/>
        <list bind="GItemList"/><button click="OnAddClick" title="ADD"/></panel>)");
    Write("texts/friend.csv", "ADD,Add\n");
    Write("texts/ge/friend.csv", "ADD,Hinzu\n");
    EXPECT_THAT(Make(), testing::IsEmpty());
    // The ADD below texts/ge was a translation; this one is in the same language as friend.csv and
    // so is a second text.
    Write("texts/guild.csv", "GUILD,Guild\nADD,Add a member\n");
    EXPECT_THAT(Make(), testing::ElementsAre("texts/guild.csv:2: there is another text ADD"));
}

TEST_F(ContentTest, CodeAsksOnlyForTextsThatAreThere)
{
    Write("texts/friend.csv", "ADD,Add\nNONE,None\n");
    Write("code/Friends.cpp", R"(
        // Localization::Get("EXAMPLE")
        a = Localization::Get("ADD") + Localization::Get(any ? "ADD" : "NONE");
        b = Localization::Get("ADD_" + std::to_string(1)) + Localization::Get(says("x") ? "NO_FRIEND"
                                                                                        : "NONE");
        const Waiting waiting(UIWaitingEndType::Close, "LATE");)");
    content::Faults faults;
    content::CheckTextsOfCode(folder / "code", folder, faults);
    EXPECT_THAT(faults.All(), testing::ElementsAre(testing::HasSubstr("Friends.cpp:4: there is no text NO_FRIEND"),
                                                   testing::HasSubstr("Friends.cpp:6: there is no text LATE")));
}

TEST_F(ContentTest, TheSameContentHasTheSameVersions)
{
    // The markup signs and quotes have to come through unchanged, while the backslash and n, two
    // characters in the file, become a line break.
    Write("texts/friend.csv", "A,1 < 2 & \"3\"\\nand more\n");
    Write("panels/PanelFriends.xml", R"(
        <panel name="PanelFriends" package="好友"><controller name="IsEmpty" pages="a"/>
        <list bind="GItemList"/><button click="OnAddClick" title="A"/></panel>)");
    EXPECT_THAT(Make(), testing::IsEmpty());
    const auto write = [&] {
        content::WriteBundles(bundles, folder / "out");
        return *engine::Files::Read(folder / "out/Skein/Skein");
    };
    const std::string listed = write();
    // Bundles made anew from the same files have to give the same list, byte for byte.
    Make();
    EXPECT_EQ(write(), listed);

    // The list is itself a bundle. MatchesRegex takes the whole text, so 好友 has to be its only
    // entry, although bundles also holds data.
    const auto manifest = engine::Bundle::Open(listed);
    EXPECT_THAT(manifest->Get<engine::TextAsset>("AssetBundleManifest")->bytes,
                testing::MatchesRegex("好友;[0-9a-f]+\n"));
    const std::string packed = *engine::Files::Read(folder / "out/Skein/好友");
    EXPECT_EQ(*engine::Files::Read(folder / "out/Skein/PackageSize.txt"),
              "好友;" + std::to_string(packed.size()) + "\n");

    ui::Package::SetStrings(bundles["data"]["language_en.txt"]);
    EXPECT_EQ(ui::Package::Translate("A"), "1 < 2 & \"3\"\nand more");
    // The strings are static, so they are emptied again for the tests that follow.
    ui::Package::SetStrings({});
}

}
