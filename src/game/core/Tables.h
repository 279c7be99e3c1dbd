#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/data/Dict.h"
#include "engine/data/Table.h"

// One list of a table asset: content/tables/ASSET/LIST.csv, then the files in a folder LIST beside it. All lists are known
// together, so that content can be checked as a whole and tests can bring tables of their own.
class AnyTable {
public:
    explicit AnyTable(std::string name);
    virtual ~AnyTable();
    AnyTable(const AnyTable&) = delete;
    AnyTable& operator=(const AnyTable&) = delete;

    const std::string& Name() const { return m_name; }  // "ItemExcel/itemList"
    std::string File() const;
    virtual const RecordType& Type() const = 0;
    virtual std::vector<const void*> Records() = 0;
    // It will be read again when it is next asked for.
    virtual void Forget() = 0;

    static const std::vector<AnyTable*>& All();
    static void ForgetAll();
    // How often all have been forgotten
    static int Times();

private:
    std::string m_name;
};

// Tells a row whose key an earlier one has: what it is, with its place, and where that one stands.
void WarnTwice(const std::string& row, const std::string& first);

// A list that is read when it is first asked for. Its rows are never changed; their order may be.
template <IsRecord Row>
class Table : public AnyTable {
public:
    explicit Table(const std::string& list, const std::string& asset = "ItemExcel") : AnyTable(asset + "/" + list) {}

    std::vector<Rec<Row>>& Rows() {
        if (!m_read) {
            m_read = true;
            m_rows = ReadTable<Row>(File(), &m_places);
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
    // The last row that fits, or none.
    template <class Fits>
    Rec<Row> Last(Fits&& fits) {
        Rec<Row> last;
        for (const Rec<Row>& row : Rows())
            if (fits(*row))
                last = row;
        return last;
    }
    template <class Fits>
    std::vector<Rec<Row>> All(Fits&& fits) {
        std::vector<Rec<Row>> found;
        for (const Rec<Row>& row : Rows())
            if (fits(*row))
                found.push_back(row);
        return found;
    }

    const RecordType& Type() const override { return Row::Fields(); }
    std::vector<const void*> Records() override {
        std::vector<const void*> records;
        for (const Rec<Row>& row : Rows())
            records.push_back(row.get());
        return records;
    }
    void Forget() override {
        m_read = false;
        m_rows.clear();
        m_places = {};
    }

protected:
    RowPlaces m_places;

private:
    bool m_read = false;
    std::vector<Rec<Row>> m_rows;
};

// The same with a key of its own for every row. Of two rows with one key the first counts.
template <IsRecord Row, class Key>
class KeyedTable : public Table<Row> {
public:
    KeyedTable(const std::string& list, Key Row::*key, const std::string& asset = "ItemExcel")
        : Table<Row>(list, asset), m_key(key) {}

    // In table order.
    const Dict<Key, Rec<Row>>& ByKey() {
        if (!m_indexed) {
            m_indexed = true;
            Index();
        }
        return m_index;
    }
    Rec<Row> Find(const Key& key) { return ByKey().Get(key); }

    std::vector<const void*> Records() override {
        ByKey();
        return Table<Row>::Records();
    }
    void Forget() override {
        Table<Row>::Forget();
        m_indexed = false;
        m_index.Clear();
    }

private:
    void Index() {
        const auto& rows = this->Rows();
        for (size_t i = 0; i < rows.size(); ++i) {
            const Key& key = (*rows[i]).*m_key;
            if (!m_index.Has(key)) {
                m_index[key] = rows[i];
                continue;
            }
            const size_t first = size_t(std::find(rows.begin(), rows.end(), m_index.Get(key)) - rows.begin());
            WarnTwice(this->m_places.Of(i) + ": " + KeyText(key), this->m_places.Of(first));
        }
    }
    static std::string KeyText(const std::string& key) { return key; }
    static std::string KeyText(int key) { return std::to_string(key); }

    Key Row::*m_key;
    bool m_indexed = false;
    Dict<Key, Rec<Row>> m_index;
};

// What is worked out from tables or other content, once until all of it is forgotten.
template <class T>
class FromTables {
public:
    constexpr explicit FromTables(T (*make)()) : m_make(make) {}

    const T& operator()() {
        if (m_made != AnyTable::Times()) {
            m_made = AnyTable::Times();
            m_value = m_make();
        }
        return m_value;
    }
    void Forget() { m_made = -1; }

private:
    T (*m_make)();
    int m_made = -1;
    T m_value{};
};

// What lookups over the design tables answer. Lists come in table order and are the tables' own; rows are never changed. A
// lookup that finds no row answers none, 0, false or an empty list, unless its comment says more.
struct Lookups {
    template <class Row>
    using List = std::vector<Rec<Row>>;
    template <class Row>
    using Groups = std::vector<List<Row>>;
};

// The ids of a list as some rows write it: "[10,20]"; "10,20" is the same.
std::vector<std::string> Listed(const std::string& ids);
// The entry of a row's list for a stage or a level. Where the list is too short, its last one counts; an empty list
// gives "".
std::string EntryAt(const std::vector<std::string>& list, int place);
