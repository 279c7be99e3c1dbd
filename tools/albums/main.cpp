/*
 * Turns recipes into one JPEG for each album page and skips pages whose inputs are the same as
 * last time. PaintAll reads the recipes, picks out the pages and handles them in parallel: CardsOf
 * finds a page's cards, MarkOf hashes page and cards into one number, and Paint runs only if that
 * number differs from the one in the page's .mark file. Paint stacks the landscape, then its
 * things, then the cards.
 */
#include <SDL_image.h>

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "Jpeg.h"
#include "Parallel.h"
#include "PictureMaker.h"
#include "engine/draw/PicturePack.h"

// Paints the pages of the card albums: a landscape of content/albums/pages.csv, with the eight cards of cards.csv in front of
// it, four above and four below. The game cuts the cards out of it again. What hasn't changed is taken over.

static const char usage[] = "paintalbums --albums content/albums --svg FOLDER --set FOLDER_OF_THE_PICTURE_SET --out FOLDER\n";

static constexpr int columns = 4, rows = 2;

// A card's name begins like its page's: 1201111 lies on page 1201100.
static bool IsPage(const Recipe& recipe) { return recipe.name.ends_with("00"); }

// Page 1201100 gives the beginning 12011, which 1201111 shares. The order of recipes decides which
// place a card gets on the page. The pointers lead into recipes, which has to outlive them.
static std::vector<const Recipe*> CardsOf(const Recipe& page, const Recipes& recipes) {
    std::vector<const Recipe*> cards;
    const std::string begins = page.name.substr(0, page.name.size() - 2);
    for (const auto& [name, recipe] : recipes)
        if (name.starts_with(begins) && !IsPage(recipe)) cards.push_back(&recipe);
    if (cards.size() != columns * rows) throw std::runtime_error("the page has " + std::to_string(cards.size()) + " cards");
    return cards;
}

// left and top are meant for the untrimmed picture: with left 10 and trimX 8 the first column
// lands at 18. What falls outside is dropped, and callers rely on that.
static void Lay(Raster& onto, const Picture& picture, int left, int top) {
    for (int y = 0; y < picture.raster.h; y++)
        for (int x = 0; x < picture.raster.w; x++) {
            const int toX = left + int(picture.trimX) + x, toY = top + int(picture.trimY) + y;
            if (toX >= 0 && toX < onto.w && toY >= 0 && toY < onto.h) onto.Blend(toX, toY, picture.raster.At(x, y));
        }
}

// A small thing of the landscape on a sheet of its own, with room to turn: the maker goes over the whole sheet for each layer.
static void LayThing(Raster& onto, const PictureMaker& maker, const RecipeLayer& layer, const Recipe& page) {
    static constexpr float room = 1.5f;
    // The sheet is larger by room and the layer smaller by as much, so the thing keeps its size:
    // with a page of 1000 and s=0.2 the sheet is 300 and the thing 200 of it. x and y are left out
    // of the options because Lay places the sheet; x=0.1 puts its middle at 600, its left edge at
    // 450.
    std::string options = "s=" + std::to_string(1 / room);
    for (const auto& [name, value] : layer.options.All())
        if (name != "x" && name != "y" && name != "s") options += " " + name + "=" + value;
    const int size = int(float(page.size) * layer.options.Number("s", 1) * room);
    const Recipe thing{.size = size, .layers = {{layer.kind, layer.source, Options(options)}}};
    Lay(onto, maker.Make(thing), int((0.5f + layer.options.Number("x", 0)) * float(page.size)) - size / 2,
        onto.h / 2 + int(layer.options.Number("y", 0) * float(page.size)) - size / 2);
}

// Landscapes are drawn in the middle of a square.
static Raster Paint(const PictureMaker& maker, const Recipe& page, const std::vector<const Recipe*>& cards) {
    auto isThing = [](const RecipeLayer& layer) { return layer.options.Has("s"); };
    Raster picture(page.size, page.size * 2 / 5);
    Recipe land = page;
    std::erase_if(land.layers, isThing);
    // For a page of 1000 the picture is 1000 by 400 and the square starts at -300, so only its
    // middle strip remains.
    Lay(picture, maker.Make(land), 0, (picture.h - page.size) / 2);
    // Things come after the whole land, so they cover even those land layers that follow them in
    // the recipe.
    for (const RecipeLayer& layer : page.layers)
        if (isThing(layer)) LayThing(picture, maker, layer, page);
    const int width = picture.w / columns, height = picture.h / rows;
    // Each card is centred in its cell. With cells of 250 by 200, card 5 is in column 1, row 1; if
    // it measures 180, it starts at 285, 210.
    for (int i = 0; i < int(cards.size()); i++)
        Lay(picture, maker.Make(*cards[i]), i % columns * width + (width - cards[i]->size) / 2,
            i / columns * height + (height - cards[i]->size) / 2);
    return picture;
}

static uint64_t MarkOf(const PictureMaker& maker, const Recipe& page, const std::vector<const Recipe*>& cards) {
    uint64_t mark = maker.Mark(page);
    // Each step starts from the hash so far, so a change in one card, or in their order, changes
    // the mark of the page.
    for (const Recipe* card : cards) mark = PictureHash(std::to_string(maker.Mark(*card)), mark);
    return mark;
}

// A missing or unreadable mark counts as a different one, so the page is painted.
static bool IsMarked(const std::string& file, uint64_t mark) {
    std::ifstream stream(file);
    uint64_t old = 0;
    return stream >> old && old == mark;
}

static void PaintAll(const std::string& albums, const std::string& svg, const std::string& set, const std::string& out) {
    std::vector<std::string> faults;
    const Recipes recipes = ReadRecipes(albums, faults);
    if (!faults.empty()) throw std::runtime_error(faults.front());
    // The program's own bytes go into the number handed to the maker, so a rebuilt program brings
    // another one.
    std::ifstream self("/proc/self/exe", std::ios::binary);
    const PictureMaker maker(recipes, set, svg, PictureHash(std::string(std::istreambuf_iterator(self), {})));
    std::vector<const Recipe*> pages;
    for (const auto& [name, recipe] : recipes)
        if (IsPage(recipe)) pages.push_back(&recipe);
    std::filesystem::create_directories(out);
    std::atomic<int> fresh = 0;
    InParallel(pages.size(), [&](size_t i) {
        const Recipe& page = *pages[i];
        try {
            const auto cards = CardsOf(page, recipes);
            const uint64_t mark = MarkOf(maker, page, cards);
            const std::string file = out + "/" + page.name;
            if (IsMarked(file + ".mark", mark)) return;
            SaveJpeg(Paint(maker, page, cards), file + ".jpg");
            // Written after the picture: if painting or saving throws, no new mark claims that the
            // page is done.
            std::ofstream(file + ".mark") << mark << "\n";
            fresh++;
        } catch (const std::exception& fault) {
            // Finding the cards and hashing happen inside the try as well, so their complaints
            // also name the row of the page.
            throw std::runtime_error(page.place + ": " + fault.what());
        }
    });
    std::printf("%zu album pages, %d of them painted anew\n", pages.size(), int(fresh));
}

int main(int count, char** texts) try {
    std::map<std::string, std::string> arguments;
    for (int i = 1; i + 1 < count; i += 2) arguments[texts[i]] = texts[i + 1];
    // operator[] adds an empty text for a missing name, so missing and empty arguments both end
    // with the usage.
    for (const char* needed : {"--albums", "--svg", "--set", "--out"})
        if (arguments[needed].empty()) throw std::runtime_error(usage);
    IMG_Init(IMG_INIT_WEBP | IMG_INIT_PNG | IMG_INIT_JPG);
    PaintAll(arguments["--albums"], arguments["--svg"], arguments["--set"], arguments["--out"]);
    return 0;
} catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    return 1;
}
