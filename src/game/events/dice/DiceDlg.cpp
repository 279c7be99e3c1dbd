/*
 * Shows a closed road of squares on which a token moves by throws of the dice, together with the
 * event's button, its help page and the panel for a chapter's prize. A throw is settled and saved
 * by Roll() before anything moves; Play() then acts it out in order: the die, the hops, the
 * fright, a trove, and last the handing over. While m_plays is set, Refresh() leaves the chapter
 * and the mountain alone, so the screen does not run ahead of the token. Play() ends by calling
 * GiftTrack::changed, which brings the screen up to date.
 */
#include <algorithm>
#include <array>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/FromButton.h"
#include "game/calendar/GrandStage.h"
#include "game/calendar/Host.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/dice/DiceEvent.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Guide.h"
#include "game/ui/HelpPages.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

static DiceEvent& Road() { return DiceEvent::Instance(); }

// By the sea DiceActivityDlg becomes DiceActivityDlg1101. Both shores share that suffix; what sets
// the pier apart is put in by code, as in InitUI().
static std::string LayoutOf(const std::string& name) { return Road().IsByTheSea() ? name + "1101" : name; }

// The layout depends on the event that is on, but the name stays the same, so that a path such as
// DiceActivityDlg/view/dice/roll in the lesson holds for both.
static const bool s_opener = DialogManager::Add("OpenDiceActivityDlg", {
    .layout = "DiceActivityDlg", .name = "DiceActivityDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return LayoutOf("DiceActivityDlg"); }});

namespace {
// The road around the mountain, and the dice
class DiceDlg : public BaseDialog {
public:
    void InitUI() override;
    void OnDestroy() override { Road().dice.LeadBack(); }
    void ClickDiceEvent();
    void ClickRedBtn();
    void ClickEnterBtn();
    void ClickFdjEvent() { DialogManager::Open("DiceSeaboardDesc" + ToText(Road().run->childid)); }
    // None while the token is on its way, which players want to see
    static Object* Points();

private:
    static Vec3 PlaceOf(int square);
    void ShowSquares(bool grow);
    void Explain(Object& thing);
    void ShowMountain();
    void ShowChapter();
    void Refresh();

    Task Welcome();
    Task Play(DiceEvent::Throw thrown);
    Task Tumble(int number);
    void HopTo(int square);
    void CountHop();
    void Frighten(const DiceEvent::Throw& thrown);
    static Object* ShowTrove();
    void Land(const DiceEvent::Throw& thrown);
    Task Hiccup();

    Ref<Object> m_road = Child("view/road"), m_token = Child("view/road/token"), m_mountain = Child("view/road/mountain");
    // It is -1 until the first ShowChapter(), which thereby tells a first drawing from a change of
    // chapter. Only on a change do the squares grow into place.
    int m_chapter = -1;
    std::pair<int, int> m_counted;  // points that have got there while the token hops, and what the next gift needs
    // True from the tap on the dice until Play() is through, or until Roll() turns out to have
    // thrown nothing. Refresh(), CountHop(), Hiccup() and Points() all go by it.
    bool m_plays = false;
};

// What the event's button says. Nothing pops up when it begins: the button hops and says so until the player has come to see.
class DiceTip : public Component {
public:
    void OnCreate() override;
    void OnShow() override;

private:
    int Due() const;
    void Say(int text);
    Task Remind();

    bool m_full = false;
};

// How the road by the sea goes
class DiceSeaHelp : public HelpPages {
public:
    void InitUI() override;
};

// A mountain that is cured has something left to give.
class DiceChapterRewardPanel : public BaseDialog {
public:
    void InitUI() override;
    void ClickCloseEvent();
};
}
COMPONENT(DiceDlg, BaseDialog, ClickDiceEvent, ClickRedBtn, ClickEnterBtn, ClickFdjEvent);
COMPONENT(DiceTip, Component);
COMPONENT(DiceSeaHelp, HelpPages);
COMPONENT(DiceChapterRewardPanel, BaseDialog, ClickCloseEvent);

static std::string PictureOf(int item) { return "<sprite name=\"" + ToText(item) + "\">"; }

// The first lesson
constexpr int kFirstThrow = 0;

// What the track leads to: the plan of a shore, or the last thing of the set
static Sought<Object> Aim() {
    if (Road().IsByTheSea())
        return Scene::Find("DiceScoreDlg/view/fdj");
    auto set = Scene::Find("DiceScoreDlg/view/chain");
    // The search runs from the end, since things at the end of the row may be switched off.
    // Without the row it starts at -1 and finds nothing.
    for (int last = set ? set->ChildCount() - 1 : -1; last >= 0; --last)
        if (set->ChildAt(last)->Active())
            return set->ChildAt(last);
    return nullptr;
}

// Who has never thrown the dice, but only had enough of being shown how, is shown again in the next run.
constexpr const char* kHasThrown = "dicefirstopen";

static Guide& Lesson() {
    // The mark lives in the run and is saved at once, so a lesson goes on where it stopped. Both
    // functions dereference the run, which is why BeginLesson() is called only after HasRun() has
    // been checked.
    static Guide guide({[] { return Road().run->enterguid; },
                        [](int mark) {
                            Road().run->enterguid = mark;
                            Road().run.Save();
                        }},
                       [] { return Road().IsOpen(); }, {
        {.mark = 1, .target = "DiceActivityDlg/view/dice/roll", .text = 7999, .ends = Guide::Told, .arrow = GuideBase::kAbove, .hole = GuideBase::Circle},
        {.mark = 2, .find = DiceDlg::Points, .text = 7998},
        {.mark = 3, .find = Aim, .text = 151330, .ends = Guide::AnyTouch, .hole = GuideBase::Circle}});
    return guide;
}

static void BeginLesson() { Store::Int(kHasThrown) ? Lesson().GoOn() : Lesson().Begin(); }

Object* DiceDlg::Points() {
    const auto dialog = Scene::Find<DiceDlg>();
    return dialog && !dialog->m_plays ? &dialog->At<Object>("view/state/points") : nullptr;
}

void DiceDlg::InitUI() {
    // Without a run there is nothing to show, and the lines below would dereference it.
    if (!Road().HasRun())
        return CloseAction();
    At<Image>("view/road/token/face").SetPicture("UIIcon/" + HeadModel::Instance().GetCurrentIcon());
    // Roll() stores the square of arrival before the token sets out, so a dialog opened again
    // after a broken-off throw shows the token where it would have landed.
    m_token->SetLocalPosition(PlaceOf(Road().run->currentIndex));
    if (Road().run->childid == DiceEvent::kPier) {
        At<Host>("view/side/host").says = "92157 92158 92159 92160 92161";
        At<Object>("view/night").SetActive(true);
    }
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    // This first call comes before the tasks start: it draws the chapter and sets m_chapter, so
    // that later calls can notice a change.
    Refresh();
    Start(Hiccup());
    Start(Welcome());
    BeginLesson();
}

// What waits comes one after the other.
Task DiceDlg::Welcome() {
    constexpr const char *kFree = "GetDicePanel", *kCured = "DiceChapterReward";
    if (Road().dice.HasFree()) {
        // The dice are taken before the panel opens, so they do not depend on how or when the
        // player closes it.
        Road().dice.TakeFree();
        DialogManager::Open(kFree, "role_jihuo");
        co_await Until([] { return !DialogManager::IsOpen(kFree); });
    }
    if (Road().IsCured()) {
        DialogManager::Open(kCured);
        co_await Until([] { return !DialogManager::IsOpen(kCured); });
    }
    // Asked only after both waits, because the state may have changed while the other dialogs were
    // open.
    if (Road().HasReward())
        ClickEnterBtn();
}

void DiceDlg::Refresh() {
    if (!Road().HasRun())
        return;
    At<Object>("view/state/points/red").SetActive(Road().HasReward());
    At<Object>("view/dice").SetActive(Road().IsOpen());
    At<Image>("view/dice/roll").SetPicture(Road().dice.Held() > 0 ? "skin/act_green" : "skin/act_blue");
    // A new chapter needs new squares, a prize and a title, and ShowChapter() draws the mountain
    // as well; otherwise the mountain alone is enough. During a throw both wait, since the run
    // already holds the result.
    if (!m_plays && m_chapter != Road().run->chapternum)
        ShowChapter();
    else if (!m_plays)
        ShowMountain();
    // Its cap slips a little with each gift.
    if (auto snow = m_mountain->Find("snow"))
        MoveLocal(snow, {0, -2.f * float(Road().LevelsReached())}, 0.3f);
}

// The road

// It begins in the left corner and runs along the front.
Vec3 DiceDlg::PlaceOf(int square) {
    constexpr int kSide = 6;
    constexpr float kRight = 58, kDown = 32, kTop = 231, kMiddle = 29;
    const int along = square % kSide;
    // Each side has six squares on a slanted grid. Square 0 is column 0, row 6, which gives x = 29
    // - 6 * 58 = -319 and y = 231 - 7 * 32 = 7. Square 6 is the front corner at (29, -185), 12 the
    // right one at (377, 7) and 18 the rear one at (29, 199). A square outside 0 to 23 makes at()
    // throw, or a negative one fail.
    const auto [column, row] = std::array{std::pair(along, kSide), std::pair(kSide, kSide - along), std::pair(kSide - along, 0),
                                          std::pair(0, along)}.at(size_t(square / kSide));
    return {kMiddle + float(column - row) * kRight, kTop - float(column + row + 1) * kDown};
}

void DiceDlg::ShowSquares(bool grow) {
    constexpr int kLastInFront = 12;
    constexpr float kGrows = 0.2f;
    for (const char* side : {"back", "front"})
        m_road->Find(side)->DestroyChildren();
    auto squares = Road().Squares();
    // Squares higher up are created first, so that those nearer to the viewer come later among
    // their siblings. Squares 0 to 12 run along the front and go into one parent, the rest into
    // the other, with the mountain's place between the two sides of the road.
    std::ranges::stable_sort(squares, std::greater(), [](const auto& square) { return PlaceOf(square->index).y; });
    for (const auto& square : squares) {
        if (!square->itemId)
            continue;
        Object* thing = Layouts::Create("diceSquare", m_road->Find(square->index > kLastInFront ? "back" : "front"));
        thing->SetName(ToText(square->itemId));
        thing->SetLocalPosition(PlaceOf(square->index));
        thing->At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(square->itemId)));
        thing->Find("numtf")->SetActive(square->itemnum > 1);
        thing->At<Label>("numtf").SetText("x" + ToText(square->itemnum));
        thing->Get<Button>()->clicked.Listen(this, [this, thing] { Explain(*thing); });
        if (grow) {
            thing->SetLocalScale(0);
            // The delay grows with the index, so the things appear one after another along the
            // road: square 10 starts after 0.3 seconds.
            ScaleTo(thing, 1, kGrows).SetDelay(0.03f * float(square->index)).SetEase(Ease::OutBack);
        }
    }
}

void DiceDlg::ShowMountain() {
    const DiceChapterInfo& chapter = Road().Chapter();
    const int life = Road().run->currentminelife;
    At<Slider>("view/road/life/bar").SetValue(float(life) / float(chapter.life));
    At<Label>("view/road/life/bar/text").SetText(ToText(life) + "/" + ToText(chapter.life));
    // The cracks show from the moment life has fallen to effectnum, that value included, and go
    // away again when a new chapter starts with more life.
    m_mountain->Find("cracks")->SetActive(life <= chapter.effectnum);
}

void DiceDlg::ShowChapter() {
    constexpr int kEndless = 8006, kNumbered = 4;
    // The old value is needed twice below: it is -1 at the first drawing, when nothing grows and
    // no dialog announces the chapter.
    const int before = std::exchange(m_chapter, Road().run->chapternum);
    // Chapters count from 0, so 0 to 3 are shown as 1/4 to 4/4, and number 4 is the one without an
    // end.
    const bool endless = m_chapter == kNumbered;
    At<Label>("view/chapter/num").SetText(endless ? "" : ToText(m_chapter + 1) + "/" + ToText(kNumbered));
    if (endless)
        At<Label>("view/chapter/title").SetText(Texts::Of(kEndless));
    FillRow(At<Object>("view/chapter/prize"), Road().ChapterPrize(), [](Object& cell, const ItemReawrdInfo& reward) {
        cell.Get<RewardCell>()->Show(reward);
    });
    ShowSquares(before >= 0);
    ShowMountain();
    if (before >= 0 && endless)
        DialogManager::Open(LayoutOf("DiceChapterOpen"));
}

// A tap tells what lies there.
void DiceDlg::Explain(Object& thing) {
    static constexpr std::pair<int, int> kTold[] = {{11015, 8009}, {11016, 8010}, {11017, 8011}, {20004, 8000}};
    constexpr float kReads = 3;
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(thing.Name());
    if (!item || ToInt(item->itemId) == DiceEvent::kPairOfDice)
        return;
    // This has to come before the general description: a fright is explained by what it does to
    // the mountain, in the same words as a tap on the mountain's button.
    if (item->itemType == DiceEvent::kFrights)
        return ClickRedBtn();
    for (auto [trove, text] : kTold)
        if (ToInt(item->itemId) == trove)
            return (void)UITipsManager::ShowTextTips(Texts::Of(text), kReads);
    ClickDescPage(item, &thing);
}

void DiceDlg::ClickRedBtn() {
    constexpr int kMountain = 8008, kRock = 7987;
    auto pictures = [](std::initializer_list<int> items) {
        std::string all;
        for (int item : items)
            all += PictureOf(item);
        return all;
    };
    PunchScale(m_mountain, 0.05f, 0.4f);
    std::string text = Replace(Texts::Of(Road().IsByTheSea() ? kRock : kMountain), "|icon1|", pictures({11012, 11013, 11014}));
    // On the mountain the second place in the text is filled with three pictures, by the sea only
    // with the chest of the present shore.
    At<Host>("view/side/host").Say(Replace(text, "|icon2|", Road().IsByTheSea() ? pictures({Road().SmallChest()}) : pictures({11021, 11031, 11041})));
}

// The pages tell of the bay.
void DiceSeaHelp::InitUI() {
    constexpr int kThePier = 7984, kRock = 2;
    // The base goes first, because the page changed below is reached through its m_pages.
    HelpPages::InitUI();
    if (!Road().IsByTheSea() || Road().run->childid != DiceEvent::kPier)
        return;
    // The layout's own text is left for the bay; only the page at index 2 is rewritten for the
    // pier.
    const Object& page = *m_pages->Owner().Find("list/content")->ChildAt(kRock);
    page.At<Label>("text").SetText(Texts::Of(kThePier));
    page.At<Image>("chest").SetPicture(ItemRows::IconOf(ToText(Road().SmallChest())));
}

void DiceDlg::ClickEnterBtn() {
    if (!Closing() && Road().HasRun())
        DialogManager::Call("OpenDiceActivityScoreDlg");
}

// A throw

void DiceDlg::ClickDiceEvent() {
    constexpr int kNoDice = 8001;
    constexpr float kReads = 3;
    if (Closing() || !Road().HasRun())
        return;
    // A cured mountain takes no throw until its prize has been fetched, so the tap leads to the
    // prize and costs no dice.
    if (Road().IsCured())
        return (void)DialogManager::Open("DiceChapterReward");
    m_plays = true;
    // Read before the roll, which adds the points to the run at once. The hops then count up from
    // the old value: with 3 of 10 and a throw of 4 the label goes through 4, 5, 6 and 7.
    m_counted = Road().NextLevel();
    DiceEvent::Throw thrown = Road().Roll();
    // Zero means that no throw took place and nothing was spent. The lesson and the stored mark
    // therefore count real throws, not taps.
    if (thrown.number) {
        Store::SetInt(kHasThrown, 1);
        Lesson().Done(kFirstThrow);
        Start(Play(thrown));
        return;
    }
    // Play() was not started and so will not clear this; left set, it would keep the mountain from
    // being redrawn and Points() from being found.
    m_plays = false;
    Shake(&At<Object>("view/dice/roll"), {6, 0}, 5, 0.4f);
    UITipsManager::ShowTextTips(Texts::Of(Road().IsOpen() ? kNoDice : Texts::finished), kReads, Tone::No);
    if (Road().IsOpen() && Road().dice.IsMissed())
        At<Host>("view/side/host").React(Host::NothingLeft);
}

Task DiceDlg::Play(DiceEvent::Throw thrown) {
    constexpr float kHop = 0.35f, kRests = 1;
    // The button stays off until the end, so two throws cannot overlap and share the die, the
    // token or m_counted.
    At<Button>("view/dice/roll").SetInteractive(false);
    Sounds::Play("dafuweng_yaotouzi");
    Start(Tumble(thrown.number));
    // The token sets out while the die still lies there: its turns take 8 * 0.09 = 0.72 seconds
    // and it rests for another 0.6.
    co_await Seconds(1.1f);
    for (int step = 1; step <= thrown.number; ++step) {
        // The remainder closes the ring: from the last square, a throw of 3 goes to 0, 1 and 2.
        // The pause of 0.35 seconds is a little longer than a hop of 0.33, so one jump is over
        // before the next begins.
        HopTo((thrown.from + step) % DiceEvent::kSquares);
        co_await Seconds(kHop);
    }
    if (thrown.fright) {
        Frighten(thrown);
        co_await Seconds(0.5f);
    }
    if (Object* trove = ShowTrove())
        co_await Until([trove = Ref<Object>(trove)] { return !trove; });
    Land(thrown);
    // The last star arrives 0.9 seconds after its hop began. The pause of 1 second, added to the
    // hop's own, lets it be counted while m_plays is still set.
    co_await Seconds(kRests);
    // Cleared before GiftTrack::changed, or the Refresh() it sets off would skip the chapter and
    // the mountain.
    m_plays = false;
    At<Button>("view/dice/roll").SetInteractive(true);
    GiftTrack::changed();
    MoveLocal(m_token, PlaceOf((thrown.from + thrown.number) % DiceEvent::kSquares), 0.1f);  // the player may have looked around
    if (Road().IsCured())
        DialogManager::Open("DiceChapterReward", "role_jihuo");
}

Task DiceDlg::Tumble(int number) {
    constexpr int kTurns = 8, kSides = 6;
    constexpr float kTurn = 0.09f, kLies = 0.6f;
    Object& die = At<Object>("view/road/die");
    die.SetActive(true);
    die.SetLast();
    // The throw before left the die faded out, so its alpha has to be set back.
    die.SetAlpha(1);
    die.SetLocalScale(0.4f);
    ScaleTo(&die, 1, kTurns * kTurn).SetEase(Ease::OutBack);
    for (int turn = 0; turn < kTurns; ++turn) {
        // The first seven faces are random and the eighth is the number already thrown, so the die
        // only shows a result that Roll() has decided.
        die.Get<Image>()->SetPicture("dice/" + ToText(turn + 1 < kTurns ? Random::Range(1, kSides + 1) : number));
        // The tilt goes through -16, 0 and 16 degrees in turn.
        die.SetLocalRotation(float((turn % 3 - 1) * 16));
        co_await Seconds(kTurn);
    }
    die.SetLocalRotation(0);
    At<Image>("view/dice/roll/icon").SetPicture("dice/" + ToText(number));
    co_await Seconds(kLies);
    FadeTo(&die, 0, 0.2f).OnEnd([shown = &die] { shown->SetActive(false); });
}

void DiceDlg::HopTo(int square) {
    constexpr float kHop = 0.33f, kFlight = 0.8f, kGlows = 0.6f;
    const Vec3 place = PlaceOf(square);
    Sounds::Play("dafuweng_tiaogezi");
    // The goal is fixed in world coordinates when the hop starts. If the road is moved meanwhile
    // the token ends up beside its square, which the local move at the end of Play() puts right.
    JumpTo(m_token, m_road->ToWorld(place.XY()), 0.8f, 1, kHop).SetEase(Ease::InOutSine);
    Sequence::On(m_token).Append(ScaleTo(m_token, {1, 1.06f, 1}, 0.2f)).Append(ScaleTo(m_token, {1, 0.94f, 1}, 0.1f)).Append(ScaleTo(m_token, 1, 0.05f));
    Object* light = Layouts::Create("diceLight", m_road->Find("lit"));
    light->SetLocalPosition(place);
    FadeTo(light, 0, kGlows).SetDelay(kHop).OnEnd([light] { light->Destroy(); });
    // When all levels are passed there is nothing to count towards, so no star flies.
    if (!Road().HasRun() || Road().AllPassed())
        return;
    Object& goal = At<Object>("view/state/points/icon");
    // The star is a copy in the dialog's base view and not on the road, since it flies from the
    // road to the counter; it is destroyed on arrival.
    Object* star = goal.CopyLook(m_baseView);
    star->SetPosition(m_road->ToWorld(place.XY()));
    MoveTo(star, goal.Position(), kFlight).SetDelay(0.1f).SetEase(Ease::InCubic).OnEnd([this, star] {
        Sounds::Play("get_xp");
        star->Destroy();
        CountHop();
    });
}

void DiceDlg::CountHop() {
    auto& [points, needed] = m_counted;
    // The count stops at what the gift needs: at 9 of 10 a throw of 4 shows 10/10 and stays there
    // until Refresh(). A star that arrives after the throw changes nothing.
    if (m_plays && points < needed)
        At<Label>("view/state/points/num").SetText(ToText(++points) + "/" + ToText(needed));
}

void DiceDlg::Frighten(const DiceEvent::Throw& thrown) {
    constexpr float kFlight = 0.5f;
    Object* fright = FlyingReward::Create(ToText(thrown.fright), 0, m_baseView, m_token->Position());
    MoveTo(fright, m_mountain->Position(), kFlight).SetEase(Ease::OutQuad).OnEnd([this, fright, id = thrown.fright] {
        fright->Destroy();
        Sounds::Play("dafuweng_zhadan" + ToText(id));
        Shake(m_road, {8, 5}, 10, 0.8f);
        PunchScale(m_mountain, 0.14f, 0.6f);
        // Roll() has already taken the harm from the run's life. Refresh() holds back during a
        // throw, so the bar is redrawn here, when the fright strikes.
        ShowMountain();
    });
}

// One for the land is looked at before it goes aboard.
Object* DiceDlg::ShowTrove() {
    // This only looks at what has landed; Land() takes it later. Null tells Play() that there is
    // nothing to wait for, be it that no trove was found or that the panel did not open.
    for (const ItemReawrdInfo& reward : Road().Landed()) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(ToText(reward.itemId));
        if (!item || item->itemType != DiceEvent::kTroves)
            continue;
        Object* panel = DialogManager::Open("GetDiceMInePanel", "role_jihuo");
        if (panel)
            panel->At<Image>("view/icon").SetPicture(ItemRows::IconOf(item->itemId));
        return panel;
    }
    return nullptr;
}

// What it has brought is the player's already, and is handed over where it lies.
void DiceDlg::Land(const DiceEvent::Throw& thrown) {
    // Just a picture in flight: Roll() has already added the two dice to the run.
    if (thrown.pair) {
        Object* pair = FlyingReward::Create(ToText(DiceEvent::kPairOfDice), 0, m_baseView, m_token->Position());
        MoveTo(pair, At<Object>("view/dice").Position(), 0.6f).SetEase(Ease::InOutSine).OnEnd([pair] { pair->Destroy(); });
    }
    for (const ItemReawrdInfo& reward : Road().TakeLanded())
        Give(reward, thrown.fright ? m_mountain->Position() : m_token->Position());
}

// The whole island hops, the token lands facing the other way, and the knight has something to say.
Task DiceDlg::Hiccup() {
    constexpr int kFirstLine = 8012, kLines = 4;
    constexpr float kHic = 0.3f;
    for (int line = 0;; ++line) {
        co_await Seconds(float(Random::Range(7, 14)));
        // A skipped round still moves the line on, so the knight may pass over one of his four.
        // Nothing stirs during a throw, when the road's jump would disturb the token's hops.
        if (m_plays || !Road().HasRun() || Road().IsCured())
            continue;
        PunchScale(m_mountain, 0.08f, kHic);
        if (!Road().IsByTheSea())
            At<Host>("view/side/host").Say(Texts::Of(kFirstLine + line % kLines));
        // The road jumps to where it already is, so it only goes up and comes down again; the face
        // is mirrored on landing.
        JumpTo(m_road, m_road->Position(), 0.16f, 1, kHic).OnEnd([this] {
            auto face = m_token->Find("face");
            face->SetLocalScale({-face->LocalScale().x, 1, 1});
        });
    }
}

// The button

void DiceTip::OnCreate() {
    constexpr int kFull = 8023;
    m_full = Road().dice.IsFull();
    GiftTrack::changed.Add(this, [this] {
        // The exchange stands first so that m_full is updated at every change. Behind the test for
        // full it would never go back to false, and the button would speak only the first time the
        // dice are full.
        if (bool full = Road().dice.IsFull(); !std::exchange(m_full, full) && full)
            Say(kFull);
    });
}

void DiceTip::OnShow() {
    constexpr int kMountain = 8035, kHarbour = 7994;
    Owner().Parent()->At<Image>("icon").SetPicture(Road().IsByTheSea() ? "dice/sea_button" : "dice/button");
    Owner().Parent()->At<Label>("called").SetText(Texts::Of(Road().IsByTheSea() ? kHarbour : kMountain));
    Start(Remind());
}

int DiceTip::Due() const {
    constexpr int kFree = 8025;
    if (Road().IsOver())
        return 0;
    // A greeting that has not been seen goes before the free dice, and 0 means that there is
    // nothing to say.
    if (!Road().HasRun() || !Road().IsNews())
        return Road().dice.HasFree() ? kFree : 0;
    return Road().Greeting();
}

void DiceTip::Say(int text) {
    SayFromButton(*Owner().Parent(), Replace(Texts::Of(text), "|icon|", PictureOf(DiceEvent::kPairOfDice)));
    if (!Tweens::Running(Owner().Parent()))  // on its way into a drawer or out of it
        PunchScale(Owner().Parent(), 0.25f, 0.4f);
}

Task DiceTip::Remind() {
    constexpr float kPause = 10;
    for (;;) {
        co_await Seconds(kPause);
        // Asked anew in each round, so the reminders end by themselves once Due() has no more
        // reason.
        if (int text = Due())
            Say(text);
    }
}

// The chapter's prize

void DiceChapterRewardPanel::InitUI() {
    constexpr int kChapter = 8002, kUnderTheRock = 144000, kBySea = 7994;
    // Several places open this panel, so it checks for itself that there is a prize.
    if (!Road().IsCured())
        return CloseAction();
    At<Label>("view/caitiao/title").SetText(Replace(Texts::Of(kChapter), "|param1|", ToText(Road().Chapter().id)));
    if (Road().IsByTheSea()) {
        At<Label>("view/said/desc").SetText(Texts::Of(kUnderTheRock));
        At<Label>("view/plate/caitiao/event").SetText(Texts::Of(kBySea));
        At<Object>("view/hill").SetActive(false);
        At<Object>("view/shore").SetActive(true);
    }
    // The prize is only shown here; it stays in the run until the panel is closed by a tap.
    ShowGrandPrize(*m_baseView, Road().ChapterPrize());
}

void DiceChapterRewardPanel::ClickCloseEvent() {
    // A second tap while the panel closes must not ask for the prize again, as taking it also
    // moves the run on to the next chapter.
    if (Closing())
        return;
    for (const ItemReawrdInfo& reward : Road().TakeChapterPrize())
        Give(reward, At<Object>("view/prize").Position());
    CloseAction();
}
