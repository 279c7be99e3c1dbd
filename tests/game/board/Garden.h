/*
 * Builds a small playable map from the shared board classes, and a fixture that plays it by touch.
 * Its progress lies in GardenModel, as one saved record and one board of cells; Garden,
 * GardenLand, the lists of sites and chests, and Stump all work on that. GardenTest lays out the
 * land, sets the scene builder and enters the scene. Tests then press, tap and drag cells through
 * Input, and frames must run before the effects can be seen.
 */
#pragma once

#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/FellingItem.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemTaps.h"
#include "game/board/LandAreas.h"
#include "game/board/OrdinaryItem.h"
#include "game/core/GameData.h"
#include "tests/game/GameTest.h"

// A small map of its own, made of nothing but what every map shares. It has a bed of five cells by five, and one more
// behind clouds; its stamina, its stars and all that it remembers are in a record of its own.

struct StumpInfo {
    // The key of the stump's cell, by which RecordAt finds the record again.
    std::string place;
    int done = 0, phase = 0, lasts = 0, films = 0;
    int64_t since = 0;
    std::vector<std::string> inside;
    RECORD(StumpInfo, place, done, phase, lasts, films, since, inside);
};

struct GardenInfo {
    int stamina = 20, stars = 0;
    // Types of the areas that have been opened: Remember adds to them, HasOpened looks them up.
    std::vector<int> areas;
    std::vector<Rec<BuildInfo>> sites;
    std::vector<Rec<BoxStateInfo>> chests;
    std::vector<Rec<StumpInfo>> stumps;
    RECORD(GardenInfo, stamina, stars, areas, sites, chests, stumps);
};

struct GardenModel {
    // Made at the first call and kept until the program ends, so tests share it; GardenTest::Enter
    // reads it anew from what is saved.
    static GardenModel& Instance() {
        static GardenModel model;
        return model;
    }
    Saved<Rec<GardenInfo>> info{"GardenInfo", WhenMissing::CreateEmpty, {}};
    GameMapInfoManager cells{"Garden", {}};
};
inline Saved<Rec<GardenInfo>>& TheGarden() { return GardenModel::Instance().info; }

// Hands out the record's own list, not a copy, so a change to it is a change to the garden. Save
// writes the whole garden, not just the sites.
struct GardenSites : BuildSites {
    std::vector<Rec<BuildInfo>>& List() override { return TheGarden()->sites; }
    void Save() override { TheGarden().Save(); }
};
struct GardenChests : OpenChests {
    std::vector<Rec<BoxStateInfo>>& List() override { return TheGarden()->chests; }
    void Save() override { TheGarden().Save(); }
};

class Garden : public ItemCreateFactory {
public:
    // Static, so a test can fill these before the scene has made its Garden. They keep their
    // content from test to test, since SetUp doesn't clear them.
    static inline ItemClasses items;
    static inline ItemTaps taps;

    GameMapInfoManager& Map() const override { return GardenModel::Instance().cells; }
    BuildSites& Sites() const override {
        static GardenSites sites;
        return sites;
    }
    OpenChests& Chests() const override {
        static GardenChests chests;
        return chests;
    }
    const ItemClasses& Classes() const override { return items; }
    const ItemTaps& Taps() const override { return taps; }
    // A closed cell takes no touch unless a test sets answersUnderClouds.
    bool TakesTouch(const MapTileInfo& tile) const override { return tile.IsOpen() || answersUnderClouds; }
    static inline bool answersUnderClouds = false;
    bool HasStamina(int amount) override { return TheGarden()->stamina >= amount; }
    // Takes the amount without asking whether it is there; HasStamina has to be asked first.
    void SpendStamina(int amount, Vec3) override {
        TheGarden()->stamina -= amount;
        TheGarden().Save();
    }
    void Pay(const ItemInfo& info, Vec3) override {
        TheGarden()->stars += info.addExp;
        TheGarden().Save();
    }

protected:
    void AddOrdinary(Object& item) const override { item.Add<OrdinaryItem>(); }
    BaseMoveCtl& AddMove(Object& item) const override { return item.Add<BaseMoveCtl>(); }
};

class GardenLand : public LandAreas {
public:
    void OnFirstFrame() override {
        Begin(1);
        ShowLand();
    }
    static inline Areas land;
    static inline std::function<int(const MapTileInfo& row)> waits;  // where it opens cell by cell

protected:
    // While a test has set waits, its answer replaces the shared rule for every row; an empty
    // function brings that rule back.
    int StateOf(const MapTileInfo& row) const override { return waits ? waits(row) : LandAreas::StateOf(row); }
    const Areas& Land() const override { return land; }
    bool HasOpened(int type) const override { return Holds(TheGarden()->areas, type); }
    void Remember(int type) override {
        TheGarden()->areas.push_back(type);
        TheGarden().Save();
    }
};

// Two steps: the first takes a minute and gives two coins, the last nothing but what it leaves.
class Stump : public FellingItem {
protected:
    std::vector<Step> Steps() const override { return {{3, 60, 0, 0, ""}, {4, 0, 0, 0, "330"}}; }
    // Finds the stump's record by its cell, or adds a fresh one, so after this call m_info is set,
    // as Rolled and RemoveRecord need.
    Progress RecordAt(const std::string& cell) override {
        m_info = First(TheGarden()->stumps, [&](const auto& info) { return info->place == cell; });
        if (!m_info) {
            m_info = std::make_shared<StumpInfo>();
            m_info->place = cell;
            TheGarden()->stumps.push_back(m_info);
        }
        // Each pair points at one field but shares ownership of the whole record, so the pointers
        // hold even after the record has left the list. The order is that of Progress: since comes
        // before films here, unlike in StumpInfo.
        return {{m_info, &m_info->place}, {m_info, &m_info->done},  {m_info, &m_info->phase}, {m_info, &m_info->lasts},
                {m_info, &m_info->since}, {m_info, &m_info->films}, {m_info, &m_info->inside}, [] { TheGarden().Save(); }};
    }
    void RemoveRecord() override {
        // Compares pointers, so only this very record goes, not another with equal content.
        std::erase(TheGarden()->stumps, m_info);
        TheGarden().Save();
    }
    // The coins of the first step come from here rather than from Steps: once one step is done,
    // they replace whatever was rolled. After the last step the drops stay as they are.
    void Rolled(std::vector<std::string>& drops) override {
        if (m_info->done == 1)
            drops = {"1960", "1960"};
    }

private:
    Rec<StumpInfo> m_info;
};

// It takes in drops of water, of which it is full.
class Well : public BaseItem {
public:
    bool TakesIn(const BaseMoveCtl& dropped) const override { return dropped.Info()->itemId == "320"; }
    // A drop is gone once it is taken in, and the added star is what a test can count.
    void TakeIn(BaseMoveCtl& dropped) override {
        ++TheGarden()->stars;
        dropped.DestroyItem();
    }
};

class GardenTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // These are static and outlive a test. Without the clearing, each test would append
        // another 25 rows to both areas.
        GardenLand::land.clear();
        GardenLand::waits = nullptr;
        Garden::answersUnderClouds = false;
        for (int area : {1, 2})
            for (int x = 0; x < 5; ++x)
                for (int y = 0; y < 5; ++y) {
                    auto row = std::make_shared<MapTileInfo>();
                    // The second area lies to the right of the first: its x runs from 0 + 5 to 4 +
                    // 5.
                    row->localPos = Cell{x + 5 * (area - 1), y}.Key();
                    row->tileType = area;
                    row->openIcon = row->limitIcon = "grass";
                    GardenLand::land[area].push_back(row);
                }
        RowAt({6, 2})->itemId = "320";
        RowAt({0, 4})->itemId = "1250";
        // In a row of the land isMove = 1 means that the cell is locked, whatever the name
        // suggests.
        for (Cell locked : {Cell{1, 4}, Cell{0, 3}})
            RowAt(locked)->isMove = 1;
        // Must be set before Enter, whose Scene::Load needs it to fill the scene.
        Scene::SetBuilder([](const std::string&) {
            Object* camera = Object::Create("MainCamera");
            camera->Add<View>().SetSize(7);
            camera->Add<GameCameraCtl>().bounds = {-9, -9, 18, 18};
            Object::Create("Canvas")->Add<Canvas>().onScreen = true;
            Object* grid = Object::Create("Grid");
            Object::Create("ground", grid)->Add<TileMap>();
            Object::Create("fog", grid)->Add<TileMap>();
            grid->Add<GardenLand>();
            Object::Create("itemParent")->Add<Garden>();
        });
        Enter();
    }
    // What a killed game finds when it starts again.
    static void Enter() {
        // No finger stays down from before, and both records are read back from the store, so
        // changes that were never saved are lost, as they would be after a kill.
        Input::Reset();
        TheGarden().Read();
        Map().m_openDic.Read();
        Scene::Load("GardenScene");
        // Gives GardenLand its first frame, in which it begins area 1 and shows the land.
        Frames(5);
    }
    // Gives the row that the land was laid out with, not the live tile, which At looks up. The
    // cell must be one of the ten by five, or there is no row to change.
    static Rec<MapTileInfo> RowAt(Cell cell) {
        return First(GardenLand::land[cell.x < 5 ? 1 : 2], [&](const auto& row) { return row->localPos == cell.Key(); });
    }

    static GameMapInfoManager& Map() { return GardenModel::Instance().cells; }
    static Garden& Board() { return *Scene::Find<Garden>(); }
    static Object* Put(const std::string& itemId, Cell cell) { return Board().CreateItemByIdLocal(itemId, cell.Key()); }
    // An empty text means a cell without an item, "no land" a cell that the board doesn't have.
    static std::string At(Cell cell) {
        auto tile = Map().GetMapTileInfoByLocal(cell.Key());
        return tile ? tile->itemId : "no land";
    }

    // Leaves the finger down, so a caller has to release it. The 31 frames last 31/60, a little
    // over half a second.
    static void Press(Cell cell) {
        Frames(31);  // a finger doesn't press the same thing twice at once
        Input::Press(0, View::ToScreen(Grid::Centre(cell)));
        Frames(1);
    }
    static void Tap(Cell cell) {
        Press(cell);
        Input::Release(0);
        Frames(2);
    }
    static void Drag(Cell from, Cell to) {
        Press(from);
        // The move gets frames of its own before the release, so that the item is seen over the
        // new cell and not let go at the old one.
        Input::Move(0, View::ToScreen(Grid::Centre(to)));
        Frames(2);
        Input::Release(0);
        Frames(1);
    }
};
