/*
 * Shows the cat race and leads the player from one race to the next. CatRacingDlg builds a lane
 * for each runner in Standings() and lets the cats run from where they were last seen. Then it
 * either teaches the player or, once they are home, brings the won box forward and closes itself.
 * That opens CatRacingReward, which takes the prize from the event and queues the call to the next
 * race. Places, prizes and flags belong to the run in CatRacingEvent, and some of its flags are
 * changed from here.
 */
#include <algorithm>
#include <array>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/events/catrace/CatRacingEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/Guide.h"
#include "game/ui/HelpPages.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

static CatRacingEvent& Race() { return CatRacingEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenCatRacingDlg", {
    .layout = "CatRacingDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The racecourse. Whatever has happened since the player's last visit is run before their eyes.
class CatRacingDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose();
    void ClickHelp() { DialogManager::Open("CatRacingShow"); }
    void ClickBox(int place);

private:
    void ShowLane(int lane, const CatRacingEvent::Runner& runner);
    void RunTo(Object& cat, float from, float to);
    void ShowBoxes();
    Task Introduce();
    Task BringHome();

    Ref<Object> m_lanes = Child("view/course/lanes");
    int m_shown = 0;  // whose prize is explained
};

// The prize for coming home, with a photograph of the last metre
class CatRacingReward : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose();
};

// Calls to the start of the next race
class CatRacingLevel : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose() {
        CloseAction([] { Race().Open(); });
    }
};

class CatRacingShow : public HelpPages {
public:
    void InitUI() override;
};
}
COMPONENT(CatRacingDlg, BaseDialog, ClickClose, ClickHelp, ClickBox);
COMPONENT(CatRacingReward, BaseDialog, ClickClose);
COMPONENT(CatRacingLevel, BaseDialog, ClickClose);
COMPONENT(CatRacingShow, HelpPages);

static const std::string kStamina = Texts::Sprite(ItemIds::stamina);

static std::string TitleOf(int race) {
    constexpr int kTitle = 8370;
    // Race 4 reads the entry at index 3. There are ten numerals, and at() throws for a race below
    // 1 or above 10.
    static constexpr std::array kNumerals{"Ⅰ", "Ⅱ", "Ⅲ", "Ⅳ", "Ⅴ", "Ⅵ", "Ⅶ", "Ⅷ", "Ⅸ", "Ⅹ"};
    return Replace(Texts::Of(kTitle), "|param1|", kNumerals.at(size_t(race) - 1));
}

static Guide& Lesson() {
    // The first target is the lane that ShowLane renames to "me", so the lanes must be built
    // before the lesson begins.
    static Guide guide(Guide::Kept("catracingguid"), [] { return Race().IsOpen(); }, {
        {.mark = 1, .target = "CatRacingDlg/view/course/lanes/me/start", .text = 8368, .ends = Guide::AnyTouch},
        {.target = "CatRacingDlg/view/course/boxes", .text = 8369, .ends = Guide::AnyTouch, .arrow = 0}});
    return guide;
}

void CatRacingDlg::InitUI() {
    constexpr int kSpend = 8372;
    if (!Race().HasRun())
        return CloseAction();
    const CatRacingData& run = *Race().run;
    At<Label>("view/caitiao/title").SetText(TitleOf(run.level));
    At<Label>("view/spend/text").SetText(Replace(Replace(Texts::Of(kSpend), "|param1|", kStamina), "|param2|", ToText(run.needTili)));
    At<Countdown>("view/time").Until(Clock::Now() + Race().LeftTime());
    int lane = 0;
    // Standings() also enters those who have just come home, so it has to run before Place() is
    // asked below.
    for (const CatRacingEvent::Runner& runner : Race().Standings())
        ShowLane(lane++, runner);
    if (Race().Place()) {  // there is nothing left to spend it on
        At<Object>("view/spend").SetActive(false);
        At<Label>("view/go/row/text").SetText(Texts::Of(Texts::gotIt));
    }
    ShowBoxes();
    GiftTrack::changed();
    Start(Race().Place() ? BringHome() : Introduce());
}

// Lanes grow wider towards the player, and the finish runs aslant.
void CatRacingDlg::ShowLane(int lane, const CatRacingEvent::Runner& runner) {
    static constexpr float kMiddles[] = {74, -8, -93, -178, -267};
    constexpr float kStart = -330, kFinish = 352, kAslant = 17, kFeet = -34;
    bool me = runner.id == CatRacingEvent::kPlayer;
    Object* shown = Layouts::Create("catRacer", m_lanes);
    if (me)
        shown->SetName("me");
    shown->SetLocalPosition({0, kMiddles[lane]});
    auto mine = shown->Find("mine");
    mine->SetActive(me);
    mine->SetLocalPosition(mine->LocalPosition() + Vec3(kAslant * float(lane), 0));
    shown->At<Label>("plate/name").SetPlainText(runner.name);
    shown->At<Label>("plate/num").SetText(ToText(runner.useTili));
    shown->At<Image>("head/img").SetPicture("UIIcon/" + runner.headImg);
    shown->At<Image>("head/k").SetPicture("UIIcon/" + runner.headKImg);
    shown->Find("head/place")->SetActive(runner.ranking > 0);
    shown->At<Label>("head/place/num").SetText(ToText(runner.ranking));
    auto cat = shown->Find("cat");
    cat->At<Figure>("runner").SetData("racecat" + ToText(runner.id % CatRacingEvent::kPlayer));
    // With 100 to reach, a runner at 50 in lane 2 has the finish at 352 + 34 = 386 and stands
    // halfway from -330, at 28. A rival at 150 is held at 1.1 of the way, a little past the line.
    auto placeOf = [=](int stamina) {
        float part = std::min(1.1f, float(stamina) / float(Race().run->needTili));
        return kStart + (kFinish + kAslant * float(lane) - kStart) * part;
    };
    cat->SetLocalPosition({0, kFeet});
    // Seen() hands back the stamina shown last time and stores the present one, so a stretch is
    // run once and the next visit starts from its end.
    RunTo(*cat, placeOf(Race().Seen(runner)), placeOf(runner.useTili));
    // The plates bounce one after another, 0.4 seconds apart. The flag keeps its value until the
    // last lane clears it; exchange gives back the old value, so that lane bounces too.
    if (std::exchange(Race().run->playNameAni, Race().run->playNameAni && lane < CatRacingEvent::kRivals))
        PunchScale(shown->Find("plate"), 0.2f, 0.3f).SetDelay(0.4f * float(lane));
}

void CatRacingDlg::RunTo(Object& cat, float from, float to) {
    // Together 1.3 seconds. Introduce waits 1.4 and BringHome 1.5 before they go on, so a longer
    // run here needs longer waits there.
    constexpr float kWaits = 0.3f, kRuns = 1;
    auto figure = cat.Find("runner")->Get<Figure>();
    const Vec3 feet = cat.LocalPosition();
    cat.SetLocalPosition({from, feet.y});
    figure->Play(0, from < to ? "run" : "stand", true);
    if (from < to)
        MoveLocal(&cat, {to, feet.y}, kRuns).SetDelay(kWaits).OnEnd([figure] { figure->Play(0, "stand", true); });
}

// Those that rivals have won are grey.
void CatRacingDlg::ShowBoxes() {
    constexpr int kBoxes = 3;
    // Ids in the order of arrival: index 0 belongs to box 1. With a rival first and the player
    // second, box 1 turns grey and box 2 keeps its colours.
    const std::vector<int>& home = Race().run->getReward;
    for (int place = 1; place <= std::min(kBoxes, int(home.size())); ++place)
        if (home[size_t(place) - 1] != CatRacingEvent::kPlayer)
            At<Image>("view/course/boxes/" + ToText(place)).SetLook(Look::Grey);
}

// The first time by a lesson; how it works is told once a run.
Task CatRacingDlg::Introduce() {
    constexpr float kRun = 1.4f;
    co_await Seconds(kRun);
    Lesson().Begin();
    // Passes at once when the lesson is on neither of its two steps.
    co_await Until([] { return !Lesson().IsAt(0) && !Lesson().IsAt(1); });
    // The run may have ended during the lesson, hence the first test. The exchange sets the flag
    // and returns its old value, so the help opens the first time and not again.
    if (!Race().HasRun() || std::exchange(Race().run->guid, true))
        co_return;
    Race().run.Save();
    ClickHelp();
}

// The box that was won comes forward, and what is in it is handed over.
Task CatRacingDlg::BringHome() {
    constexpr int kLast = 3;
    constexpr float kRun = 1.5f, kComes = 0.3f, kDances = 0.4f;
    co_await Seconds(kRun);
    if (!Race().Place())
        co_return;
    // Fifth place still brings box 3 forward, since there are no further boxes.
    Object& box = At<Object>("view/course/boxes/" + ToText(std::min(Race().Place(), kLast)));
    box.SetLast();
    box.Get<Image>()->SetLook(Look::Normal);  // those who come late have one of their own
    Sounds::Play("role_jihuo");
    MoveTo(&box, At<Object>("view/course").Position(), kComes);
    ScaleTo(&box, 1.5f, kComes);
    co_await Seconds(kComes);
    PunchScale(&box, 0.15f, kDances);
    co_await Seconds(kDances);
    ClickClose();
}

void CatRacingDlg::ClickBox(int place) {
    Object& prize = At<Object>("view/prize");
    Sounds::Play("object_tap");
    // Tapping the box that is explained already sets m_shown to 0 and hides the prize; tapping
    // another moves on to that one. So 2 and 2 again hides it, while 2 and then 3 explains box 3.
    bool shows = std::exchange(m_shown, m_shown == place ? 0 : place) != place;
    prize.SetActive(shows && Race().HasRun());
    if (!prize.Active())
        return;
    prize.SetPosition(At<Object>("view/course/boxes/" + ToText(place)).Position());
    prize.SetLocalPosition(prize.LocalPosition() + Vec3(-84, place == 3 ? 30.f : 0.f));
    FillRow(prize, Race().PrizeOf(place), [](Object& cell, const ItemReawrdInfo& reward) {
        cell.Get<RewardCell>()->Show(reward);
    });
}

void CatRacingDlg::ClickClose() {
    // Noted before closing and captured by value; without a place the dialog just closes.
    bool home = Race().Place() > 0;
    CloseAction([home] {
        if (home)
            DialogManager::Open("CatRacingReward");
    });
}

// As the photograph has caught it
static void Freeze(Figure& cat) {
    constexpr float kStretched = 0.02f;
    cat.Play(0, "run", true);
    cat.SetTrackTime(0, kStretched);
    cat.paused = true;
}

void CatRacingReward::InitUI() {
    constexpr int kPlace = 8374, kBoxes = 3, kYou = 5005;
    int place = Race().Place();
    if (!place)
        return CloseAction();
    Object& won = At<Object>("view/photo/won");
    // Places 1 to 3 get the photograph with the cats halted in mid-run, later ones the other
    // picture.
    won.SetActive(place <= kBoxes);
    for (Object* part : won.Children())
        if (auto cat = part->Get<Figure>())
            Freeze(*cat);
    At<Object>("view/photo/washed").SetActive(place > kBoxes);
    const std::string& name = GameData::Instance().playInfo->playerName;
    At<Label>("view/signed").SetPlainText(name.empty() ? Texts::Of(kYou) : name);
    At<Label>("view/desc").SetText(Replace(Texts::Of(kPlace), "|param1|", ToText(place)));
    Rewards::Show(&At<Object>("view/rewards"), Race().PrizeOf(place));
}

void CatRacingReward::ClickClose() {
    // A second tap during closing must not reach TakePrize() again, because that call changes the
    // run and not just reads it.
    if (Closing())
        return;
    for (const ItemReawrdInfo& reward : Race().TakePrize())
        Give(reward, At<Object>("view/rewards").Position());
    CloseAction([] {  // after what the prize opens
        // The condition is tested when the queue gets to it, not now: if the event has closed by
        // then, nothing opens.
        PopupQueue::OpenDiaogByName("nextRace", 0, [] { return Race().IsOpen() ? DialogManager::Open("CatRacingNextLevel") : nullptr; });
    });
}

void CatRacingLevel::InitUI() {
    if (!Race().IsOpen())
        return CloseAction();
    At<Label>("view/caitiao/title").SetText(TitleOf(Race().run->level));
    At<Countdown>("view/time").Until(Clock::Now() + Race().LeftTime());
}

void CatRacingShow::InitUI() {
    constexpr int kHow = 8376;
    HelpPages::InitUI();
    // Comes after the base class has set up, since it reaches into m_pages to put the stamina
    // picture into the first page's text.
    m_pages->Owner().Find("list/content")->ChildAt(0)->At<Label>("text").SetText(Replace(Texts::Of(kHow), "|param1|", kStamina));
}
