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
    // The next row's cells, or false at the end. Empty lines are passed over, and so are the rows of commas that
    // spreadsheets leave.
    bool Next(std::vector<std::string>& cells);
    // The line on which the last row began, counted from 1.
    int Line() const { return m_rowLine; }

private:
    bool NextRow(std::vector<std::string>& cells);

    std::string m_text;
    size_t m_at = 0;
    int m_line = 1;
    int m_rowLine = 1;
};

// Where the rows of a list stand, for messages about them.
class RowPlaces {
public:
    void BeginFile(std::string file) { m_files.push_back({std::move(file), m_lines.size()}); }
    void Add(int line) { m_lines.push_back(line); }
    std::string Of(size_t row) const;  // "FILE:LINE"

private:
    struct File {
        std::string name;
        size_t firstRow;
    };
    std::vector<File> m_files;
    std::vector<int> m_lines;
};

// A list is written by many hands: LIST.csv comes first, then the files in a folder LIST beside it, by their names.
std::vector<std::string> ListFiles(const std::string& file);

// Reads one list of a table asset: a row a record, each file's header naming its fields. Whatever doesn't fit is told with
// file and line and left at its default.
bool ReadRows(const std::string& file, const RecordType& type, const std::function<void*()>& newRow,
              RowPlaces* places = nullptr);

template <IsRecord T>
std::vector<Rec<T>> ReadTable(const std::string& file, RowPlaces* places = nullptr) {
    std::vector<Rec<T>> rows;
    ReadRows(file, T::Fields(), [&] { return rows.emplace_back(std::make_shared<T>()).get(); }, places);
    return rows;
}
