// The dialogs of the expedition: its track and sprint, the gifts for tasks, and the picture book.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/ui/Countdown.h"
#include "game/ui/Rewards.h"

static ExplorModel& Model() { return ExplorModel::Instance(); }
static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }

// The dialogs here send this after they have drawn or taken something; a box that opens in the
// valley sends the same event.
static void TellCounters() { EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP); }

// The track

namespace {
class ExplorActivityDlg : public PassTrackDlg {
public:
    void ClickGoBtnEvent();
    void ClickShowBtnEvent() { DialogManager::Open("ExplorDesc"); }
    void ClickFdjEvent() { ClickDescPage(ItemRows::GetItemInfoById(GrandPrize()), &At<Object>("view/prize/item")); }
    void ClickTaiziRedPoint();

protected:
    void Refresh() override;

private:
    // What the last level gives
    std::string GrandPrize() const { return ToText(Ctl().GiftOf(int(Ctl().Levels().size()) - 1, false).front().itemId); }
    void ShowValley() const;
};
}
COMPONENT(ExplorActivityDlg, PassTrackDlg, ClickGoBtnEvent, ClickShowBtnEvent, ClickFdjEvent, ClickTaiziRedPoint);

static const bool s_opener =
    DialogManager::Add("OpenExplorActivityDlg", {.layout = "ExplorActivityDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

void ExplorActivityDlg::Refresh() {
    PassTrackDlg::Refresh();
    // The base class draws its part in any case; what follows reads the run's levels and gifts and
    // needs one to exist.
    if (!Ctl().HasRun())
        return;
    ShowValley();
    At<Image>("view/prize/item").SetPicture(ItemRows::IconOf(GrandPrize()));
    // No way there is offered when the run is closed or the player already stands in the valley.
    At<Object>("view/goBtn").SetActive(Ctl().IsOpen() && Scene::Name() != ExplorOpenCtl::scene);
    TellCounters();
}

// Tells how one gets it, in front of all else; another tap, and the note is gone.
void ExplorActivityDlg::ClickTaiziRedPoint() {
    Object& pedestal = At<Object>("view/pedestal");
    if (auto tip = pedestal.Find("tipsnode"))
        tip->Destroy();
    else
        Layouts::Create("ExplorPrizeTip", &pedestal);
}

// Its pictures have the names of looks: each is seen when something over there looks like that by now.
void ExplorActivityDlg::ShowValley() const {
    std::vector<std::string> looks;
    for (const auto& place : ExplorConfigManager::Things()) {
        // Without data, or without an entry for this thing, the plain picture of its objid counts.
        // With objid 80002 that is "valley/80002", and the child named 80002 is shown.
        auto thing = Model().explorData ? Model().GetSceneItemData(place->itemindex) : nullptr;
        looks.push_back(thing ? ExplorModel::LookOf(*thing) : "valley/" + ToText(place->objid));
    }
    const Object& valley = At<Object>("view/valley");
    for (int i = 0; i < valley.ChildCount(); ++i)
        valley.ChildAt(i)->SetActive(Holds(looks, "valley/" + valley.ChildAt(i)->Name()));
}

void ExplorActivityDlg::ClickGoBtnEvent() {
    // Tested at the tap too, as the run may have ended since the button was drawn.
    if (!Closing() && Ctl().IsOpen())
        ChangToScene(ExplorOpenCtl::scene);
}

// The sprint

namespace {
class ExplorSprintDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickGetRewardEvent() { m_track->TakeAll(); }

private:
    void Refresh();
    Ref<RewardTrack> m_track = Child("view/gifts");
};
}
COMPONENT(ExplorSprintDlg, BaseDialog, ClickGetRewardEvent);

// Fills the track once and sets its callbacks before the first Refresh, which needs them to draw
// the cells. Later changes arrive through GiftTrack::changed.
void ExplorSprintDlg::InitUI() {
    if (!Ctl().HasRun())
        return CloseAction();
    std::vector<TrackStep> steps;
    int stamina = 0;
    for (int level = 0; level < ExplorOpenCtl::levels; ++level) {
        // The table holds what each level needs by itself, while the track shows sums: needs of 10
        // and 20 would read 10 and 30. It must have a row for every level.
        stamina += ExplorConfigManager::GetExplorSprintConfigs().at(size_t(level))->needtili;
        steps.push_back({{Ctl().SprintGift(level)}, {}, ToText(stamina)});
    }
    m_track->state = [](int level, bool) { return Ctl().SprintState(level); };
    m_track->take = [](int level, bool) { Ctl().TakeSprint(level); };
    m_track->SetSteps(steps);
    At<Countdown>("view/time").Until(Ctl().SprintEnd());
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void ExplorSprintDlg::Refresh() {
    // Called by GiftTrack::changed as well, perhaps when the run is over, so InitUI's test isn't
    // enough.
    if (!Ctl().HasRun())
        return;
    m_track->Refresh();
    m_track->SetProgress(Ctl().SprintProgress());
    auto [spent, needed] = Ctl().SprintGoal();
    // A goal of 0 hides the line, so no "0/0" is seen.
    At<Object>("view/spent").SetActive(needed > 0);
    At<Label>("view/spent/num").SetText(ToText(spent) + "/" + ToText(needed));
    At<Object>("view/claimBtn").SetActive(m_track->AnyReady());
    TellCounters();
}

// Gifts for so many tasks

namespace {
class ExplorTaskDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickGetRewardEvent() { m_gifts->TakeAll(); }

private:
    void Refresh();
    // A copy owned by the dialog; the track's callbacks index into it by step, so its order must
    // stay as it was given to SetSteps.
    std::vector<ExplorTaskProgress::Gift> m_steps = ExplorConfigManager::GetExplorTaskProgress();
    Ref<RewardTrack> m_gifts = Child("view/gifts");
};
}
COMPONENT(ExplorTaskDlg, BaseDialog, ClickGetRewardEvent);

// Only the thresholds, in the order of the steps, as RewardTrack::Progress wants them.
static std::vector<int> TasksOf(const std::vector<ExplorTaskProgress::Gift>& gifts) {
    std::vector<int> tasks;
    for (const auto& gift : gifts)
        tasks.push_back(gift.tasks);
    return tasks;
}

void ExplorTaskDlg::InitUI() {
    if (!Model().explorData)
        return CloseAction();
    std::vector<TrackStep> steps;
    for (const auto& gift : m_steps)
        steps.push_back({gift.rewards, {}, ToText(gift.tasks)});
    m_gifts->state = [this](int step, bool) {
        const auto& gift = m_steps[size_t(step)];
        // Taken is asked first, since a taken gift also has its tasks done. The threshold counts
        // as reached: a gift for 10 tasks is Waiting at 9 and Ready at 10.
        return Model().GiftIsTaken(gift) ? RewardCell::Taken : gift.tasks <= Model().CountDone() ? RewardCell::Ready : RewardCell::Waiting;
    };
    m_gifts->take = [this](int step, bool) {
        Model().TakeGift(m_steps[size_t(step)]);
        // Put off until this callback has returned, so the track isn't redrawn from within its own
        // taking.
        After(&Owner(), 0, [this] { Refresh(); });
    };
    m_gifts->SetSteps(steps);
    Refresh();
}

void ExplorTaskDlg::Refresh() {
    int done = Model().CountDone();
    m_gifts->Refresh();
    m_gifts->SetProgress(RewardTrack::Progress(done, TasksOf(m_steps)));
    // Shows done against all tasks there are, while the bar above it measures against the gifts'
    // thresholds.
    At<Label>("view/progress").SetText(Texts::Of(800851) + ToText(done) + "/" + ToText(ExplorConfigManager::CountTasks()));
    At<Object>("view/claimBtn").SetActive(m_gifts->AnyReady());
    TellCounters();
}

// All is found. What is left of the gifts for tasks is paid, and those who were quick go home early.

namespace {
class ExplorTaskAllComplete : public BaseDialog {
public:
    void InitUI() override;
};
}
COMPONENT(ExplorTaskAllComplete, BaseDialog);

// Once, also for who was quick to take the last gift.
static bool AllIsNews() {
    // Both ExplorFarewell and ExplorAllTaskComplete ask this. Only the latter sets saidFarewell,
    // so the farewell can play first without using up the news.
    return Ctl().IsOpen() && Model().explorData && !Model().explorData->saidFarewell
        && Model().CountDone() == ExplorConfigManager::CountTasks();
}

static const bool s_end = DialogManager::Add("ExplorAllTaskComplete", {
    .again = DialogManager::Again::Nothing, .sound = "popup_new_level",
    .choose = [](const Value&) { return AllIsNews() ? "ExplorAllTaskComplete" : ""; }});

// Collects the gifts still open and saves that the farewell was said before it pays them, so this
// dialog isn't chosen again. With no gifts left the rewards' part is hidden and the rest still
// shows.
void ExplorTaskAllComplete::InitUI() {
    if (!Model().explorData)
        return CloseAction();
    std::vector<ItemReawrdInfo> rewards = Model().TakeGifts();
    Model().explorData->saidFarewell = true;
    Model().explorData.Save();
    Rewards::Grant(rewards);
    At<Image>("view/prize/icon").SetPicture("valley/80002_after");
    At<Object>("view/rewards").SetActive(!rewards.empty());
    if (!rewards.empty())
        Rewards::Show(&At<Object>("view/rewards"), rewards, 0.3f);
    // Whether this line is seen depends on what EndEarly returns.
    At<Object>("view/said").SetActive(Ctl().EndEarly());
    TellCounters();
}

// Before that, everybody hides once more, rather badly. The clouds close around a pair of feet.

namespace {
class ExplorFarewell : public BaseDialog {
public:
    void InitUI() override { Start(Leave()); }

private:
    Task Leave();
};
}
COMPONENT(ExplorFarewell, BaseDialog);

static const bool s_farewell = DialogManager::Add("ExplorFarewell", {
    .again = DialogManager::Again::Nothing, .sound = "",
    .choose = [](const Value&) { return AllIsNews() ? "ExplorFarewell" : ""; }});

Task ExplorFarewell::Leave() {
    constexpr float kLook = 3.5f, kClose = 3, kFeet = 1.2f;
    co_await Seconds(kLook);
    Object& clouds = At<Object>("view/clouds");
    Vec3 feet = At<Object>("view/feet").Position();
    for (int i = 0; i < clouds.ChildCount(); ++i) {
        constexpr float kLeftOpen = 0.27f;
        Object* cloud = clouds.ChildAt(i);
        // Each cloud keeps 27% of its distance to the feet, so one that is 100 away stops at 27
        // and a gap stays around them. Nothing is awaited in the loop, so all of them move
        // together.
        MoveTo(cloud, feet + (cloud->Position() - feet) * kLeftOpen, kClose).SetEase(Ease::InOutQuad);
    }
    co_await Seconds(kClose + kFeet);
    CloseAction();
}

// The picture book: a path for each family. A find is a drawing until it was on the blanket; then it brings coins, once, and its
// colours.

namespace {
class ExplorAtlasDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickItem(int itemId);
    void ClickSearchEvent(int itemId);

private:
    using Family = ExplorConfigManager::Rows<ExplorAtlasConfig>;
    void ShowFamily(Object& page, const Family& family);
    void ShowItem(Object& cell, const ExplorAtlasConfig& row) const;
    Object* CellOf(int itemId) const;
};
}
COMPONENT(ExplorAtlasDlg, BaseDialog, ClickItem, ClickSearchEvent);

static bool IsMet(int itemId) { return Holds(Ctl().openData->hasGetItems, itemId); }

// Draws the whole book from the saved finds. ClickItem calls it again after a gift, so it must
// bear being repeated on pages that are already filled.
void ExplorAtlasDlg::InitUI() {
    if (!Ctl().HasRun())
        return CloseAction();
    Object& pages = At<Object>("view/book/pages");
    auto book = ExplorConfigManager::GetAtlasTypeList();
    for (int i = 0; i < pages.ChildCount(); ++i) {
        // The layout's pages beyond the number of families are hidden.
        pages.ChildAt(i)->SetActive(i < int(book.size()));
        if (i < int(book.size()))
            ShowFamily(*pages.ChildAt(i), book[size_t(i)]);
    }
    // The tail shows until the last item of the last family is met. This needs at least one
    // family, and none of them empty.
    At<Object>("view/book/tail").SetActive(!IsMet(book.back().back()->itemid));
}

// Each is larger than the one before. The path is solid as far as they were found.
void ExplorAtlasDlg::ShowFamily(Object& page, const Family& family) {
    constexpr float kRoom = 546, kSmallest = 106, kLargest = 184, kRises = 3, kGift = 128;
    const int count = int(family.size());
    // The sizes may fill up to 94% of the row. For four finds: 2 * 546 / 4 * 0.94 - 106 gives
    // 150.6 for the last one, so each step adds 14.9. Dividing by at least 1 keeps a family of one
    // from dividing by zero.
    const float most = std::min(kLargest, 2 * kRoom / float(count) * 0.94f - kSmallest), step = (most - kSmallest) / float(std::max(1, count - 1));
    // The room left over, shared among the gaps: four finds with a mean size of 128.3 leave 32.8,
    // or 10.9 for each of the three gaps.
    const float gap = (kRoom - float(count) * (kSmallest + most) / 2) / float(std::max(1, count - 1));
    float left = 0, solid = 0;
    int met = 0;
    FillRow(*page.Find("items"), family, [&](Object& cell, const auto& row, int at) {
        const float size = kSmallest + step * float(at);
        cell.SetSize({size, size});
        cell.SetLocalPosition({left + size / 2, size * 0.3f + kRises * float(at)});
        // The gift is drawn for cells of 128 and more; on the smallest, 106, it shrinks to 0.83.
        cell.Find("libao")->SetLocalScale(std::min(1.f, size / kGift));
        ShowItem(cell, *row);
        if (IsMet(row->itemid)) {
            ++met;
            // Ends 24 past the middle of the last one met, even if some before it are missing. In
            // a family of four with the third met that is 248.7 + 67.9 + 24 = 340.6. The title
            // counts met ones separately.
            solid = left + size / 2 + 24;
        }
        left += size + gap;
    });
    // The way is 8 shorter than its rim, so the rim shows at the end. With none met both are
    // hidden.
    for (auto [part, rim] : {std::pair("rim", 0.f), std::pair("way", 8.f)}) {
        page.Find(part)->SetActive(met > 0);
        page.Find(part)->SetSize({solid - rim, page.Find(part)->Size().y});
    }
    page.At<Label>("head/plate/title").SetText(Texts::Of(family.front()->languageid) + "  " + ToText(met) + "/" + ToText(count));
    page.Find("head/plate/done")->SetActive(met == count);
    // The search gets the family's first item, whichever of them were found.
    page.At<Button>("head/find").argument = ToText(family.front()->itemid);
}

void ExplorAtlasDlg::ShowItem(Object& cell, const ExplorAtlasConfig& row) const {
    static const Color kLine = Color::Hex("#8A6440"), kPaper = Color::Hex("#FFF3D8");
    constexpr float kPale = 0.62f, kFaint = 0.55f;
    // Three states: not met shows sketch and pale, met but unpaid shows only the gift with its
    // coins, and taken shows only the icon in colour.
    bool met = IsMet(row.itemid), taken = Holds(Ctl().openData->hasRewardItems, row.itemid);
    cell.Get<Button>()->argument = ToText(row.itemid);
    for (const char* part : {"sketch", "pale", "icon"}) {
        // Compared as a std::string, because == on two char pointers would compare addresses.
        cell.Find(part)->SetActive(part == std::string("icon") ? taken : !met);
        cell.At<Image>(part).SetPicture(ItemRows::IconOf(ToText(row.itemid)));
    }
    cell.At<Image>("sketch").SetFlat(kLine, 1);
    cell.Find("sketch")->SetAlpha(kFaint);
    cell.At<Image>("pale").SetLook(Look::Grey);
    cell.At<Image>("pale").SetFlat(kPaper, kPale);
    cell.Find("libao")->SetActive(met && !taken);
    cell.At<Label>("libao/num").SetText("+" + ToText(row.rewardcoin));
}

Object* ExplorAtlasDlg::CellOf(int itemId) const {
    // The id alone won't do: a page's find button carries the id of the family's first item as
    // well.
    for (Button* button : Owner().AllDown<Button>())
        if (button->click == "ClickItem" && button->argument == ToText(itemId))
            return &button->Owner();
    return nullptr;
}

// Its colours run in from below.
void ExplorAtlasDlg::ClickItem(int itemId) {
    // TakeBookCoins decides whether there is anything to give; 0 ends the tap, as does a dialog
    // that is closing.
    int coins = Closing() ? 0 : Ctl().TakeBookCoins(itemId);
    if (!coins)
        return;
    const Object* cell = CellOf(itemId);
    // Without a cell the coins fly from the middle of the dialog's own object.
    Give({ItemIds::kCoins, coins}, (cell ? *cell : Owner()).Position());
    // The redraw makes the icon active before its fill runs from 0 to 1. The cell was looked up
    // earlier and is used after this, so filling the pages again has to keep the cells.
    InitUI();
    if (cell) {
        auto icon = cell->Find("icon")->Get<Image>();
        NumberTo(&icon->Owner(), 0, 1, 0.7f, [icon](float part) { icon->SetFill(Image::Fill::Vertical, part); });
    }
    TellCounters();
}

void ExplorAtlasDlg::ClickSearchEvent(int itemId) {
    // The search starts when the dialog has closed. The id is captured by value, as nothing of the
    // dialog may be used by then.
    CloseAction([itemId] { EventManager::dispatchEvent(EventType::EXPLORSEARCHEVENT, ToText(itemId)); });
}
