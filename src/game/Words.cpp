/*
 * Gives scripts words that look into and steer the running game. AddGameWords ties each word to a
 * function that gets the arguments and answers whether it worked. Several of them play further
 * script lines, such as taps, drags and waits, so the game meets them as it meets a player's
 * input, and a line that fails makes the word fail. Others reach straight into the store, the
 * event system or the game's own server.
 */
#include "game/Words.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <map>
#include <optional>
#include <set>

#include "engine/app/App.h"
#include "engine/app/Script.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemCreateFactory.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/TextRows.h"
#include "game/land/GridManager.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/player/start/FoundDialog.h"
#include "game/player/start/LoadingScene.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "server/ApiServer.h"

using Words = std::vector<std::string>;

// "mended" is a fault too, one that happens zero times. An unknown word leaves the server as it
// was and answers false.
static bool Break(ApiServer& server, const std::string& path, const std::string& how) {
    static const std::map<std::string, ApiServer::Fault> kFaults{
        {"down", {.status = 503}}, {"slow", {.delay = 20}}, {"nonsense", {.body = "<html>"}}, {"mended", {.times = 0}}};
    auto fault = kFaults.find(how);
    if (fault != kFaults.end())
        server.Break(path, fault->second);
    return fault != kFaults.end();
}

// Set while the program's statics are initialised, so that a race counts the start-up before the
// script as well.
static const auto s_began = std::chrono::steady_clock::now();

static bool Race(const std::string& path) {
    // Counted from the program's start, not from this word: a race begun after 30 seconds plays no
    // frame and fails.
    constexpr float kLost = 30;
    auto seconds = [] { return std::chrono::duration<float>(std::chrono::steady_clock::now() - s_began).count(); };
    float now = seconds();
    App::SetBlind(false);
    while (!Scene::Find(path) && now < kLost) {
        // exchange hands back the old time while now takes the new one, so the frame is given the
        // real time that the last round took.
        float before = std::exchange(now, seconds());
        App::Frame(now - before);
    }
    std::printf("%s after %.3f s\n", path.c_str(), now);
    std::fflush(stdout);  // somebody may measure when it comes
    return now < kLost;
}

// Of the map that is shown
static ItemCreateFactory& Board() { return *Scene::Find("itemParent")->Get<ItemCreateFactory>(); }

// Groups the cells by item, since three of one kind are needed. What lies outside the view or
// under its edge is left out, because a drag couldn't take hold of it there.
static std::map<std::string, std::vector<Cell>> MergeableInSight() {
    constexpr float kEdge = 0.15f;  // counters and buttons
    std::map<std::string, std::vector<Cell>> kinds;
    for (Object* item : Board().GetMergeable()) {
        const MapTileInfo& tile = *item->Get<BaseMoveCtl>()->Tile();
        if (Cell cell = Cell::Of(tile.localPos); View::Shows(Grid::Centre(cell), kEdge))
            kinds[tile.itemId].push_back(cell);
    }
    return kinds;
}

// From 3,4 to 4,4 this plays "wait 0.5" and then "drag cell:3,4 cell:4,4 0.2".
static bool Carry(Cell from, Cell to) {
    auto word = [](Cell cell) { return " cell:" + ToText(cell.x) + "," + ToText(cell.y); };
    return Script::PlayLine("wait 0.5") && Script::PlayLine("drag" + word(from) + word(to) + " 0.2");
}

// Puts a second one beside the first, unless one is there already, and drops a third onto it.
static bool MergeThree(std::vector<Cell> cells) {
    // Needs at least three cells, which Merge checks. The list is a copy, as it is reordered
    // below.
    Cell target = cells[0];
    std::optional<Cell> room;
    for (Cell way : {Cell{1, 0}, Cell{0, 1}, Cell{-1, 0}, Cell{0, -1}}) {
        // The neighbour is swapped into second place, so that cells[2] is surely a third one. With
        // 2,2 then 5,5 then 2,3 the target is 2,2 and its neighbour 2,3; after the swap 5,5 is
        // third and is dragged over.
        if (auto neighbour = std::find(cells.begin(), cells.end(), target + way); neighbour != cells.end()) {
            std::swap(cells[1], *neighbour);
            return Carry(cells[2], target);
        }
        // Only noted, as a later direction may still have a neighbour of the same kind, which
        // saves a drag. Of several free cells the last one seen is used.
        if (Board().Map().IsInIdleList((target + way).Key()) >= 0)
            room = target + way;
    }
    // Without a free cell nothing is moved, and Merge tries the next kind.
    return room && Carry(cells[1], *room) && Carry(cells[2], target);
}

// Every round looks at the map afresh, since a merge changes what lies where. With a path in until
// it ends well as soon as that is found, and fails if all rounds pass without it.
static bool Merge(int times, const std::string& until) {
    for (int i = 0; i < times; ++i) {
        int before = Board().Count();
        for (const auto& [id, cells] : MergeableInSight())
            if (cells.size() >= 3 && MergeThree(cells))
                break;
        if (!until.empty() && Scene::Find(until))
            return true;
        // A drag that was played needn't have merged anything; fewer items on the board are the
        // proof. The path is looked for first, so a round that brings it up counts even if the
        // number didn't fall.
        if (Board().Count() >= before) {
            std::printf("failed: nothing merged after %d\n", i);
            return false;
        }
    }
    return until.empty();
}

static bool ReadStory() {
    // Twenty taps at most, so a story that doesn't end can't hold up the script. Where none is
    // told, this succeeds without a tap.
    for (int lines = 0; lines < 20 && Scene::Find("StroyDialogNew"); ++lines)
        if (!Script::PlayLine("tap StroyDialogNew") || !Script::PlayLine("wait 0.7"))
            return false;
    return !Scene::Find("StroyDialogNew");
}

// Closes what shows itself, as somebody does who wants to get on with the game, and tells what it was.
static bool Settle(int seconds, const std::string& pictures) {
    int shown = 0;
    for (int i = 0; i < seconds; ++i) {
        if (!Script::PlayLine("wait 1"))
            return false;
        const std::vector<Object*> parts = Scene::Find("Canvas")->Children();
        // Searched from the last child backwards, so what was added later is dealt with first. A
        // dialog that is already closing is passed over, or it would be reported again.
        auto top = std::find_if(parts.rbegin(), parts.rend(), [](const Object* part) {
            auto dialog = part->Get<BaseDialog>();
            return part->Shown() && (dialog ? !dialog->Closing() : part->Name() == "StroyDialogNew");
        });
        if (top == parts.rend())
            continue;
        std::string name = (*top)->Name();
        std::printf("shown after %d s: %s\n", i + 1, name.c_str());
        // With "a/" the first picture of SettingDlg becomes "a/1-SettingDlg.png". The number rises
        // only when pictures are wanted.
        if (!pictures.empty() && !Script::PlayLine("shot " + pictures + ToText(++shown) + "-" + name + ".png"))
            return false;
        auto dialog = (*top)->Get<BaseDialog>();
        auto okay = (*top)->Find("view/okBtn");
        // A dialog with a visible okBtn is left through that button, so that what hangs on it
        // happens too; others are closed directly. What isn't a dialog here is the story.
        if (dialog && (!okay || !okay->Shown()))
            dialog->CloseAction();
        else if (dialog ? !Script::PlayLine("tap " + okay->Path()) : !ReadStory())
            return false;
    }
    return true;
}

// Accepts only keys that a SaveSlot owns. The text goes into the store first, because the slot
// reads it from there; it counts as taken if the slot isn't missing afterwards and the store still
// has a text.
static bool FillRecord(const std::string& key, const std::string& text) {
    for (SaveSlot* slot : SaveSlot::All()) {
        if (slot->Key() != key)
            continue;
        Store::SetText(key, text);
        slot->Read();
        slot->Replaced();
        return !slot->Missing() && Store::Text(key) != "";
    }
    std::printf("failed: nothing is saved as %s\n", key.c_str());
    return false;
}

// Has no upper end: isTaken must turn false somewhere.
static int FirstFree(int number, const std::function<bool(int)>& isTaken) {
    while (isTaken(number))
        ++number;
    return number;
}

static void TellFreeNumbers() {
    constexpr int kFirstEvent = 66, kFirstPopup = 90, kFirstHundred = 1500, kHundreds = 5;
    std::string plan;
    ReadFile(ContentFolder() + "/server/events.json", plan);
    std::set<int> hundreds;
    // Texts are counted by hundreds: 150012 belongs to 1500.
    for (const auto& [id, text] : TextRows::languageDic())
        hundreds.insert(id / 100);
    std::string texts;
    // Each find is inserted at once, or the next round would find it again. If 1500 and 1502 are
    // taken, the first two finds are 1501 and 1503, told as 150100 and 150300.
    for (int i = 0; i < kHundreds; ++i)
        texts += " " + ToText(*hundreds.insert(FirstFree(kFirstHundred, [&](int at) { return hundreds.contains(at); })).first * 100);
    const int event = FirstFree(kFirstEvent, [&](int id) {
        // The comma ends the number, so that 66 isn't found in 661.
        return TimedEvent::Of(id) || plan.find("\"activity_number\": " + ToText(id) + ",") != plan.npos;
    });
    std::printf("free are the event %d, the popup %d, and a hundred texts each from%s on\n", event,
                FirstFree(kFirstPopup, PopupQueue::HasOpener), texts.c_str());
}

static bool TellPlaces() {
    constexpr int kOldPlaces = 114;  // up to here an old document may have something also where nothing is kept today
    int next = 1;
    std::string open;
    // Relies on the members coming in rising order, since next marks the first number not yet
    // accounted for.
    for (const DocumentMember* member : DocumentMember::All()) {
        const DocumentMember::Place& place = member->InDocument();
        std::printf("%4d %s %s\n", place.order, place.member.c_str(), place.valuesMember.c_str());
        for (; next < place.order; ++next)
            open += (next <= kOldPlaces ? " (" + ToText(next) + ")" : " " + ToText(next));
        // A member with a values member takes two numbers. After one at 8 with values, next is 10;
        // had next been 5 before, 5, 6 and 7 are listed as free.
        next = place.order + (place.valuesMember.empty() ? 1 : 2);
    }
    std::printf("free, in brackets those in which an old document may have something:%s and from %d on\n", open.c_str(), next);
    TellFreeNumbers();
    return true;
}

static bool OpenDialog(const Words& words) {
    const std::string& name = words.at(0);
    // An opener goes before a layout of the same name. A bare layout takes no argument, so a
    // second word without an opener is an error.
    if (!DialogManager::HasOpener(name)) {
        if (words.size() == 1 && DialogManager::Open(name))
            return true;
        std::printf("failed: no %s is called %s\n", words.size() == 1 ? "dialog" : "dialog's opener", name.c_str());
        return false;
    }
    if (words.size() > 1 ? DialogManager::Call(name, words[1]) : DialogManager::Call(name))
        return true;
    std::printf("failed: %s opens nothing now\n", name.c_str());
    return false;
}

// The server is captured by reference and has to outlive the script's words.
void AddGameWords(ApiServer& server) {
    Script::AddWord("open", OpenDialog);
    Script::AddWord("store", [](const Words& words) {
        Store::SetInt(words.at(0), ToInt64(words.at(1)));
        return true;
    });
    // A text with spaces arrives as several words and is joined again with single spaces.
    Script::AddWord("record", [](const Words& words) {
        return FillRecord(words.at(0), Join({words.begin() + 1, words.end()}, " "));
    });
    Script::AddWord("places", [](const Words&) { return TellPlaces(); });
    Script::AddWord("server", [&server](const Words& words) { return Break(server, words.at(0), words.at(1)); });
    Script::AddWord("race", [](const Words& words) { return Race(words.at(0)); });
    Script::AddWord("merge", [](const Words& words) { return Merge(ToInt(words.at(0)), words.size() > 1 ? words[1] : ""); });
    Script::AddWord("settle", [](const Words& words) { return Settle(ToInt(words.at(0)), words.size() > 1 ? words[1] : ""); });
    Script::AddWord("read", [](const Words&) { return ReadStory(); });
    // SIGKILL can't be caught: no destructor runs and no buffer is written out, just as when the
    // system ends the game.
    Script::AddWord("kill", [](const Words&) {
        std::fflush(stdout);  // what was printed before stays
        return std::raise(SIGKILL) == 0;
    });
    Script::AddWord("progress", [](const Words& words) {
        if (!words.empty())
            return LoadingScene::UserTestData(words[0]);
        // The word succeeds whatever the answer holds; an account without progress is merely
        // printed.
        NetManager::GetTestData([](const Rec<GameServerData>& document) {
            if (document)
                return FoundDialog::Take(document, {});
            std::puts("the testers' account has no progress");
        });
        return true;
    });
    Script::AddWord("function", [](const Words& words) {
        GameData::Instance().playInfoCtl.AddOpenFun(ToInt(words.at(0)));
        return true;
    });
    Script::AddWord("travel", [](const Words& words) {
        BaseDialog::ChangToScene(words.at(0));
        return true;
    });
    Script::AddWord("exp", [](const Words& words) {
        GameData::Instance().playInfo->curExp += ToInt(words.at(0));
        GameData::Instance().playInfoCtl.AddExp(ToInt(words[0]));
        CloudNotes::Played();
        return true;
    });
    // Drops it where the camera stands, and fails if no item comes of it.
    Script::AddWord("item", [](const Words& words) {
        return bool(ItemCreateFactory::Shown()->CreateItemByPosition(words.at(0), View::Main()->Owner().Position()));
    });
    Script::AddWord("gift", [](const Words& words) {
        std::vector<ItemReawrdInfo> rewards{{ToInt(words.at(0)), ToInt(words.at(1))}};
        return bool(DialogManager::Call("OpenNewRewardDialog", rewards));
    });
    Script::AddWord("land", [](const Words& words) {
        int land = ToInt(words.at(0));
        Scene::Find("Grid")->Get<GridManager>()->OpenMapByType(land);
        EventManager::dispatchEvent(EventType::OPENYUNEVENT, LandRows::GetMainUnLock(land));
        return true;
    });
    Script::AddWord("look", [](const Words& words) {
        Vec3 place = Grid::Centre(Cell::Of(words.at(0)));
        // Keeps the camera's own depth and moves it only across the map. Without a second word the
        // size goes back to normal, which undoes an earlier look.
        View::Main()->Owner().SetPosition({place.x, place.y, View::Main()->Owner().Position().z});
        View::Main()->SetSize(words.size() > 1 ? float(ToDouble(words[1])) : View::normalSize);
        return true;
    });
}
