// The main map with every land open and 2,000 items on it: what it costs while nothing moves, while much moves, to draw,
// and to merge. "most" is what each may cost, in the unit of its line. Where it is about single frames, the time is that
// of the game's own thread, so that neither drawing in software nor other programs count.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>

#include "bench/Play.h"
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sdl.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "game/board/BaseMoveCtl.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/BuildModel.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/rows/BookRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/IdleHint.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/tasks/Ways.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/ui/DialogManager.h"

// Plays the real game in a headless window and times it with Google Benchmark. Before anything is
// measured, main opens the app on a fresh store and lets FillMap bring the map into shape once.
// The benchmarks then run in the order in which they are registered, all on that one map, so each
// meets what those before it left behind; the last ones swap items and start events for good. Some
// time bare updates, others whole frames with input and dialogs, and they report counters beside
// the limit called "most".
static constexpr int kItems = 2000;
static constexpr float kFarthest = 7.5f;  // from which players see the land

namespace {
// What the drawing hands to the graphics library is written down here, to be drawn again without the game.
struct Call {
    // Only borrowed: a recorded call can be drawn again as long as this texture exists. The
    // vertices and indices are copies, since the caller's arrays need not outlive the call.
    SDL_Texture* texture;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
};
}
// Null except during the one frame that DrawnCalls records; the wrapper below writes only while it
// is set.
static std::vector<Call>* s_calls = nullptr;

// These two names belong to the linker's --wrap option: calls to SDL_RenderGeometry arrive at
// __wrap_, and __real_ leads on to the library.
extern "C" int __real_SDL_RenderGeometry(SDL_Renderer*, SDL_Texture*, const SDL_Vertex*, int, const int*, int);
extern "C" int __wrap_SDL_RenderGeometry(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Vertex* vertices,
                                         int vertexCount, const int* indices, int indexCount) {
    if (s_calls)
        s_calls->push_back({texture, {vertices, vertices + vertexCount}, {indices, indices + indexCount}});
    return __real_SDL_RenderGeometry(renderer, texture, vertices, vertexCount, indices, indexCount);
}

// How often the screen is filled
static double Screens(const std::vector<Call>& calls) {
    // Adds up the area of all quads within the window and divides it by the window's own area, so
    // 2 means that each pixel was painted twice on average.
    double pixels = 0;
    const Vec2 size = Window::Size();
    for (const Call& call : calls)
        for (size_t i = 0; i + 3 < call.vertices.size(); i += 4) {
            auto at = [&](size_t corner) { return call.vertices[i + corner].position; };
            auto [left, right] = std::minmax({at(0).x, at(1).x, at(2).x, at(3).x});
            auto [top, low] = std::minmax({at(0).y, at(1).y, at(2).y, at(3).y});
            // The part of the quad's bounding box that lies in the window. Once both sides are
            // above zero, the box itself has a width and a height too, so the division below can't
            // be by zero.
            float across = std::min(right, size.x) - std::max(left, 0.f), down = std::min(low, size.y) - std::max(top, 0.f);
            if (across <= 0 || down <= 0)
                continue;
            // The shoelace formula, which also holds for turned quads: a rectangle of 100 by 50
            // pixels gives 5,000.
            auto cross = [&](size_t a, size_t b) { return at(a).x * at(b).y - at(a).y * at(b).x; };
            double whole = std::abs(cross(0, 1) + cross(1, 2) + cross(2, 3) + cross(3, 0)) / 2;
            // The quad's area is cut by the share of its box that is in sight. One of 200 by 100
            // pixels with its left half outside counts 20,000 * 10,000 / 20,000 = 10,000. For
            // turned quads at the window's edge this is an estimate.
            pixels += whole * double(across * down) / double((right - left) * (low - top));
        }
    return pixels / double(size.x * size.y);
}

// Records the 21st of 21 frames in a row, so that what only the first frames after a change have
// to do is not in it. The pointer is cleared before the list is handed out, because it points at a
// local variable.
static std::vector<Call> DrawnCalls() {
    std::vector<Call> calls;
    for (int i = 0; i < 20; ++i)
        App::Draw();
    s_calls = &calls;
    App::Draw();
    s_calls = nullptr;
    return calls;
}

static double s_newMap = 0;  // screens, before any clouds have parted, in the snow: no other season has so much to draw

static void FillMap() {
    // The map is entered twice. With a closing time one day ahead it is measured as a new player
    // would see it in the snow; then the time goes back to 0 and the map is loaded again, and it
    // is this second one that is opened, filled and used by the benchmarks.
    Store::SetInt("christmasClosetime", int(Clock::Now() + Clock::kDay));
    EnterMap();
    Frames(60);
    s_newMap = Screens(DrawnCalls());
    Store::SetInt("christmasClosetime", 0);
    Pictures::Reset();
    EnterMap();
    Frames(60);
    OpenEveryLand();
    auto& board = *ItemCreateManager::Instance();
    static const char* const kChains[] = {"320", "420", "520", "620", "710", "801", "811"};
    // The seven kinds take turns, the eighth item being a "320" again. It ends at kItems, or
    // earlier when no more than three cells are left.
    for (int i = 0; board.Count() < kItems && GlobalManager::mainMapCtl().ManyCellsLeft() > 3; ++i)
        board.CreateItemByPosition(kChains[i % std::size(kChains)], {});
    // Four seconds of game time, for what the new items have set going to come to an end.
    Frames(240);
}

// One frame's steps written out singly, so that neither input nor drawing is in the time. The
// clock goes first, because the steps after it reckon with the new time, and removals come last,
// when the updates are through.
static void Update() {
    Clock::Step(1 / 60.f);
    Scene::RunFirstFrames();
    Scene::RunUpdates();
    Tasks::Step();
    Tweens::Step(1 / 60.f);
    Scene::RunLateUpdates();
    Canvas::FollowAll();
    Scene::RunRemovals();
}

static void UpdateIdle(benchmark::State& state) {
    for (auto _ : state)
        Update();
    state.counters["items"] = ItemCreateManager::Instance()->Count();
    // Of the 16,667 microseconds that a frame has at 60 a second, this is about 1.2 percent.
    state.counters["most"] = 200;
}
BENCHMARK(UpdateIdle)->Unit(benchmark::kMicrosecond);

static void Update800Tweens(benchmark::State& state) {
    const auto& items = Scene::Find("itemParent")->Children();
    // The loops have no end, so all 800 are still running however many iterations the library
    // chooses. There must be at least 800 items by now.
    for (size_t i = 0; i < 800; ++i)
        MoveLocalY(items[i], 0.1f, 0.5f).Relative().SetLoops(-1, Loop::BackAndForth).SetId("bench");
    for (auto _ : state)
        Update();
    // Without this the endless tweens would go on in every benchmark that follows.
    Tweens::KillId("bench");
    state.counters["most"] = 1000;
}
BENCHMARK(Update800Tweens)->Unit(benchmark::kMicrosecond);

// From the tap on "Find" to the arrow over one of them
static void FindThreeAlike(benchmark::State& state) {
    for (auto _ : state) {
        Frames(2);
        // Only the search itself is reported; the two frames before it run outside the measured
        // time.
        state.SetIterationTime(Seconds([] { Ways({Way::Mergeable()}).Lead(); }));
    }
    Frames(60);  // the map moves to the last ones
    state.counters["most"] = 1000;
}
// With manual time the library would repeat until the reported times add up to its minimum. As
// they are short and the frames around them are not counted, a fixed number keeps the run brief.
BENCHMARK(FindThreeAlike)->UseManualTime()->Iterations(100)->Unit(benchmark::kMicrosecond);

// The picture is complete only when a pixel of it can be read.
static void Finish() {
    // One pixel in RGBA32 takes four bytes: the size of this integer, and the pitch given below.
    uint32_t pixel;
    SDL_Rect corner{0, 0, 1, 1};
    SDL_RenderReadPixels(WindowRenderer(), &corner, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
}

// Compares the game's drawing with a bare replay of the same calls, at the view size given as the
// argument. The benchmark's own time covers both halves, so the figure to look at is "times bare":
// 3 ms against 2 ms gives 1.5, which is the limit.
static void DrawMap(benchmark::State& state) {
    View::Main()->SetSize(float(state.range(0)));
    const std::vector<Call> calls = DrawnCalls();
    double drawn = 0, bare = 0;
    for (auto _ : state) {
        // On the monotonic clock Seconds takes neither waits nor memory pages off, so here the
        // library's work and the wait in Finish do count, on both sides alike. Taking turns within
        // each iteration lets a slow moment of the machine fall on both.
        drawn += Seconds([] {
            Drawing::Draw(App::background);
            Finish();
        }, CLOCK_MONOTONIC);
        bare += Seconds([&] {
            SDL_RenderClear(WindowRenderer());
            // Goes straight to the library, past the wrapper, with nothing but the recorded
            // arrays.
            for (const Call& call : calls)
                __real_SDL_RenderGeometry(WindowRenderer(), call.texture, call.vertices.data(), int(call.vertices.size()),
                                          call.indices.data(), int(call.indices.size()));
            Finish();
        }, CLOCK_MONOTONIC);
    }
    View::Main()->SetSize(View::normalSize);
    state.counters["quads"] = Drawing::LastFrame().quads;
    state.counters["calls"] = Drawing::LastFrame().calls;
    state.counters["switches"] = Drawing::LastFrame().switches;
    state.counters["screens"] = Screens(calls);
    state.counters["screens of a new map"] = s_newMap;
    state.counters["times bare"] = drawn / bare;
    state.counters["most screens"] = 6;
    state.counters["most times"] = 1.5;
}
BENCHMARK(DrawMap)->Arg(5)->Arg(20)->Unit(benchmark::kMillisecond);

// Five cells side by side, with nothing on them that stands on several.
static std::vector<Cell> RoomForFive() {
    auto& tiles = GlobalManager::mainMapCtl().m_openDic;
    for (const auto& [key, tile] : tiles) {
        std::vector<Cell> cells;
        for (Cell step : {Cell{0, 0}, {0, 1}, {0, 2}, {1, 1}, {1, 0}}) {
            // Null where the neighbour is not among the open cells. Ordinary items on a cell are
            // no obstacle, since the caller destroys them.
            auto near = tiles.Get((Cell::Of(key) + step).Key());
            if (near && !near->limit && near->flagItemId.empty())
                cells.push_back(Cell::Of(near->localPos));
        }
        // Five entries mean that no step was left out, so each index stands for its step above.
        if (cells.size() == 5)
            return cells;
    }
    return {};
}

// From the finger's release to the end of the frame in which five items have become two. The disk goes on while the
// frame is drawn.
static void ReleaseAMerge(benchmark::State& state) {
    auto& board = *ItemCreateManager::Instance();
    const std::vector<Cell> cells = RoomForFive();
    if (cells.empty())
        return state.SkipWithError("there is no room");
    // Runs before each round, because the last merge has left its results on these cells, and once
    // more at the end.
    auto clear = [&] {
        for (Cell cell : cells)
            if (Object* item = board.GetItemByLoacl(cell))
                item->Send("DestroyItem");
    };
    auto at = [](Cell cell) { return View::ToScreen(Grid::Centre(cell)); };
    // The camera has to look at the cells, as the finger's places are reckoned from the world to
    // the screen.
    View::Main()->Owner().SetPosition(Grid::Centre(cells[0]));
    for (auto _ : state) {
        clear();
        GameData::Instance().playInfo->curExp = 0;  // a new level would cover the map
        for (Cell cell : cells)
            board.CreateItemByIdLocal("60", cell.Key());
        // Just over half a second for the new items to settle before one is touched.
        Frames(31);
        // Press, move and release are kept apart by frames, so that the game handles each of them
        // as it would a real drag.
        Input::Press(0, at(cells[4]));
        Frames(2);
        Input::Move(0, at(cells[0]));
        Frames(2);
        // Done ahead of the timed part, so that what earlier frames left for the store is not
        // charged to the merge.
        Store::Finish();
        state.SetIterationTime(Seconds([] {
            Input::Release(0);
            App::Frame(1 / 60.f);
        }));
        // A drag that did nothing would look very fast. Five of "60" must have left a "70" on the
        // cell where the finger let go, or the whole benchmark reports an error.
        if (GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cells[0].Key())->itemId != "70")
            return state.SkipWithError("nothing was merged");
    }
    clear();
    state.counters["most"] = 2;
}
BENCHMARK(ReleaseAMerge)->UseManualTime()->Iterations(50)->Unit(benchmark::kMillisecond);

// A cell further in each frame: previews of merges come and go.
static void CarryAnItem(benchmark::State& state) {
    auto item = ItemCreateManager::Instance()->GetItemByItemId("320")->Get<BaseMoveCtl>();
    // Copied before the drag, so that the path stays fixed while the item is carried.
    const Cell from = Cell::Of(item->Tile()->localPos);
    View::Main()->SetSize(12);
    View::Main()->Owner().SetPosition(Grid::Centre(from));
    Frames(31);
    Input::Press(0, View::ToScreen(Grid::Centre(from)));
    Frames(2);
    // The library reports a mean, in which one slow frame would vanish; the longest frame is what
    // a player notices.
    double longest = 0;
    for (int step = 0; auto _ : state) {
        // Walks a square of 15 by 15 cells around the start, row by row: step 0 is {-7, -7}, step
        // 112 is the start itself and step 224 is {7, 7}. The 225 iterations below cover it
        // exactly once, so the two numbers belong together.
        Input::Move(0, View::ToScreen(Grid::Centre(from + Cell{step % 15 - 7, step / 15 - 7})));
        longest = std::max(longest, 1000 * Seconds([] { App::Frame(1 / 60.f); }));
        ++step;
    }
    Input::Release(0);
    Frames(60);
    View::Main()->SetSize(View::normalSize);
    state.counters["longest"] = longest;
    state.counters["most"] = 8;
}
BENCHMARK(CarryAnItem)->Unit(benchmark::kMillisecond)->Iterations(225);

// A player looks around, gets new items and opens dialogs.
static void LongestFrame(benchmark::State& state) {
    // The benchmarks normally run blind; here frames are drawn, since drawing is part of what can
    // make one long. It is set back at the end for those that follow.
    App::SetBlind(false);
    double longest = 0;
    auto play = [&](int count) {
        for (int i = 0; i < count; ++i)
            longest = std::max(longest, Seconds([] { App::Frame(1 / 60.f); }));
    };
    auto& board = *ItemCreateManager::Instance();
    Vec3 eye = View::Main()->Owner().Position();
    for (int i = 0; i < 20; ++i)
        App::Draw();
    for (auto _ : state) {
        // One round on a circle with a radius of 6, in about 314 frames that each move the camera
        // by 6 * 0.02 = 0.12.
        for (float turn = 0; turn < 6.28f; turn += 0.02f) {
            View::Main()->Owner().SetPosition({eye.x + 6 * std::cos(turn), eye.y + 6 * std::sin(turn), eye.z});
            play(1);
        }
        // Both the coming and the going of an item are watched, for 20 and 10 frames.
        for (int i = 0; i < 10; ++i) {
            Object* item = board.CreateItemByPosition("320", {});
            play(20);
            item->Send("DestroyItem");
            play(10);
        }
        for (const char* name : {"SettingDlg", "DailyTaskDlg"}) {
            Object* dialog = DialogManager::Open(name);
            play(60);
            dialog->Destroy();
            play(10);
        }
    }
    View::Main()->Owner().SetPosition(eye);
    App::SetBlind(true);
    state.counters["longest"] = longest * 1000;
    state.counters["most"] = 8;
}
BENCHMARK(LongestFrame)->Iterations(1)->Unit(benchmark::kMillisecond);

// With the wheel over the whole land, and back: what was seen near comes in another size, and much comes into sight.
static void ZoomOut(benchmark::State& state) {
    App::SetBlind(false);
    for (int i = 0; i < 60; ++i)
        App::Draw();
    double longest = 0;
    int slow = 0, zooming = 0, after = 0, atRest = 0;
    for (auto _ : state)
        for (int frame = 0; frame < 240; ++frame) {
            // The way out and back as a share from 0 to 1: frame 45 is halfway, from frame 90 on
            // the view stays at kFarthest for a while, and frame 239 is back at 1/90.
            float way = std::min(1.f, float(frame < 120 ? frame : 240 - frame) / 90);
            View::Main()->SetSize(View::normalSize + (kFarthest - View::normalSize) * way);
            double took = 1000 * Seconds([] { App::Frame(1 / 60.f); });
            longest = std::max(longest, took);
            slow += took > 8;
            // The highest count is kept separately for the frames on the way and for those at the
            // farthest size.
            int& switches = way < 1 ? zooming : after;
            switches = std::max(switches, Drawing::LastFrame().switches);
            if (frame == 149)  // the last before it goes back
                atRest = Drawing::LastFrame().switches;
        }
    View::Main()->SetSize(View::normalSize);
    App::SetBlind(true);
    state.counters["frames over 8 ms"] = slow;
    state.counters["switches"] = zooming;
    state.counters["switches while it moves"] = after;
    state.counters["switches at rest"] = atRest;
    state.counters["longest"] = longest;
    state.counters["most"] = 8;
}
BENCHMARK(ZoomOut)->Iterations(1)->Unit(benchmark::kMillisecond);

// Until a dialog has come in
static void OpenADialog(benchmark::State& state, const std::function<Object*()>& open) {
    double longest = 0;
    auto watch = [&](const std::function<void()>& frame) {
        longest = std::max(longest, Seconds(frame));
    };
    App::SetBlind(false);
    for (int i = 0; i < 20; ++i)
        App::Draw();
    for (auto _ : state) {
        Object* dialog = nullptr;
        // The opening and its first frame are one measurement, because a player waits for both
        // together.
        watch([&] {
            dialog = open();
            Frames(1);
        });
        for (int i = 0; i < 60; ++i)
            watch([] { Frames(1); });
        dialog->Destroy();
        // Not watched: the old dialog is gone before the next one opens.
        Frames(10);
    }
    App::SetBlind(true);
    state.counters["longest"] = longest * 1000;
    state.counters["most"] = 8;
}

static Object* OpenAHundredRewards() {
    return DialogManager::Call("OpenNewRewardDialog", std::vector<ItemReawrdInfo>(100, {60, 1}));
}
BENCHMARK_CAPTURE(OpenADialog, AHundredRewards, OpenAHundredRewards)->Iterations(3)->Unit(benchmark::kMillisecond);

// Everything has been found, and the last gift waits.
static Object* OpenThePictureBook() {
    auto& records = GameData::Instance().tujianRewardList;
    // Rebuilt at each opening, within the watched time, and left like this afterwards. The book
    // needs at least one row, since the last record is changed below.
    records.clear();
    for (const auto& entry : BookRows::listTuJian())
        records.push_back(std::make_shared<TuJianRewardInfo>(TuJianRewardInfo{entry->itemId, 2}));
    records.back()->state = 1;
    return DialogManager::Call("OpenTuJian");
}
BENCHMARK_CAPTURE(OpenADialog, ThePictureBook, OpenThePictureBook)->Iterations(3)->Unit(benchmark::kMillisecond);

static Object* OpenTheGallery() { return DialogManager::Call("OpenFindFaultDlg", 1); }
BENCHMARK_CAPTURE(OpenADialog, TheGallery, OpenTheGallery)->Iterations(3)->Unit(benchmark::kMillisecond);

static Object* OpenAPicture() {
    FindFaultDataCtl::Instance().findFaultData->findgoodguideindex = 9;
    return DialogManager::Call("OpenFindGoodsDlg", "2,1,1");
}
BENCHMARK_CAPTURE(OpenADialog, APicture, OpenAPicture)->Iterations(3)->Unit(benchmark::kMillisecond);

// All 96 pieces lie about on the table, and one is carried across it, dropped and taken up again.
static void LayAJigsaw(benchmark::State& state) {
    auto info = FindFaultDataCtl::Instance().GetFindFualtInfo(Jigsaws, 101, 4, true);
    for (int i = 0; i < 96; ++i) {
        // Scattered by arithmetic instead of chance, so every run has the same table. As 37 shares
        // no factor with 1,000, no two pieces have the same x: piece 27 lies at 999 and piece 28
        // at 36.
        PieceInfo piece{i, {float(i * 37 % 1000), -float(i * 53 % 560), 0}, {i}};
        info->waitPieces.push_back(std::make_shared<PieceInfo>(piece));
    }
    App::SetBlind(false);
    double longest = 0;
    auto watch = [&] { longest = std::max(longest, Seconds([] { App::Frame(1 / 60.f); })); };
    Object* table = DialogManager::Call("OpenPuzzleDlg", "3,101,4");
    for (int i = 0; i < 60; ++i)
        watch();
    // Takes the longest frame of the opening and starts again from 0, so that "longest" below is
    // about the carrying alone.
    state.counters["opening"] = std::exchange(longest, 0) * 1000;
    auto board = table->Find("view/pieceroot");
    for (int step = 0; auto _ : state) {
        // An ellipse with x from 100 to 900 and y from -500 to -60, within the area where the
        // pieces lie. One round takes about 126 frames.
        Vec3 place = board->ToWorld({500 + 400 * std::cos(float(step) / 20), -280 + 220 * std::sin(float(step) / 20)});
        // Rounds of 40 frames: press in the first, move in the others, release in the last. The
        // piece is looked up anew each time, because the drop before has moved it.
        if (step % 40 == 0)
            Input::Press(0, View::ToScreen(board->ChildAt(board->ChildCount() - 1)->Position()));
        else
            Input::Move(0, View::ToScreen(place));
        if (step % 40 == 39)
            Input::Release(0);
        watch();
        ++step;
    }
    Input::Release(0);
    Frames(5);
    // Read while the table is still open, so that the numbers include the pieces.
    state.counters["quads"] = Drawing::LastFrame().quads;
    state.counters["calls"] = Drawing::LastFrame().calls;
    table->Destroy();
    Frames(5);
    App::SetBlind(true);
    state.counters["longest"] = longest * 1000;
    state.counters["most"] = 4;
}
BENCHMARK(LayAJigsaw)->Unit(benchmark::kMillisecond)->Iterations(400);

// In the place of as many other items
static void Update200Fields(benchmark::State& state) {
    auto& board = *ItemCreateManager::Instance();
    auto& fields = FarmModel::Instance();
    // The cells are collected first and changed afterwards, so that no item is replaced while the
    // map's dictionary is being walked.
    std::vector<std::string> cells;
    for (const auto& [cell, tile] : GlobalManager::mainMapCtl().m_openDic)
        if (Rec<ItemInfo> info = ItemRows::GetItemInfoById(tile->itemId); info && !info->composeId.empty())
            cells.push_back(cell);
    // With 3 fields there already, 197 are added. The minimum keeps the unsigned difference from
    // wrapping when there are more than 200. The map must offer that many cells.
    cells.resize(200 - std::min<size_t>(200, fields.farmStateList.size()));  // there may be some already
    for (const std::string& cell : cells) {
        board.GetItemByLocal(cell)->Send("DestroyItem");
        // The field's record is made and its job begun before the item is put on the cell.
        auto field = fields.Create("990", cell);
        fields.Harvested(field);
        FarmStateInfo::JobOf(field).Begin(1'000'000);
        board.CreateItemByIdLocal("990", cell);
    }
    Frames(60);
    for (auto _ : state)
        Update();
    state.counters["fields"] = double(fields.farmStateList.size());
    state.counters["most"] = 200;
}
BENCHMARK(Update200Fields)->Unit(benchmark::kMicrosecond);

// The server names all timed events; those that don't exclude each other run. What they show over the map is put away.
static void UpdateWithEvents(benchmark::State& state) {
    for (TimedEvent* event : TimedEvent::All())
        for (int id : event->GetPlan().ids) {
            auto entry = std::make_shared<ActivityServerInfo>();
            entry->activity_number = id;
            entry->scope = 1;
            entry->activity_time = std::to_string(Clock::Now());
            entry->activity_param = "0,1,2";
            // Kept by id, so events whose plans share one also share the entry.
            CommondInfo::activityDic[id] = entry;
        }
    GameData::Instance().playInfo->playerLevel = 30;
    // A minute of game time, cleared up after each second, as events may open something at any
    // point in it.
    for (int second = 0; second < 60; ++second) {
        Frames(60);
        for (Object* part : Scene::Find("Canvas")->Children())
            if (part->Name() != "PrefabmainPanel")
                part->Destroy();
    }
    for (auto _ : state)
        Update();
    const auto& events = TimedEvent::All();
    // Counts those that are really open, which can be fewer than were named above.
    state.counters["events"] = double(std::count_if(events.begin(), events.end(), [](TimedEvent* event) { return event->IsOpen(); }));
    state.counters["most"] = 200;
}
BENCHMARK(UpdateWithEvents)->Unit(benchmark::kMicrosecond);

// When somebody lets a full map be, with so little in sight that all kinds are counted
static void HintOnAFullMap(benchmark::State& state) {
    constexpr const char *kThing = "320", *kSite = "312";
    constexpr int kSites = 250;
    auto& board = *ItemCreateManager::Instance();
    auto things = board.GetMergeable();
    // Needs at least that many mergeable items, since a longer list would be filled up with null
    // pointers.
    things.resize(kSites);
    for (Object* thing : things) {
        // A copy, because the item that leads to this tile is destroyed in the next line.
        const std::string cell = thing->Get<BaseMoveCtl>()->Tile()->localPos;
        thing->Send("DestroyItem");
        board.Sites().CreateBuildInfo(*ItemRows::GetItemInfoById(kSite), cell);
        board.CreateItemByIdLocal(kSite, cell);
    }
    // Null means that no place was found, and only then is the map full.
    while (board.CreateItemByPosition(kThing, {}))
        ;
    Frames(300);  // nothing is pointed at any more
    auto hint = Scene::Find<IdleHint>();
    for (auto _ : state) {
        // Far from the land, so that no item is in sight. The clock then jumps ten seconds, so
        // that each call meets a player who has done nothing for a while; only the call itself is
        // timed.
        View::Main()->Owner().SetPosition({1000, 0});
        Clock::Step(10);
        state.SetIterationTime(Seconds([&] { hint->OnUpdate(); }));
    }
    state.counters["items"] = board.Count();
    state.counters["most"] = 1000;
}
BENCHMARK(HintOnAFullMap)->UseManualTime()->Iterations(50)->Unit(benchmark::kMicrosecond);

int main(int count, char** arguments) {
    // A writable array, because mkdtemp puts the real name in place of the X's; the same array
    // then names the folder to remove. A new folder for each run means that no earlier progress is
    // loaded.
    char folder[] = "/tmp/fablemere-bench-XXXXXX";
    std::string store = std::string(mkdtemp(folder)) + "/progress";
    if (!App::Open({.content = CONTENT, .assets = ASSETS, .store = store, .headless = true, .blind = true}))
        return 1;
    // Comes before the library looks at its arguments, so the map is filled even if only one
    // benchmark is chosen.
    FillMap();
    Drawing::patience = Drawing::usualPatience / 4;  // as on a phone four times slower, for which all limits leave room
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    // Closed before the folder is removed, as the store lies in it.
    App::Close();
    std::filesystem::remove_all(folder);
}
