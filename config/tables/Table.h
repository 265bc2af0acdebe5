#pragma once

#include "config/tables/Lists.h"
#include "protocol/codec/Type.h"

namespace config {

// The rows of one table in the order of its file, and by their key. Filled once, then only read: a row stays where it
// is for as long as its table lives.
template <class Row, class Key>
struct ListTable {
    std::vector<Row> _data;
    qvio::Map<Key, const Row*> _map;

    ListTable() = default;
    ListTable(ListTable&&) = default;
    ListTable& operator=(ListTable&&) = default;
    // A copy finds its own rows.
    ListTable(const ListTable& other) : _data(other._data), _map(other._map)
    {
        for (auto& entry : _map)
            entry.second = _data.data() + (entry.second - other._data.data());
    }

    const Row* at(int32_t rowIndex) const
    {
        return rowIndex >= 0 && static_cast<size_t>(rowIndex) < _data.size() ? &_data[rowIndex] : nullptr;
    }

    const Row* Get(const Key& key) const
    {
        const Row* const* row = _map.Get(key);
        return row ? *row : nullptr;
    }

protected:
    void Write(qvio::OctetsStream& os) const
    {
        os.Marshal(static_cast<int32_t>(_data.size()));
        qvio::OctetsStream bytes;
        for (const Row& row : _data) {
            bytes.Clear();
            row.Marshal(bytes);
            os.Marshal(bytes.Written());
        }
    }

    void Read(qvio::OctetsStream& os, Key (*keyOf)(const Row&), const char* table)
    {
        const int32_t count = os.Unmarshal_int();
        if (count <= 0) return;
        if (static_cast<uint32_t>(count) > os.Remain()) throw qvio::MarshalException(std::string(table) + " is cut");
        // Room is made row by row: the count may promise more than there is.
        for (int32_t i = 0; i < count; ++i) {
            Row& row = _data.emplace_back();
            qvio::OctetsStream bytes(os.Unmarshal_bytes());
            row.Unmarshal(bytes);
            if (!_map.insert(keyOf(row), nullptr)) throw qvio::MarshalException(std::string(table) + ": a doubled key");
        }
        const Row* row = _data.data();
        for (auto& entry : _map)
            entry.second = row++;
    }
};

// A table, or a set of rows, with a file of its own in the config archive.
struct ConfigFile {
    const char* file;
    const qvio::Type* type;
};

std::span<const ConfigFile> ConfigFiles(); // by name

}
