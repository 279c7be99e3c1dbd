/*
 * Reads the recipe tables and splits each recipe's text into layers with options. ReadRecipes goes
 * through the files, ReadRow fills and checks one recipe, and ReadLayers with ReadLayer takes its
 * text apart. Errors in a row are thrown from below and caught in ReadFile, which adds the row's
 * place and goes on, so one run reports the faults of many rows.
 */
#include "Recipe.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <stdexcept>

#include "Csv.h"

// There is at least one piece, even for an empty text, and marks side by side give empty pieces.
// The pieces point into the text, which must outlive them.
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
        // Without an equals sign the whole piece is the name and the value is empty: "flip" ends
        // at 4, and the second min keeps the value's start at 4 as well. A name given twice keeps
        // its last value.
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
    // The whole value must be a number, so "0.6x" fails, and so does an option that is there
    // without a value. The fallback is only for one that is missing.
    if (error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error("option " + std::string(name) + " needs a number, not \"" + text + "\"");
    return value;
}

static RecipeLayer ReadLayer(std::string_view text) {
    RecipeLayer layer;
    const size_t bracket = std::min(text.find('('), text.size());
    if (bracket < text.size()) {
        if (text.back() != ')') throw std::runtime_error("a bracket isn't closed in \"" + std::string(text) + "\"");
        // Takes what lies between the brackets: "1f337(s=0.6)" has its bracket at 5 and 12
        // characters, so 5 are taken from position 6.
        layer.options = Options(text.substr(bracket + 1, text.size() - bracket - 2));
    }
    const std::string_view source = Trimmed(text.substr(0, bracket));
    if (source.empty()) throw std::runtime_error("a layer names no source");
    const size_t colon = source.find(':');
    // A source without a colon belongs to the set.
    layer.kind = colon == source.npos ? "set" : std::string(source.substr(0, colon));
    layer.source = colon == source.npos ? source : source.substr(colon + 1);

    static const std::vector<std::string_view> kinds = {"set", "svg", "draw", "pic"};
    if (std::ranges::find(kinds, layer.kind) == kinds.end())
        throw std::runtime_error("no kind of source: " + layer.kind);
    static const std::vector<std::string_view> known = {"x",   "y",   "s",   "r",    "flip",  "hue",
                                                        "sat", "bri", "tint", "alpha", "cut", "shades",
                                                        "snow", "round"};
    // A misspelt option would otherwise pass unnoticed. Drawings have option names of their own,
    // so theirs aren't checked here.
    for (const auto& [name, value] : layer.options.All())
        if (layer.kind != "draw" && std::ranges::find(known, name) == known.end())
            throw std::runtime_error("no option " + name);
    return layer;
}

static int DefaultSize(std::string_view name) {
    static constexpr std::pair<std::string_view, int> sizes[] = {{"figure", 256}, {"portrait", 256}};
    for (auto [start, size] : sizes)
        if (name.starts_with(start)) return size;
    return 128;
}

std::vector<RecipeLayer> ReadLayers(std::string_view text) {
    std::vector<RecipeLayer> layers;
    // The blanks belong to the mark, so a plus without them stays part of a layer. The text is
    // split before brackets are looked at, so an option can't contain " + ".
    for (std::string_view layer : SplitAt(text, " + ")) layers.push_back(ReadLayer(Trimmed(layer)));
    return layers;
}

static Recipe ReadRow(const CsvRow& row) {
    Recipe recipe;
    recipe.name = row["name"];
    if (recipe.name.empty()) throw std::runtime_error("the row has no name");
    recipe.text = row["recipe"];
    recipe.group = row["group"];
    recipe.place = row.place;
    // "food/apple" falls into the group "food"; a name without a slash is a group of its own.
    if (recipe.group.empty()) recipe.group = recipe.name.substr(0, recipe.name.find('/'));
    recipe.size = row["size"].empty() ? DefaultSize(recipe.name) : int(row.Number("size"));
    if (recipe.size < 1 || recipe.size > 1024) throw std::runtime_error("size must be from 1 to 1024");
    if (!row["rim"].empty()) recipe.rim = row.Number("rim");
    recipe.layers = ReadLayers(recipe.text);
    return recipe;
}

static void ReadFile(const std::string& file, Recipes& recipes, std::vector<std::string>& faults) {
    for (const CsvRow& row : ReadCsv(file)) {
        try {
            Recipe recipe = ReadRow(row);
            // The first recipe of a name stays, and the message for a later one points to where
            // the first is.
            auto [found, isNew] = recipes.try_emplace(recipe.name, recipe);
            if (!isNew) throw std::runtime_error(recipe.name + " is there already: " + found->second.place);
        } catch (const std::exception& fault) {
            faults.push_back(row.place + ": " + fault.what());
        }
    }
}

Recipes ReadRecipes(const std::string& folder, std::vector<std::string>& faults) {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".csv") files.push_back(entry.path().string());
    // The directory gives its entries in no fixed order. Sorting decides which of two equal names
    // counts as the first, and keeps the order of the messages the same on each run.
    std::ranges::sort(files);
    Recipes recipes;
    for (const std::string& file : files) ReadFile(file, recipes, faults);
    return recipes;
}
