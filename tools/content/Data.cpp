/*
 * Turns the CSV files of a content folder into the bytes of config tables and into text files per
 * language, and writes both as archives. For a table, ReadCsv splits the text into rows, FillRow
 * puts them into an object through its type's description, and MakeTable marshals that object.
 * Texts go into sorted maps where a later file's text replaces an earlier one, so the general
 * folder has to be read before a language's own. Faults in tables are collected with file and
 * line, so that one run tells of many; WriteData throws instead.
 */
#include "tools/content/Data.h"

#include "config/tables/Table.h"
#include "engine/files/Files.h"
#include "engine/text/ReplaceAll.h"
#include "protocol/codec/FieldText.h"
#include "protocol/codec/Type.h"
#include "tools/content/Code.h"
#include "tools/content/Texts.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

namespace content {

namespace fs = std::filesystem;
using qvio::Collection;
using qvio::Field;
using qvio::Kind;
using qvio::Type;

namespace {

struct Row {
    // Where the row begins. A cell in quotes may go on over further lines, which don't change
    // this.
    int line;
    std::vector<std::string> cells;
    // Runs beside cells, one flag for each. It begins with one because ReadCsv begins a row with
    // one empty cell.
    std::vector<bool> areQuoted{false};
};

// Cells in quotes may hold commas, line breaks and doubled quotes.
std::vector<Row> ReadCsv(std::string_view text)
{
    std::vector<Row> rows;
    int line = 1;
    bool quoted = false;
    bool fresh = true;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        // A row begins with its first character and not with the line break before it, so a line
        // break at the end of the text adds no row.
        if (std::exchange(fresh, false)) rows.push_back({line, {""}});
        // Taken anew for each character, since adding a cell or a row can move the strings.
        std::string& cell = rows.back().cells.back();
        if (c == '\n') ++line;
        if (c == '"') {
            rows.back().areQuoted.back() = true;
            // "a""b" becomes a"b: the first quote opens, the doubled one adds a quote and skips
            // its twin, the last one closes. A cell of just "" opens and closes, and stays empty
            // but marked as quoted.
            if (quoted && i + 1 < text.size() && text[i + 1] == '"')
                cell += text[++i];
            else
                quoted = !quoted;
        } else if (quoted)
            cell += c;
        else if (c == ',') {
            rows.back().cells.emplace_back();
            rows.back().areQuoted.push_back(false);
        } else if (c == '\n')
            fresh = true;
        else if (c != '\r')
            cell += c;
    }
    // Blank lines go last, when they have been counted, so that the line numbers of the other rows
    // stay right.
    std::erase_if(rows, [](const Row& row) { return row.cells == std::vector<std::string>{""}; });
    return rows;
}

// A key of any kind, to be handed to a map.
struct Key {
    int64_t number = 0;
    std::string text;
    // The result points into this Key, which must therefore live until the map is done with it.
    void* Set(Kind kind, const std::string& from)
    {
        void* place = kind == Kind::Text ? static_cast<void*>(&text) : &number;
        SetFromText(kind, from, place);
        return place;
    }
};

// Whether the collection has a find tells a map from a list. For a map, "1=5;2=7" adds key 1 and
// sets its element to 5, then key 2 with 7. A semicolon at the end adds nothing, and neither does
// an empty text.
void SetCollection(const Collection& collection, const std::string& text, void* to)
{
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = std::min(text.find(';', begin), text.size());
        const std::string part = text.substr(begin, end - begin);
        begin = end + 1;
        // The first = divides, so a value may have more of them: "a=b=c" is key a with b=c.
        const size_t middle = collection.find ? part.find('=') : part.npos;
        if (collection.find && middle == part.npos) throw std::runtime_error("needs KEY=VALUE: " + part);
        Key key;
        void* element = collection.add(to, collection.find ? key.Set(collection.key, part.substr(0, middle)) : nullptr);
        if (!element) throw std::runtime_error("a doubled key: " + part);
        SetFromText(collection.element, collection.find ? part.substr(middle + 1) : part, element);
    }
}

// What isn't given keeps its default. In quotes it is given: as an empty text.
void SetCell(const Type& type, void* row, const std::string& column, const std::string& text, bool isQuoted)
{
    // Looked up before the test for an empty cell, so a misspelt column is a fault even where its
    // cells have nothing in them.
    const Field* field = type.Find(column);
    if (!field) throw std::runtime_error(fmt::format("{} has no field {}", type.name, column));
    if (text.empty() && !isQuoted) return;
    if (field->collection)
        SetCollection(*field->collection, text, field->In(row));
    else
        SetFromText(field->kind, text, field->In(row));
}

// Gives the new row's element, still without its cells. A list takes no key; a map takes the row's
// first cell, and a null from add counts as a key that is there already.
void* AddRow(const Collection& rows, void* table, const Row& names, const Row& row)
{
    if (!rows.find) return rows.add(table, nullptr);
    if (names.cells[0] != "key") throw std::runtime_error("the first column must be the key");
    Key key;
    void* added = rows.add(table, key.Set(rows.key, row.cells[0]));
    if (!added) throw std::runtime_error("a doubled key: " + row.cells[0]);
    return added;
}

// A row may be shorter than the header, and the fields left over keep their defaults. A longer one
// is refused, since its last cells would have no column name to look up.
void FillRow(const Collection& rows, void* table, const Row& names, const Row& row)
{
    if (row.cells.size() > names.cells.size()) throw std::runtime_error("has more cells than there are columns");
    void* added = AddRow(rows, table, names, row);
    // In a map, cell 0 has already been used as the key.
    for (size_t i = rows.find ? 1 : 0; i < row.cells.size(); ++i)
        if (rows.record)
            SetCell(*rows.record, added, names.cells[i], row.cells[i], row.areQuoted[i]);
        else
            SetFromText(rows.element, row.cells[i], added);
}

std::string MakeTable(const Type& type, const std::string& file, const std::string& text, Faults& faults)
{
    const qvio::Shared<char> table(type.make(false));
    const auto rows = ReadCsv(text);
    // A table's type must be a wrapper round a single collection, as its rows have nowhere else to
    // go.
    if (type.fields.size() != 1 || !type.fields[0].collection) {
        faults.Add(file, 1, "this file has no plain rows");
        return {};
    }
    const Collection& collection = *type.fields[0].collection;
    // Row 0 has the column names. The first fault in a row ends that row, but the next ones are
    // still read, so each bad row gets its own line in the faults.
    for (size_t i = 1; i < rows.size(); ++i)
        try {
            FillRow(collection, type.fields[0].In(table.get()), rows[0], rows[i]);
        } catch (const std::exception& wrong) {
            faults.Add(file, rows[i].line, wrong.what());
        }
    // The bytes are read back at once into a second object, so that what the type's own reader
    // refuses becomes a fault here and not later for whoever loads the table.
    qvio::OctetsStream os;
    type.marshal(table.get(), os);
    try {
        const qvio::Shared<char> read(type.make(false));
        qvio::OctetsStream again(os.Written());
        type.unmarshal(read.get(), again);
    } catch (const std::exception& wrong) {
        faults.Add(file, 1, wrong.what());
    }
    const auto bytes = os.Written();
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

using Texts = std::map<std::string, std::string>;

// Those that are there already give way.
void AddTexts(const fs::path& file, Texts& texts)
{
    // No fault: a language needn't have a file, or a folder, of its own.
    if (!fs::exists(file)) return;
    for (Text& text : TextsIn(ReadFile(file)))
        texts[text.key] = std::move(text.shown);
}

void AddTexts(const fs::path& folder, Texts& client, Texts& data)
{
    if (!fs::exists(folder)) return;
    // Folders of languages lie beside the files and are passed over, as their names don't end in
    // .csv. The files come in no set order, so a key should be in just one file of a folder.
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == ".csv")
            AddTexts(entry.path(), entry.path().filename() == "data.csv" ? data : client);
}

// The map's order makes the lines depend on the texts alone, and not on the order in which files
// were read.
std::string Lines(const Texts& texts)
{
    std::string lines;
    for (const auto& [key, text] : texts)
        lines += key + ',' + text + '\n';
    return lines;
}

}

Files MakeConfig(const fs::path& folder, Faults& faults)
{
    Files files;
    if (!fs::exists(folder / "tables")) return files;
    for (const auto& entry : fs::directory_iterator(folder / "tables")) {
        if (entry.path().extension() != ".csv") continue;
        const std::string name = entry.path().stem(), file = "tables/" + name + ".csv";
        // The program's own list of config files decides which type a table has; the CSV's name
        // without its ending must be in it.
        const auto tables = config::ConfigFiles();
        const auto table = std::ranges::find(tables, name, &config::ConfigFile::file);
        if (table == tables.end())
            faults.Add(file, 1, "there is no such config table");
        else
            files[name] = MakeTable(*table->type, file, ReadFile(entry.path()), faults);
    }
    return files;
}

// Rows too short to reach the column are left out, so a place in the result needn't match a row's
// number.
std::vector<std::string> CellsOf(const fs::path& table, std::string_view column)
{
    std::vector<std::string> cells;
    const std::vector<Row> rows = ReadCsv(ReadFile(table));
    if (rows.empty()) return cells;
    // For an unknown column this is the place after the last one, where rows no longer than the
    // header have nothing.
    const auto place = static_cast<size_t>(std::ranges::find(rows[0].cells, column) - rows[0].cells.begin());
    for (size_t i = 1; i < rows.size(); i++)
        if (place < rows[i].cells.size()) cells.push_back(rows[i].cells[place]);
    return cells;
}

Files MakeTexts(const fs::path& folder)
{
    Texts client, data;
    AddTexts(folder / "texts", client, data);
    Files files;
    for (const std::string_view language : Languages) {
        // Copies, so that one language's own texts don't reach the next one. Without a folder of
        // its own, a language gets the general texts.
        Texts ownClient = client, ownData = data;
        AddTexts(folder / "texts" / language, ownClient, ownData);
        files[fmt::format("txt_client_{}.csv", language)] = Lines(ownClient);
        files[fmt::format("txt_data_{}.csv", language)] = Lines(ownData);
    }
    return files;
}

// A file's texts, with those that the language has of its own.
static std::string ReadTexts(const fs::path& file, std::string_view language)
{
    Texts texts;
    AddTexts(file, texts);
    // For maps/texts/X.csv and "ge" this is maps/texts/ge/X.csv. It must come second to win.
    AddTexts(file.parent_path() / language / file.filename(), texts);
    return Lines(texts);
}

Files MakeCoreTexts(const fs::path& folder, const fs::path& code)
{
    // Just the keys of this one count. The texts themselves come from the folders below, so that a
    // language can replace them.
    Texts core;
    AddTexts(folder / "texts/core.csv", core);
    const auto isNamed = NamedIn(code);
    Files files;
    for (const std::string_view language : Languages) {
        // data takes the texts of data.csv to keep them out of the result, and isn't used further.
        Texts texts, data;
        AddTexts(folder / "texts", texts, data);
        AddTexts(folder / "texts" / language, texts, data);
        std::erase_if(texts, [&](const auto& each) { return !core.contains(each.first) && !isNamed(each.first); });
        for (auto& [key, text] : texts)
            ReplaceAll(text, "\\n", " "); // there are no line breaks in them
        files[fmt::format("txt_core_{}.csv", language)] = Lines(texts);
    }
    return files;
}

Files MakeMapTexts(const fs::path& folder)
{
    Files files;
    if (!fs::exists(folder / "maps/texts")) return files;
    // One file here gives one for each language, even for those that replace nothing in it.
    for (const auto& entry : fs::directory_iterator(folder / "maps/texts")) {
        if (entry.path().extension() != ".csv") continue;
        for (const std::string_view language : Languages)
            files[fmt::format("txt_{}_{}.csv", entry.path().stem().string(), language)] =
                ReadTexts(entry.path(), language);
    }
    return files;
}

void WriteData(const Files& config, const Files& texts, const fs::path& out)
{
    // The names to be kept when the folder is cleared below.
    std::vector<std::string> written;
    for (const auto& [files, kind] : {std::pair(&config, "config"), std::pair(&texts, "texts")}) {
        const std::string archive = Zip(*files);
        written.push_back(VersionOf(archive) + "_" + kind);
        const fs::path file = out / "archives" / written.back();
        // The name comes from the content, so a file that is there already needn't be written
        // again.
        if (!fs::exists(file) && !engine::Files::Write(file, archive))
            throw std::runtime_error("can't write " + file.string());
    }
    // Comes after both are written: if one can't be, the throw above leaves the earlier archives
    // in place.
    for (const auto& entry : fs::directory_iterator(out / "archives"))
        if (!std::ranges::count(written, entry.path().filename().string())) fs::remove(entry.path());
}

}
