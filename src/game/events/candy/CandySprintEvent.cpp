/*
 * Turns merges into points and lollies into gifts. AddMergeJf puts the points in a jar, and a full
 * jar raises the count of waiting mills, which SetUpMill lowers again as one comes to the board.
 * Lollies handed in raise a second counter; OpenWindow trades them for what lies behind a window,
 * and one open window makes its neighbour reachable. Both counters live in the saved run, and the
 * methods that move them call SaveTrack. PayRest spends the lollies that are left and takes the
 * roof before the base class does its part.
 */
#include "game/events/candy/CandySprintEvent.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/calendar/EventItems.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/StarRows.h"
#include "game/core/rows/TuJianInfo.h"
#include "game/land/DragCtl.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

// A position in the window table counted from zero: the seventh row is the one that needs no open
// neighbour, so the table must hold at least seven rows.
constexpr size_t kFirstWindow = 6;
constexpr const char *kParcel = "11125", *kOpenParcel = "11126";

static Table<PassLevel> s_levels("candySprintLevelList", "acitivtyExcel");
static Table<CandySprintKuang> s_jars("candySprintKuangList", "acitivtyExcel");
static Table<CandySprintRewardInfo> s_windows("candySprintRewardList", "acitivtyExcel");

static Table<TuJianInfo> s_islandFinds("activityAtlasList", "IsolaExcel");

static const bool s_model = Models::Add<CandySprintEvent>();
// A whole lolly tree gives presents for a week.
static const bool s_class = ItemCreateManager::items.OfIds({CandySprintEvent::kTree}, Use<HourLimitItem>);

CandySprintEvent& CandySprintEvent::Instance() {
    static CandySprintEvent event;
    return event;
}

int CandySprintEvent::WorthOf(const std::string& item) {
    // The item's row in the atlas table decides, the last if several match; without one the star
    // table is asked by the item's number.
    Rec<TuJianInfo> find = s_islandFinds.Last([&](const TuJianInfo& row) { return row.itemId == item; });
    return find ? find->starNum : StarRows::GetCandySprintStarById(ToInt(item));
}

CandySprintEvent::CandySprintEvent()
    : PassEvent({.order = 48, .ids = {kId}, .length = 3 * Clock::kDay, .window = 2 * Clock::kDay, .level = 8, .duringIslandGuide = true,
                 .dialog = "ClickOpenCandySprintDlg", .popup = 46, .help = "CandySprintShowDlg", .gift = Tells::First,
                 .farewell = true, .rest = "CandySprintEndDlg", .button = "candySprintbtn", .place = 48, .removed = {kMills}, .changed = {"227", "228"}},
                "candydata", {73, "candySprintData"}) {
    run.onRead.Add([this] {
        // Saved numbers are brought back into range before use. kuangLevel is an index into the
        // jar table: with five rows a stored 9 becomes 4, since JarSize() would throw on a row
        // that is not there.
        constexpr int kMost = 10000;
        if (!run)
            return;
        for (int* count : {&run->changeItemNum, &run->mergeJf, &run->kuangNum})
            *count = std::clamp(*count, 0, kMost);
        run->kuangLevel = std::clamp(run->kuangLevel, 0, int(s_jars.Rows().size()) - 1);
    });
    constexpr Some<MapKind> kMaps{MapKind::Main, MapKind::Island};
    BaseMoveCtl::merged.Add(kMaps, [this](const BaseMoveCtl::Merge& merge, ItemCreateFactory&) {
        AddMergeJf(merge.made * WorthOf(merge.newInfo->itemId));
    });
    EventItems::HandIn({kLolly}, [this](const std::string&) { return IsOpen(); }, [this](const std::string&) {
        ++run->changeItemNum;
        SaveTrack();
        FirstLolly().Done(LollyLies);
    });
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        constexpr int kMost = 3;
        if (item.Info()->itemType == kMills && IsOpen())
            pictures.insert(pictures.end(), size_t(std::min(run->kuangNum, kMost)), ItemRows::IconOf(kMill));
    });
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object*) {
        if (IsOpen() && info.itemId == kLolly)
            FirstLolly().Begin();
    });
    DragCtl::held.Add([this](const std::string& item) { return item == kLolly && IsOpen() && FirstLolly().IsAt(LollyLies); });
    // Candy trees may stand longer than the run.
    for (const char* family : {"227", "228"})
        ItemCreateManager::ofUse[family] = [this] { return IsOpen(); };
    ItemCreateManager::taps.OfIds({kParcel}, [](BaseItem& parcel) {
        parcel.Board().ChangeItem(&parcel.Owner(), kOpenParcel);
        return true;
    }, Texts::tapToCollect);
}

// Noted for the whole run, so that Roof() keeps showing the same thing even if the frame is won
// midway. TakeRoof() asks afresh.
void CandySprintEvent::Prepare(const ActivityServerInfo&) { run->headkIsGet = HeadModel::Instance().IsHasKuang(kFrame); }

const std::vector<Rec<PassLevel>>& CandySprintEvent::Levels() const { return s_levels.Rows(); }

// The jar

int CandySprintEvent::JarSize() const { return s_jars.Rows().at(size_t(run->kuangLevel))->needJf; }

std::pair<int, int> CandySprintEvent::Jar() const { return run ? std::pair(run->mergeJf, JarSize()) : std::pair(0, 0); }

// On islands it only fills.
void CandySprintEvent::AddMergeJf(int num) {
    // With a jar of 10, then one of 15, and 8 points inside, a merge worth 25 makes 33: the first
    // mill leaves 23, the second 8. Since a call makes two mills at most, a larger sum leaves the
    // jar overfull until the next call.
    constexpr int kAtOnce = 2;
    if (!IsOpen())
        return;
    run->mergeJf += num;
    for (int mills = 0; ItemCreateManager::Instance() && mills < kAtOnce && run->mergeJf >= JarSize(); ++mills) {
        // Taken off before the level rises, because JarSize() depends on kuangLevel; the other way
        // round the next jar's size would be charged. After the last row its size is used again.
        run->mergeJf -= JarSize();
        run->kuangLevel = std::min(run->kuangLevel + 1, int(s_jars.Rows().size()) - 1);
        ++run->kuangNum;
        JoinMill();
    }
    SaveTrack();
}

// One that has to wait flies to the one that stands, which shows how many there are.
void CandySprintEvent::JoinMill() const {
    constexpr float kSeconds = 0.6f, kSmall = 0.3f;
    auto* board = ItemCreateManager::Instance();
    // The flight is for show: AddMergeJf has already counted the mill, so nothing is lost when
    // there is no standing mill or no button.
    Object* stands = board ? board->GetItemByItemType(kMills) : nullptr;
    Object* button = SideButtons::Of(GetPlan().button);
    if (!stands || !button)
        return;
    Object* mill = stands->CopyLook(stands->Parent());
    mill->SetPosition(button->Position());
    mill->SetLocalScale(kSmall);
    ScaleTo(mill, stands->LocalScale().x, kSeconds);
    MoveTo(mill, stands->Position(), kSeconds).SetEase(Ease::InOutSine).OnEnd([mill] {
        mill->Destroy();
        EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    });
}

void CandySprintEvent::SetUpMill() {
    // There is no test for zero, because the guests member offers a mill only while kuangNum is
    // above 0.
    --run->kuangNum;
    run->kuangStartTime = Clock::Now();
    SaveTrack();
}

void CandySprintEvent::BoardStands() {
    // Zero points still run the loop, which turns a jar that was filled without a board, or left
    // overfull, into mills.
    AddMergeJf(0);
    FirstLolly().GoOn();
}

// The house

const std::vector<Rec<CandySprintRewardInfo>>& CandySprintEvent::Windows() { return s_windows.Rows(); }

bool CandySprintEvent::IsWindowOpen(const Window& window) const { return run && Holds(run->getChangePro, window.id); }

bool CandySprintEvent::IsReachable(const Window& window) const {
    // The first window is known by its address, so callers must pass the row out of Windows(); a
    // copy would be judged by its needId instead.
    return run && (&window == Windows().at(kFirstWindow).get() || Holds(run->getChangePro, window.needId));
}

int CandySprintEvent::PriceOf(const Window& window) {
    // The count in the first entry is the price, so "11127,2" costs 2. The item id is not looked
    // at; CanOpen compares the price with the lollies.
    return window.type == Window::Free ? 0 : GiftTrack::ParseRewards(window.needItem).at(0).itemNum;
}

std::vector<ItemReawrdInfo> CandySprintEvent::GiftOf(const Window& window) {
    constexpr size_t kStages = 8;
    auto things = Split(window.reward, ';');
    bool forSeason = window.type == Window::Paid && things.size() == kStages;
    return GiftTrack::ParseRewards(forSeason ? GiftTrack::ForSeason(things) : window.reward);
}

bool CandySprintEvent::CanOpen(const Window& window) const {
    return IsReachable(window) && !IsWindowOpen(window) && run->changeItemNum >= PriceOf(window);
}

Rec<CandySprintRewardInfo> CandySprintEvent::NextWindow() const {
    return First(Windows(), [this](const Rec<Window>& window) { return CanOpen(*window); });
}

std::vector<ItemReawrdInfo> CandySprintEvent::OpenWindow(const Window& window) {
    // A second tap finds the window open and gets an empty list, without paying twice.
    if (!CanOpen(window))
        return {};
    run->changeItemNum -= PriceOf(window);
    run->getChangePro.push_back(window.id);
    SaveTrack();
    FirstLolly().Done(WindowWaits);
    return GiftOf(window);
}

bool CandySprintEvent::IsHouseOpen() const {
    return run && std::ranges::all_of(Windows(), [this](const Rec<Window>& window) { return IsWindowOpen(*window); });
}

ItemReawrdInfo CandySprintEvent::Roof() const { return {run->headkIsGet ? ItemIds::kRoyalBox : kFrames + kFrame, 1}; }

// The player may have won the frame elsewhere meanwhile.
std::vector<ItemReawrdInfo> CandySprintEvent::TakeRoof() {
    // The order of the two tests matters: the exchange marks the roof as taken, and must not be
    // reached before the whole house is open.
    if (!IsHouseOpen() || std::exchange(run->isGetFinReward, true))
        return {};
    run.Save();
    return {{HeadModel::Instance().IsHasKuang(kFrame) ? ItemIds::kRoyalBox : kFrames + kFrame, 1}};
}

// Lollies open what they still can.
void CandySprintEvent::PayRest() {
    std::vector<ItemReawrdInfo> rest;
    // An opened window may make its neighbour reachable, so the search starts over after each one.
    // It ends because an open window is not offered again. The roof comes afterwards, as the last
    // window may have completed the house.
    while (Rec<Window> window = NextWindow())
        std::ranges::copy(OpenWindow(*window), std::back_inserter(rest));
    std::ranges::copy(TakeRoof(), std::back_inserter(rest));
    Rewards::Give(rest);
    PassEvent::PayRest();
}

std::vector<ItemReawrdInfo> CandySprintEvent::Left() const { return {{ToInt(kLolly), run->changeItemNum}}; }

void CandySprintEvent::BakeNewHouse() {
    if (!IsHouseOpen())
        return;
    // isGetFinReward stays set, so a new house pays for its windows again but not for its roof.
    run->getChangePro.clear();
    SaveTrack();
}

// Lessons

static Object* Lolly() {
    auto* board = ItemCreateManager::Instance();
    Object* lolly = board ? board->GetItemByItemId(CandySprintEvent::kLolly) : nullptr;
    return lolly ? EventItems::Spot(*lolly) : nullptr;
}

// Without a lolly nobody is sent to a window: the first one may have been left over from an earlier run. Nor is anybody who has
// seen what it smells of: the lesson goes on when it has been opened. (4 was once the mark of its end.)
Guide& CandySprintEvent::FirstLolly() {
    static constexpr auto kWhen = [](bool ready, const char* path) { return ready ? Scene::Find(path) : nullptr; };
    // The steps stand in the order of the Lesson enum, by which Done() and IsAt() name them. The
    // mark is a separate number: the last step has position 3 but mark 5. A new step has to go
    // into both lists at the same position.
    static Guide guide(Guide::Kept("candyguid"), [] { return Instance().IsOpen(); },
                       {{.mark = 1, .find = Lolly, .text = 8072, .ends = Guide::Told, .away = 56},
                        {.mark = 2, .find = [] { return kWhen(Instance().CanOpenWindow(), "activitynode/candySprintbtn"); }},
                        {.mark = 3, .find = [] { return kWhen(Instance().CanOpen(*Windows()[kFirstWindow]), "CandySprintDlg/view/house/windows/7"); },
                         .text = 8061, .ends = Guide::Told},
                        {.mark = 5, .find = [] { return kWhen(Instance().IsWindowOpen(*Windows()[kFirstWindow]), "CandySprintDlg/view/house/windows/6"); },
                         .text = 8062, .ends = Guide::AnyTouch}});
    return guide;
}
