/*
 * Finds the next or previous place for a caret with ICU's break iterators. Both directions share
 * Search and differ in the ICU function they pass and in the offset returned when there is no
 * border or ICU fails.
 */
#include "engine/text/Borders.h"

#include <unicode/ubrk.h>
#include <unicode/utext.h>

namespace engine {

namespace {

uint32_t Search(std::string_view text, uint32_t offset, Border kind, int32_t (*search)(UBreakIterator*, int32_t),
                uint32_t end)
{
    // One iterator for each kind, opened at first use and then given each new text. As they are
    // shared, calls from several threads must not overlap.
    static icu::LocalUBreakIteratorPointer kinds[2];
    UErrorCode error = U_ZERO_ERROR;
    auto& borders = kinds[static_cast<int>(kind)];
    if (borders.isNull())
        borders.adoptInstead(ubrk_open(kind == Border::Word ? UBRK_WORD : UBRK_CHARACTER, "", nullptr, 0, &error));
    // Reads the UTF-8 in place, so ICU's offsets are byte offsets.
    const icu::LocalUTextPointer source(
        utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &error));
    ubrk_setUText(borders.getAlias(), source.getAlias(), &error);
    if (U_FAILURE(error)) return end;
    const int32_t found = search(borders.getAlias(), static_cast<int32_t>(offset));
    return found == UBRK_DONE ? end : static_cast<uint32_t>(found);
}

}

uint32_t NextBorder(std::string_view text, uint32_t offset, Border kind)
{
    return Search(text, offset, kind, ubrk_following, static_cast<uint32_t>(text.size()));
}

uint32_t PreviousBorder(std::string_view text, uint32_t offset, Border kind)
{
    return Search(text, offset, kind, ubrk_preceding, 0);
}

}
