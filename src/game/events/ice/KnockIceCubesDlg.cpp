/*
 * Shows the wall of ice, the sledge and the stairs, and in a second dialog the track of gifts. A
 * tap goes through ClickIceCubesItem(), which changes the run at once by Knock(); Strike() then
 * only plays what has already happened, step by step. When the last thing is free, Strike() starts
 * Fall(), which collects the prize and has the next wall built. Blocks and things are found again
 * by their numbers, which serve as object names, so names, run and lists have to agree.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/RecyclingList.h"
#include "game/calendar/PrizeDlg.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/calendar/ShownLater.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/ice/KnockIceCubesEvent.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Guide.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

static KnockIceCubesEvent& Larder() { return KnockIceCubesEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenKnockIceCubesDlg", {
    .layout = "KnockIceCubesActivity", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
static const bool s_track = DialogManager::Add("OpenKnockIceCubesRewardDlg", {
    .layout = "KnockIceCubesReward", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

constexpr float kBlock = 84, kWall = 504;

namespace {
// Dawn before the Snow Queen's larder: a wall of ice with warm light behind it, stairs with what waits behind each wall, and a
// sledge for what is freed
class KnockIceCubesActivity : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void OnDestroy() override { Larder().hammers.LeadBack(KnockIceCubesEvent::kIcebergs); }
    void ClickIceCubesItem(int block);
    void ClickEnterBtn() { DialogManager::Call("OpenKnockIceCubesRewardDlg"); }
    void ClickGetReward() { ClickEnterBtn(); }
    void ClickRanking() { DialogManager::Call("OpenKnockIceCubesRanking"); }

private:
    void ShowWall(bool isNew);
    void ShowThings();
    void ShowStairs();
    void Refresh();
    Task Chat();
    Task Strike(int block, IceWall::Found found, bool wasLast);
    void Break(int block);
    void ShowItem(const std::string& item, Vec3 from);
    void Remark(int block, const std::string& item);
    void SetFree(int thing);
    Task Fall();
    Task ShowSkate();
    Vec3 MiddleOf(const std::vector<int>& blocks) const;

    Ref<Object> m_things = Child("view/wall/things"), m_ice = Child("view/wall/ice"), m_sledge = Child("view/near/sledge");
    // Keep() in ClickIceCubesItem() and Fly() in ShowItem() belong together: each find that is
    // kept there is flown here, with the same id and amount.
    ShownLater& m_later = Owner().Add<ShownLater>();
    // Counts the finds that Remark() has looked at, so that Gerda cheers at the first, the fifth
    // and so on.
    int m_finds = 0;
};

// The stairs of gifts, with the penguins that lead up there
class KnockIceCubesReward : public PassTrackDlg {
public:
    void InitUI() override;

private:
    Task Climb();
};
}
// ShowWall() gives the blocks their handler as a string, so the name in this list has to match it.
COMPONENT(KnockIceCubesActivity, BaseDialog, ClickIceCubesItem, ClickEnterBtn, ClickGetReward, ClickRanking);
COMPONENT(KnockIceCubesReward, PassTrackDlg);

static Guide& Lesson() {
    // The targets are paths, and the blocks in them bear the names that ShowWall() gives. In the
    // first wall, 4 blocks wide, 15 is the upper right corner and 11 lies right below it.
    static Guide guide(Guide::Kept(KnockIceCubesEvent::kLesson), [] { return Larder().IsOpen(); }, {
        {.mark = 1, .target = "KnockIceCubesActivity/view/wall/ice/15", .text = 23905},
        {.target = "KnockIceCubesActivity/view/wall/ice/11", .text = 23906},
        {.target = "KnockIceCubesActivity/view/near/sledge", .text = 23907, .ends = Guide::AnyTouch, .arrow = 0},
        {.target = "KnockIceCubesActivity/view/near/stairs/2", .text = 23908, .ends = Guide::AnyTouch}});
    return guide;
}

static Guide& TrackLesson() {
    static Guide guide(Guide::Kept("knockIceTrackGuide"), [] { return Larder().IsOpen(); }, {
        {.mark = 1, .target = "KnockIceCubesReward/view/chain", .text = 23910, .ends = Guide::AnyTouch}});
    return guide;
}

void KnockIceCubesReward::InitUI() {
    PassTrackDlg::InitUI();
    if (!Larder().HasRun())
        return;
    At<ChainRow>("view/chain").Show(Larder().penguins);
    TrackLesson().Begin();
    Start(Climb());
}

// The penguin hops up as far as the points go. At night it slides back.
Task KnockIceCubesReward::Climb() {
    constexpr float kHop = 0.2f;
    constexpr Vec2 kFeet{-32, 18};
    Object* penguin = &At<Object>("view/penguin");
    co_await Seconds(0.6f);
    // Only whole steps count: a progress of 2.6 makes two hops. The wait is a little longer than a
    // hop, so that one has ended before the next begins.
    for (int step = 0; step < int(Larder().Progress()); ++step) {
        Object* cell = At<RecyclingList>("view/gifts/list").CellOf(step);
        // The list may have no cell for a step, and then the penguin stays on the last one it
        // reached.
        if (!cell)
            co_return;
        JumpTo(penguin, cell->Find("stand")->ToWorld(kFeet), 0.3f, 1, kHop);
        Sounds::Play("object_release", step);
        co_await Seconds(kHop + 0.03f);
    }
}

void KnockIceCubesActivity::InitUI() {
    if (!Larder().HasRun())
        return CloseAction();
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    // The blocks drop in only for an untouched wall; one that was begun simply stands there.
    ShowWall(Larder().run->knockedIceCubes.empty());
    Refresh();
    Larder().Look();
    Start(Chat());
    // This has to come first: a wall that is down takes no more knocks, so without Fall() the
    // player would never get on. After it at most one thing claims the player: the prize for a
    // place, then gifts that are ready, then the lesson.
    if (Larder().Wall().IsDown())  // the player left before it had fallen
        return (void)Start(Fall());
    if (!Larder().PlacePrize().empty())
        return ClickRanking();
    if (Larder().AnyReady())
        return ClickEnterBtn();
    Lesson().Begin();
    Lesson().GoOn();
}

// Before the first knock of a run that is no lesson
void KnockIceCubesActivity::PanelInit() {
    const auto& run = Larder().run;
    // IsOpen() is asked before the run is read. The sum is 0 only for the very first wall, and as
    // nothing is knocked yet, the first child is block 0 at the lower left.
    if (Larder().IsOpen() && !Larder().HasReward() && !run->guidStep && run->level + run->isWuxian == 0 && run->knockedIceCubes.empty())
        PointAtButton(m_ice->ChildAt(0));
}

void KnockIceCubesActivity::Refresh() {
    if (!Larder().HasRun())
        return;
    At<Object>("view/state/points/red").SetActive(Larder().AnyReady());
    const auto& run = *Larder().run;
    constexpr int kNeeded = KnockIceCubesEvent::kPointsToJoin;
    // A rank goes before everything else. Without one, whoever has no team and still has time to
    // join sees their points, capped at the number needed; all others see a dash.
    At<Label>("view/rank/num").SetText(run.curRank                                      ? ToText(run.curRank)
                                       : run.teamId == 0 && Larder().TimeToJoin() > 0 ? ToText(std::min(run.totalPoints, kNeeded)) + "/" + ToText(kNeeded)
                                                                                      : "–");
}

// Now and then Gerda says something, and whenever she turns round the penguin puts its other foot in front.
Task KnockIceCubesActivity::Chat() {
    constexpr int kFirst = 23914, kLines = 3;
    constexpr float kPause = 14;
    for (int line = 0;; ++line) {
        co_await Seconds(kPause);
        Object& penguin = At<Object>("view/near/penguin");
        // Turning the sign of the width mirrors the penguin, so it faces the other way every 14
        // seconds. The texts go round in threes: 23914, 23915, 23916, and 23914 again.
        penguin.SetLocalScale({-penguin.LocalScale().x, 1, 1});
        At<Host>("view/corner/host").Say(Texts::Of(kFirst + line % kLines));
    }
}

// The wall

void KnockIceCubesActivity::ShowWall(bool isNew) {
    constexpr float kFall = 70, kEach = 0.02f;
    IceWall wall = Larder().Wall();
    // The wall stays 504 wide whatever its size: 4 blocks a side are scaled by 1.5, 6 by 1 and 8
    // by 0.75. All places inside can therefore be reckoned in blocks of 84.
    At<Object>("view/wall").SetLocalScale(kWall / (kBlock * float(wall.Size())));
    m_ice->DestroyChildren();
    for (int block = 0; block < wall.Size() * wall.Size(); ++block) {
        if (Holds(Larder().run->knockedIceCubes, block))
            continue;
        Object* ice = Layouts::Create("iceBlock", m_ice);
        // Strike(), Break() and the lesson look the block up by this name, and Fall() reads its
        // number back from it.
        ice->SetName(ToText(block));
        // The picture follows from the place alone, so a block looks the same whenever the wall is
        // drawn again. In a wall of 4, block 5 has (35 + 1) % 3 + 1 = 1.
        ice->Get<Image>()->SetPicture("ice/cell" + ToText((block * 7 + block / wall.Size()) % 3 + 1));
        ice->Get<Button>()->click = "ClickIceCubesItem";
        ice->Get<Button>()->argument = ToText(block);
        Vec3 place = MiddleOf({block});
        ice->SetLocalPosition(place);
        if (isNew) {
            float delay = kEach * float(block);
            // From() makes the given place the start and the present one the end, so the block has
            // to be in its place already. The delay grows with the number: the wall is built from
            // below, and block 15 sets off after 0.3 seconds.
            MoveLocal(ice, place + Vec3(0, kFall), 0.3f).From().SetEase(Ease::InQuad).SetDelay(delay);
            FadeTo(ice, 0, 0.15f).From().SetDelay(delay);
        }
    }
    ShowThings();
    ShowStairs();
}

Vec3 KnockIceCubesActivity::MiddleOf(const std::vector<int>& blocks) const {
    int size = Larder().Wall().Size();
    // The first and the last block are opposite corners, so their mean is the middle; the list
    // must not be empty. In a wall of 4, blocks 5, 6 and 7 give columns 1 to 3 in row 1, so (2.5,
    // 1.5) * 84 = (210, 126).
    Vec3 low(float(blocks.front() % size), float(blocks.front() / size)), high(float(blocks.back() % size), float(blocks.back() / size));
    return ((low + high) * 0.5f + Vec3(0.5f, 0.5f)) * kBlock;
}

static std::string PictureOf(const GoodsItemInfo& thing) { return "ice/thing" + thing.goods; }

// Behind the ice they are whole; on the sledge those that are still missing are shadows.
void KnockIceCubesActivity::ShowThings() {
    constexpr float kGap = 62;
    constexpr Color kShadow(120, 150, 205);
    const auto& things = Larder().run->goodsList;
    m_things->DestroyChildren();
    m_sledge->Find("things")->DestroyChildren();
    for (size_t i = 0; i < things.size(); ++i) {
        const GoodsItemInfo& thing = *things[i];
        Object* kept = Layouts::Create("iceThing", m_sledge->Find("things"));
        kept->SetName(ToText(int(i)));
        // The row is centred on the sledge: three things stand at -62, 0 and 62.
        kept->SetLocalPosition({kGap * (float(i) - float(things.size() - 1) / 2), 0});
        kept->Get<Image>()->SetPicture(PictureOf(thing));
        if (thing.state) {
            kept->Find("check")->SetActive(true);
            continue;
        }
        kept->Get<Image>()->SetFlat(kShadow, 1);
        Object* frozen = Layouts::Create("iceThing", m_things);
        // The same number as on the sledge, so that SetFree() finds both and knows where to fly.
        frozen->SetName(ToText(int(i)));
        frozen->SetLocalPosition(MiddleOf(thing.iceCubes));
        int size = Larder().Wall().Size();
        int columns = thing.iceCubes.back() % size - thing.iceCubes.front() % size, rows = thing.iceCubes.back() / size - thing.iceCubes.front() / size;
        // The picture is a square over the longer side: blocks 5, 6 and 7 span two columns more
        // than the first, so it is 3 * 84 = 252 wide.
        frozen->SetSize(Vec2(kBlock, kBlock) * float(std::max(columns, rows) + 1));
        frozen->Get<Image>()->SetPicture(PictureOf(thing));
    }
}

// One chest for each wall, larger and larger; a tap tells what is in it.
void KnockIceCubesActivity::ShowStairs() {
    const KnockIceCubesData& run = *Larder().run;
    for (int step = 0; step < IceWall::kOnce; ++step) {
        Object& stair = At<Object>("view/near/stairs/" + ToText(step + 1));
        // Five stairs for the walls that come once, three for the endless ones, whose prizes start
        // at row 5.
        bool there = step < (run.isWuxian ? IceWall::kAgain : IceWall::kOnce);
        stair.SetActive(there);
        if (!there)
            continue;
        RewardCell& cell = stair.At<RewardCell>("gift");
        cell.ShowGift(IceWall::PrizeOf(step + (run.isWuxian ? IceWall::kOnce : 0)), step < run.level ? RewardCell::Taken : RewardCell::Waiting);
        // Set after ShowGift(), so that the chest replaces the picture of a single prize and the
        // number disappears.
        cell.At<Image>("icon").SetPicture("ice/gift" + ToText(step + 1));
        cell.At<Label>("num").SetText("");
        cell.Owner().Find("more")->SetActive(false);
        stair.Find("now")->SetActive(step == run.level);
    }
}

// A knock

void KnockIceCubesActivity::ClickIceCubesItem(int block) {
    constexpr int kNoHammer = 23923;
    if (Closing())
        return;
    if (!Larder().IsOpen())
        return (void)UITipsManager::ShowTextTips(Texts::Of(Texts::finished), 2.5f);
    // The run is ahead of the screen: while the last blow is still being shown the wall is already
    // down, and further taps do nothing.
    if (Larder().Wall().IsDown())
        return;
    if (Larder().hammers.IsMissed()) {
        At<Host>("view/corner/host").React(Host::NothingLeft);
        return (void)UITipsManager::ShowTextTips(Texts::Of(kNoHammer), 2.5f, Tone::No);
    }
    IceWall::Found found = Larder().Knock(block);
    if (!found.broke)
        return;
    // Hammers and icebergs are left out, as ShowItem() flies those to their places itself.
    if (found.item != IceWall::kHammer && found.item != IceWall::kIceberg && !found.item.empty())
        m_later.Keep({{ToInt(found.item), 1}});
    // The block stays until the hammer has come down, and must not be tapped again until then.
    m_ice->At<Button>(ToText(block)).SetEnabled(false);
    // Asked after Knock(), so it is true just for the knock that freed the last thing, and
    // Strike() starts Fall() once.
    Start(Strike(block, std::move(found), Larder().Wall().IsDown()));
}

// The find is passed by value because this goes on after the caller has returned; a reference
// would point to nothing after the first wait.
Task KnockIceCubesActivity::Strike(int block, IceWall::Found found, bool wasLast) {
    auto ice = m_ice->Find(ToText(block));
    Object* hammer = Layouts::Create("iceHammer", m_baseView);
    // The place is kept now, since Break() destroys the block before ShowItem() needs it.
    Vec3 at = ice->Position();
    hammer->SetPosition(at);
    RotateTo(hammer->Find("picture"), 30, 0.17f).SetEase(Ease::InQuad);
    co_await Seconds(0.18f);
    Break(block);
    RotateTo(hammer->Find("picture"), -10, 0.15f).OnEnd([hammer] { hammer->Destroy(); });
    if (!found.item.empty())
        ShowItem(found.item, at);
    Remark(block, found.item);
    for (int thing : found.free) {
        co_await Seconds(0.15f);
        SetFree(thing);
    }
    if (wasLast) {
        // The flight in SetFree() takes 0.2 + 0.1 + 0.2 + 0.1 + 0.5 = 1.1 seconds and the bounce
        // on the sledge 0.4, so both are over when the wall comes down.
        co_await Seconds(1.5f);
        Start(Fall());
    }
}

// One more knock, and something is free.
static bool IsNearlyFree(int block) {
    const KnockIceCubesData& run = *Larder().run;
    return std::ranges::any_of(run.goodsList, [&](const Rec<GoodsItemInfo>& thing) {
        auto frozen = [&](int under) { return !Holds(run.knockedIceCubes, under); };
        // The block itself is already among the knocked ones. For a thing under 5, 6 and 7,
        // knocking 6 after 5 leaves only 7, and this is true; once the thing is free the count is
        // 0.
        return Holds(thing->iceCubes, block) && std::ranges::count_if(thing->iceCubes, frozen) == 1;
    });
}

// Gerda has something to say when there is something to see.
void KnockIceCubesActivity::Remark(int block, const std::string& item) {
    constexpr int kRanAway = 23909, kWonders = 4;
    auto& gerda = At<Host>("view/corner/host");
    if (item == IceWall::kIceberg)
        gerda.Say(Texts::Of(kRanAway));
    else if (ToInt(item) && m_finds++ % kWonders == 0)
        gerda.React(Host::Joy);
    else if (Larder().HasRun() && IsNearlyFree(block))
        gerda.React(Host::Nearly);
}

// Each column has a tone of its own: a row from left to right is a scale.
void KnockIceCubesActivity::Break(int block) {
    static constexpr int kScale[] = {0, 2, 4, 5, 7, 9, 11, 12};
    // Strike() and Fall() both break blocks, so this one may be gone already.
    auto ice = m_ice->Find(ToText(block));
    if (!ice)
        return;
    // The scale has eight tones, as many as the widest wall has columns. A block in column 3
    // sounds with 5.
    Sounds::Play("qiaobingkuai", kScale[block % Larder().Wall().Size()]);
    Object* burst = Layouts::Create("iceBurst", m_baseView);
    burst->SetPosition(ice->Position());
    ice->Destroy();
    // No second shake starts during the first, or it would begin from a shifted place.
    if (Object* wall = &At<Object>("view/wall"); !Tweens::Running(wall))
        Shake(wall, {3, 2}, 2, 0.1f);
}

void KnockIceCubesActivity::ShowItem(const std::string& item, Vec3 from) {
    bool hammer = item == IceWall::kHammer, iceberg = item == IceWall::kIceberg;
    Object* found = Layouts::Create("iceFound", m_baseView);
    found->SetPosition(from);
    found->At<Image>("picture").SetPicture(hammer ? "ice/hammer" : ItemRows::IconOf(item));
    PunchScale(found, 0.35f, 0.5f);
    Sounds::Play(hammer ? "get_duihuanhuobi" : "open_gift_box");
    if (!hammer && !iceberg)
        return (void)After(found, 0.55f, [this, found, item] {
            m_later.Fly({{ToInt(item), 1}}, found->Position());
            found->Destroy();
        });
    Vec3 to = hammer ? At<Object>("view/hammers").Position() : At<Object>("view/feiji").Position() + Vec3(4, 2);
    MoveTo(found, to, hammer ? 0.5f : 1.4f).SetDelay(0.55f).SetEase(Ease::InQuad).OnEnd([found] { found->Destroy(); });
}

// In the order of the shapes' numbers
static int LineOf(const std::string& shape) {
    static constexpr int kShapes[] = {1, 2, 3, 4, -1, -2, -3, -4, 5, -5, 6, -6, 7, -7, 8, -8, 9, -9}, kFirstLine = 92331;
    // The texts follow each other without gaps: shape -6 is at index 11 and gives 92342. An
    // unknown shape would get 92349, one past the last.
    return kFirstLine + int(std::ranges::find(kShapes, ToInt(shape)) - std::begin(kShapes));
}

void KnockIceCubesActivity::SetFree(int thing) {
    auto frozen = m_things->Find(ToText(thing)), kept = m_sledge->Find("things/" + ToText(thing));
    // Either may be missing when the wall has been drawn anew in the meantime.
    if (!frozen || !kept)
        return;
    // It leaves the wall for the dialog's own view and goes to the front, so the ice doesn't cover
    // it on its way. The scale is read only after this, as it is measured against the parent.
    frozen->SetParent(m_baseView);
    frozen->SetLast();
    for (int tone : {0, 4, 7})
        Sounds::Play("get_xp", tone);
    At<Host>("view/corner/host").React(Host::Joy);
    At<Host>("view/corner/host").Say(Texts::Of(LineOf(Larder().run->goodsList[size_t(thing)]->goods)));
    Vec3 scale = frozen->LocalScale();
    // The width on the sledge divided by the width in the ice, so that it lands at the size of its
    // shadow.
    float small = kept->Size().x / frozen->Size().x;
    Sequence flight = Sequence::On(frozen);
    flight.Append(ScaleTo(frozen, scale * 1.15f, 0.2f)).Append(RotateTo(frozen, -9, 0.1f)).Append(RotateTo(frozen, 9, 0.2f)).Append(RotateTo(frozen, 0, 0.1f));
    // Move and shrink run together. Only on landing does the shadow on the sledge take its
    // colours, so the thing isn't seen twice.
    flight.Append(MoveTo(frozen, kept->Position(), 0.5f).SetEase(Ease::InOutQuad)).Join(ScaleTo(frozen, small, 0.5f)).OnEnd([frozen, kept] {
        frozen->Destroy();
        kept->Get<Image>()->SetFlat({}, 0);
        kept->Find("check")->SetActive(true);
        PunchScale(kept, 0.3f, 0.4f);
    });
}

// What is left of the wall comes down, and the next one stands behind it.
Task KnockIceCubesActivity::Fall() {
    constexpr int kTurnRound = 92417;
    // The numbers are gathered first, because Break() destroys the very children this loop goes
    // through.
    std::vector<int> left;
    for (const Object* ice : m_ice->Children())
        left.push_back(ToInt(ice->Name()));
    for (int block : left) {
        Break(block);
        co_await Seconds(0.03f);
    }
    // This and the level below describe the wall that has fallen, so both are taken before
    // LeaveWall() is called.
    bool skate = Larder().run->isWuxian == 0 && Larder().run->level == IceWall::kOnce - 1;
    if (skate) {
        At<Host>("view/corner/host").Say(Texts::Of(kTurnRound));
        PunchScale(&At<Object>("view/near/penguin"), 0.3f, 0.8f);
        co_await Seconds(1.6f);
    }
    co_await Seconds(0.6f);
    int level = Larder().run->level + 1;
    // The prize may outlive this dialog or the run, so the callback asks for both before it draws
    // the next wall. After the last wall that comes once, ShowSkate() takes its place and draws it
    // later.
    PrizeDlg::Win("KnockIceCubesLevelRewardDlg", level, Larder().LeaveWall(), [skate, dialog = Ref(this)] {
        if (!dialog || !Larder().HasRun())
            return;
        if (skate)
            dialog->Start(dialog->ShowSkate());
        else
            dialog->ShowWall(true);
    });
}

Task KnockIceCubesActivity::ShowSkate() {
    co_await Until([] { return !FlyingReward::AnyFlies(); });
    DialogManager::Open("KnockIceCubesWuxianLevelDlg", "popup_open");
    co_await Seconds(0.1f);
    // The waits give the run time to end, so it is asked for again. The new wall is drawn after
    // the other dialog has opened in front of it.
    if (Larder().HasRun())
        ShowWall(true);
}
