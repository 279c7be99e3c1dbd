// How fast the engine is on a big map: 2,000 cells and items, some of them figures. `make bench` runs it; with a file's
// name behind --shot it saves a picture of the map instead.

#include <SDL.h>
#include <benchmark/benchmark.h>

#include <cstring>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Image.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Sdl.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/world/TileMap.h"

// Times the engine on scenes made here, without the game's rules or saved progress. BuildMap lays
// out ground, fog and one object per cell, 45 * 45 = 2,025 on the big map. Each benchmark first
// clears the scene and builds its own, so they don't build on each other's objects. Some time
// updates, others drawing, and DrawItemsBare gives the plain cost against which DrawItems can be
// held. Depending on its arguments, main runs them or saves a picture.
constexpr int kSide = 45;
static const char* const kThings[] = {"world/tuft0", "world/daisies1", "world/daisies3", "world/pebbles", "skin/star_bit"};

// A square island with something on each cell; the far corner lies in the fog.
static std::vector<Object*> BuildMap(int side, const std::vector<std::string>& pictures) {
    Scene::Clear();
    Random::Seed(7);
    Object::Create("MainCamera")->Add<View>();
    TileMap& ground = Object::Create("ground")->Add<TileMap>();
    TileMap& fog = Object::Create("fog")->Add<TileMap>();
    fog.SetLayer(Layer::feiji, 0);
    Object* parent = Object::Create("itemParent");
    std::vector<Object*> items;
    int half = side / 2;
    // With a side of 45 both axes run from -22 to 22; an even side has one cell more below zero
    // than above.
    for (int x = -half; x < side - half; ++x)
        for (int y = -half; y < side - half; ++y) {
            Cell cell{x, y};
            // The first test wins: {1, 2} gives 1 + 6 = 7 and is meadow. On the big map sand
            // begins at y = 19, left of the middle.
            ground.Set(cell, (x * x + y * 3) % 7 == 0 ? "meadow" : y > half - 4 && x < 0 ? "sand" : "grass");
            // With half = 22 this is where x + y exceeds 29.
            if (x + y > half + half / 3)
                fog.Set(cell, "fog");
            Object* item = Object::Create(cell.Key(), parent);
            item->SetLocalPosition(Grid::Stand(cell));
            items.push_back(item);
            const std::string& picture = pictures[size_t(Random::Range(0, int(pictures.size())))];
            if (picture.empty())
                continue;
            Sprite& sprite = item->Add<Sprite>();
            sprite.SetPicture(picture);
            sprite.SetHeight(60);
            sprite.SetShadow(true);
            // A higher order is painted later, so things with a smaller x + y cover those behind
            // them.
            sprite.SetOrder(-(x + y));
        }
    // One frame here, so that what new objects do in their first frame is not measured with the
    // rest.
    App::Frame(0.016f);
    return items;
}

static std::vector<Object*> BigMap() { return BuildMap(kSide, {kThings, kThings + std::size(kThings)}); }

static void UpdateIdle(benchmark::State& state) {
    BigMap();
    for (auto _ : state) {
        Clock::Step(1 / 60.f);
        Scene::RunFirstFrames();
        Scene::RunUpdates();
        Tasks::Step();
        Tweens::Step(1 / 60.f);
        Scene::RunLateUpdates();
        Canvas::FollowAll();
        Scene::RunRemovals();
    }
}
BENCHMARK(UpdateIdle)->Unit(benchmark::kMicrosecond);

static void Update800Tweens(benchmark::State& state) {
    auto items = BigMap();
    for (int i = 0; i < 800; ++i)
        MoveLocalY(items[size_t(i)], 1, 0.5f).Relative().SetLoops(-1, Loop::BackAndForth);
    for (auto _ : state) {
        Clock::Step(1 / 60.f);
        // Unlike UpdateIdle, this times the clock and the tweens alone.
        Tweens::Step(Clock::Delta());
    }
    // The tweens have no end and belong to items that the next scene clears away.
    Tweens::Clear();
}
BENCHMARK(Update800Tweens)->Unit(benchmark::kMicrosecond);

// The picture is complete only when a pixel of it can be read.
static void Finish() {
    uint32_t pixel;
    SDL_Rect corner{0, 0, 1, 1};
    SDL_RenderReadPixels(WindowRenderer(), &corner, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
}

static void DrawFrame() {
    Drawing::Draw(App::background);
    Finish();
}

static void DrawMap(benchmark::State& state) {
    BigMap();
    View::Main()->SetSize(30);  // all of it in sight
    for (auto _ : state)
        DrawFrame();
    state.counters["quads"] = Drawing::LastFrame().quads;
    state.counters["calls"] = Drawing::LastFrame().calls;
}
BENCHMARK(DrawMap)->Unit(benchmark::kMicrosecond);

static void DrawMapWhileOneMoves(benchmark::State& state) {
    auto items = BigMap();
    View::Main()->SetSize(30);
    float x = 0;
    for (auto _ : state) {
        // Everything else stays as it is, so the difference from DrawMap is what a single moving
        // object costs.
        items[0]->SetLocalPosition({x += 0.001f, 0, -4});
        DrawFrame();
    }
}
BENCHMARK(DrawMapWhileOneMoves)->Unit(benchmark::kMicrosecond);

// One tile of the big map changes in each frame. The camera looks elsewhere, so that only the change is measured.
static void ChangeTile(benchmark::State& state) {
    BigMap();
    View::Main()->Owner().SetPosition({1000, 0});
    TileMap& ground = *Scene::Find<TileMap>();
    // Paints the whole map once outside the measurement.
    DrawFrame();
    bool sand = false;
    for (auto _ : state) {
        // Takes turns, so that each iteration is a real change. The cell starts as grass, since (9
        // + 9) % 7 is 4, and the first change makes it sand.
        ground.Set({3, 3}, (sand = !sand) ? "sand" : "grass");
        Drawing::Draw(App::background);
    }
    state.counters["painted"] = Drawing::LastFrame().painted;
}
BENCHMARK(ChangeTile)->Unit(benchmark::kMicrosecond);

// Two hundred that breathe: each is painted anew in every frame.
static void DrawCrowd(benchmark::State& state) {
    Scene::Clear();
    Object::Create("MainCamera")->Add<View>();
    for (int i = 0; i < 200; ++i) {
        Figure& figure = Object::Create("figure")->Add<Figure>();
        // Twenty in a row and ten rows, from {-8, -5} to {7.2, 3.1}. The division by 20 is meant
        // to be whole, as it gives the row.
        figure.Owner().SetPosition({float(i % 20) * 0.8f - 8, float(i / 20) * 0.9f - 5});
        figure.SetData("skin/star_bit");
    }
    for (auto _ : state) {
        Clock::Step(1 / 60.f);
        Scene::RunUpdates();
        DrawFrame();
    }
}
BENCHMARK(DrawCrowd)->Unit(benchmark::kMicrosecond);

// 2,000 things with their shadows, and nothing else.
static std::vector<Object*> ItemsAlone() {
    // Switches off ground and fog, then draws two frames, so that the measured ones don't include
    // the change.
    auto items = BigMap();
    for (TileMap* map : Scene::FindAll<TileMap>())
        map->Owner().SetActive(false);
    View::Main()->SetSize(30);
    DrawFrame();
    DrawFrame();
    return items;
}

static void DrawItems(benchmark::State& state) {
    ItemsAlone();
    for (auto _ : state)
        DrawFrame();
    state.counters["quads"] = Drawing::LastFrame().quads;
    state.counters["calls"] = Drawing::LastFrame().calls;
}
BENCHMARK(DrawItems)->Unit(benchmark::kMicrosecond);

// The same pictures at the same places when nothing keeps books: one plain copy after the other.
static void DrawItemsBare(benchmark::State& state) {
    struct Copy {
        SDL_Texture* texture;
        SDL_Rect from;
        SDL_FRect to;
    };
    std::vector<Copy> copies;
    // Pixels for each unit of the world: a view size of 30 is half the height, so 60 units fill
    // the window. It has to change together with the size in ItemsAlone.
    float zoom = Window::Size().y / 60;
    std::vector<PaintedQuad> quads;
    auto take = [&](const Object& item) {
        // The exchange empties the list for the next painter, so that no quad is copied twice.
        for (const PaintedQuad& quad : std::exchange(quads, {})) {
            Vec2 low = View::ToScreen(item.ToWorld(quad.places[0]));
            Vec2 high = View::ToScreen(item.ToWorld(quad.places[2]));
            // Corners 0 and 2 are the lower left and upper right in the world. In the texture y
            // runs downwards, so the rectangle starts at corner 1, the upper left, and ends at
            // corner 3.
            Vec2 from = quad.uvs[1], size = quad.uvs[3] - quad.uvs[1];
            copies.push_back({Atlas::Texture(quad.texture), {int(from.x), int(from.y), int(size.x), int(size.y)},
                              {low.x, Window::Size().y - high.y, high.x - low.x, high.y - low.y}});
        }
    };
    auto items = ItemsAlone();
    // Follows the sprites' order, with equal ones staying as they were. All shadows are taken
    // before the first item, so that none falls on a picture.
    std::stable_sort(items.begin(), items.end(),
                     [](Object* a, Object* b) { return a->Get<Sprite>()->Order() < b->Get<Sprite>()->Order(); });
    for (Object* item : items) {
        Painter(quads, zoom).DrawShadow({item->Box().Centre().x, item->Box().y}, item->Size().x * 0.9f);
        take(*item);
    }
    for (Object* item : items) {
        Painter(quads, zoom).Draw(*Pictures::Find(item->Get<Sprite>()->PictureName()), item->Box());
        take(*item);
    }
    for (auto _ : state) {
        SDL_RenderClear(WindowRenderer());
        for (const Copy& copy : copies)
            SDL_RenderCopyF(WindowRenderer(), copy.texture, &copy.from, &copy.to);
        Finish();
    }
    state.counters["quads"] = double(copies.size());
}
BENCHMARK(DrawItemsBare)->Unit(benchmark::kMicrosecond);

static void BuildAndDestroy(benchmark::State& state) {
    // BuildMap begins by clearing the scene, so each round also destroys the map of the one
    // before.
    for (auto _ : state)
        BigMap();
}
BENCHMARK(BuildAndDestroy)->Unit(benchmark::kMillisecond);

static void Shoot(const char* file) {
    // Three of the five choices are empty, which leaves about three cells in five bare.
    BuildMap(11, {"", "", "", "world/tuft1", "skin/star_bit"});
    int i = 0;
    for (auto [data, clip] : {std::pair("xiaohongmao2", "cheer"), {"gong0", "work2"}, {"animal", "stand"}, {"tiane", "dance"}}) {
        Figure& figure = Object::Create(data, Scene::Find("itemParent"))->Add<Figure>();
        // The four stand 1.7 apart, at x = -2.6, -0.9, 0.8 and 2.5.
        figure.Owner().SetLocalPosition({float(i++) * 1.7f - 2.6f, 0.4f});
        figure.SetHeight(110);
        figure.SetData(data);
        figure.Play(0, clip, true);
    }
    // Half a second in one step, so that the clips are shown in motion and not at their first
    // pose.
    App::Frame(0.5f);
    Window::Screenshot(file);
}

int main(int count, char** arguments) {
    AppOptions options;
    options.headless = true;
    options.content = CONTENT;
    options.assets = ASSETS;
    if (!App::Open(options))
        return 1;
    // A --shot without a file's name behind it goes on to the benchmarks, as arguments[2] would
    // not be there.
    if (count > 2 && !std::strcmp(arguments[1], "--shot")) {
        Shoot(arguments[2]);
    } else {
        benchmark::Initialize(&count, arguments);
        benchmark::RunSpecifiedBenchmarks();
    }
    App::Close();
}
