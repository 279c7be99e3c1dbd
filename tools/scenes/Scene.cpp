/*
 * Reads the tables of scenes, things and finds and joins them into scenes, each with its things in
 * the order of the table. ReadScenes hands the rows to ReadScene and ReadThing and gathers what
 * they throw as text, so that one bad row doesn't hide the next. CheckFinds then compares the
 * scenes with the table of finds, and any fault gathered ends in a single exception.
 */
#include "Scene.h"

#include <algorithm>
#include <cstdio>
#include <set>
#include <stdexcept>

#include "Csv.h"
#include "Places.h"

int Scene::Finds() const {
    // Finds count from 0, so the highest plus one is their number; without any, the -1 gives 0.
    int most = -1;
    for (const Thing& thing : things) most = std::max(most, thing.find);
    return most + 1;
}

static Scene ReadScene(const CsvRow& row) {
    Scene scene;
    scene.id = row["id"];
    scene.place = row["place"];
    char more = 0;
    // A name such as table reads no number and leaves the game at 0. 1-2-3 reads three parts; 1-2
    // reads two and 1-2-3x four, and both are refused.
    const int numbers = std::sscanf(scene.id.c_str(), "%d-%d-%d%c", &scene.game, &scene.chapter, &scene.level, &more);
    if (numbers > 0 && (numbers != 3 || scene.game < 1 || scene.game > 3))
        throw std::runtime_error("an id is game-chapter-level, or a name, not " + scene.id);
    if (!IsPlace(scene.place)) throw std::runtime_error("no place " + scene.place);
    return scene;
}

static Thing ReadThing(const CsvRow& row) {
    Thing thing;
    thing.place = row.place;
    if (!row["find"].empty()) thing.find = int(row.Number("find"));
    thing.side = int(row.Number("side"));
    const std::string picture = row["picture"];
    const size_t colon = picture.find(':');
    thing.kind = picture.substr(0, colon == picture.npos ? 0 : colon);
    // Any other prefix, such as svg:, is part of the recipe, so the name then keeps the whole
    // text.
    if (thing.kind != "friend" && thing.kind != "furniture") thing.kind.clear();
    thing.name = thing.kind.empty() ? picture : picture.substr(colon + 1);
    thing.foot = {row.Number("x"), row.Number("y")};
    thing.size = row.Number("size");
    if (thing.size <= 0) throw std::runtime_error(picture + " has no size");
    thing.turn = row.Number("turn");
    thing.flip = row.Number("flip") != 0;
    thing.inAir = row["ground"] == "air";
    thing.look = row["look"];
    return thing;
}

// Every find has a reason, and every reason a thing.
static void CheckFinds(const std::vector<Scene>& scenes, const std::vector<CsvRow>& rows, std::string& faults) {
    // Sets, since several things may belong to one find.
    std::set<std::pair<std::string, int>> told, there;
    for (const CsvRow& row : rows) told.insert({row["scene"], int(row.Number("find"))});
    for (const Scene& scene : scenes)
        for (const Thing& thing : scene.things)
            if (thing.find >= 0) there.insert({scene.id, thing.find});
    for (const auto& [scene, find] : told)
        if (!there.contains({scene, find})) faults += scene + ": nothing stands for find " + std::to_string(find) + "\n";
    for (const auto& [scene, find] : there)
        if (!told.contains({scene, find})) faults += scene + ": nobody says what find " + std::to_string(find) + " is\n";
}

std::vector<Scene> ReadScenes(const std::string& folder) {
    std::string faults;
    auto each = [&](const std::string& table, auto&& read) {
        for (const CsvRow& row : ReadCsv(folder + "/" + table + ".csv")) {
            try {
                read(row);
            } catch (const std::exception& fault) {
                faults += row.place + ": " + fault.what() + "\n";
            }
        }
    };
    std::vector<Scene> scenes;
    // Scenes come first, because each thing looks up its scene by id. A refused scene is missing
    // from the list, so its things are reported too.
    each("scenes", [&](const CsvRow& row) { scenes.push_back(ReadScene(row)); });
    each("things", [&](const CsvRow& row) {
        const auto scene = std::ranges::find(scenes, row["scene"], &Scene::id);
        if (scene == scenes.end()) throw std::runtime_error("no scene " + row["scene"]);
        scene->things.push_back(ReadThing(row));
    });
    CheckFinds(scenes, ReadCsv(folder + "/finds.csv"), faults);
    if (!faults.empty()) throw std::runtime_error(faults);
    return scenes;
}
