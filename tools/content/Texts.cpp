/*
 * Cuts the lines of a text file into key and text with their line numbers, without copying the
 * file itself.
 */
#include "tools/content/Texts.h"

#include <algorithm>

namespace content {

std::vector<Text> TextsIn(std::string_view file)
{
    std::vector<Text> texts;
    for (int number = 1; !file.empty(); number++) {
        std::string_view line = file.substr(0, file.find('\n'));
        // The last line may have no break behind it.
        file.remove_prefix(std::min(line.size() + 1, file.size()));
        if (line.ends_with('\r')) line.remove_suffix(1);
        const size_t comma = line.find(',');
        // Skipped lines still count in `number`. Only the first comma divides: "A,b,c" is key "A"
        // with text "b,c".
        if (comma == line.npos || comma == 0) continue;
        std::string_view shown = line.substr(comma + 1);
        if (shown.size() > 1 && shown.front() == '"' && shown.back() == '"') shown = shown.substr(1, shown.size() - 2);
        texts.push_back({number, std::string(line.substr(0, comma)), std::string(shown)});
    }
    return texts;
}

}
