/*
 * Checks what texts and inputs make of a value, a design and a key. The plain tests call
 * ui::Format and compare strings; the ToolkitTest ones build a small design with Show, act on a
 * widget directly or send events through ui::Stage, then read back its text, size or position.
 * Sizes are compared with a width or height measured earlier in the same test, so few expectations
 * depend on the font. The culture is state that outlives a test, so the tests that switch it end
 * with English, which the comma and point in other expectations rely on.
 */
#include "engine/text/Culture.h"
#include "tests/toolkit/ToolkitTest.h"
#include "toolkit/stage/Touch.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/TextInput.h"

#include <limits>

namespace {

// Format replaces what it can and leaves the rest as written: {1} without a second argument,
// {name}, and a brace that is not closed all stay. An argument is put in as it is and not searched
// again, so the argument "{1}" comes out as "{1}".
TEST(Format, FillsPlaceholders)
{
    // Milliseconds since the start of 1970 in UTC: 1,700,000,000 seconds lead to 22:13:20 on 14
    // November 2023, which is what both cases with a date expect.
    const ui::Moment noon{1'700'000'000'000};
    // The roundings to watch: 2.25 with one decimal gives 2.3, so a half goes up and not to the
    // even digit, and 0.456 as a percentage is 45.6, written as 46%. An infinite number is written
    // as 0.
    const struct {
        const char* format;
        ui::Argument argument;
        const char* expected;
    } cases[] = {
        {"Level {0}!", 7, "Level 7!"},
        {"{0:D2}:{0:00}", 7, "07:07"},
        {"{0:N0}", 1234567, "1,234,567"},
        {"{0:N}", -1234.5, "-1,234.50"},
        {"{0:0.0}", 2.25, "2.3"},
        {"{0:0.##}", 2.5, "2.5"},
        {"{0:0%}", 0.456, "46%"},
        {"{0:F1} {1}", 3, "3.0 {1}"},
        {"{0}", std::numeric_limits<double>::infinity(), "0"},
        {"{0:yyyy-MM-dd}", noon, "2023-11-14"},
        {"{0:HH:mm}", noon, "22:13"},
        {"{name} {0", "x", "{name} {0"},
        {"{0}", "{1}", "{1}"},
    };
    for (const auto& [format, argument, expected] : cases)
        EXPECT_EQ(ui::Format(format, {argument}), expected) << format;
}

// The form of a word follows the plural rules of the language. In Russian 1 takes "one", 3 and 22
// take "few", but 11 takes "other" although it ends in 1. A string that holds a whole number
// counts like that number, while "1.5K" falls to "other". English has no "few", so 2 takes "other"
// there.
TEST(Format, WordsAgreeWithTheirNumber)
{
    const std::string cities = "{0} {0|one=город|few=города|other=городов}";
    const struct {
        const char* language;
        ui::Argument number;
        const char* expected;
    } cases[] = {{"ru", 1, "1 город"},      {"ru", 3, "3 города"},          {"ru", 11, "11 городов"},
                 {"ru", "22", "22 города"}, {"ru", "1.5K", "1.5K городов"}, {"en", 2, "2 городов"}};
    // The English case stands last because the culture stays set after the loop.
    for (const auto& [language, number, expected] : cases) {
        engine::SetCulture(language);
        EXPECT_EQ(ui::Format(cities, {number}), expected) << language;
    }
}

TEST(Format, NumbersAreWrittenAsTheLanguageReadsThem)
{
    const std::pair<const char*, const char*> cases[] = {{"de", "1\u00A0234\u00A0567,5"},
                                                         {"fr", "1\u00A0234\u00A0567,5"},
                                                         {"zh-Hant", "1,234,567.5"},
                                                         {"en", "1,234,567.5"}};
    for (const auto& [language, expected] : cases) {
        engine::SetCulture(language);
        EXPECT_EQ(ui::Format("{0:N1}", {1234567.5}), expected) << language;
    }
}

TEST_F(ToolkitTest, TextsTakeAllTheirLinesBeforeTheyShrink)
{
    const auto text = Show(R"(<panel><text name="text" width="240" lines="2" shrink="true" text=""/></panel>)")
                          ->GetChild<ui::Text>("text");
    text->SetText("Short");
    // The height of one unshrunken line is the yardstick for the two checks that follow.
    const float line = text->GetTextSize().y;
    // Too wide for one line of 240, but it fits into two at full size, so the height must be
    // exactly double: a shrunken text would be lower.
    text->SetText("Two lines hold these words");
    EXPECT_EQ(text->GetTextSize().y, 2 * line);
    // One word has no place to break, so the second line is no help and the letters must shrink
    // until the word fits the width. A height below one line shows that it both shrank and stayed
    // whole.
    text->SetText("Incomprehensibilities");
    EXPECT_LT(text->GetTextSize().y, line); // no word is parted
    EXPECT_LE(text->GetTextSize().x, 240);
}

TEST_F(ToolkitTest, ARowThatIsReadBeginsWhereItsLanguageDoes)
{
    const auto row = Show(R"(<panel><component name="row" flow="row" reads="true" gap="10" width="300">
        <text name="word" text="from" width="60"/><text name="value" text="7" width="20"/></component></panel>)")
                         ->GetChild<ui::Container>("row");
    // Asks for the positions anew at each call, as the second check comes after the row has
    // changed.
    const auto places = [&] { return std::pair(row->GetChild("word")->GetX(), row->GetChild("value")->GetX()); };
    // The word begins at 0 and is 60 wide; with the gap of 10 the value begins at 70.
    EXPECT_EQ(places(), std::pair(0.f, 70.f));
    engine::SetCulture("ar");
    // A different width gives the row a reason to lay out its children again under the new
    // language. Read from the right, the value comes to 0 and the word to 20 + 10 = 30.
    row->SetWidth(299);
    EXPECT_EQ(places(), std::pair(30.f, 0.f));
    // Puts the culture back for the tests that follow. The checks above are EXPECT and not ASSERT,
    // so this line is reached even when they fail.
    engine::SetCulture("en");
}

TEST_F(ToolkitTest, DesignedTextsHaveVariables)
{
    const auto text =
        Show(R"(<panel><text name="text" text="{0=2} x {what}, {0:N0}"/></panel>)")->GetChild<ui::Text>("text");
    // Measured while {what} has no value yet, for comparison with the width after it gets one.
    const float before = text->GetTextSize().x;
    text->SetVariable("what", "a much longer reward");
    EXPECT_GT(text->GetTextSize().x, before + 100);
    // Fill writes its argument into {0:N0} but leaves {0=2} and {what} alone, since those are
    // variables. GetText gives the text with its variables still in braces, not what is seen on
    // the stage.
    text->Fill({1500});
    EXPECT_EQ(text->GetText(), "{0=2} x {what}, 1,500");
}

TEST_F(ToolkitTest, WhatPlayersWroteIsNoMarkup)
{
    const auto text = Show(R"(<panel><richtext name="text"/></panel>)")->GetChild<ui::RichText>("text");
    std::string link;
    text->onLink.Add(this, [&](Event& event) { link = event.data; });
    // Clicks 20 from the left edge at half height, where the first letters of the line stand, and
    // returns the link that was told. The exchange empties the link, so a click that meets none
    // gives "" and not the link from the click before.
    const auto click = [&] {
        Event event(text);
        event.place = text->ToStage({20, text->GetHeight() / 2});
        ui::Touch::Click(*text, event);
        return std::exchange(link, "");
    };
    // ui::Marked is what makes marks count. A plain string, as below, is shown letter by letter.
    text->SetText(ui::Marked{"[url=PanelX=1]here we are[/url]"});
    EXPECT_EQ(click(), "PanelX=1");
    const float width = text->GetTextSize().x;
    const std::string written = "[url=evil]here we are[/url]";
    text->SetText(written);
    EXPECT_EQ(click(), "");
    // The marks now stand there as letters, so the line is clearly wider than the words alone.
    EXPECT_GT(text->GetTextSize().x, width + 50);
    // The marks of the format count, those inside the argument don't: the colour is applied and
    // the written brackets are still shown.
    text->SetText(ui::RichText::Format("[color=#ff0000]{0}[/color]", {written}));
    EXPECT_EQ(click(), "");
    EXPECT_GT(text->GetTextSize().x, width + 50);
}

TEST_F(ToolkitTest, AMarkWithoutAValueIsText)
{
    const auto text = Show(R"(<panel><richtext name="text"/></panel>)")->GetChild<ui::RichText>("text");
    // Sets the text as marked, so that a mark is shown only when it was not understood.
    const auto width = [&](const char* marked) {
        text->SetText(ui::Marked{marked});
        return text->GetTextSize().x;
    };
    // The width of the word under a mark that is understood. A refused mark adds its own letters,
    // which the margin of 20 below stands for.
    const float plain = width("[b]gold[/b]");
    for (const char* marked :
         {"[size=]gold", "[size=huge]gold", "[size=401]gold", "[color=#12]gold", "[img=a]gold[/img]"})
        EXPECT_GT(width(marked), plain + 20) << marked;
}

TEST_F(ToolkitTest, AnInputTellsWhatThePlayerTypes)
{
    const auto input =
        Show(R"(<panel><input name="input" max="6" at="top"/></panel>)")->GetChild<ui::TextInput>("input");
    std::string told;
    // Each telling adds the whole text and a bar, so the string shows how often the input told and
    // what it held each time.
    input->onChange.Add(this, [&](Event&) { told += input->GetText() + "|"; });
    // A text set by the program is not told; onChange is for what the player does.
    input->SetText("ab");
    EXPECT_EQ(told, "");

    const auto type = [](std::string text) {
        ui::Stage::Take({.kind = engine::InputEvent::Kind::Text, .text = std::move(text)});
    };
    const auto press = [](engine::Key key, bool shift = false) {
        ui::Stage::Take({.kind = engine::InputEvent::Kind::KeyDown, .key = key, .shift = shift});
    };
    // No input has the focus yet, so these letters go nowhere.
    type("nobody listens");
    Tap(input);
    press(engine::Key::End);
    // The rare character counts as two of the six.
    type("é😀xyz");
    // The caret goes before the x, and Backspace takes the whole picture character at once. Home
    // and then End with Shift select everything, so "new" replaces it in a single change. Moving
    // the caret tells nothing, hence three entries.
    press(engine::Key::Left);
    press(engine::Key::Backspace);
    press(engine::Key::Home);
    press(engine::Key::End, true);
    type("new");
    // "ab" is 2, é is 1, the picture is 2 and x is 1, which makes six: y and z are dropped.
    EXPECT_EQ(told, "abé😀x|abéx|new|");
    // An input that is hidden gives up the focus, or keys would go on to something nobody sees.
    input->SetVisible(false);
    EXPECT_FALSE(ui::Stage::GetFocus());
}

TEST_F(ToolkitTest, KeysGoByInputsAndByLines)
{
    const auto panel = Show(R"(
        <panel><column>
            <input name="to" size="400 88"/>
            <input name="hidden" visible="false"/>
            <input name="letter" manylines="true" size="400 300"/>
        </column></panel>)");
    const auto to = panel->GetChild<ui::TextInput>("to"), letter = panel->GetChild<ui::TextInput>("letter");
    const auto press = [](engine::Key key, bool shift = false) {
        ui::Stage::Take({.kind = engine::InputEvent::Kind::KeyDown, .key = key, .shift = shift});
    };
    Tap(to);
    // Tab passes over the hidden input and lands on the letter.
    press(engine::Key::Tab);
    EXPECT_TRUE(letter->IsFocused());
    // Tab at the last input and Shift with Tab after it lead back to the same input.
    press(engine::Key::Tab);
    press(engine::Key::Tab, true);
    EXPECT_TRUE(letter->IsFocused());

    letter->SetText("one\ntwo\nthree");
    using enum engine::Key;
    // The cases hang together: each starts where the caret of the one before was left, the first
    // at the end of the text. Up in the first line goes to the start of the text and Down in the
    // last line to its end, as the third and fifth cases show. Changing their order changes what
    // they expect.
    for (const auto& [keys, text] : std::vector<std::pair<std::vector<engine::Key>, const char*>>{
             {{Home}, "one\ntwo\n|three"},
             {{Up, End}, "one\ntwo|\nthree"},
             {{Up, Up}, "|one\ntwo\nthree"},
             {{End, Down}, "one\ntwo|\nthree"},
             {{Down, Down}, "one\ntwo\nthree|"},
         }) {
        for (const engine::Key key : keys)
            press(key);
        // The bar makes the caret visible in the text; Backspace then removes it and leaves the
        // caret where it was.
        letter->Type("|");
        EXPECT_EQ(letter->GetText(), text);
        press(Backspace);
    }
    // An input of one line turns a line break into a space, \r\n into a single one, and drops the
    // break at the end.
    to->Type("at 12\r\n30 tanks\n");
    EXPECT_EQ(to->GetText(), "at 12 30 tanks") << "pasted, all in one line";
}

TEST_F(ToolkitTest, WhatIsTypedTakesThePlaceOfAProposal)
{
    const auto input = Show(R"(<panel><input name="input" kind="number" size="400 88" at="top"/></panel>)")
                           ->GetChild<ui::TextInput>("input");
    input->SetText("1");
    // The first tap makes the number that stands there a proposal, which the first typed character
    // replaces.
    Tap(input);
    input->Type("4");
    EXPECT_EQ(input->GetText(), "4");
    input->Press(engine::Key::SelectAll, false);
    // The 4 replaces the selected 4, so the text looks unchanged, yet the selection must be gone:
    // the 0 is added behind it.
    for (const char* digit : {"4", "0"})
        input->Type(digit);
    EXPECT_EQ(input->GetText(), "40") << "also when it begins like the proposal";
    input->Press(engine::Key::SelectAll, false);
    input->Type("-4");
    EXPECT_EQ(input->GetText(), "-4");
    input->SetText("4");
    // The input still has the focus, so this tap sets the caret and proposes nothing.
    Tap(input);
    input->Type("0");
    EXPECT_EQ(input->GetText(), "40") << "from the second tap on it is the player's own";
}

TEST_F(ToolkitTest, TheOnlyInputOfAWindowTakesWhatIsTypedWithoutATap)
{
    const auto two = Show(R"(<panel><column><input name="a"/><input name="b"/></column></panel>)");
    // With two inputs there is no telling which one is meant, so none gets the focus until one of
    // them has had it.
    ui::Stage::OfferInput(*two);
    EXPECT_FALSE(ui::Stage::GetFocus());
    Tap(two->GetChild("b"));
    ui::Stage::SetFocus({});
    ui::Stage::OfferInput(*two);
    EXPECT_EQ(ui::Stage::GetFocus(), two->GetChild("b")) << "he writes on where he was";

    const auto window = Show(R"(<panel><input name="input" kind="number" size="400 88" at="top"/></panel>)");
    const auto input = window->GetChild<ui::TextInput>("input");
    const auto type = [](const char* text) { ui::Stage::Take({.kind = engine::InputEvent::Kind::Text, .text = text}); };
    input->SetText("12");
    ui::Stage::OfferInput(*window);
    // The focus was only offered, so this still counts as the first tap and 12 remains a proposal.
    Tap(input);
    type("5");
    EXPECT_EQ(input->GetText(), "5") << "also for whoever taps it first";
    ui::Stage::SetFocus({});
    ui::Stage::OfferInput(*window);
    // Replaces the 5. After that the tap must not turn 40 into a proposal again, so the 0 is
    // added.
    type("40");
    Tap(input);
    type("0");
    EXPECT_EQ(input->GetText(), "400") << "what he has typed is his own";
    ui::Stage::SetFocus({});
    ui::Stage::OfferInput(*window);
    // Take returns whether the stage used the key. With a focus that was merely offered it
    // doesn't, and the key is left to the caller; after a tap it ends the typing first.
    const engine::InputEvent back{.kind = engine::InputEvent::Kind::KeyDown, .key = engine::Key::Back};
    EXPECT_FALSE(ui::Stage::Take(back)) << "it closes the window";
    ui::Stage::SetFocus({});
    Tap(input);
    EXPECT_TRUE(ui::Stage::Take(back)) << "it ends the typing";
}

// Within its frame, from the first letter of a line to the last.
TEST_F(ToolkitTest, AnInputOfManyLinesBreaksThemBeforeItsEdge)
{
    const auto input = Show(R"(<panel><input name="input" manylines="true" size="400 300" at="top"/></panel>)")
                           ->GetChild<ui::TextInput>("input");
    // Narrow letters with spaces between them offer many places to break, so a line can come close
    // to the edge before it does.
    input->SetText("i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i i");
    // The frame keeps 24 free on each side, which leaves 352 for a line.
    EXPECT_LE(input->GetTextSize().x, 400 - 2 * 24);
}

// The caret goes by what is seen; the text keeps its characters.
TEST_F(ToolkitTest, AnInputShowsPicturesForCharacters)
{
    const auto input =
        Show(R"(<panel><input name="input" size="400 88" at="top"/></panel>)")->GetChild<ui::TextInput>("input");
    input->SetText("ab");
    const float width = input->GetTextSize().x;
    // Shows the character 0x1F600 as a picture of 40 by 40, so two of them add 80 to the width of
    // "ab".
    input->SetGlyphs(std::make_shared<const ui::RichText::Glyphs>(ui::RichText::Glyphs{{0x1F600, {"star", {40, 40}}}}));
    input->SetText("a😀😀b");
    EXPECT_NEAR(input->GetTextSize().x, width + 80, 1);

    Tap(input); // behind the end
    input->Press(engine::Key::Left, false);
    input->Type("x");
    EXPECT_EQ(input->GetText(), "a😀😀xb");
    // Between the two pictures.
    const Vector2 between = input->ToStage({24 + width / 2 + 42, 44});
    Touch(engine::InputEvent::Kind::TouchBegin, between);
    Touch(engine::InputEvent::Kind::TouchEnd, between);
    // Removes the first picture as one character, and the y typed next shows that the caret stayed
    // in its place.
    input->Press(engine::Key::Backspace, false);
    EXPECT_EQ(input->GetText(), "a😀xb");
    input->Type("y");
    EXPECT_EQ(input->GetText(), "ay😀xb");
}

}
