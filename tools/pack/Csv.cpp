/*
 * Reads a comma-separated table into rows whose cells are asked for by column name. ReadCsv takes
 * the first line as the header, which all rows share, and splits the further ones with Cells. A
 * row finds a column's position only when asked, so one with too many cells throws then and not
 * while reading.
 */
#include "Csv.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <stdexcept>

std::string_view Trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r"), last = text.find_last_not_of(" \t\r");
    return first == text.npos ? std::string_view{} : text.substr(first, last - first + 1);
}

// Spreadsheets put cells with commas in quotes, and double the quotes inside.
static std::vector<std::string> Cells(std::string_view line) {
    std::vector<std::string> cells(1);
    bool quoted = false;
    for (size_t i = 0; i < line.size(); i++) {
        if (line[i] == '"') {
            // Of a doubled quote one is kept and the other skipped: the line "a ""b"", c",d gives
            // the cells a "b", c and d.
            if (quoted && i + 1 < line.size() && line[i + 1] == '"')
                cells.back() += line[i++];
            else
                quoted = !quoted;
        } else if (line[i] == ',' && !quoted) {
            cells.emplace_back();
        } else {
            cells.back() += line[i];
        }
    }
    for (std::string& cell : cells) cell = std::string(Trimmed(cell));
    return cells;
}

std::vector<CsvRow> ReadCsv(const std::string& file) {
    std::ifstream stream(file);
    std::string line;
    std::getline(stream, line);
    // A byte order mark would become part of the first column's name, which then wouldn't be
    // found.
    if (line.starts_with("\xef\xbb\xbf")) line.erase(0, 3);
    const auto header = std::make_shared<const std::vector<std::string>>(Cells(line));
    std::vector<CsvRow> rows;
    // Blank lines count too, so that place names the line an editor shows.
    for (int number = 2; std::getline(stream, line); number++) {
        if (Trimmed(line).empty()) continue;
        CsvRow& row = rows.emplace_back();
        row.place = file + ":" + std::to_string(number);
        row.m_header = header;
        row.m_cells = Cells(line);
    }
    return rows;
}

std::string CsvRow::operator[](std::string_view column) const {
    // The lookup below relies on this: an unknown column gives the header's size, which is then
    // never less than the number of cells, and so "".
    if (m_cells.size() > m_header->size()) throw std::runtime_error("more cells than the header names");
    const size_t at = size_t(std::ranges::find(*m_header, column) - m_header->begin());
    return at < m_cells.size() ? m_cells[at] : std::string();
}

float CsvRow::Number(std::string_view column) const {
    const std::string text = (*this)[column];
    float value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars fails on an empty text and leaves value at 0, which is what an empty cell means.
    // With 1.5x it stops before the end, and that throws.
    if (!text.empty() && (error != std::errc() || end != text.data() + text.size()))
        throw std::runtime_error(std::string(column) + " needs a number, not \"" + text + "\"");
    return value;
}
