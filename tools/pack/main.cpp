/*
 * Builds a picture pack from recipe files and makes anew only the pictures whose mark differs from
 * the one in the old pack. The arguments lead to Pack, which reads the recipes, hashes each one,
 * keeps or makes its picture in parallel, and writes the pack if something changed. Faults are
 * gathered as texts and thrown together, so that one run can report many of them. The optional
 * sheet comes after Pack, because it is drawn from the pack as it then lies on disk.
 */
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include <SDL_image.h>

#include "PackFile.h"
#include "Parallel.h"
#include "PictureMaker.h"
#include "Recipe.h"
#include "Sheet.h"

static constexpr const char* usage =
    "packpictures --recipes FOLDER --set FOLDER --out FOLDER [--sheet FILE.png [--only NAMESTART]]\n"
    "  --recipes  the *.csv files, and the folder svg/ beside them\n"
    "  --set      the picture set: CODEPOINTS.webp\n"
    "  --out      where the pack goes; pictures that are there already and unchanged are kept\n"
    "  --sheet    shows the pack's pictures in one PNG\n";

namespace {
struct Arguments {
    std::string recipes, set, out, sheet, only;
};
}

static Arguments ReadArguments(int count, char** texts) {
    Arguments arguments;
    const std::pair<std::string_view, std::string*> options[] = {{"--recipes", &arguments.recipes},
                                                                 {"--set", &arguments.set},
                                                                 {"--out", &arguments.out},
                                                                 {"--sheet", &arguments.sheet},
                                                                 {"--only", &arguments.only}};
    for (int i = 1; i < count; i += 2) {
        auto option = std::ranges::find(options, std::string_view(texts[i]), [](auto& known) { return known.first; });
        // Options come in pairs, so a name in the last place has no value: with count 4, i reaches
        // 3 and i + 1 equals count. An option given twice keeps its later value.
        if (option == std::end(options) || i + 1 == count) throw std::runtime_error(usage);
        *option->second = texts[i + 1];
    }
    if (arguments.recipes.empty() || arguments.set.empty() || arguments.out.empty()) throw std::runtime_error(usage);
    return arguments;
}

// The program itself is part of what a picture is made from: a better drawing must reach the pack.
static uint64_t OwnMark() {
    std::ifstream stream("/proc/self/exe", std::ios::binary);
    return PictureHash(std::string(std::istreambuf_iterator(stream), {}));
}

// True where the old pack holds exactly these pictures, in these groups.
static bool IsSame(const PicturePack& old, const std::vector<PackItem>& items) {
    // The sizes must match too, because the items say nothing about old pictures that no recipe
    // names any more: 10 old pictures and 9 kept items still need a new pack. A changed group
    // shows up as a changed mark.
    return old.Pictures().size() == items.size() && std::ranges::all_of(items, [](auto& item) { return item.kept; });
}

static void ThrowFaults(std::vector<std::string> faults) {
    // Sorted so that the order of the report doesn't depend on the order in which faults were
    // found. Empty texts stand for rows that went well.
    std::ranges::sort(faults);
    std::string text;
    for (const std::string& fault : faults)
        if (!fault.empty()) text += fault + "\n";
    if (!text.empty()) throw std::runtime_error(text);
}

static void Pack(const Arguments& arguments) {
    std::vector<std::string> faults;
    const Recipes recipes = ReadRecipes(arguments.recipes, faults);
    ThrowFaults(faults);

    PicturePack old;
    old.Open(arguments.out);
    const PictureMaker maker(recipes, arguments.set, arguments.recipes + "/svg", OwnMark());
    std::vector<const Recipe*> rows;
    for (const auto& [name, recipe] : recipes) rows.push_back(&recipe);
    std::vector<PackItem> items(rows.size());
    // Both lists get their full size before the parallel part, so each call writes only to its own
    // slot i and needs no lock.
    faults.assign(rows.size(), {});
    InParallel(rows.size(), [&](size_t i) {
        const Recipe& recipe = *rows[i];
        try {
            // The group is hashed along with the maker's mark, so moving a picture to another
            // group counts as a change.
            const uint64_t mark = PictureHash(recipe.group, maker.Mark(recipe));
            const PackedPicture* known = old.Find(recipe.name);
            if (known && known->mark == mark)
                Keep(old, *known, items[i]);
            else
                Take(maker.Make(recipe), items[i]);
            items[i].name = recipe.name, items[i].group = recipe.group, items[i].place.mark = mark;
        } catch (const std::exception& fault) {
            // Caught per row, so one bad recipe doesn't hide the faults of the others.
            faults[i] = recipe.place + ": " + fault.what();
        }
    });
    // Must come before WritePack: a single fault leaves the pack unwritten.
    ThrowFaults(faults);

    if (IsSame(old, items)) {
        std::printf("%zu pictures, none changed\n", items.size());
        return;
    }
    const long made = std::ranges::count_if(items, [](auto& item) { return !item.kept; });
    WritePack(arguments.out, items);
    std::printf("%zu pictures, %ld of them made anew\n", items.size(), made);
}

int main(int count, char** texts) try {
    const Arguments arguments = ReadArguments(count, texts);
    IMG_Init(IMG_INIT_WEBP | IMG_INIT_PNG);
    Pack(arguments);
    if (!arguments.sheet.empty()) {
        PicturePack pack;
        pack.Open(arguments.out);
        WriteSheet(pack, arguments.only, arguments.sheet);
    }
    return 0;
} catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    return 1;
}
