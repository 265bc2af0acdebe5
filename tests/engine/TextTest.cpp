/*
 * Checks how text is broken into lines, ordered, measured and hit by the pointer, for many scripts
 * and for broken input. Each test builds a layout and asks it for lines, glyphs, carets or boxes,
 * so no engine needs to run. Offsets count bytes of UTF-8, not characters. The culture is shared
 * by all layouts, so a test that changes it has to set it back.
 */
#include "engine/text/Borders.h"
#include "engine/text/Culture.h"
#include "engine/text/Isolate.h"
#include "engine/text/TextLayout.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

using namespace engine;
using testing::ElementsAre;

namespace {

const TextStyle Style{.size = 20};

std::vector<std::string> LinesOf(const std::string& text, const TextFormat& format)
{
    std::vector<std::string> lines;
    const TextLayout layout(text, Style, format);
    // A line is the range of bytes from begin up to but without end, so trailing spaces and line
    // feeds show up in the results.
    for (const TextLayout::Line& line : layout.GetLines())
        lines.push_back(text.substr(line.begin, line.end - line.begin));
    return lines;
}

}

// A missing script shows as empty boxes.
TEST(Text, HasGlyphsForEveryLanguage)
{
    for (const char* text : {"Zażółć gęślą jaźń", "Größe, Übung", "¿Qué? ¡Sí!", "İstanbul ığüşöç", "Tiếng Việt",
                             "Съешь ещё", "指挥官，欢迎！", "繁體中文國際", "日本語カタカナ", "한국어 텍스트",
                             "ภาษาไทย", "مرحبا بك، كيف حالك؟", "“…” – € №"}) {
        const TextLayout layout(text, Style);
        ASSERT_FALSE(layout.GetGlyphs().empty());
        // Glyph 0 is what a font gives for a character it doesn't have.
        for (const TextLayout::Glyph& glyph : layout.GetGlyphs())
            EXPECT_NE(glyph.index, 0u) << text;
    }
}

TEST(Text, BreaksLinesWhereTheLanguageDoes)
{
    // The space at a break stays at the end of the upper line, so the next one begins with a word.
    EXPECT_THAT(LinesOf("to the north gate", {.width = 80}), ElementsAre("to the ", "north ", "gate"));
    // Three characters of size 20 fit into 61. The second line would take three as well, but then
    // the full stop would begin the third, so the character before it moves down too.
    EXPECT_THAT(LinesOf("坦克部队集结。", {.width = 61}), ElementsAre("坦克部", "队集", "结。"))
        << "no line begins with a full stop";
    // A line feed at the end opens one more line, which is empty. A caret needs it to stand there.
    EXPECT_THAT(LinesOf("a\n\nb\n", {}), ElementsAre("a\n", "\n", "b\n", ""));
    EXPECT_THAT(LinesOf("a\nb", {.singleLine = true}), ElementsAre("a\nb"));
    // U+00AD marks a place where a word may be parted. It shows as a hyphen only if the line does
    // break there; otherwise it takes no width, as the comparison of sizes below checks.
    EXPECT_THAT(LinesOf("Kriegs\u00ADschiff", {.width = 80}), ElementsAre("Kriegs\u00AD", "schiff"));
    EXPECT_GT(TextLayout("Kriegs\u00ADschiff", Style, {.width = 80}).GetLines()[0].width,
              TextLayout("Kriegs", Style).GetSize().x)
        << "a parted word has its hyphen";
    EXPECT_EQ(TextLayout("Kriegs\u00ADschiff", Style).GetSize(), TextLayout("Kriegsschiff", Style).GetSize());
    // This word has no place to break and is wider than the line, so it has to be parted anywhere
    // rather than run over the edge.
    for (const std::string& line : LinesOf("Donaudampfschifffahrt", {.width = 60}))
        EXPECT_LE(TextLayout(line, Style).GetSize().x, 60);
}

TEST(Text, CutsWithAnEllipsisThatFits)
{
    const TextFormat format{.width = 100, .ellipsis = true, .maxLines = 2};
    const TextLayout layout("a text that is much too long for two lines", Style, format);
    EXPECT_TRUE(layout.WasCut());
    EXPECT_EQ(layout.GetLines().size(), 2u);
    EXPECT_LE(layout.GetSize().x, 100);
    // In text that runs from left to right, the last glyph is the ellipsis itself, so nothing may
    // follow it.
    EXPECT_EQ(layout.GetGlyphs().back().index, TextLayout("…", Style).GetGlyphs()[0].index);
    EXPECT_FALSE(TextLayout("short", Style, format).WasCut());
}

TEST(Text, RunsFromRightToLeft)
{
    const std::string text = "عدد 25 دبابة";
    const TextLayout layout(text, Style);
    // The text begins at the right, so the caret before its first byte stands further right than
    // the one after its last.
    EXPECT_GT(layout.CaretAt(0).x, layout.CaretAt(static_cast<uint32_t>(text.size())).x);
    const auto digits = static_cast<uint32_t>(text.find("25"));
    EXPECT_LT(layout.BoxesOf(digits, digits + 1)[0].x, layout.BoxesOf(digits + 1, digits + 2)[0].x)
        << "but numbers don't";

    for (const std::string number : {"+25", "80%"}) {
        const std::string line = "أول مرة " + number;
        const auto begin = static_cast<uint32_t>(line.size() - number.size());
        const TextLayout signedNumber(line, Style);
        // Both samples are three bytes long, so these are the first and the last character: the
        // plus stays left of the 5, the percent sign right of the 8.
        EXPECT_LT(signedNumber.BoxesOf(begin, begin + 1)[0].x, signedNumber.BoxesOf(begin + 2, begin + 3)[0].x)
            << number << " keeps its sign on its side";
    }
}

// A name that is written from right to left, or holds marks that turn the line, changes nothing around it.
TEST(Text, NamesTurnNoSentence)
{
    const std::string before = " has given 500 gold to ";
    // After the plain name come one with a right-to-left override, one that closes an isolate it
    // never opened, and one that opens an isolate and leaves it open.
    for (const std::string name : {"أحمد", "\u202E evil", "أ\u2069ب", "\u2067أ"}) {
        const std::string from = Isolate(name), sentence = from + before + Isolate("عمر") + " today";
        const TextLayout layout(sentence, Style);
        // Skips the name with whatever marks Isolate put around it, and the space, to reach the h
        // of \"has\".
        const auto words = static_cast<uint32_t>(from.size() + 1);
        const auto end = static_cast<uint32_t>(sentence.size());
        EXPECT_LT(layout.BoxesOf(words, words + 1)[0].x, layout.BoxesOf(words + 5, words + 6)[0].x) << name;
        EXPECT_LT(layout.BoxesOf(words + 5, words + 6)[0].x, layout.BoxesOf(end - 1, end)[0].x) << name;
        EXPECT_GT(layout.BoxesOf(words, words + 1)[0].x, 5) << "the name stands first";
    }
    // Text without right-to-left letters or turning marks comes back as it was, so ordinary names
    // gain no hidden bytes.
    EXPECT_EQ(Isolate("Ann 指挥官 é"), "Ann 指挥官 é");
    EXPECT_EQ(Isolate("\u2068أحمد\u2069!"), "\u2068\u2068أحمد\u2069!\u2069") << "a name in a name";
}

TEST(Text, AccentsStayInTheirLine)
{
    std::string many = "e";
    for (int i = 0; i < 60; i++)
        many += "\u0301";
    // An accent takes two bytes, so the first 11 bytes hold the e and five accents. The 55 others
    // must add no glyph.
    EXPECT_EQ(TextLayout(many, Style).GetGlyphs().size(), TextLayout(many.substr(0, 11), Style).GetGlyphs().size());
}

TEST(Text, BeginsOnTheSideOfTheClientsLanguage)
{
    const std::string text = "Ann يهاجم";
    for (const bool rightToLeft : {false, true}) {
        SetCulture(rightToLeft ? "ar" : "en");
        const TextLayout layout(text, Style);
        EXPECT_EQ(layout.BoxesOf(0, 3)[0].x > layout.BoxesOf(4, 6)[0].x, rightToLeft);
    }
    // The loop ended with \"ar\", so this layout still begins at the right. Its lines differ in
    // width, and their right edges have to agree.
    const TextLayout layout("اضغط على دبابة ثم على عدو", Style, {.width = 150});
    const auto& lines = layout.GetLines();
    ASSERT_GT(lines.size(), 1u);
    EXPECT_FLOAT_EQ(lines[0].left + lines[0].width, lines[1].left + lines[1].width) << "lines begin below each other";
    // The culture outlasts the test, and the others expect text to begin at the left.
    SetCulture("en");
}

TEST(Text, CaretsStandWhereTheyWereSet)
{
    for (const std::string text : {"plain text", "指挥官 ok", "مرحبا بك", "a\nlonger\n"}) {
        const TextLayout layout(text, Style);
        // Going by characters keeps the offset from landing inside the bytes of one letter.
        for (uint32_t at = 0; at < text.size(); at = NextBorder(text, at, Border::Character)) {
            const Rect caret = layout.CaretAt(at);
            EXPECT_EQ(layout.OffsetAt(caret.Centre()), at) << text;
        }
    }
}

TEST(Text, LinksCanBeHitOnEveryLine)
{
    // The 7 is the number that LinkAt gives back, and -1 stands for no link. The last span has no
    // text and brings a picture instead.
    const std::vector<TextSpan> spans{{"go to ", Style}, {"the north gate", Style, 7}, {"", Style, -1, 3, {30, 60}}};
    const TextLayout layout(spans, {.width = 100});
    ASSERT_GE(layout.GetLinks().size(), 2u);
    // A link that runs over a line break has a box for each part, and all of them have to lead to
    // the same number.
    for (const TextLayout::Box& link : layout.GetLinks())
        EXPECT_EQ(layout.LinkAt(link.rect.Centre()), 7);
    EXPECT_EQ(layout.LinkAt({1, 1}), -1);
    ASSERT_EQ(layout.GetPictures().size(), 1u);
    const Rect picture = layout.GetPictures()[0].rect;
    EXPECT_GE(picture.y, layout.GetLines().back().top) << "a line is as high as its pictures";
    EXPECT_LE(picture.Bottom(), layout.GetSize().y);
}

TEST(Text, TakesAnyBytes)
{
    // Holds stray and cut-off UTF-8, an encoded surrogate and a lone override mark. The last
    // literal is in two pieces because the hex escape would otherwise swallow \"abc\" as further
    // digits. Even empty text has the height of a line.
    for (const char* text : {"", "\xFF\xC3", "\xED\xA0\x80", "a\xCC", "\r\n\r",
                             "\xE2\x80\xAE"
                             "abc"})
        EXPECT_GT(TextLayout(text, Style).GetSize().y, 0);
}
