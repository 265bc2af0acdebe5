/*
 * Holds written examples against the codec. A line of an example file names a type, the fields to
 * set and the bytes, hash and text that must come of them; Check builds the object and compares.
 * What a line leaves empty isn't compared.
 */
#include "tests/protocol/Objects.h"
#include "tools/folders/Folders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

// examples/*.txt: TYPE | fields that are not at their default | bytes, the check field 0 | hash and text form

using namespace qvio;

namespace {

std::string Trimmed(std::string_view text)
{
    const size_t first = text.find_first_not_of(' ');
    // Text of nothing but spaces becomes empty. Tabs stay, as only the space character is trimmed.
    return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(' ') - first + 1));
}

std::vector<std::string> Split(const std::string& text, char separator)
{
    std::vector<std::string> parts;
    std::istringstream in(text);
    for (std::string part; std::getline(in, part, separator);)
        parts.push_back(Trimmed(part));
    // Empty text gives no part at all, so an example without fields sets none and keeps the
    // defaults.
    return parts;
}

std::string Hex(ByteView bytes)
{
    std::string text;
    char digits[3];
    for (const uint8_t byte : bytes) {
        std::snprintf(digits, sizeof digits, "%02X", byte);
        text += digits;
    }
    return text;
}

void Check(const std::string& line)
{
    auto columns = Split(line, '|');
    // A line may stop early: missing columns become empty and are skipped below.
    columns.resize(4);
    const Type* type = FindType(columns[0]);
    ASSERT_TRUE(type) << "no message holds " << columns[0];
    const Body object = New(*type);
    for (const std::string& field : Split(columns[1], ',')) {
        const size_t equals = field.find('=');
        // Only the first equals sign separates: "curpos.x=5" sets the path "curpos.x" to "5", and
        // a value may hold further signs.
        SetField(*type, object.Get(), field.substr(0, equals), field.substr(equals + 1));
    }
    std::string expected = columns[2];
    std::erase(expected, ' ');
    if (!expected.empty()) {
        EXPECT_EQ(Hex(Encoded(*type, object.Get()).View()), expected);
    }

    const std::string& known = columns[3];
    if (const size_t at = known.find("hash "); at != known.npos) {
        // The number ends at the first character that is no digit, so "hash 12 text ab" gives 12.
        EXPECT_EQ(GetHashCode(*type, object.Get()), std::stoi(known.substr(at + 5)));
    }
    if (const size_t at = known.find("text "); at != known.npos) {
        // The text runs to the end of the column, so the hash has to stand before it.
        EXPECT_EQ(ToString(*type, object.Get()), known.substr(at + 5));
    }
}

}

TEST(Examples, HoldToTheByte)
{
    int checked = 0;
    for (const auto& entry : std::filesystem::directory_iterator(InSource("tests/protocol/examples"))) {
        std::ifstream file(entry.path());
        int number = 0;
        for (std::string line; std::getline(file, line);) {
            ++number;
            if (line.empty() || line[0] == '#') continue;
            SCOPED_TRACE(entry.path().filename().string() + ":" + std::to_string(number));
            Check(line);
            checked++;
        }
    }
    EXPECT_GT(checked, 0);
}
