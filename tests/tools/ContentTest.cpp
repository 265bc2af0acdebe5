#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/assets/Bundle.h"
#include "engine/files/Files.h"
#include "toolkit/List.h"
#include "toolkit/Package.h"
#include "toolkit/PanelClass.h"
#include "tools/content/Panels.h"

#include <gmock/gmock.h>

#include <unistd.h>

namespace {

namespace fs = std::filesystem;

class PanelFriends : public engine::Component {
public:
    engine::Ref<ui::List> GItemList;
    void OnAddClick(ui::Event&) {}
};
PANEL(PanelFriends, nodes(GItemList), clicks(OnAddClick), controllers(IsEmpty));

class ContentTest : public testing::Test {
protected:
    ContentTest() : folder(fs::temp_directory_path() / ("content-" + std::to_string(getpid()))) {}
    ~ContentTest() override
    {
        engine::Scene::Clear();
        fs::remove_all(folder);
    }
    void Write(const char* file, std::string_view text) const { engine::Files::Write(folder / file, text); }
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

    Write("panels/PanelFriends.xml", R"(<panel name="PanelFriends" package="好友"><text bind="GItemList"/></panel>)");
    EXPECT_THAT(Make(), testing::ElementsAre("panels/PanelFriends.xml:1: GItemList of PanelFriends is of another kind",
                                             "panels/PanelFriends.xml:1: PanelFriends needs a click OnAddClick",
                                             "panels/PanelFriends.xml:1: PanelFriends needs a controller IsEmpty"));
}

TEST_F(ContentTest, ABlockStandsForNodesThatTheDesignNames)
{
    Write("panels/PanelFriends.xml", R"(
        <panel name="PanelFriends" package="好友"><controller name="IsEmpty" pages="a"/>
        <list bind="GItemList"/><button click="OnAddClick" icon="add"/></panel>)");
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
    const auto shop = ui::Package::Find("商店")->Create("PanelShop");
    std::string names;
    for (int i = 0; i < shop->CountChildren(); i++)
        names += shop->GetChild(i)->GetName() + " ";
    EXPECT_THAT(
        names, testing::AllOf(testing::HasSubstr("GPrice"), testing::HasSubstr("GOther"), testing::HasSubstr("GItem")));
    EXPECT_NE(bundles["data"]["panelshop.json"].find("GOther"), std::string::npos);
    EXPECT_EQ(bundles["Skein/商店"]["package.txt"].find("$"), std::string::npos);

    Write("panels/PanelShop.xml", R"(<panel name="PanelShop" package="商店">
    <again/></panel>)");
    EXPECT_THAT(Make(), testing::ElementsAre("panels/PanelShop.xml:2: <again> contains itself"));
}

TEST_F(ContentTest, ATextStandsInOnePlace)
{
    Write("panels/PanelFriends.xml", R"(
        <panel name="PanelFriends" package="好友"><controller name="IsEmpty" pages="a"/>
        <list bind="GItemList"/><button click="OnAddClick" title="ADD"/></panel>)");
    Write("texts/friend.csv", "ADD,Add\n");
    Write("texts/ge/friend.csv", "ADD,Hinzu\n");
    EXPECT_THAT(Make(), testing::IsEmpty());
    Write("texts/guild.csv", "GUILD,Guild\nADD,Add a member\n");
    EXPECT_THAT(Make(), testing::ElementsAre("texts/guild.csv:2: there is another text ADD"));
}

TEST_F(ContentTest, TheSameContentHasTheSameVersions)
{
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
    Make();
    EXPECT_EQ(write(), listed);

    const auto manifest = engine::Bundle::Open(listed);
    EXPECT_THAT(manifest->Get<engine::TextAsset>("AssetBundleManifest")->bytes,
                testing::MatchesRegex("好友;[0-9a-f]+\n"));
    const std::string packed = *engine::Files::Read(folder / "out/Skein/好友");
    EXPECT_EQ(*engine::Files::Read(folder / "out/Skein/PackageSize.txt"),
              "好友;" + std::to_string(packed.size()) + "\n");

    ui::Package::SetStrings(bundles["data"]["language_en.txt"]);
    EXPECT_EQ(ui::Package::Translate("A"), "1 < 2 & \"3\"\nand more");
    ui::Package::SetStrings({});
}

}
