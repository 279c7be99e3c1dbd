#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Table.h"

// One list of a table asset, content/tables/ASSET/LIST.csv, read when it is first asked for.
template <IsRecord Row>
class Table {
public:
    explicit Table(std::string list, std::string asset = "ItemExcel") : m_name(asset + "/" + list) {}

    std::vector<Rec<Row>>& Rows() {
        if (!m_read) {
            m_read = true;
            m_rows = ReadTable<Row>(ContentFolder() + "/tables/" + m_name + ".csv");
        }
        return m_rows;
    }
    // The first row that fits, or none.
    template <class Fits>
    Rec<Row> First(Fits&& fits) {
        for (const Rec<Row>& row : Rows())
            if (fits(*row))
                return row;
        return nullptr;
    }
    template <class Fits>
    std::vector<Rec<Row>> All(Fits&& fits) {
        std::vector<Rec<Row>> found;
        for (const Rec<Row>& row : Rows())
            if (fits(*row))
                found.push_back(row);
        return found;
    }

protected:
    std::string m_name;

private:
    bool m_read = false;
    std::vector<Rec<Row>> m_rows;
};

// The same with a key of its own for every row.
template <IsRecord Row, class Key>
class KeyedTable : public Table<Row> {
public:
    KeyedTable(std::string list, Key Row::*key, std::string asset = "ItemExcel")
        : Table<Row>(std::move(list), std::move(asset)), m_key(key) {}

    Rec<Row> Find(const Key& key) {
        if (!m_indexed) {
            m_indexed = true;
            for (const Rec<Row>& row : this->Rows())
                if (!m_index.emplace((*row).*m_key, row).second)
                    LogWarn("%s: one key stands there twice", this->m_name.c_str());
        }
        auto at = m_index.find(key);
        return at == m_index.end() ? nullptr : at->second;
    }

private:
    Key Row::*m_key;
    bool m_indexed = false;
    std::unordered_map<Key, Rec<Row>> m_index;
};
