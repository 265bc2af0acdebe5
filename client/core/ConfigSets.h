#pragma once

#include "client/names.h"
#include "protocol/codec/Type.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Every config table of one version. It is filled once, then only read; its rows live as long as it does.
class ConfigSets {
public:
    ConfigSets();

    template <class Table>
    const Table& GetConfig() const
    {
        static const size_t place = PlaceOf(Table::TYPE);
        return *reinterpret_cast<const Table*>(_tables[place].get());
    }
    // By the name of its file in the config archive. None when there is no such table.
    const void* Find(std::string_view file, const qvio::Type*& type) const;

    // Fills one table with its file of the archive. False when the bytes are no such table; a file that belongs to no
    // table is ignored.
    bool ParseConfig(std::string_view file, qvio::ByteView bytes);

    // The whole set in one file of the data folder. Reading throws when the file is missing, cut or wrong: the set is
    // then of no use.
    void LoadFromFile(const std::string& fileName);
    bool SaveToFile(const std::string& fileName) const;

    // What the game plays with. None before it was first loaded.
    static const ConfigSets* Current() { return current.get(); }
    // Windows that are open may go on with rows of the set before: it stays until the client starts anew.
    static void Use(std::unique_ptr<const ConfigSets> set);
    static void Clear();
    // The texts and bundles that belong to it are there too.
    static inline bool IsReady = false;

    std::string _version;

    // Which gifts of the lobby's store the current role has looked at, and whether there is nothing new at all.
    static bool GetLobbyGiftReaded(int64_t gift);
    static void SetLobbyGiftReaded(int64_t gift);
    static void ResetLobbyGiftUnReaded(int64_t gift);
    static bool GetAllLobbyGiftReaded();
    static void SetAllLobbyGiftReaded();
    static void SetAllLobbyGiftUnRead();

private:
    static size_t PlaceOf(const qvio::Type& type);
    static const ConfigSets& CurrentOrEmpty();

    template <class Table>
    friend const Table& Config();
    static std::unique_ptr<const ConfigSets> current;
    static std::vector<std::unique_ptr<const ConfigSets>> replaced;

    std::vector<qvio::Shared<char>> _tables;
};

// A table of the current set, empty before there is one: Config<TGoods>().Get(id).
template <class Table>
const Table& Config()
{
    return ConfigSets::CurrentOrEmpty().GetConfig<Table>();
}
