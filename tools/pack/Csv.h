#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A row of a table that designers write in a spreadsheet.
class CsvRow {
public:
    std::string place;  // file and line, for messages
    // "" where the row ends early, and without such a column.
    std::string operator[](std::string_view column) const;
    // 0 where the cell is empty. Throws where it holds something else.
    float Number(std::string_view column) const;

private:
    friend std::vector<CsvRow> ReadCsv(const std::string& file);
    std::shared_ptr<const std::vector<std::string>> m_header;
    std::vector<std::string> m_cells;
};

std::vector<CsvRow> ReadCsv(const std::string& file);
std::string_view Trimmed(std::string_view text);
