/*
 * Turns CSV text into records. ReadRows goes through the files of a list in order; ReadFileRows
 * finds the fields for a file's header, lets the caller make a record for each row and fills it,
 * while CsvReader cuts out the cells and counts lines for the warnings. A cell that doesn't fit
 * costs a warning and reading goes on, but a file of the list that can't be read ends it, and the
 * rows before it stay with the caller.
 */
#include "engine/data/Table.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"

CsvReader::CsvReader(std::string text) : m_text(std::move(text)) {
    if (m_text.starts_with("\xEF\xBB\xBF"))
        m_at = 3;
}

bool CsvReader::Next(std::vector<std::string>& cells) {
    while (NextRow(cells))
        if (!std::ranges::all_of(cells, &std::string::empty))
            return true;
    return false;
}

bool CsvReader::NextRow(std::vector<std::string>& cells) {
    // The last row stopped before its line end, which is passed here. Only '\n' counts, so "\r\n"
    // is one line.
    while (m_at < m_text.size() && (m_text[m_at] == '\n' || m_text[m_at] == '\r'))
        m_line += m_text[m_at++] == '\n';
    m_rowLine = m_line;
    if (m_at >= m_text.size())
        return false;
    auto endsCell = [](char c) { return c == ',' || c == '\r' || c == '\n'; };
    for (size_t count = 1;; ++count) {
        if (count > cells.size())
            cells.emplace_back();
        std::string& cell = cells[count - 1];  // it keeps its memory from row to row
        cell.clear();
        // The text "a""b" with its quotes gives a"b: the second quote of a pair opens the next
        // stretch. An unclosed quote runs to the end, where m_text[size()] is a null that ends the
        // loops.
        while (m_text[m_at] == '"') {
            const size_t first = m_at + 1, end = std::min(m_text.find('"', first), m_text.size());
            cell.append(m_text, first, end - first);
            m_at = std::min(end + 1, m_text.size());
            if (m_text[m_at] == '"')  // two of them stand for one
                cell += '"';
        }
        m_line += int(std::ranges::count(cell, '\n'));
        const auto end = std::find_if(m_text.begin() + ptrdiff_t(m_at), m_text.end(), endsCell);
        cell.append(m_text.begin() + ptrdiff_t(m_at), end);
        m_at = size_t(end - m_text.begin());
        // A shorter row must drop the cells left from a longer one.
        if (m_text[m_at] != ',') {
            cells.resize(count);
            return true;
        }
        ++m_at;
    }
}

// With files that begin at rows 0, 3 and 3, row 3 belongs to the third: the second has no rows.
std::string RowPlaces::Of(size_t row) const {
    auto after = std::ranges::upper_bound(m_files, row, {}, &File::firstRow);
    return std::prev(after)->name + ":" + std::to_string(m_lines[row]);
}

std::vector<std::string> ListFiles(const std::string& file) {
    std::vector<std::string> files;
    std::error_code none;
    for (const auto& part : std::filesystem::directory_iterator(std::filesystem::path(file).replace_extension(), none))
        if (part.path().extension() == ".csv")
            files.push_back(part.path());
    std::ranges::sort(files);
    // Put in after sorting, so that it stays first whatever its name. A missing folder leaves it
    // alone in the list.
    files.insert(files.begin(), file);
    return files;
}

static bool ReadFileRows(const std::string& file, const RecordType& type, const std::function<void*()>& newRow,
                         RowPlaces* places) {
    std::string text;
    if (!ReadFile(file, text)) {
        LogWarn("%s: can't be read", file.c_str());
        return false;
    }
    if (places)
        places->BeginFile(file);
    CsvReader csv(std::move(text));
    std::vector<std::string> names, cells;
    csv.Next(names);
    const bool anyKnown = std::ranges::any_of(names, [&](const std::string& name) { return type.Find(name); });
    if (!anyKnown)
        LogWarn("%s:1: no column of %s. It is saved as UTF-8, with commas", file.c_str(), type.name);
    // Unknown columns keep a null here, so that fields and cells count alike.
    std::vector<const RecordField*> fields;
    for (const std::string& name : names) {
        fields.push_back(type.Find(name));
        if (anyKnown && !fields.back())
            LogWarn("%s:1: %s has no field %s", file.c_str(), type.name, name.c_str());
    }
    while (csv.Next(cells)) {
        if (anyKnown && cells.size() != names.size())
            LogWarn("%s:%d: %zu cells for %zu columns", file.c_str(), csv.Line(), cells.size(), names.size());
        void* row = newRow();
        if (places)
            places->Add(csv.Line());
        // Surplus cells are ignored; fields without a cell stay as newRow made them.
        for (size_t i = 0; i < std::min(cells.size(), fields.size()); ++i)
            if (fields[i] && !fields[i]->kind->ReadCell(cells[i], fields[i]->In(row)))
                LogWarn("%s:%d: %s can't be \"%s\"", file.c_str(), csv.Line(), fields[i]->name, cells[i].c_str());
    }
    return true;
}

// The rows that designers wrote, then those that the build has made after them.
bool ReadRows(const std::string& file, const RecordType& type, const std::function<void*()>& newRow, RowPlaces* places) {
    for (const std::string& part : ListFiles(file))
        if (!ReadFileRows(part, type, newRow, places))
            return false;
    // If the path stays the same, its rows would come twice.
    if (std::string made = Replace(file, ContentFolder(), AssetFolder()); made != file && std::filesystem::exists(made))
        ReadFileRows(made, type, newRow, places);
    return true;
}
