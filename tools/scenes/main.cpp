/*
 * Hashes what each scene is made of into a mark, which decides whether last run's results are
 * taken over or the scene is painted again. For each scene main calls Mark, then Known, then Make
 * if Known brought no small pictures; scenes run in parallel, each filling its own Made. The mark
 * stands in the first line of the scene's .row file and beside its pictures in the pack, and both
 * have to match. If at least one scene was painted, all small pictures go into a new pack and the
 * rows into the tables of games 1 to 3.
 */
#include <SDL_image.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "Covers.h"
#include "Csv.h"
#include "Finds.h"
#include "Jpeg.h"
#include "Parallel.h"

// Paints the pictures of the picture games from content/gallery: large ones as files, small ones as a pack, and tables that
// tell where there is something to find. What hasn't changed is taken over.

static const char usage[] =
    "paintscenes --gallery content/gallery --recipes content/pictures --set FOLDER_OF_THE_PICTURE_SET --out FOLDER\n";

namespace {
struct Arguments {
    std::string gallery, recipes, set, out;
};

struct Cover {
    std::string chapter, scene;
    float top = 0;  // which part is seen, from 0 to 1
};

// What the game needs of a scene: files, small pictures for the pack, a row of a table.
struct Made {
    std::vector<PackItem> small;
    std::string row;
};

// Keeps references to the props and the old pack, so both must outlive it. Its methods are const
// because main calls them for several scenes at once.
class Painter {
public:
    Painter(const Props& props, const PicturePack& old, std::vector<Cover> covers, std::string out)
        : m_props(props), m_stage(props), m_old(old), m_covers(std::move(covers)), m_out(std::move(out)) {}

    uint64_t Mark(const Scene& scene) const;
    // What was made of the scene last time, when it would come out the same; otherwise empty.
    Made Known(const Scene& scene, uint64_t mark) const;
    Made Make(const Scene& scene, uint64_t mark) const;

private:
    std::string Folder(const Scene& scene) const;
    std::string RowFile(const Scene& scene) const { return m_out + "/" + scene.id + ".row"; }
    void Save(const Raster& picture, const std::string& address) const { SaveJpeg(picture, m_out + "/" + address + ".jpg"); }
    void AddThings(Made& made, const Scene& scene, Painting& painting, const std::vector<FindPlace>& places, uint64_t mark) const;
    void AddParts(Made& made, const Scene& scene, const std::string& address, uint64_t mark) const;

    const Props& m_props;
    Stage m_stage;
    const PicturePack& m_old;
    std::vector<Cover> m_covers;
    std::string m_out;
};
}

static constexpr int smallWidth = 288, smallHeight = 190, coverWidth = 464, coverHeight = 300, iconSize = 70;

// Games count from 1 here: game 2, chapter 3 gives "FindFaultloadImg/findgoodimg/goodchapter3/".
// Game 0 has no folder, so Make finishes such scenes before it asks for one.
std::string Painter::Folder(const Scene& scene) const {
    static constexpr const char* folders[] = {"finddifferentimg/diffrentchapter", "findgoodimg/goodchapter", "puzzleimg/puzzlechapter"};
    return std::string("FindFaultloadImg/") + folders[scene.game - 1] + std::to_string(scene.chapter) + "/";
}

static std::string NameOf(const Scene& scene) {
    return std::to_string(scene.chapter) + "_" + std::to_string(scene.level);
}

// Chains the hash through the things in their order, so moving, turning or reordering one changes
// the mark, as does a change in what m_props.Mark tells of it.
uint64_t Painter::Mark(const Scene& scene) const {
    uint64_t mark = PictureHash(scene.id + scene.place);
    for (const Thing& thing : scene.things) {
        char text[160];
        std::snprintf(text, sizeof text, "%d %d %g %g %g %g %d %d ", thing.find, thing.side, thing.foot.x, thing.foot.y, thing.size,
                      thing.turn, thing.flip, thing.inAir);
        try {
            mark = PictureHash(text + std::to_string(m_props.Mark(thing)), mark);
        } catch (const std::exception& fault) {
            throw std::runtime_error(thing.place + ": " + fault.what());
        }
    }
    // A cover is made together with its scene. When a chapter takes another scene as its cover,
    // both scenes get new marks: one loses the cover, the other gains it.
    for (const Cover& cover : m_covers)
        if (cover.scene == scene.id) mark = PictureHash(cover.chapter + std::to_string(cover.top), mark);
    return mark;
}

static void Add(Made& made, Raster raster, float scale, const std::string& name, uint64_t mark) {
    // Measured before the raster is moved away. The size is told in units of the picture, not in
    // pixels: 98 pixels painted at scale 1.4 count as 70.
    const float w = float(raster.w) / scale, h = float(raster.h) / scale;
    PackItem& item = made.small.emplace_back();
    Take({.raster = std::move(raster), .scale = scale, .width = w, .height = h}, item);
    item.name = name;
    item.place.mark = mark;
}

// Large enough for a card of the gallery
static Raster Small(const Raster& picture) {
    // The larger of the two scales fills the card both ways, and one side may stand over: 576 x
    // 400 gives 0.5 and 0.475, so 0.5 is taken and the result is 288 x 200.
    const float scale = std::max(float(smallWidth) / float(picture.w), float(smallHeight) / float(picture.h));
    return Shrunk(picture, int(float(picture.w) * scale), int(float(picture.h) * scale));
}

// Each hidden thing as it lies in the picture, and alone for the list beside it.
void Painter::AddThings(Made& made, const Scene& scene, Painting& painting, const std::vector<FindPlace>& places, uint64_t mark) const {
    // The same scene without its finds; CutOut gets both paintings to take each find from.
    const Raster bare = m_stage.Paint(scene, [](const Thing& thing) { return thing.find < 0; }).picture;
    for (size_t i = 0; i < places.size(); i++) {
        const std::string number = NameOf(scene) + "_" + std::to_string(i + 1);
        Add(made, CutOut(painting, bare, places[i], int(i)), 1, Folder(scene) + "sceneicon_" + number, mark);

        // A thing with this find number has to exist, since the result of the search is used
        // unchecked. The copy is then set upright at the origin, whatever its place in the scene.
        Thing alone = *std::ranges::find(scene.things, int(i), &Thing::find);
        alone.foot = {0, 0};
        alone.turn = 0;
        alone.size = iconSize;
        const Stamp stamp = m_props.Place(alone);
        static constexpr float detail = 1.4f;
        // The first stamp only measures. Its longer side is brought to 66, which leaves a margin
        // of 2 on each side of the icon: 40 pixels give a factor of 1.65. Small stamps grow 2.4
        // times at most, so 20 pixels don't get the 3.3 they would need.
        alone.size *= std::min(2.4f, float(iconSize - 4) / float(std::max(stamp.pixels.w, stamp.pixels.h)));
        Add(made, m_props.Place(alone, detail).pixels, detail, Folder(scene) + "icon_" + number, mark);
    }
    // From here on the painting shows no finds, and that is how Make saves it. Whatever should
    // show them has to be taken from it earlier.
    painting.picture = bare;
}

// What moves when a jigsaw is complete, each part as it would be without the others, and the picture without them.
void Painter::AddParts(Made& made, const Scene& scene, const std::string& address, uint64_t mark) const {
    const Raster bare = m_stage.Paint(scene, [](const Thing& thing) { return thing.find < 0; }).picture;
    Save(bare, address + "_rest");
    std::vector<FindPlace> places;
    for (int i = 0; i < scene.Finds(); i++) {
        // One part at a time over the bare scenery, so that no other part covers it. FindPlaces
        // answers by find number, hence entry i of its result.
        Painting with = m_stage.Paint(scene, [=](const Thing& thing) { return thing.find < 0 || thing.find == i; });
        places.push_back(FindPlaces(scene, {with})[size_t(i)]);
        if (places.back().outline.empty()) throw std::runtime_error(scene.id + ": nobody can see part " + std::to_string(i));
        const bool isLight = std::ranges::find(scene.things, i, &Thing::find)->IsLight();
        Add(made, CutOut(with, bare, places.back(), i, isLight), 1, Folder(scene) + "part_" + NameOf(scene) + "_" + std::to_string(i + 1), mark);
    }
    made.row = PartsRow(scene, places);
}

Made Painter::Make(const Scene& scene, uint64_t mark) const {
    Made made;
    std::vector<Painting> paintings;
    // A pair is painted once for each side, with the things that belong to that side or to both.
    // Other scenes get one painting, as side 1.
    for (int side = 1; side <= (scene.IsPair() ? 2 : 1); side++) paintings.push_back(m_stage.Paint(scene, side));

    // Game 0 has nothing to find: one large picture, one small one, and a row file that holds the
    // mark alone.
    if (scene.game == 0) {
        Save(paintings[0].picture, scene.id);
        Add(made, Small(paintings[0].picture), 1, scene.id, mark);
        std::ofstream(RowFile(scene)) << mark << "\n";
        return made;
    }
    const std::string address = Folder(scene) + "content_" + std::to_string(scene.game) + "_" + NameOf(scene);
    const Raster& first = paintings[0].picture;
    // The card and the covers show the finds, so they are made before AddThings takes these out of
    // the first painting.
    Add(made, Small(first), 1, address, mark);
    for (const Cover& cover : m_covers) {
        if (cover.scene != scene.id) continue;
        // Cuts a band in the cover's proportions from the full width. A picture of 928 x 800 needs
        // a band 600 tall; the 200 left over times a top of 0.5 start it at 100 and end it at 700.
        // A picture flatter than the band is used from edge to edge.
        const float tall = float(first.w) * coverHeight / coverWidth, top = std::max(0.f, float(first.h) - tall) * cover.top;
        const Raster seen = Shrunk(first, coverWidth, coverHeight, top, std::min(float(first.h), top + tall));
        const std::string name = "FindFaultloadImg/chapterimg/chapter_" + cover.chapter;
        const Raster faint = Shrunk(seen, coverWidth * 3 / 4, coverHeight * 3 / 4);
        Add(made, Sketched(faint), 1, name + "_gray", mark);
        Add(made, seen, 1, name, mark);
    }

    if (scene.IsJigsaw()) {
        AddParts(made, scene, address, mark);
    } else {
        const std::vector<FindPlace> places = FindPlaces(scene, paintings);
        for (size_t i = 0; i < places.size(); i++)
            if (places[i].outline.empty()) throw std::runtime_error(scene.id + ": nobody can see find " + std::to_string(i));
        made.row = scene.IsPair() ? DifferencesRow(scene, places) : ThingsRow(scene, places);
        if (!scene.IsPair()) AddThings(made, scene, paintings[0], places, mark);
    }
    for (size_t i = 0; i < paintings.size(); i++)
        Save(paintings[i].picture, scene.IsPair() ? address + "_" + std::to_string(i + 1) : address);
    // Written last, so a scene that failed halfway leaves no row file with the new mark. The row
    // must be a single line, as Known reads just one back.
    std::ofstream(RowFile(scene)) << mark << "\n" << made.row;
    return made;
}

Made Painter::Known(const Scene& scene, uint64_t mark) const {
    std::ifstream stream(RowFile(scene));
    std::string first;
    Made made;
    if (!std::getline(stream, first) || first != std::to_string(mark)) return {};
    std::getline(stream, made.row);
    // If a run ended after the row file but before the pack was written, no picture here has the
    // mark. The list then stays empty, and main paints the scene again.
    for (const PackedPicture& picture : m_old.Pictures())
        if (picture.mark == mark) {
            PackItem& item = made.small.emplace_back();
            Keep(m_old, picture, item);
            item.name = m_old.Name(picture);
        }
    return made;
}

static void WriteTable(const std::string& file, const std::string& header, const std::vector<Scene>& scenes, const std::vector<Made>& made, int game) {
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    // Written beside the old table and renamed when complete, so a failed run leaves the old one
    // whole.
    std::ofstream stream(file + ".new");
    stream << header << "\n";
    for (size_t i = 0; i < scenes.size(); i++)
        if (scenes[i].game == game) stream << made[i].row << "\n";
    // Closing writes out what is still buffered, so the test below also notices a disk that filled
    // up at the end.
    stream.close();
    if (!stream) throw std::runtime_error("can't write " + file);
    std::filesystem::rename(file + ".new", file);
}

static Arguments ReadArguments(int count, char** texts) {
    Arguments arguments;
    const std::pair<std::string_view, std::string*> options[] = {
        {"--gallery", &arguments.gallery}, {"--recipes", &arguments.recipes}, {"--set", &arguments.set},
        {"--out", &arguments.out}};
    // Options come in pairs of name and value; a name at the very end has no value and is refused.
    for (int i = 1; i < count; i += 2) {
        auto option = std::ranges::find(options, std::string_view(texts[i]), [](auto& known) { return known.first; });
        if (option == std::end(options) || i + 1 == count) throw std::runtime_error(usage);
        *option->second = texts[i + 1];
    }
    if (arguments.gallery.empty() || arguments.recipes.empty() || arguments.set.empty() || arguments.out.empty())
        throw std::runtime_error(usage);
    return arguments;
}

static std::vector<Cover> ReadCovers(const std::string& file) {
    std::vector<Cover> covers;
    for (const CsvRow& row : ReadCsv(file)) {
        covers.push_back({row["chapter"], row["cover"], row.Number("top")});
        std::ranges::replace(covers.back().chapter, '-', '_');
    }
    return covers;
}

int main(int count, char** texts) try {
    const Arguments arguments = ReadArguments(count, texts);
    IMG_Init(IMG_INIT_WEBP | IMG_INIT_PNG | IMG_INIT_JPG);
    std::vector<std::string> faults;
    const Recipes recipes = ReadRecipes(arguments.recipes, faults);
    const std::vector<Scene> scenes = ReadScenes(arguments.gallery);

    std::ifstream self("/proc/self/exe", std::ios::binary);
    // Hashes the bytes of the running program itself, which Linux offers under this path.
    const PictureMaker maker(recipes, arguments.set, arguments.recipes + "/svg", PictureHash(std::string(std::istreambuf_iterator(self), {})));
    const Props props(maker, arguments.gallery);
    const std::string out = arguments.out + "/scenes";
    PicturePack old;
    old.Open(out);
    const Painter painter(props, old, ReadCovers(arguments.gallery + "/chapters.csv"), out);

    std::vector<Made> made(scenes.size());
    std::atomic<int> fresh = 0;
    std::filesystem::create_directories(out);
    // Each call writes only to its own element of a vector that already has its full size, so no
    // lock is needed; the shared counter is atomic. Rows keep the order of the scenes, whichever
    // is done first.
    InParallel(scenes.size(), [&](size_t i) {
        const uint64_t mark = painter.Mark(scenes[i]);
        made[i] = painter.Known(scenes[i], mark);
        if (!made[i].small.empty()) return;
        made[i] = painter.Make(scenes[i], mark);
        fresh++;
    });
    std::printf("%zu scenes, %d of them painted anew\n", scenes.size(), int(fresh));
    // With one fresh scene the pack is written whole again, including the pictures that Known kept
    // from the old one.
    if (fresh == 0) return 0;

    std::vector<PackItem> small;
    for (Made& one : made) std::ranges::move(one.small, std::back_inserter(small));
    // Cuts off the last number, so "icon_1_2_3" falls into the group "icon_1_2" with the other
    // icons of its scene. A name without "_" is a group of its own.
    for (PackItem& item : small) item.group = item.name.substr(0, item.name.rfind('_'));
    WritePack(out, small);
    const std::string tables = arguments.out + "/tables/findfaultdata/";
    WriteTable(tables + "findDiffLevelList.csv", "chapter,level,postList,sizeList,scaleList,pointsList", scenes, made, 1);
    WriteTable(tables + "findGoodsLevelInfos.csv", "chapter,level,postList,sizeList,polygonpoints", scenes, made, 2);
    WriteTable(tables + "puzzlePartList.csv", "chapter,level,postList,sizeList,laterList", scenes, made, 3);
    return 0;
} catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    return 1;
}
