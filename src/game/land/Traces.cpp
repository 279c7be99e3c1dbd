/*
 * At the first frame the land's table is searched for obstacles, and each gets a trace with a look
 * chosen once from its item, its ground and its neighbours. From then on a check each second
 * compares what should be seen with what is there, and creates or destroys pictures to match. The
 * tiles of the main map are asked anew each time, so a trace goes when something takes its place
 * and comes back later.
 */
#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <string>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/world/Grid.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"

namespace {
// What was cleared leaves something behind: a ring of flowers where a fir stood, a bench, a lamp, a signpost. Nothing of it
// is saved; the land's table tells what stood there. Flowers lie below the items, the rest makes room for them.
class Traces : public Component {
public:
    void OnFirstFrame() override;

private:
    struct Look {
        const char* picture;
        float height, foot;  // the picture's front corner, as a part of its height
        bool lies;
    };
    // The key is the cell as the table writes it, by which the tile is found again. The look
    // points into constants that live as long as the program, so it needs no owner.
    struct Trace {
        Cell cell;
        std::string key;
        const Look* look;
        Ref<Object> picture;
    };
    const Look* LookOf(const MapTileInfo& row) const;
    static bool Shows(const Trace& trace);
    void Update();
    void Show(Trace& trace);

    std::vector<Trace> m_traces;
};
}
COMPONENT(Traces, Component);

// Side by side with another there are only a few flowers or a bush.
const Traces::Look* Traces::LookOf(const MapTileInfo& row) const {
    static constexpr Look kFlowers{"land/flower_ring", 84, 0.02f, true}, kBench{"land/bench", 96, 0.06f, false},
        kLamp{"land/lamp", 74, -0.2f, false}, kSignpost{"land/signpost", 104, 0.02f, false},
        kQuiet[]{{"world/bush1", 34, -0.3f, true}, {"world/daisies0", 28, -0.5f, true}, {"world/bush2", 30, -0.4f, true}},
        kDrift{"world/drift", 26, -0.5f, true}, kShell{"world/scallop", 16, -1.1f, true};
    Cell cell = Cell::Of(row.localPos);
    bool isSnow = row.openIcon == "snow" || row.openIcon == "ice", isSand = row.openIcon == "sand" || row.openIcon == "dune";
    // Only traces already in the list count, so the first of a group gets a full look and those
    // beside it a small one.
    bool hasNeighbour = std::ranges::any_of(m_traces, [=](const Trace& other) {
        return std::abs(other.cell.x - cell.x) <= 1 && std::abs(other.cell.y - cell.y) <= 1;
    });
    // Drawn from the cell instead of by chance, so a place looks the same each time. Cell (3, 2)
    // gives 1027: 1027 % 3 = 1 picks the daisies, 1027 % 4 = 3 means no signpost.
    unsigned luck = unsigned(cell.x * 7 + cell.y * 3 + 1000);
    if (hasNeighbour)
        return isSnow ? &kDrift : isSand ? &kShell : &kQuiet[luck % std::size(kQuiet)];
    if (row.itemId == "1250" || row.itemId == "1280")
        return &kBench;
    if (row.itemId == "1290" || isSnow)
        return &kLamp;
    return row.itemId == "1270" && luck % 4 == 0 ? &kSignpost : &kFlowers;
}

void Traces::OnFirstFrame() {
    for (const auto& [type, cells] : LandRows::MainMapTypeTileDic())
        for (const auto& row : cells)
            if (Rec<ItemInfo> info = ItemRows::GetItemInfoById(row->itemId); type > 0 && info && info->IsObstacle())
                m_traces.push_back({Cell::Of(row->localPos), row->localPos, LookOf(*row), {}});
    Hooks::eachSecond.Add(this, [this] { Update(); });
    Update();
}

bool Traces::Shows(const Trace& trace) {
    auto tile = GlobalManager::mainMapCtl().GetMapTileInfoByLocal(trace.key);
    // What lies flat may stay under an item, while a bench or a lamp needs an empty tile. An
    // obstacle hides either.
    if (!tile || !tile->IsOpen() || tile->limit || !(tile->Empty() || trace.look->lies))
        return false;
    Rec<ItemInfo> info = ItemRows::GetItemInfoById(tile->itemId);
    return !info || !info->IsObstacle();
}

void Traces::Update() {
    for (Trace& trace : m_traces)
        if (bool shows = Shows(trace); shows && !trace.picture) {
            Show(trace);
        } else if (!shows && trace.picture) {
            trace.picture->Destroy();
            trace.picture = nullptr;
        }
}

void Traces::Show(Trace& trace) {
    Object* object = Object::Create("trace", &Owner());
    object->SetPivot({0.5f, trace.look->foot});
    object->SetPosition(Grid::ToWorld(trace.cell));
    auto& picture = object->Add<Sprite>();
    picture.SetPicture(trace.look->picture);
    picture.SetHeight(trace.look->height);
    picture.SetShadow(!trace.look->lies);
    picture.SetLayer(trace.look->lies ? Layer::zuidiceng : Layer::Default);
    // Standing ones are sorted by their cell: (1, 1) gets -2 and (3, 2) gets -5.
    picture.SetOrder(trace.look->lies ? 5 : -(trace.cell.x + trace.cell.y));
    object->SetAlpha(0);
    FadeTo(object, 1, 0.5f);
    trace.picture = object;
}
