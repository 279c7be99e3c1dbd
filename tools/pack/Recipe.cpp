#include "Recipe.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <stdexcept>

static std::string_view Trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r"), last = text.find_last_not_of(" \t\r");
    return first == text.npos ? std::string_view{} : text.substr(first, last - first + 1);
}

static std::vector<std::string_view> SplitAt(std::string_view text, std::string_view mark) {
    std::vector<std::string_view> pieces;
    for (size_t end; (end = text.find(mark)) != text.npos; text.remove_prefix(end + mark.size()))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

Options::Options(std::string_view text) {
    for (std::string_view piece : SplitAt(text, " ")) {
        if (piece.empty()) continue;
        const size_t equals = std::min(piece.find('='), piece.size());
        m_values[std::string(piece.substr(0, equals))] = piece.substr(std::min(equals + 1, piece.size()));
    }
}

std::string_view Options::Text(std::string_view name, std::string_view otherwise) const {
    auto found = m_values.find(name);
    return found == m_values.end() ? otherwise : std::string_view(found->second);
}

float Options::Number(std::string_view name, float otherwise) const {
    auto found = m_values.find(name);
    if (found == m_values.end()) return otherwise;
    const std::string& text = found->second;
    float value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error("option " + std::string(name) + " needs a number, not \"" + text + "\"");
    return value;
}

static RecipeLayer ReadLayer(std::string_view text) {
    RecipeLayer layer;
    const size_t bracket = std::min(text.find('('), text.size());
    if (bracket < text.size()) {
        if (text.back() != ')') throw std::runtime_error("a bracket isn't closed in \"" + std::string(text) + "\"");
        layer.options = Options(text.substr(bracket + 1, text.size() - bracket - 2));
    }
    const std::string_view source = Trimmed(text.substr(0, bracket));
    if (source.empty()) throw std::runtime_error("a layer names no source");
    const size_t colon = source.find(':');
    layer.kind = colon == source.npos ? "set" : std::string(source.substr(0, colon));
    layer.source = colon == source.npos ? source : source.substr(colon + 1);

    static const std::vector<std::string_view> kinds = {"set", "svg", "draw", "pic"};
    if (std::ranges::find(kinds, layer.kind) == kinds.end())
        throw std::runtime_error("no kind of source: " + layer.kind);
    static const std::vector<std::string_view> known = {"x",   "y",   "s",   "r",    "flip",
                                                        "hue", "sat", "bri", "tint", "alpha", "cut"};
    for (const auto& [name, value] : layer.options.All())
        if (layer.kind != "draw" && std::ranges::find(known, name) == known.end())
            throw std::runtime_error("no option " + name);
    return layer;
}

// Spreadsheets put cells with commas in quotes, and double the quotes inside.
static std::vector<std::string> Cells(std::string_view line) {
    std::vector<std::string> cells(1);
    bool quoted = false;
    for (size_t i = 0; i < line.size(); i++) {
        if (line[i] == '"') {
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

static int DefaultSize(std::string_view name) {
    static constexpr std::pair<std::string_view, int> sizes[] = {{"figure", 256}, {"portrait", 256}};
    for (auto [start, size] : sizes)
        if (name.starts_with(start)) return size;
    return 128;
}

static Recipe ReadRow(const std::vector<std::string>& header, const std::vector<std::string>& cells) {
    if (cells.size() > header.size()) throw std::runtime_error("more cells than the header names");
    auto cell = [&](std::string_view column) {
        const size_t at = size_t(std::ranges::find(header, column) - header.begin());
        return at < cells.size() ? cells[at] : std::string();
    };
    Recipe recipe;
    recipe.name = cell("name");
    if (recipe.name.empty()) throw std::runtime_error("the row has no name");
    recipe.text = cell("recipe");
    recipe.group = cell("group");
    if (recipe.group.empty()) recipe.group = recipe.name.substr(0, recipe.name.find('/'));
    const std::string size = cell("size");
    recipe.size = size.empty() ? DefaultSize(recipe.name) : int(Options("size=" + size).Number("size", 0));
    if (recipe.size < 1 || recipe.size > 1024) throw std::runtime_error("size must be from 1 to 1024");
    if (const std::string rim = cell("rim"); !rim.empty()) recipe.rim = Options("rim=" + rim).Number("rim", 0);
    for (std::string_view layer : SplitAt(recipe.text, " + ")) recipe.layers.push_back(ReadLayer(Trimmed(layer)));
    return recipe;
}

static void ReadFile(const std::string& file, Recipes& recipes, std::vector<std::string>& faults) {
    std::ifstream stream(file);
    std::string line;
    std::getline(stream, line);
    if (line.starts_with("\xef\xbb\xbf")) line.erase(0, 3);
    const std::vector<std::string> header = Cells(line);
    for (int number = 2; std::getline(stream, line); number++) {
        if (Trimmed(line).empty()) continue;
        const std::string place = file + ":" + std::to_string(number);
        try {
            Recipe recipe = ReadRow(header, Cells(line));
            recipe.place = place;
            auto [found, isNew] = recipes.try_emplace(recipe.name, recipe);
            if (!isNew) throw std::runtime_error(recipe.name + " is there already: " + found->second.place);
        } catch (const std::exception& fault) {
            faults.push_back(place + ": " + fault.what());
        }
    }
}

Recipes ReadRecipes(const std::string& folder, std::vector<std::string>& faults) {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".csv") files.push_back(entry.path().string());
    std::ranges::sort(files);
    Recipes recipes;
    for (const std::string& file : files) ReadFile(file, recipes, faults);
    return recipes;
}
