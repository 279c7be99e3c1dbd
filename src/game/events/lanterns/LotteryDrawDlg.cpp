/*
 * Shows the lake, its track and its help page, and plays out what the event has already decided. A
 * press on the button lets the event spend a ticket, and only then does a task move the light, fly
 * the lantern and advance the swan, so the screen runs behind the record until the task ends.
 * Which lanterns count as hanging during that time is read from the screen's active objects, not
 * from the record. Refresh follows the track's changes and darkens the page once the night is
 * over.
 */
#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/FromButton.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/calendar/ShownLater.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/lanterns/LotteryDrawEvent.h"
#include "game/ui/ActButton.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/Guide.h"
#include "game/ui/HelpPages.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

static LotteryDrawEvent& Night() { return LotteryDrawEvent::Instance(); }

// A note for each lantern; the big one ends it.
constexpr int kLullaby[] = {0, 4, 7, 4, 0, 4, 7, 9, 12};

static const bool s_opener = DialogManager::Add("OpenLotteryDrawDlg", {
    .layout = "LotteryDraw", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
static const bool s_track = DialogManager::Add("OpenLotteryDrawReward", {
    .layout = "LotteryDrawReward", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// Dusk on the lake: nine lanterns hang from a cherry tree, and a swan carries a light from flower to flower.
class LotteryDrawDlg : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void OnDestroy() override;
    void ClickChoujiang();
    void ClickEnterBtn() { DialogManager::Call("OpenLotteryDrawReward"); }
    void ClickGetReward() { ClickEnterBtn(); }
    void ClickPrize(int lantern);

private:
    void ShowLanterns();
    void LightNewOnes();
    void PutOut();
    void ShowFlowers();
    void Refresh();
    Task Draw(LotteryDrawEvent::Drawn drawn);
    Task Chirp();
    void FlyAway(Object& lantern);
    void TellWish(int item) const;
    std::vector<Object*> Hanging() const;

    Ref<Object> m_lanterns = Child("view/strings"), m_flowers = Child("view/flowers");
    ShownLater& m_later = Owner().Add<ShownLater>();
    // m_hurries is set by a tap during a draw and cuts the wandering light short; m_isDark lets
    // the lanterns go out only once.
    bool m_drawing = false, m_hurries = false, m_isDark = false;
};

// The track, with the tale of the night
class LotteryDrawReward : public PassTrackDlg {
public:
    void InitUI() override {
        PassTrackDlg::InitUI();
        if (Night().HasRun())
            At<ChainRow>("view/tale").Show(Night().run->curXianlu == 0 ? Night().rabbit : Night().dragon);
    }
};

// How the night goes, with the tale that is told in it
class LotteryDrawHelp : public HelpPages {
public:
    void InitUI() override {
        HelpPages::InitUI();
        // Without a run the rabbit's tale is shown, so the help can be opened at any time.
        const MergeChain& tale = Night().HasRun() && Night().run->curXianlu ? Night().dragon : Night().rabbit;
        const Object& page = *m_pages->Owner().Find("list/content")->Children().back();
        for (auto [picture, item] : {std::pair("tale1", 0), std::pair("tale5", 4)})
            page.At<Image>(picture).SetPicture(ItemRows::IconOf(tale.Items().at(size_t(item))));
    }
};
}
COMPONENT(LotteryDrawHelp, HelpPages);
COMPONENT(LotteryDrawDlg, BaseDialog, ClickChoujiang, ClickEnterBtn, ClickGetReward, ClickPrize);
COMPONENT(LotteryDrawReward, PassTrackDlg);

static Guide& Lesson() {
    static Guide guide(Guide::Kept("lotterydrawguid"), [] { return Night().IsOpen(); }, {
        {.mark = 1, .target = "LotteryDraw/view/strings/4", .text = 23953, .ends = Guide::AnyTouch, .away = 60}});
    return guide;
}

void LotteryDrawDlg::InitUI() {
    if (!Night().HasRun())
        return CloseAction();
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    ShowLanterns();
    ShowFlowers();
    Refresh();
    Start(Chirp());
    // A reward that waits on the track opens it at once, over the page that is already filled.
    if (Night().HasReward())
        ClickEnterBtn();
}

// Nobody has freed a light tonight.
void LotteryDrawDlg::PanelInit() {
    if (Night().IsOpen() && !Night().HasReward() && Night().run->usedQuan == 0 && Night().run->quanNum > 0)
        PointAtButton(&At<Object>("view/act"));
}

// The crickets don't mind who wins.
Task LotteryDrawDlg::Chirp() {
    constexpr float kPause = 7;
    for (;; co_await Seconds(kPause))
        Sounds::Play("crickets");
}

// To a wish that waits, or else to more tickets
void LotteryDrawDlg::OnDestroy() {
    if (Night().IsOpen())
        LeadBackTo(LotteryDrawEvent::kWishes, [] {
            if (Night().IsOpen() && Night().run->quanNum < 1)
                Night().Find();
        });
}

void LotteryDrawDlg::Refresh() {
    constexpr int kDraw = 97331;
    if (!Night().HasRun())
        return;
    At<ActButton>("view/act").Show(kDraw, "lanterns/ticket", Night().run->quanNum);
    At<Object>("view/act").SetActive(Night().IsOpen());
    At<Object>("view/state/points/red").SetActive(Night().HasReward());
    // The flag is only touched when the night is no longer open, so Refresh may run as often as it
    // likes and PutOut still runs a single time.
    if (!Night().IsOpen() && !std::exchange(m_isDark, true))
        PutOut();
}

// Bedtime: nobody has a match left.
void LotteryDrawDlg::PutOut() {
    constexpr float kDark = 0.3f, kFades = 0.8f, kNext = 0.25f;
    float delay = 0;
    // The delay grows before it is used: the first lantern starts to fade after 0.25 seconds, the
    // third after 0.75.
    for (Object* lantern : Hanging())
        FadeTo(lantern, kDark, kFades).SetDelay(delay += kNext);
}

void LotteryDrawDlg::ShowLanterns() {
    for (int i = 0; i < Lanterns::kCount; ++i) {
        auto lantern = m_lanterns->Find(ToText(i));
        ItemReawrdInfo prize = Night().Hanging().PrizeOf(i);
        // The pool says who hangs, the row says what hangs there. Lanterns that have flown get
        // their prizes too, but stay hidden.
        lantern->SetActive(Holds(Night().run->rewardPool, i));
        lantern->At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(prize.itemId)));
        lantern->At<Label>("num").SetText("x" + ToText(prize.itemNum));
    }
}

// They are hung one after another, and hum what they will sing.
void LotteryDrawDlg::LightNewOnes() {
    constexpr float kGrows = 0.35f, kNext = 0.1f;
    ShowLanterns();
    for (int i = 0; i < Lanterns::kCount; ++i) {
        auto lantern = m_lanterns->Find(ToText(i));
        // Set to nothing at once, so that a lantern doesn't show at full size while it waits for
        // its turn. The last one starts after 0.8 seconds and is grown after 1.15.
        lantern->SetLocalScale(0);
        ScaleTo(lantern, 1, kGrows).SetDelay(kNext * float(i)).SetEase(Ease::OutBack);
        After(lantern, kNext * float(i), [i] { Sounds::Play("object_tap", kLullaby[i]); });
    }
}

// Where the swan is: at the last flower that it has reached, and a little on towards the next
void LotteryDrawDlg::ShowFlowers() {
    const auto& flowers = LotteryDrawEvent::Flowers();
    // The swan's place is worked out anew from the used tickets. With flowers at 5 and 15 and 10
    // tickets used, the second round gives (10 - 5) / (15 - 5), half the way between them. The
    // flowers must come in rising order of tickets, or the division makes no sense.
    int used = Night().run->usedQuan, before = 0;
    Vec3 from = m_flowers->Find("start")->LocalPosition(), swan = from;
    for (const Rec<LotteryDrawRewardInfo>& flower : flowers) {
        auto shown = m_flowers->Find(ToText(flower->index));
        bool reached = Holds(Night().run->getRewardList, flower->reward);
        RewardCell& cell = shown->At<RewardCell>("gift");
        cell.ShowGift(GiftTrack::ParseRewards(GiftTrack::ForSeason(flower->rewardList)), reached ? RewardCell::Taken : RewardCell::Waiting);
        shown->Find("light")->SetActive(reached);
        shown->At<Label>("num").SetText(ToText(flower->reward));
        Vec3 to = shown->LocalPosition();
        // Flowers further on than the one ahead leave the swan where it is. The first round always
        // passes, since before is 0 there.
        if (used >= before)
            swan = from + (to - from) * std::min(1.f, float(used - before) / float(flower->reward - before));
        before = flower->reward;
        from = to;
    }
    // Tickets used beyond the last flower no longer raise the number: 50 used with a last flower
    // at 40 reads 40/40.
    m_flowers->At<Label>("swan/used").SetText(ToText(std::min(used, flowers.back()->reward)) + "/" + ToText(flowers.back()->reward));
    MoveLocal(m_flowers->Find("swan"), swan + Vec3(0, 24), 0.8f).SetEase(Ease::InOutSine);
}

// What hangs there, before it flies. While the last one of a string is drawn, the next prizes are known already.
void LotteryDrawDlg::ClickPrize(int lantern) {
    // After the last lantern of a set the event has hung the next row already, while the old
    // lantern is still on the screen. A tap would then tell the wrong prize.
    if (!m_drawing && Night().HasRun())
        ClickDescPage(ItemRows::GetItemInfoById(ToText(Night().Hanging().PrizeOf(lantern).itemId)),
                      m_lanterns->Find(ToText(lantern) + "/icon"));
}

std::vector<Object*> LotteryDrawDlg::Hanging() const {
    std::vector<Object*> hanging;
    for (int i = 0; i < Lanterns::kCount; ++i)
        if (auto lantern = m_lanterns->Find(ToText(i)); lantern->Active())
            hanging.push_back(lantern);
    return hanging;
}

void LotteryDrawDlg::ClickChoujiang() {
    constexpr int kNoTickets = 8279;
    // A press during a draw only sets this and returns. The press that starts a draw clears it, so
    // an earlier hurry doesn't carry over.
    m_hurries = m_drawing;
    if (m_drawing || Closing() || !Night().IsOpen())
        return;
    if (Night().run->quanNum < 1) {
        At<Host>("view/bank/host").React(Host::NothingLeft);
        return (void)UITipsManager::ShowTextTips(Texts::Of(kNoTickets), 2.5f, Tone::No);
    }
    // Open and with a ticket, both asked above, so the answer holds a real lantern and one prize;
    // TellWish relies on that prize when it takes the front one.
    LotteryDrawEvent::Drawn drawn = Night().Draw();
    m_later.Keep(drawn.prize);
    m_later.Keep(drawn.flower);
    Start(Draw(std::move(drawn)));
}

// It is the player's already. A light goes from lantern to lantern, slower and slower, and stays on the one that flies. Who
// can't wait taps once more.
Task LotteryDrawDlg::Draw(LotteryDrawEvent::Drawn drawn) {
    constexpr int kTheBigOne = 92131, kNowTheBigOne = 92130, kMostHaveFlown = 5;
    m_drawing = true;
    // Taken from the screen, because the record has already lost the chosen lantern or has nine
    // new ones. The count therefore includes the one that is about to fly.
    std::vector<Object*> hanging = Hanging();
    auto chosen = m_lanterns->Find(ToText(drawn.lantern));
    // Nine lanterns give 14 steps, two give 7. A single one gives none, as there is nowhere for
    // the light to go.
    int steps = hanging.size() < 2 ? 0 : 5 + int(hanging.size());
    Object* lit = nullptr;
    for (int step = 0; step < steps && !m_hurries; ++step) {
        Object* next = hanging[size_t(Random::Range(0, int(hanging.size())))];
        // Drawn again until it differs, so the light moves at each step. This ends only because at
        // least two hang here.
        while (next == lit)
            next = hanging[size_t(Random::Range(0, int(hanging.size())))];
        if (lit)
            lit->Find("light")->SetActive(false);
        lit = next;
        lit->Find("light")->SetActive(true);
        Sounds::Play("object_tap", step % 5);
        // The pause starts at 0.08 seconds and grows towards 0.24; with 14 steps the last one is
        // about 0.23.
        co_await Seconds(0.08f + 0.16f * float(step) / float(steps));
    }
    if (lit)
        lit->Find("light")->SetActive(false);
    chosen->Find("light")->SetActive(true);
    PunchScale(chosen, 0.25f, 0.5f);
    // The first lantern of a set sings note 0 (9 - 9), the last one note 8 (9 - 1), so nine draws
    // play the whole tune.
    Sounds::Play("get_xp", kLullaby[size_t(Lanterns::kCount) - hanging.size()]);
    co_await Seconds(0.6f);
    m_later.Fly(drawn.prize, chosen->Position());
    FlyAway(*chosen);
    // From here on a tap has nothing left to hurry, so the button rests until the end of the draw.
    At<Button>("view/act").SetInteractive(false);
    // Six hung before this flight, so five are left. That is the number from which Lanterns::Free
    // gives the big one a chance, and the host says so if it is still among them.
    if (drawn.lantern == Lanterns::kBig)
        At<Host>("view/bank/host").Say(Texts::Of(kTheBigOne));
    else if (hanging.size() == kMostHaveFlown + 1 && Holds(hanging, m_lanterns->Find(ToText(Lanterns::kBig))))
        At<Host>("view/bank/host").Say(Texts::Of(kNowTheBigOne));
    // The run may have ended during the waits, and ShowFlowers reads it without asking.
    if (!Night().HasRun())
        co_return;
    ShowFlowers();
    co_await Seconds(0.9f);
    if (!drawn.flower.empty())
        m_later.Fly(drawn.flower, m_flowers->Find("swan")->Position());
    TellWish(drawn.prize.front().itemId);
    // That was the last of its set. The event hung the new nine when the ticket was spent, and
    // only now may the screen show them.
    if (Night().HasRun() && hanging.size() == 1)
        LightNewOnes();
    m_drawing = false;
    At<Button>("view/act").SetInteractive(true);
    Lesson().Begin();
}

void LotteryDrawDlg::FlyAway(Object& lantern) {
    constexpr float kSeconds = 3;
    // A copy flies, while the lantern itself is hidden in its place and used again for the next
    // set.
    Object* flying = lantern.CopyLook(m_baseView);
    flying->SetPosition(lantern.Position());
    // This also takes it out of what Hanging counts for the next draw.
    lantern.SetActive(false);
    lantern.Find("light")->SetActive(false);
    // The prize has its own flight from Draw, so the copy leaves without it.
    for (const char* part : {"icon", "num"})
        flying->Find(part)->SetActive(false);
    MoveLocal(flying, {460 + Random::Range(-80.f, 80.f), 420}, kSeconds).SetEase(Ease::InSine).OnEnd([flying] { flying->Destroy(); });
    ScaleTo(flying, 0.16f, kSeconds);
}

// A forgotten wish will wait on the land.
void LotteryDrawDlg::TellWish(int item) const {
    // Covers the three wishes of the rows and the three that HangNew puts in their place on the
    // dragon's night.
    constexpr int kFirstWish = 12502, kLastWish = 12507;
    if (item < kFirstWish || item > kLastWish)
        return;
    if (Object* tells = DialogManager::Open("LotteryDrawRewardDlg", "popup_open"))
        tells->At<Image>("view/img").SetPicture(ItemRows::IconOf(ToText(item)));
}
