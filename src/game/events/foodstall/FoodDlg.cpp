/*
 * Shows the covered plates of the current table and plays what happens when one is uncovered. A
 * click goes to the event, which settles and counts the find at once; the dialog then plays it as
 * a coroutine, so a show cut short loses nothing. Supper opens a panel, and closing that has the
 * event lay the next table, with or without a prize box in between. Plates are found by their
 * index in the saved panziState, so the widgets have to keep its order.
 */
#include <algorithm>
#include <map>
#include <ranges>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/PrizeDlg.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/Texts.h"
#include "game/events/foodstall/FamilyPicture.h"
#include "game/events/foodstall/FoodActEvent.h"
#include "game/events/foodstall/FoodGetChazi.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Guide.h"

static FoodActEvent& Supper() { return FoodActEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFoodActDlg", {
    .layout = "FoodDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
static const bool s_track = DialogManager::Add("OpenFoodReward", {
    .layout = "FoodReward", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
constexpr Plates::State kDishes[] = {Plates::Pancakes, Plates::Pie, Plates::Cheese};

// The bears' table: one lid after another is lifted until supper is found.
class FoodDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickPanzi(int plate);
    void ClickChazi();
    void CloseHuoji();
    void ClickEnterBtn() { DialogManager::Call("OpenFoodReward"); }
    void OpenPintu() { DialogManager::Call("OpenFoodPintu"); }

private:
    void LayTable();
    void ShowPlate(Object& plate, int state) const;
    void ShowLevels();
    void ShowDishes();
    void Refresh();
    Task Uncover(Object* plate, Plates::State found);
    void LiftLid(Object& plate);
    void FlyPoints(Vec3 from, int points);
    void BringHome(Object& plate, Plates::State dish);
    void ClearTable();
    Task ShowPieces();
    void MissFork();
    void OpenGetChazi();
    void TellOver();
    void TakeHome();

    Ref<Object> m_plates = Child("view/plates");
    TaskRef m_shows;  // the new pieces of the picture
    bool m_offered = false;
};

// The menu, with all that has been merged for the fourth at the table
class FoodReward : public PassTrackDlg {
public:
    void InitUI() override {
        PassTrackDlg::InitUI();
        if (Supper().HasRun())
            At<ChainRow>("view/fourth").Show(Supper().fourth);
    }
};
}
COMPONENT(FoodDlg, BaseDialog, ClickPanzi, ClickChazi, CloseHuoji, ClickEnterBtn, OpenPintu);
COMPONENT(FoodReward, PassTrackDlg);

// The last lid that nobody has lifted
static Sought<Object> Lid() {
    // The lookup goes by scene path because the guide outlives the dialog; with the dialog gone
    // the count is 0 and the answer null. Three plates are tried as 2, 1, 0.
    auto plates = Scene::Find("Canvas/FoodDlg/view/plates");
    for (int i = plates ? plates->ChildCount() : 0; i-- > 0;)
        if (Supper().HasRun() && Supper().run->panziState[size_t(i)] == Plates::Covered)
            return plates->ChildAt(i)->Find("touch");
    return nullptr;
}

// Built once and kept, so its functions ask for the event afresh. The mark is saved in the run,
// whose guid starts at 0, so a new run can show the hint again.
static Guide& FirstLid() {
    static Guide guide({[] { return Supper().run->guid; },
                        [](int mark) {
                            Supper().run->guid = mark;
                            Supper().run.Save();
                        }}, [] { return Supper().IsOpen(); }, {{.mark = 1, .find = Lid, .text = 8291, .away = 70}});
    return guide;
}

void FoodDlg::InitUI() {
    if (!Supper().HasRun())
        return CloseAction();
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    LayTable();
    ShowDishes();
    Refresh();
    if (Supper().IsOver())
        return TakeHome();
    if (Supper().AnyReady())
        ClickEnterBtn();
    // The found supper is saved in panziState, and ClickPanzi refuses lids while it is there.
    // Without this step a returning player would have no way to the next table.
    if (Supper().Table().IsSupperFound())  // the player left before the next table was laid
        return ClearTable();
    if (Supper().forks.Held())
        FirstLid().Begin();
}

// Plates and dish counters are not touched here: they change when their animations get there,
// while the saved run is already ahead.
void FoodDlg::Refresh() {
    if (!Supper().HasRun())
        return;
    auto [gathered, needed] = Supper().forks.Gauge();
    At<Label>("view/forks/count/num").SetText("x" + ToText(Supper().forks.Held()));
    At<Slider>("view/forks/bar").SetValue(float(gathered) / float(needed));
    At<Label>("view/forks/bar/text").SetText(ToText(gathered) + "/" + ToText(needed));
    At<Object>("view/state/points/red").SetActive(Supper().AnyReady());
    At<FamilyPicture>("view/family/picture").Refresh();
    At<Label>("view/family/pieces/num").SetText(ToText(int(Supper().run->pintuList.size())) + "/" + ToText(FoodActEvent::kPieces));
    At<Object>("view/family/gift").SetActive(Supper().HasPictureGift());
}

// The table

// Those behind first
static const std::vector<Vec3>& PlacesOf(int plates) {
    // In each triple x and y are the position and z is the scale.
    static const std::map<int, std::vector<Vec3>> tables{
        {3, {{-170, -20, 1.1f}, {43, -56, 1.1f}, {256, -20, 1.1f}}},
        {4, {{-222, -10, 1}, {-52, -58, 1}, {138, -58, 1}, {308, -10, 1}}},
        {5, {{-106, 36, 0.84f}, {192, 36, 0.84f}, {-230, -58, 1}, {43, -58, 1}, {316, -58, 1}}},
        {7, {{-167, 42, 0.82f}, {43, 42, 0.82f}, {253, 42, 0.82f}, {-240, -62, 1}, {-52, -62, 1}, {138, -62, 1}, {326, -62, 1}}},
        {9, {{-194, 42, 0.78f}, {-36, 42, 0.78f}, {122, 42, 0.78f}, {280, 42, 0.78f},
              {-258, -64, 0.92f}, {-107, -64, 0.92f}, {43, -64, 0.92f}, {193, -64, 0.92f}, {344, -64, 0.92f}}}};
    // Plates.cpp deals tables of 3, 4, 5, 7 and 9, and each has its places here; a new size needs
    // an entry in both files.
    return tables.contains(plates) ? tables.at(plates) : tables.at(9);
}

// Rebuilds the table from the saved states, so pointers to the old plates die here. Uncover keeps
// one across its waits, which works because during play the next table comes through CloseHuoji,
// after Uncover has shown the panel.
void FoodDlg::LayTable() {
    if (!Supper().HasRun())
        return;
    const std::vector<int>& plates = Supper().run->panziState;
    m_plates->DestroyChildren();
    for (size_t i = 0; i < plates.size(); ++i) {
        Vec3 place = PlacesOf(int(plates.size()))[i];
        Object* plate = Layouts::Create("coveredPlate", m_plates);
        plate->SetName(ToText(int(i)));
        plate->SetLocalPosition({place.x, place.y});
        plate->SetLocalScale(place.z);
        Button& lift = plate->At<Button>("touch");
        lift.click = "ClickPanzi";
        lift.argument = ToText(int(i));
        ShowPlate(*plate, plates[i]);
    }
    ShowLevels();
}

static std::string PictureOf(int state) {
    return state == Plates::Supper ? "bears/honey" : state == Plates::Empty ? "bears/mouse" : "bears/dish" + ToText(state);
}

void FoodDlg::ShowPlate(Object& plate, int state) const {
    bool covered = state == Plates::Covered, dish = Supper().run && std::ranges::count(kDishes, state);
    plate.Find("lid")->SetActive(covered);
    plate.At<Image>("lid/cover").SetPicture("bears/lid" + ToText(Supper().run->gaicolor));
    plate.Find("dish")->SetActive(dish);
    plate.Find("check")->SetActive(dish);
    if (dish)
        plate.At<Image>("dish").SetPicture(PictureOf(state));
}

// This table and the next ones, with the boxes that the kitchen sends between them
void FoodDlg::ShowLevels() {
    constexpr int kShown = 9;
    Object& row = At<Object>("view/levels");
    int level = Supper().run->level;
    // True when the next cell is the box of the level just shown. If level 4 has a box, the first
    // cell shows 4, the second shows the box with the level still at 4, and the third shows 5.
    // Cells have to be filled in order.
    bool box = false;
    FillRow(row, std::views::iota(0, kShown), [&](Object& cell, int place) {
        cell.Find("level")->SetActive(!box);
        cell.Find("box")->SetActive(box);
        cell.Find("level/now")->SetActive(place == 0);
        cell.At<Label>("level/num").SetText(ToText(level));
        box = !box && Plates::HasBox(level);
        level += !box;
    });
}

void FoodDlg::ShowDishes() {
    for (Plates::State dish : kDishes)
        At<Label>("view/home/dish" + ToText(dish) + "/num").SetText("x" + ToText(Supper().Dishes(dish)));
}

// Lids

// Only supper makes the other lids wait.
void FoodDlg::ClickPanzi(int plate) {
    if (Closing())
        return;
    if (!Supper().IsOpen())
        return TellOver();
    if (Supper().Table().IsSupperFound())
        return;
    if (Supper().forks.Held() < 1)
        return MissFork();
    Plates::State found = Supper().Lift(plate);
    // Covered coming back means that no lid came off, as on a plate that is already open.
    if (found == Plates::Covered)
        return;
    // Stops the wait that would open the picture over the player's lifting. The new pieces stay in
    // unseen until it is opened.
    m_shows.Stop();
    Start(Uncover(m_plates->ChildAt(plate), found));
}

void FoodDlg::LiftLid(Object& plate) {
    auto lid = plate.Find("lid");
    MoveLocalY(lid, 150, 0.35f).SetEase(Ease::OutQuad);
    RotateTo(lid, 32, 0.35f);
    FadeTo(lid, 0, 0.2f).SetDelay(0.25f);
}

// Plays the fork's flight, the rising lid and then one of three endings. For supper the waits add
// up to 0.25 + 0.5 + 0.7 = 1.45 seconds before the panel comes.
Task FoodDlg::Uncover(Object* plate, Plates::State found) {
    constexpr float kForkFlies = 0.25f, kLifts = 0.5f, kSmells = 0.7f;
    constexpr int kForNothing = 2, kForSupper = 5;
    Object* fork = At<Object>("view/forks/fork").CopyLook(m_baseView);
    fork->SetActive(true);
    fork->SetPosition(At<Object>("view/forks").Position());
    MoveTo(fork, plate->Find("touch")->Position(), kForkFlies).SetEase(Ease::OutQuad).OnEnd([fork] { fork->Destroy(); });
    co_await Seconds(kForkFlies);
    Sounds::Play(found == Plates::Supper ? "lid_pop" : "lid_ring");
    auto dish = plate->Find("dish");
    // ShowPlate gives a picture to dishes alone, so a plate laid covered gets its own here.
    dish->Get<Image>()->SetPicture(PictureOf(found));
    dish->SetActive(true);
    LiftLid(*plate);
    PunchScale(dish, 0.25f, 0.5f);
    co_await Seconds(kLifts);
    if (found == Plates::Supper) {
        plate->Find("rays")->SetActive(true);
        FlyPoints(plate->Position(), kForSupper);
        co_await Seconds(kSmells);
        At<Object>("view/won").SetActive(true);
        PunchScale(&At<Object>("view/won/supper"), 0.3f, 0.7f);
        Sounds::Play("xiaoyouxi_fangdajing");
        co_return;
    }
    if (found != Plates::Empty) {
        BringHome(*plate, found);
        co_return;
    }
    FlyPoints(plate->Position(), kForNothing);
    MoveLocalX(dish, 120, 0.5f).SetEase(Ease::InQuad);  // the mouse was here first
    FadeTo(dish, 0, 0.3f).SetDelay(0.2f);
}

// Stars start 0.1 seconds apart and fly for 0.5, so five of them land between 0.5 and 0.9.
void FoodDlg::FlyPoints(Vec3 from, int points) {
    Object& target = At<Object>("view/state/points/icon");
    for (int i = 0; i < points; ++i) {
        Object* star = target.CopyLook(m_baseView);
        star->SetPosition(from);
        MoveTo(star, target.Position(), 0.5f).SetEase(Ease::InQuad).SetDelay(0.1f * float(i)).OnEnd([star, icon = Ref(&target)] {
            star->Destroy();
            // Stars land closer together than the 0.4 seconds of a punch, so a running one is left
            // alone.
            if (icon && !Tweens::Running(icon))
                PunchScale(icon, 0.2f, 0.4f);
        });
    }
}

// The dish stays on its plate and a copy flies. The counter is redrawn on landing from the saved
// total, so with two dishes in the air the first to land already shows both.
void FoodDlg::BringHome(Object& plate, Plates::State dish) {
    plate.Find("check")->SetActive(true);
    Object& counter = At<Object>("view/home/dish" + ToText(dish));
    Object* copy = plate.Find("dish")->CopyLook(m_baseView);
    copy->SetPosition(plate.Find("dish")->Position());
    ScaleTo(copy, 0.5f, 0.5f);
    MoveTo(copy, counter.Position(), 0.5f).SetEase(Ease::InQuad).OnEnd([this, copy, &counter] {
        copy->Destroy();
        PunchScale(&counter, 0.2f, 0.4f);
        ShowDishes();
    });
}

// Supper is found

void FoodDlg::CloseHuoji() {
    // Hiding the panel is also the lock: a second click finds it inactive and can't clear another
    // table.
    if (Closing() || !At<Object>("view/won").Active())
        return;
    At<Object>("view/won").SetActive(false);
    ClearTable();
}

void FoodDlg::ClearTable() {
    constexpr int kNextBox = 8300;
    if (!Supper().HasRun())
        return;
    // Read before the event clears the table, since laying the next one raises the level, and the
    // prize belongs to the one just finished.
    int level = Supper().run->level;
    std::vector<ItemReawrdInfo> box = Supper().ClearTable();
    if (box.empty())
        return LayTable();
    // With a box, the plates are laid by the prize's callback. The next table is already in the
    // run, so nothing is lost if this dialog has gone.
    Object* prize = PrizeDlg::Win("FoodActLevelReward", level, box, [dialog = Ref(this)] {
        if (!dialog)
            return;
        dialog->LayTable();
        if (!Supper().unseen.empty())
            dialog->m_shows = dialog->Start(dialog->ShowPieces());
    });
    // With boxes after levels 3 and 6, for example, this says 6 when 3 was cleared.
    if (prize)
        prize->At<Label>("view/next").SetText(Replace(Texts::Of(kNextBox), "|param1|", ToText(Plates::NextBox(level))));
}

// In the picture, when the last coin of the box has landed. Who goes on lifting lids looks there when they like.
Task FoodDlg::ShowPieces() {
    co_await Until([] { return !FlyingReward::AnyFlies(); });
    OpenPintu();
}

// Forks

void FoodDlg::ClickChazi() {
    if (Closing())
        return;
    if (!Supper().IsOpen())
        return TellOver();
    // Lid gives the touch area, so the lid to shake is reached through its parent. Without a fork
    // the shop opens.
    auto lid = Lid();
    if (Supper().forks.Held() && lid)
        PunchScale(lid->Parent()->Find("lid"), 0.25f, 0.5f);
    else
        OpenGetChazi();
}

// Where there are more is shown by itself only once.
void FoodDlg::MissFork() {
    Sounds::Play("gold_shortage");
    At<Host>("view/corner/host").React(Host::NothingLeft);
    // The exchange sets the mark and gives back the old one, so the first miss opens the shop.
    // ClickChazi doesn't look at the mark and still can.
    if (!std::exchange(m_offered, true))
        OpenGetChazi();
}

void FoodDlg::OpenGetChazi() {
    if (auto shop = DialogManager::IsOpen("FoodGetChazi") ? nullptr : DialogManager::Open<FoodGetChazi>("FoodGetChazi"))
        shop->table = this;
}

// What the bears say is under the plate can still be had.
void FoodDlg::TellOver() {
    if (Supper().AnyReady())
        ClickEnterBtn();
    else
        Hooks::showTip(Texts::finished);
}

// Supper is over: what was kept for the player goes home with them.
void FoodDlg::TakeHome() {
    // The run is asked for again because it may have ended during the wait. The dishes leave it in
    // the callback and not before.
    After(&Owner(), 1, [this] {
        if (!Supper().HasRun())
            return;
        for (const ItemReawrdInfo& dish : Supper().TakeDishes())
            Give(dish, At<Object>("view/home").Position());
        ShowDishes();
    });
}
