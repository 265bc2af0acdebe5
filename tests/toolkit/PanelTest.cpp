/*
 * A sample panel goes from its source folder to a living window, and the tests play it by taps or
 * look at its pixels. The fixture makes bundles and loads them as packages; Open then reads the
 * bind data, finds the class by name, sets its node references and ties its clicks. The references
 * must be set before the first frame, because Start already uses them. Package strings and the
 * chosen quality outlast a single test, so they are put back at the end.
 */
#include "engine/assets/Bundle.h"
#include "engine/draw/Texture.h"
#include "engine/model/Quality.h"
#include "engine/model/TextMesh.h"
#include "engine/space/Camera.h"
#include "tests/toolkit/ToolkitTest.h"
#include "toolkit/stage/PanelClass.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Slider.h"
#include "toolkit/widgets/TextInput.h"
#include "tools/content/Panels.h"
#include "tools/folders/Folders.h"

#include <nlohmann/json.hpp>

namespace {

using nlohmann::json;

class PanelRosterItem : public engine::Component {
public:
    Ref<ui::Text> GNameText, GRankText, GStateText;
};
PANEL(PanelRosterItem, nodes(GNameText, GRankText, GStateText), controllers(State));

// The script of the sample panel. Its references are empty when it is added and are filled by Open
// from the bind data, before Start runs.
class PanelRoster : public engine::Component {
public:
    Ref<ui::List> GItemList;
    Ref<ui::TextInput> GSearchInput;
    Ref<ui::Text> GNotesText, GSupplyText;
    Ref<ui::Slider> GSupplySlider;
    Ref<ui::Button> GSendBtn;

    // Destroys the whole window object, as the script sits there and not on the root node.
    void OnCloseClick(Event&) { Owner().Destroy(); }
    void OnSearchClick(Event&) { Fill(); }
    void OnSendClick(Event&) { sent += GSupplySlider->GetValue(); }
    double sent = 0;

protected:
    void Start() override
    {
        GSupplySlider->onChange.Add(this, &PanelRoster::ShowSupply);
        // A handler wants an event. This empty one lets the text show the slider's first value
        // before anybody has moved it.
        Event none;
        ShowSupply(none);
        Fill();
    }

private:
    void ShowSupply(Event&) { GSupplyText->Fill({GSupplySlider->GetValue()}); }
    void Fill()
    {
        // Without this each search would add its rows to those of the last one.
        GItemList->ReturnItems();
        // An empty search text is found in any name, so all four show at first. The comparison
        // goes by bytes and minds capitals: "Bo" leaves only the second name.
        for (const char* name : {"Anna Petrowa", "Bo Lindqvist", "陈思远", "فاطمة الزهراء"})
            if (std::string_view(name).find(GSearchInput->GetText()) != std::string_view::npos)
                GItemList->AddItem()->GetChild("GNameText")->SetText(name);
    }
};
// Open looks up the class, its nodes and its clicks by these names, so a renamed member must be
// renamed in the panel's content too.
PANEL(PanelRoster, nodes(GItemList, GSearchInput, GNotesText, GSupplyText, GSupplySlider, GSendBtn),
      clicks(OnCloseClick, OnSearchClick, OnSendClick), controllers(Tab));

// The whole road: from content/ to bundles, from bundles to packages, and through the bind data to the class.
class PanelTest : public ToolkitTest {
protected:
    PanelTest()
    {
        content::Faults faults;
        content::MakePanels(InSource("tests/toolkit/content"), bundles, faults);
        // Compared with an empty list, so that a failure prints the faults themselves.
        EXPECT_EQ(faults.All(), std::vector<std::string>());
        // The bundle named data holds the bind data and the language file and is no package.
        for (const auto& [name, files] : bundles)
            if (name != "data") Package::Add(engine::Bundle::Open(content::Zip(files), name));
        Package::SetStrings(bundles["data"]["language_en.txt"]);
    }
    ~PanelTest() override { Package::SetStrings({}); }

    Ref<PanelRoster> Open()
    {
        const json data = json::parse(bundles["data"]["panelroster.json"]);
        const auto& panelClass = *ui::PanelClass::Find(data["scriptName"].get<std::string>());
        root = Builder::CreateFrom("ui://" + data["packageName"].get<std::string>() + "/" +
                                   data["componentName"].get<std::string>());
        const auto object = engine::Object::Make("Window");
        object->Add<ui::Host>()->Show(root);
        // From here until the frame below the script exists but has not started, which leaves time
        // to bind it.
        const Ref<engine::Component> panel = panelClass.add(*object);
        for (const json& item : data["PropertyBindData"])
            EXPECT_TRUE(panelClass.FindNode(item["parmaName"].get<std::string>())->set(*panel, NodeAt(item["path"])))
                << item;
        for (const json& item : data["EventBindData"]) {
            const auto* click = panelClass.FindClick(item["parmaName"].get<std::string>());
            // The copies in the lambda matter: click and panel are locals of Open, and the handler
            // runs long after it has returned.
            NodeAt(item["path"])->onClick.Add(&*panel, [=](Event& event) { click->call(*panel, event); });
        }
        Frame();
        return panel.As<PanelRoster>();
    }
    // Leaves out the path's first character and takes the rest as the node's id. An empty path
    // would make substr throw.
    Ref<ui::Node> NodeAt(const std::string& path) const { return root->GetChildById(path.substr(1)); }

    content::Bundles bundles;
    // NodeAt searches from here, so Open sets it before it binds anything.
    Ref<ui::Container> root;
};

TEST_F(PanelTest, APictureTakesMemoryOnlyWhileItIsShown)
{
    const std::vector<uint8_t> png = engine::Texture(3, 2).ToPng();
    const std::map<std::string, std::string> files{{"package.txt", R"(<package name="Maps"/>)"},
                                                   {"isles.png", {png.begin(), png.end()}}};
    Package::Add(engine::Bundle::Open(content::Zip(files), "Maps"));
    auto shown = std::make_unique<ui::Picture>("ui://Maps/isles");
    // A weak pointer watches the pixels without keeping them, so only the picture decides whether
    // they may go.
    const std::weak_ptr<engine::Texture> pixels = shown->GetTexture();
    Package::ForgetHiddenPictures();
    EXPECT_FALSE(pixels.expired());
    shown = nullptr;
    Package::ForgetHiddenPictures();
    EXPECT_TRUE(pixels.expired());
    // The package can make the forgotten picture anew, with its 3 by 2 pixels.
    EXPECT_EQ(ui::Picture("ui://Maps/isles").GetSize(), engine::Vector2(3, 2));
}

TEST_F(PanelTest, AnExamplePanelIsPlayed)
{
    const auto panel = Open();
    EXPECT_EQ(panel->GItemList->CountChildren(), 4);
    EXPECT_EQ(panel->GSupplyText->GetText(), "60 t");

    Tap(panel->GSearchInput);
    ui::Stage::Take({.kind = engine::InputEvent::Kind::Text, .text = "Bo"});
    // The search button is the node right after the input, so it is found by its index.
    Tap(root->GetChild(panel->GSearchInput->GetIndex() + 1));
    EXPECT_EQ(panel->GItemList->CountChildren(), 1);

    // A tap in the middle of the slider gives 100, which then goes through ShowSupply to the text
    // and through OnSendClick to sent.
    Tap(panel->GSupplySlider);
    EXPECT_EQ(panel->GSupplyText->GetText(), "100 t");
    Tap(panel->GSendBtn);
    EXPECT_EQ(panel->sent, 100);

    Tap(root->GetChildOf<ui::Button>(3));
    EXPECT_TRUE(panel->GNotesText->IsShown());
    EXPECT_FALSE(panel->GItemList->IsShown());
    Tap(root->GetChild("CloseButton"));
    EXPECT_FALSE(panel);
}

TEST_F(PanelTest, AnExamplePanelIsSeen)
{
    // The window is opened before the panel, and BeginFrame clears it to black; whatever is not
    // black was drawn by the frame that follows.
    const auto window = engine::Window::OpenWithoutScreen(960, 540);
    Open();
    window->BeginFrame({0, 0, 0, 1});
    engine::Loop::Frame();
    const auto picture = window->TakePicture();
    // Half of the size for which it was designed, in the middle, with a dark ground, bright text and a green button.
    const auto bytes = picture->GetBytes();
    bool beside = false, bright = false, green = false;
    for (int y = 0; y < 540; y++)
        for (int x = 0; x < 960; x++) {
            // Rows lie one after another with four bytes for each pixel: x = 2, y = 1 begins at 4
            // * 962 = 3848.
            const uint8_t* pixel = &bytes[4 * (y * 960 + x)];
            // The panel stands in the middle, so the first 100 columns must have stayed black.
            beside |= x < 100 && pixel[0] + pixel[1] + pixel[2] > 0;
            bright |= pixel[0] > 220 && pixel[1] > 220 && pixel[2] > 220;
            green |= pixel[1] > 130 && pixel[0] < 120 && pixel[2] < 80;
        }
    EXPECT_TRUE(!beside && bright && green);
}

// On a slow device the land is drawn coarser, but not what is written on it.
TEST_F(PanelTest, SignsInTheWorldStaySharp)
{
    const auto window = engine::Window::OpenWithoutScreen(960, 540);
    const auto eye = engine::Object::Make("Camera");
    eye->Add<engine::Camera>();
    eye->SetPosition({0, 0, -10});
    const auto draw = [&](int quality) {
        engine::Quality::Choose(quality);
        window->BeginFrame();
        Frame();
        const auto picture = window->TakePicture();
        // The bytes are copied, because the picture does not outlive this function.
        return std::vector<uint8_t>(picture->GetBytes().begin(), picture->GetBytes().end());
    };
    // The empty picture shows that a text was drawn at all; without it two empty pictures would
    // also count as equally sharp.
    const auto empty = draw(2);

    const auto time = engine::Object::Make("time")->Add<engine::TextMesh>();
    time->text = "3H 20M";
    const auto onlyTime = draw(2);
    EXPECT_TRUE(onlyTime != empty);
    EXPECT_TRUE(draw(0) == onlyTime);
    // Gone before the next picture, so that only the sign can make it differ from the empty one.
    time->Owner().Destroy();

    Show(R"(<component size="300 60"><text text="Highfort" colour="text"/></component>)", ui::Host::Space::World);
    const auto sign = draw(2);
    EXPECT_TRUE(sign != empty);
    EXPECT_TRUE(draw(0) == sign);
    // The quality is set for the whole program and would otherwise stay at 0 for the tests that
    // follow.
    engine::Quality::Choose(engine::Quality::Highest);
}

}
