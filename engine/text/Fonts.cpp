/*
 * Finds a face for a character among the Noto fonts on the device, turns stretches of text into
 * glyphs with HarfBuzz, and draws glyphs or icon paths into coverage masks with FreeType. Fonts
 * are looked up by file name: the folder is walked once, then a file is opened when a character
 * first needs it, and its place in a list becomes the face number that callers pass back. Which
 * face a character got is remembered until the language changes. Everything shares one Library
 * without a lock, so calls from several threads must not overlap.
 */
#include "engine/text/Fonts.h"

#include "engine/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_GLYPH_H
#include <fmt/format.h>
#include <hb-ot.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <map>
#include <unordered_map>

namespace engine {

namespace {

// One font file opened twice over the same memory: HarfBuzz measures and chooses glyphs, FreeType
// draws them. Glyph indices from the one are valid in the other.
struct Face {
    hb_font_t* shaper = nullptr;
    FT_Face drawer = nullptr;
    float unit = 1; // of an em
};

// At any depth.
constexpr const char* Folder = "/usr/share/fonts";

// Opened once and kept: faces are known by their number.
struct Library {
    FT_Library drawing = nullptr;
    // From the bare file name to the full path. Where two folders hold the same name, the first
    // one found stays.
    std::map<std::string, std::string> files;
    // By file name and index within the file. Names that could not be opened stay here as NoFace,
    // so they are not tried again.
    std::map<std::pair<std::string, int>, uint32_t> numbers;
    // A face number is an index into this list, so entries must not be removed or change places.
    std::vector<Face> faces;
    // Of the characters that were asked for so far; plain and bold.
    std::unordered_map<char32_t, uint32_t> known[2];
    bool searched = false;
    // Index of the face within the CJK collection file; SetLanguage changes it.
    int eastAsian = 2;

    Library() { FT_Init_FreeType(&drawing); }
};

Library& Get()
{
    // It is never destroyed, so faces stay usable even while other static objects go at the end of
    // the program.
    static Library& library = *new Library;
    return library;
}

void FindFiles(Library& library)
{
    // Set before the walk, so a missing or empty folder is not walked again at each lookup.
    library.searched = true;
    std::error_code error;
    std::filesystem::recursive_directory_iterator entry(Folder, error), end;
    // A failure to go on ends the walk without an exception, and what was found until then stays
    // usable.
    for (; !error && entry != end; entry.increment(error))
        if (entry->is_regular_file(error))
            library.files.emplace(entry->path().filename().string(), entry->path().string());
    if (library.files.empty()) Log::Once(LogLevel::Error, fmt::format("there are no fonts in {}", Folder));
}

// Gives a face without a drawer if the file can't be opened as a font; OpenNamed checks for that.
Face OpenFace(Library& library, const std::string& path, int index)
{
    Face face;
    hb_blob_t* file = hb_blob_create_from_file(path.c_str());
    unsigned size = 0;
    const char* data = hb_blob_get_data(file, &size);
    if (FT_New_Memory_Face(library.drawing, reinterpret_cast<const FT_Byte*>(data), size, index, &face.drawer) == 0) {
        hb_face_t* tables = hb_face_create(file, index);
        face.shaper = hb_font_create(tables);
        // Turns font units into ems: with 1000 units to the em, an advance of 600 becomes 0.6.
        face.unit = 1.f / static_cast<float>(hb_face_get_upem(tables));
        // The shaper holds a reference of its own, so this one can go.
        hb_face_destroy(tables);
    }
    // The face goes on using the file's memory.
    return face;
}

uint32_t OpenNamed(const std::string& name, int index)
{
    Library& library = Get();
    if (!library.searched) FindFiles(library);
    // The entry goes in as NoFace first. Each early return below thus leaves a remembered failure,
    // and success overwrites it in the last line.
    auto [entry, isNew] = library.numbers.try_emplace({name, index}, Fonts::NoFace);
    if (!isNew) return entry->second;
    const auto file = library.files.find(name);
    if (file == library.files.end()) return Fonts::NoFace;
    const Face face = OpenFace(library, file->second, index);
    if (!face.drawer) return Fonts::NoFace;
    library.faces.push_back(face);
    return entry->second = static_cast<uint32_t>(library.faces.size() - 1);
}

// The file is named after the script, as Unicode calls it.
uint32_t OpenScript(const std::string& script, bool bold)
{
    // A script without a bold file falls back to its regular one. For "Arabic" the names are
    // NotoSansArabic-Bold.ttf, then NotoSansArabic-Regular.ttf.
    if (bold)
        if (const uint32_t face = OpenNamed("NotoSans" + script + "-Bold.ttf", 0); face != Fonts::NoFace) return face;
    return OpenNamed("NotoSans" + script + "-Regular.ttf", 0);
}

uint32_t OpenEastAsian(bool bold)
{
    // The index is part of the key in OpenNamed, so another language opens another face of the
    // same file while the earlier one keeps its number.
    return OpenNamed(bold ? "NotoSansCJK-Bold.ttc" : "NotoSansCJK-Regular.ttc", Get().eastAsian);
}

// Some marks belong to several scripts, as the Arabic comma does.
std::vector<std::string> NamesOfScripts(char32_t character)
{
    constexpr int Most = 32;
    UScriptCode scripts[Most];
    UErrorCode error = U_ZERO_ERROR;
    // With more scripts than fit, ICU reports an error and the list stays empty.
    const int count = uscript_getScriptExtensions(static_cast<UChar32>(character), scripts, Most, &error);
    std::vector<std::string> names;
    for (int i = 0; i < count && U_SUCCESS(error); i++) {
        names.emplace_back(uscript_getName(scripts[i]));
        // Unicode's names have underscores where the file names have none: "Old_Italic" becomes
        // "OldItalic".
        std::erase(names.back(), '_');
    }
    return names;
}

bool Has(uint32_t face, char32_t character)
{
    // FreeType gives index 0 for a character that the font lacks.
    return face != Fonts::NoFace && FT_Get_Char_Index(Get().faces[face].drawer, character) != 0;
}

// Goes from the likeliest face to the rarest: the usual one, those of the character's scripts, the
// East Asian one, then symbols. Each step may open a file, which is why FindFace keeps the result.
uint32_t SearchFace(char32_t character, bool bold)
{
    const uint32_t usual = OpenScript("", bold);
    if (Has(usual, character)) return usual;
    for (const std::string& script : NamesOfScripts(character))
        if (const uint32_t face = OpenScript(script, bold); Has(face, character)) return face;
    if (const uint32_t face = OpenEastAsian(bold); Has(face, character)) return face;
    for (const char* symbols : {"Symbols", "Symbols2", "Math"})
        if (const uint32_t face = OpenScript(symbols, bold); Has(face, character)) return face;
    // It shows the box of the missing character.
    return usual;
}

void Forget()
{
    // Only the choice of faces is dropped. The faces stay open, so numbers in layouts made earlier
    // can still be drawn.
    for (auto& faces : Get().known)
        faces.clear();
}

Fonts::Mask DrawOutline(FT_Outline& outline)
{
    FT_BBox box;
    FT_Outline_Get_CBox(&outline, &box);
    // FreeType counts in 64ths of a pixel. The box is rounded outwards to whole pixels: from -10
    // to 650 it begins at -1 and ends at 11, which makes 12 pixels.
    const int left = static_cast<int>(box.xMin >> 6), bottom = static_cast<int>(box.yMin >> 6);
    Fonts::Mask mask;
    mask.width = static_cast<int>((box.xMax + 63) >> 6) - left;
    mask.height = static_cast<int>((box.yMax + 63) >> 6) - bottom;
    mask.left = left;
    mask.top = bottom + mask.height;
    // A space has no points and gives an empty mask.
    if (outline.n_points == 0 || mask.width <= 0 || mask.height <= 0) return {};
    mask.bytes.resize(size_t{1} * mask.width * mask.height);
    // The bitmap begins at 0, so the outline is moved until the lower left corner of its box lies
    // there. Left and top keep the way back.
    FT_Outline_Translate(&outline, -left * 64, -bottom * 64);
    FT_Bitmap bitmap{};
    bitmap.width = mask.width;
    bitmap.rows = mask.height;
    // A positive pitch puts the topmost row first in the bytes.
    bitmap.pitch = mask.width;
    bitmap.buffer = mask.bytes.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    FT_Outline_Get_Bitmap(Get().drawing, &outline, &bitmap);
    return mask;
}

// Reads "M4 12L20 4V20Z" into an outline of the drawing library.
class PathReader {
public:
    PathReader(std::string_view path, float scale) : rest(path), scale(scale) {}

    Fonts::Mask Draw()
    {
        // A command goes on as long as numbers follow it, so "L1 2 3 4" draws two lines. Reading
        // ends at the first thing that is no command, and what came before is still drawn.
        while (ReadCommand())
            while (Step()) {
            }
        // Ends the last contour of a path that has no Z behind it.
        Close();
        FT_Outline outline{};
        outline.n_points = static_cast<short>(points.size());
        outline.n_contours = static_cast<short>(ends.size());
        outline.points = points.data();
        outline.tags = tags.data();
        outline.contours = ends.data();
        outline.flags = FT_OUTLINE_HIGH_PRECISION;
        // Longer ones can't be counted by the library.
        return points.size() < 30000 ? DrawOutline(outline) : Fonts::Mask();
    }

private:
    void SkipGaps() { rest.remove_prefix(std::min(rest.find_first_not_of(" ,\n\t"), rest.size())); }
    bool ReadCommand()
    {
        SkipGaps();
        if (rest.empty() || !std::isalpha(static_cast<unsigned char>(rest[0]))) return false;
        command = static_cast<char>(std::toupper(rest[0]));
        // A small letter means that its numbers count from the last point.
        fromLast = std::islower(rest[0]);
        rest.remove_prefix(1);
        if (command == 'Z') Close();
        return true;
    }
    bool Number(float& value)
    {
        SkipGaps();
        const auto read = std::from_chars(rest.data(), rest.data() + rest.size(), value);
        // Written this way round, the comparison refuses NaN too. No gap is needed between numbers
        // where a sign parts them: "4-5" reads as 4 and -5.
        if (read.ec != std::errc() || !(std::abs(value) < 1000)) return false;
        rest.remove_prefix(read.ptr - rest.data());
        return true;
    }
    bool Point(Vector2& point)
    {
        if (!Number(point.x) || !Number(point.y)) return false;
        // The last point stays the same until the step is over, so all points of a relative curve
        // count from where the curve begins.
        if (fromLast) point += last;
        return true;
    }
    bool Step()
    {
        // Beginning at the last point lets H and V change one axis and keep the other.
        Vector2 a, b, c = last;
        switch (command) {
        case 'M':
            if (!Point(c)) return false;
            Close();
            // Further pairs behind a move are lines: "M4 12 20 4" is the same as "M4 12L20 4".
            command = 'L';
            break;
        case 'L':
            if (!Point(c)) return false;
            break;
        case 'H':
            if (!Number(c.x)) return false;
            if (fromLast) c.x += last.x;
            break;
        case 'V':
            if (!Number(c.y)) return false;
            if (fromLast) c.y += last.y;
            break;
        case 'Q':
            // All points are read before the first is added, so a curve that breaks off leaves no
            // stray control point.
            if (!Point(a) || !Point(c)) return false;
            Add(a, FT_CURVE_TAG_CONIC);
            break;
        case 'C':
            if (!Point(a) || !Point(b) || !Point(c)) return false;
            Add(a, FT_CURVE_TAG_CUBIC);
            Add(b, FT_CURVE_TAG_CUBIC);
            break;
        default:
            return false;
        }
        Add(c, FT_CURVE_TAG_ON);
        last = c;
        return true;
    }
    void Add(Vector2 point, int tag)
    {
        // Paths count downwards from the top, FreeType upwards. At a scale of 2, a y of 4 becomes
        // 20 * 2 * 64 = 2560, which is 40 pixels above the lower edge.
        points.push_back({std::lround(point.x * scale * 64), std::lround((24 - point.y) * scale * 64)});
        tags.push_back(static_cast<char>(tag));
    }
    void Close()
    {
        // Does nothing unless points were added since the last end. A Z at the end of the path
        // followed by the closing in Draw therefore makes no empty contour.
        if (!points.empty() && (ends.empty() || ends.back() + 1 < static_cast<int>(points.size())))
            ends.push_back(static_cast<short>(points.size() - 1));
    }

    std::string_view rest;
    float scale;
    char command = 0;
    bool fromLast = false;
    Vector2 last{};
    std::vector<FT_Vector> points;
    std::vector<char> tags;
    // The index of the last point of each contour, as FreeType wants it.
    std::vector<short> ends;
};

}

void Fonts::SetLanguage(std::string_view language)
{
    // The faces' order within their file.
    Get().eastAsian = language == "ja" ? 0 : language == "ko" ? 1 : language == "zh-Hant" ? 3 : 2;
    // Characters found so far may point to the shapes of the former language.
    Forget();
}

uint32_t Fonts::FindFace(char32_t character, bool bold, uint32_t previous)
{
    // Accents and joiners belong to the letter before.
    const auto code = static_cast<UChar32>(character);
    // If the face before lacks the mark, the mark is looked up like any other character.
    if (character >= 0x300 && (U_GET_GC_MASK(code) & (U_GC_M_MASK | U_GC_CF_MASK)) && Has(previous, character))
        return previous;
    const auto [entry, isNew] = Get().known[bold].try_emplace(character);
    if (isNew) entry->second = SearchFace(character, bold);
    return entry->second;
}

void Fonts::Shape(uint32_t face, std::u32string_view text, uint32_t begin, uint32_t end, bool rightToLeft,
                  std::vector<Glyph>& glyphs)
{
    if (face == NoFace) return;
    // Kept between calls to save allocations; its contents are cleared each time.
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text and is told which part to shape. It can then join letters by
    // what stands outside the stretch, and the clusters it gives are indices into the whole text.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), static_cast<int>(text.size()), begin,
                        static_cast<int>(end - begin));
    hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // Fills in the script and language; the direction is already set and stays.
    hb_buffer_guess_segment_properties(buffer);
    // Each letter keeps a place of its own for carets and for gaps between letters.
    static const hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, 0, UINT32_MAX};
    const Face& used = Get().faces[face];
    hb_shape(used.shaper, buffer, &noLigatures, 1);

    unsigned count = 0;
    // The glyphs come from left to right, so their characters descend in a stretch that runs from
    // right to left. TextSetter::GlyphsOf counts on that order.
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    for (unsigned i = 0; i < count; i++)
        glyphs.push_back({infos[i].codepoint, infos[i].cluster, places[i].x_advance * used.unit,
                          Vector2(places[i].x_offset, places[i].y_offset) * used.unit});
}

Fonts::Mask Fonts::Draw(uint32_t face, uint32_t glyph, const Look& look)
{
    // NoFace is the highest number and is refused here as well.
    if (face >= Get().faces.size()) return {};
    FT_Face drawer = Get().faces[face].drawer;
    // At 72 dots per inch a point is a pixel, so the size is in pixels.
    FT_Set_Char_Size(drawer, 0, std::lround(std::clamp(look.size, 1.f, 1000.f) * 64), 72, 72);
    // Light hinting moves points only up and down, which leaves the shift below one pixel its
    // effect.
    if (FT_Load_Glyph(drawer, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return {};
    if (drawer->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
    FT_Outline& outline = drawer->glyph->outline;
    if (look.italic) {
        // Leans by 0x3800 / 0x10000 = 0.21875: a point 32 pixels above the baseline moves 7 to the
        // right.
        const FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&outline, &slant);
    }
    FT_Outline_Translate(&outline, std::lround(look.shift * 64), 0);
    if (look.outline <= 0) return DrawOutline(outline);

    FT_Stroker stroker;
    FT_Stroker_New(Get().drawing, &stroker);
    FT_Stroker_Set(stroker, std::lround(look.outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph copy;
    FT_Get_Glyph(drawer->glyph, &copy);
    // Replaces the copy by its outer border and frees the unstroked one, so a single FT_Done_Glyph
    // below is enough. Filled, that border is the letter made bolder.
    FT_Glyph_StrokeBorder(&copy, stroker, false, true);
    Mask mask = DrawOutline(reinterpret_cast<FT_OutlineGlyph>(copy)->outline);
    FT_Done_Glyph(copy);
    FT_Stroker_Done(stroker);
    return mask;
}

Fonts::Mask Fonts::DrawPath(std::string_view path, float size)
{
    // The mask covers just the drawn part: "M4 12L20 4V20Z" at size 24 gives 16 by 16 pixels with
    // left 4 and top 20.
    return PathReader(path, std::clamp(size, 1.f, 2000.f) / 24).Draw();
}

}
