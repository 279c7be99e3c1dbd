#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"

// A CSV text, quoted as spreadsheets do it, row by row.
class CsvReader {
public:
    explicit CsvReader(std::string text);
    // The next row's cells, or false at the end. Empty lines are passed over.
    bool Next(std::vector<std::string>& cells);
    // The line on which the last row began, counted from 1.
    int Line() const { return m_rowLine; }

private:
    std::string m_text;
    size_t m_at = 0;
    int m_line = 1;
    int m_rowLine = 1;
};

// Reads one list of a table asset: a row a record, the header naming its fields. Whatever doesn't fit is told with
// file and line and left at its default.
bool ReadRows(const std::string& file, const RecordType& type, const std::function<void*(int line)>& newRow);

// The lines on which the rows begin are for messages about them.
template <IsRecord T>
std::vector<Rec<T>> ReadTable(const std::string& file, std::vector<int>* lines = nullptr) {
    std::vector<Rec<T>> rows;
    ReadRows(file, T::Fields(), [&](int line) {
        if (lines)
            lines->push_back(line);
        rows.push_back(std::make_shared<T>());
        return rows.back().get();
    });
    return rows;
}
