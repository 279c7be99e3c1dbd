/*
 * Plays the colour riddle in the pot's dialog and shows the reward track whose bottles fill with
 * progress. The rules and the saved state live in MagicEvent: a click changes the run at once and
 * the coroutines then act out what has already happened. Until ShowRiddle() redraws everything
 * from the run, the rows and bubbles on screen may therefore lag behind it. Wait() locks the
 * buttons during an answer or a sweep, and ShowRiddle() unlocks them at its end.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/ScrollView.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/FromButton.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/calendar/ShownLater.h"
#include "game/core/Texts.h"
#include "game/events/riddle/MagicEvent.h"
#include "game/events/riddle/PotRow.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Guide.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

// Coroutines and callbacks wait just this long before they remove what Fly() made, so a change
// here moves both together.
constexpr float kFlight = 0.4f;

static MagicEvent& Indigo() { return MagicEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenMagicDlg", {
    .layout = "MagicDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
static const bool s_track = DialogManager::Add("OpenMagicReward", {
    .layout = "MagicReward", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// Madam Indigo's hut: a pot that has swallowed her colours, and those that it might be
class MagicDlg : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void OnDestroy() override;
    void FindBroom();
    void ClickColour(int colour);
    void ClickSlot(int slot);
    void ClickRemoveItem();
    void ClickEnterBtn() { DialogManager::Call("OpenMagicReward"); }
    void ClickGetReward() { ClickEnterBtn(); }
    // The broom button doubles as the lock: Wait() switches it together with the choices, and the
    // slots ask here too.
    bool MayPlay() const { return !Closing() && Indigo().IsOpen() && At<Button>("view/broom").Interactive(); }

private:
    bool TellOver() const;
    void ShowRiddle();
    void ShowRows();
    void ShowChoices();
    void ShowBubbles();
    void ShowPrize();
    void ShowPot();
    void Wait(bool waits);
    void Encourage();
    void Refresh();
    Task Come(int colour, int slot, MagicEvent::Move move);
    Task Return(Object* guest, Object* choice, int slot);
    Task Answer(MagicEvent::Move move);
    void Comment(int found);
    Task Spit(std::vector<ItemReawrdInfo> prize);
    void ComeHome(int slot);
    void GiveBack();
    Task SweepOut(Object* target);
    Object* Fly(const Object& colour, Vec3 from, Vec3 to);
    // The last row on screen, which stays the judged one until ShowRiddle(), even when the run has
    // moved on.
    PotRow& LastRow() const { return *m_rows->Content()->Children().back()->Get<PotRow>(); }

    Ref<ScrollView> m_rows = Child("view/rows");
    Ref<Object> m_choices = Child("view/choices"), m_bubbles = Child("view/hut/hidden"), m_pot = Child("view/hut/pot");
    Ref<Object> m_indigo = Child("view/hut/host/picture");
    ShownLater& m_later = Owner().Add<ShownLater>();
    // FindBroom() changes it before closing, and OnDestroy() reads it to know where to lead the
    // player.
    const char* m_sought = MagicEvent::kCherry;  // on the land
    int m_givenBack = 0;  // cherries that are the player's already and still have to fly
};

// The pantry with the track: what the apprentice learns fills its bottles, one after another.
class MagicReward : public PassTrackDlg {
public:
    void InitUI() override;
};
}
COMPONENT(MagicDlg, BaseDialog, ClickColour, ClickSlot, ClickRemoveItem, ClickEnterBtn, ClickGetReward, FindBroom);
COMPONENT(MagicReward, PassTrackDlg);

// Her robe takes the colour that was found last. She never notices.
static void Dress(Object& figure, int robe) {
    // The robe is the index into this table, so it has to lie between 0 and 8.
    static constexpr Color kRobes[] = {{91, 108, 240},  {240, 96, 90},   {255, 166, 74},  {255, 216, 62}, {127, 208, 78},
                                       {95, 184, 246}, {176, 122, 232}, {255, 148, 192}, {255, 255, 255}};
    for (const char* part : {"robe", "hat"}) {
        Image& cloth = figure.At<Image>(part);
        cloth.SetPicture(std::string("riddle/") + part + (robe == MagicEvent::kAllColours ? "_all" : ""));
        cloth.SetTint(kRobes[robe]);
    }
}

static void FillBottle(int bottle, Object& liquid) {
    static constexpr Color kTones[] = {{240, 96, 90},  {255, 134, 72}, {255, 178, 66},  {255, 218, 62},  {186, 222, 70},  {110, 206, 96},
                                       {72, 204, 176}, {86, 190, 246}, {96, 138, 250},  {150, 122, 246}, {206, 118, 232}, {255, 140, 192}};
    constexpr float kFloor = 0.07f, kFull = 0.62f, kGlide = 0.6f, kEach = 0.07f;
    auto image = liquid.Get<Image>();
    // There are twelve tones, and the thirteenth bottle starts over with the first.
    image->SetTint(kTones[size_t(bottle) % std::size(kTones)]);
    // Each bottle holds one whole step of progress. At 2.4 the first two are filled to 0.69, the
    // third to 0.07 + 0.62 * 0.4 = 0.318, and the fourth stays empty. The floor makes even a
    // little progress visible.
    float part = std::clamp(Indigo().Progress() - float(bottle), 0.f, 1.f), amount = part > 0 ? kFloor + kFull * part : 0;
    // A cell may be filled again while its liquid still rises, and two tweens would pull at the
    // same amount.
    Tweens::Kill(&liquid);
    NumberTo(&liquid, image->FillAmount(), amount, kGlide, [image](float now) { image->SetFillAmount(now); }).SetDelay(kEach * float(bottle));
}

void MagicReward::InitUI() {
    auto& list = At<RecyclingList>("view/gifts/list");
    // The old fill is captured before it is replaced, so the gift is drawn first and the liquid
    // after it. This is done ahead of PassTrackDlg::InitUI(), so that the base class already works
    // with the wrapped one.
    list.fill = [gift = list.fill](int bottle, Object& cell) {
        gift(bottle, cell);
        FillBottle(bottle, *cell.Find("stand/liquid"));
    };
    PassTrackDlg::InitUI();
    if (!Indigo().HasRun())
        return;
    At<ChainRow>("view/chain").Show(Indigo().apprentice);
    Dress(At<Object>("view/host/picture"), Indigo().run->robe);
}

// The second level's, once the first one has been celebrated
static Sought<Object> BroomToShow() {
    auto dialog = Scene::Find("MagicDlg");
    // Gives nothing to point at while the level is still 1 or an answer is being played, because
    // MayPlay() fails then.
    return dialog && Indigo().run->level > 1 && dialog->Get<MagicDlg>()->MayPlay() ? dialog->Find("view/broom") : nullptr;
}

// The first level is for touching, the second one for the broom.
static Guide& Lesson() {
    constexpr int kCherryInvites = 8252, kBroomSweeps = 8249;
    // One guide serves every opening of the dialog, so its steps look their targets up afresh
    // instead of keeping objects. The first finds a choice by the name that ShowChoices() gives
    // it.
    static Guide guide(Guide::Kept(MagicEvent::kLesson), [] { return Indigo().IsOpen(); }, {
        {.mark = 1, .find = [] { return Scene::Find("MagicDlg/view/choices/" + ToText(Indigo().run->allList.front())); }, .text = kCherryInvites, .arrow = GuideBase::kAbove},
        {.mark = 2, .find = BroomToShow, .text = kBroomSweeps}});
    return guide;
}

void MagicDlg::InitUI() {
    if (!Indigo().HasRun())
        return CloseAction();
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    // Has to come before the lesson, whose first step looks for a choice made here.
    ShowRiddle();
    Refresh();
    // A waiting gift opens the track right away and skips the greeting, except during the lesson.
    if (Indigo().HasReward() && !Indigo().IsLesson())
        return ClickEnterBtn();
    Lesson().Begin();
    Lesson().GoOn();
    if (Lesson().IsAt(0))
        Encourage();
}

// Whoever knows how it goes only sees where it begins.
void MagicDlg::PanelInit() {
    // Only at the very start, on level 1 with the first slot still free, and not when InitUI() has
    // opened the track.
    if (Indigo().IsOpen() && !Indigo().HasReward() && !Indigo().IsLesson() && Indigo().run->level == 1 && Indigo().Riddle().FreeSlot() == 0)
        PointAtButton(m_choices->ChildAt(0));
}

// Who has no cherry left, or looks for a broom, is led to more.
void MagicDlg::OnDestroy() {
    // What is sought is copied into the callback, as the dialog itself is on its way out.
    if (Indigo().IsOpen() && (m_sought == MagicEvent::kBroom || Indigo().run->guoshiNum < 1))
        LeadBack([sought = m_sought] { Indigo().Find(sought); });
}

void MagicDlg::FindBroom() {
    m_sought = MagicEvent::kBroom;
    CloseAction();
}

void MagicDlg::Encourage() {
    constexpr int kTouchIt = 23940;
    constexpr float kGreeted = 0.7f;
    Object& host = At<Object>("view/hut/host");
    After(&host, kGreeted, [&host] { host.Get<Host>()->Say(Texts::Of(kTouchIt)); });
}

void MagicDlg::Refresh() {
    if (!Indigo().HasRun())
        return;
    At<Object>("view/state/points/red").SetActive(Indigo().HasReward());
    // The run already counts returned cherries: with 7 owned and 3 still to fly, this shows 4
    // until GiveBack().
    At<Label>("view/cherries/num").SetText(ToText(Indigo().run->guoshiNum - m_givenBack));
    At<Label>("view/broom/count/num").SetText(Indigo().run->removeItemNum ? ToText(Indigo().run->removeItemNum) : "+");
}

// Builds the whole view from the run, when the dialog opens and after each answer or sweep.
// Wait(false) comes last, so that the new choices and the broom can be used.
void MagicDlg::ShowRiddle() {
    ShowRows();
    ShowChoices();
    ShowBubbles();
    ShowPrize();
    ShowPot();
    Dress(*m_indigo, Indigo().run->robe);
    Wait(false);
}

// What the pot says of a colour or a row comes before the next one.
void MagicDlg::Wait(bool waits) {
    for (Object* choice : m_choices->Children())
        choice->Get<Button>()->SetInteractive(!waits);
    At<Button>("view/broom").SetInteractive(!waits);
}

// All guesses stay in sight: the more there are, the smaller are the older ones.
void MagicDlg::ShowRows() {
    constexpr float kGap = 8, kLeast = 0.36f, kSlot = 98;
    m_rows->Content()->DestroyChildren();
    const auto& rows = Indigo().run->chosedList;
    for (const Rec<ListInfo>& row : rows) {
        bool last = row == rows.back();
        Object* shown = Layouts::Create("potRow", m_rows->Content());
        // The open row is given only what has been found so far, while the older ones are compared
        // with the real solution.
        shown->Get<PotRow>()->Show(row->list, last ? Indigo().Riddle().Found() : Indigo().run->trueList, last);
        if (last)
            continue;
        Vec2 size = shown->Size();
        // The last row keeps its height and the others share the rest. With a view of 600 and rows
        // of 100, eleven rows leave 500 / 10 - 8 = 42 for each older one, a scale of 0.42; twenty
        // would leave about 18, so the least, 0.36, applies and the list scrolls. A single row is
        // the last one and never gets to this division.
        float room = (m_rows->Owner().Size().y - size.y) / float(rows.size() - 1) - kGap;
        float scale = std::clamp(room / size.y, kLeast, 1.f);
        shown->SetSize({size.x, size.y * scale});
        // Slots only ever shrink: a row 42 high limits them to 42 / 98, about 0.43.
        for (Object* slot : shown->Find("slots")->Children())
            slot->SetLocalScale(std::min(slot->LocalScale().x, size.y * scale / kSlot));
    }
    After(m_rows->Content(), 0.03f, [this] { m_rows->GlideTo(m_rows->Range(), 0.2f); });
}

void MagicDlg::ShowChoices() {
    constexpr float kWidth = 440, kMost = 84;
    m_choices->DestroyChildren();
    const std::vector<int>& choices = Indigo().run->allList;
    // Five choices would have 88 each and stay at 84; eight get 55 and shrink to 55 / 76, about
    // 0.72.
    float gap = std::min(kMost, kWidth / float(choices.size()));
    for (size_t i = 0; i < choices.size(); ++i) {
        Object* choice = Layouts::Create("potColour", m_choices);
        choice->SetName(ToText(choices[i]));
        choice->SetLocalPosition({gap * (float(i) - float(choices.size() - 1) / 2), 0});
        choice->SetLocalScale(std::min(1.f, gap / 76));
        choice->Get<Image>()->SetPicture("riddle/" + ToText(choices[i]));
        choice->Get<Button>()->click = "ClickColour";
        choice->Get<Button>()->argument = ToText(choices[i]);
        // Colours in the open row are hidden, not left out, because Return() and ClickSlot() show
        // the same object again.
        choice->SetActive(!Holds(Indigo().Riddle().Row(), choices[i]));
    }
}

// What the pot hides rises in bubbles; those who were found look out.
void MagicDlg::ShowBubbles() {
    constexpr float kAll = 336, kMost = 84, kArc = 40;
    m_bubbles->DestroyChildren();
    const std::vector<int>& hidden = Indigo().run->trueList;
    // Up to four bubbles are 84 apart; six get 56 and shrink to two thirds.
    const float wide = std::min(kMost, kAll / float(hidden.size()));
    for (size_t slot = 0; slot < hidden.size(); ++slot) {
        Object* bubble = Layouts::Create("potBubble", m_bubbles);
        // The outer bubbles hang lower. With four of them the last stands at 126, its lift is
        // 0.75, and it sinks by 0.5625 * 40 = 22.5.
        float side = (float(slot) - float(hidden.size() - 1) / 2) * wide, lift = 2 * side / kAll;
        bubble->SetLocalPosition({side, -lift * lift * kArc});
        bubble->SetLocalScale(wide / kMost);
        if (Indigo().Riddle().IsFound(int(slot)))
            PotRow::Reveal(*bubble, hidden[slot]);
    }
}

void MagicDlg::ShowPrize() {
    constexpr int kLevel = 9006;
    At<Label>("view/prize/level").SetText(Texts::Of(kLevel) + " " + ToText(Indigo().run->level));
    std::vector<ItemReawrdInfo> prize = Indigo().Prize();
    for (int i = 0; i < 2; ++i) {
        auto& cell = At<RewardCell>("view/prize/row/" + ToText(i + 1));
        // The layout has two cells, and the second is switched off when there is a single prize.
        cell.Owner().SetActive(i < int(prize.size()));
        if (i < int(prize.size()))
            cell.Show(prize[size_t(i)]);
    }
}

void MagicDlg::ShowPot() {
    m_pot->Get<Image>()->SetPicture("riddle/pot" + ToText(Indigo().run->guoIndex));
}

// A colour comes

bool MagicDlg::TellOver() const {
    // True only when the player has been told, so callers stop there. A closing dialog gives false
    // and is left for MayPlay() to refuse.
    if (Closing() || !Indigo().IsOver())
        return false;
    UITipsManager::ShowTextTips(Texts::Of(Texts::finished), 2.5f);
    return true;
}

void MagicDlg::ClickColour(int colour) {
    constexpr int kNoCherries = 8256;
    if (TellOver() || !MayPlay())
        return;
    if (Indigo().run->guoshiNum < 1) {
        At<Host>("view/hut/host").React(Host::NothingLeft);
        return (void)UITipsManager::ShowTextTips(Texts::Of(kNoCherries), 2.5f, Tone::No);
    }
    Sounds::Play("object_tap");
    // Asked before Invite(), which changes the row; the flight needs the place that was free at
    // the click.
    int slot = Indigo().Riddle().FreeSlot();
    m_givenBack = 0;
    MagicEvent::Move move = Indigo().Invite(colour);
    // Set before Refresh(), or the counter would show cherries that the pot hasn't given back yet.
    m_givenBack = move.cherries;
    Refresh();
    m_later.Keep(move.prize);
    // Read before the move is handed over to Come(). Only a refusal or a judged row locks the
    // buttons; otherwise the next colour may be touched while this one still flies.
    const bool hasAnswer = move.slot < 0 || !move.right.empty();
    Start(Come(colour, slot, std::move(move)));
    Wait(hasAnswer);
}

Object* MagicDlg::Fly(const Object& colour, Vec3 from, Vec3 to) {
    Object* flying = colour.CopyLook(m_baseView);
    // The source may be hidden, as a choice is while its colour sits in the row. The caller has to
    // destroy the copy.
    flying->SetActive(true);
    flying->SetPosition(from);
    JumpTo(flying, to, 0.7f, 1, kFlight);
    return flying;
}

Task MagicDlg::Come(int colour, int slot, MagicEvent::Move move) {
    auto choice = m_choices->Find(ToText(colour));
    Object* guest = Fly(*choice, choice->Position(), LastRow().SlotAt(slot)->Position());
    choice->SetActive(false);
    co_await Seconds(kFlight);
    // A refused colour never enters the row on screen; Return() takes the guest over and lifts the
    // lock.
    if (move.slot < 0) {
        Start(Return(guest, choice, slot));
        co_return;
    }
    guest->Destroy();
    LastRow().Fill(slot, colour, PotRow::Invited);
    Sounds::Play("object_release");
    // The row isn't full yet, so there is nothing to judge and no lock to lift.
    if (move.right.empty())
        co_return;
    co_await Seconds(0.5f);  // the pot thinks
    Start(Answer(std::move(move)));
}

Task MagicDlg::Return(Object* guest, Object* choice, int slot) {
    constexpr int kTriedThere = 8246;
    constexpr float kFloor = -337;
    Sounds::Play("xiaoyouxi_diancuo");
    if (Object* tip = UITipsManager::ShowTextTips(Texts::Of(kTriedThere), 2.5f))
        tip->SetLocalPosition({0, kFloor});  // row and colours stay in sight
    Shake(guest, {6, 0}, 3, 0.2f);
    co_await Seconds(0.22f);
    MoveTo(guest, choice->Position(), 0.3f);
    co_await Seconds(0.32f);
    guest->Destroy();
    choice->SetActive(true);
    Wait(false);
    // Goes on only if the refused place was the last of the row. The exchange comes last in the
    // condition, so the hint isn't used up by refusals in earlier places.
    if (!Indigo().HasRun() || slot + 1 < Indigo().run->trueNum || std::exchange(Indigo().run->errorGuid, 1))
        co_return;
    Indigo().run.Save();
    const auto row = Indigo().Riddle().Row();
    // Finds the first place where the row departs from the solution: 3, 5 against 3, 1, 5 gives
    // index 1, and that slot is the one that jumps.
    auto wrong = std::ranges::mismatch(row, Indigo().run->trueList).in1;  // whoever is stuck hears, once, who is in the way
    PunchScale(LastRow().SlotAt(int(wrong - row.begin())), 0.3f, 1.2f);
}

// One blop for each who is right: with closed eyes one hears how many. When all are, the pot gives back what else it had.
Task MagicDlg::Answer(MagicEvent::Move move) {
    // Only right colours move on through the table: three of them play 0, 2 and 4, wherever they
    // sit. It has room for seven.
    static constexpr int kScale[] = {0, 2, 4, 5, 7, 9, 11};
    constexpr int kWindow = 92426;
    int blops = 0, found = 0;
    for (int slot = 0; slot < int(move.right.size()); ++slot) {
        bool right = move.right[size_t(slot)];
        // Taken from the row on screen, as the run may hold a new row or even a new riddle by now.
        int colour = LastRow().ColourAt(slot);
        LastRow().Fill(slot, colour, right ? PotRow::Right : PotRow::Wrong);
        if (right) {
            Sounds::Play("get_xp", kScale[blops++]);
            PunchScale(m_pot, 0.05f, 0.25f);
            // Counts only those whose bubble still hides them, so colours known from earlier rows
            // don't add to the comment. This has to be read before Reveal() changes the bubble.
            found += m_bubbles->ChildAt(slot)->Find("ask")->Active();
            PotRow::Reveal(*m_bubbles->ChildAt(slot), colour);
        }
        co_await Seconds(right ? 0.34f : 0.22f);
    }
    if (move.prize.empty())
        Comment(found);
    // Noted from the picture before the redraw, so that the line at the end is said only when the
    // robe has just taken all colours.
    bool wasWhole = m_indigo->At<Image>("robe").PictureName() == "riddle/robe_all";
    if (!move.prize.empty()) {
        co_await Seconds(0.25f);
        Sounds::Play("xiaoyouxi_win1");
        Sounds::Play("firefly_fall", -12);  // a burp
        PunchScale(m_pot, 0.25f, 0.7f);
        Layouts::Create("potBursts", m_pot);
        // Not waited for: the prize is shown while the colours go home.
        Start(Spit(move.prize));
        At<Host>("view/hut/host").React(Host::Joy);
        for (int slot = 0; slot < int(move.right.size()); ++slot) {
            ComeHome(slot);
            co_await Seconds(0.14f);
        }
        GiveBack();
        co_await Seconds(1.4f);
    }
    co_await Seconds(0.3f);
    // The run may have ended during the waits, and ShowRiddle() needs one.
    if (!Indigo().HasRun())
        co_return;
    ShowRiddle();
    if (!wasWhole && Indigo().run->robe == MagicEvent::kAllColours)
        At<Host>("view/hut/host").Say(Texts::Of(kWindow));
}

// Madam Indigo speaks to her pot as to a clever child that sulks.
void MagicDlg::Comment(int found) {
    constexpr int kNone = 92442, kOne = 92443, kSeveral = 92444;
    std::string text = Texts::Of(found == 0 ? kNone : found == 1 ? kOne : kSeveral);
    At<Host>("view/hut/host").Say(Replace(text, "|param1|", ToText(found)));
}

// Everybody sees what comes out of the pot before it is on its way.
Task MagicDlg::Spit(std::vector<ItemReawrdInfo> prize) {
    // The prize is passed by value, so the coroutine keeps its own copy across the wait. Two
    // things come to rest at -55 and 55 around the middle of the bubbles.
    constexpr float kWide = 110, kOut = 0.35f, kSeen = 0.9f;
    std::vector<Object*> things;
    for (size_t i = 0; i < prize.size(); ++i) {
        Object* thing = things.emplace_back(FlyingReward::Create(ToText(prize[i].itemId), 0, m_baseView, m_pot->Position()));
        Vec3 place = m_bubbles->ToWorld({kWide * (float(i) - float(prize.size() - 1) / 2), 0});
        MoveTo(thing, place, kOut).SetEase(Ease::OutBack);
        ScaleTo(thing, 2, kOut).SetEase(Ease::OutBack);
    }
    co_await Seconds(kSeen);
    for (Object* thing : things)
        thing->Destroy();
    // The shown things were only for looking at; what ClickColour() gave to m_later to keep starts
    // flying now.
    m_later.Fly(prize, m_bubbles->Position());
}

// Out of its bubble into the robe, which takes its colour.
void MagicDlg::ComeHome(int slot) {
    auto spirit = m_bubbles->ChildAt(slot)->Find("spirit");
    Object& robe = *m_indigo->Find("robe");
    Object* home = Fly(*spirit, spirit->Position(), robe.Position());
    spirit->SetActive(false);
    // The colour is read now rather than on landing. A robe that has all colours by then is left
    // alone, so that a single one doesn't cover them.
    After(home, kFlight, [this, home, colour = LastRow().ColourAt(slot), &robe] {
        home->Destroy();
        if (Indigo().HasRun() && Indigo().run->robe != MagicEvent::kAllColours)
            Dress(*m_indigo, colour);
        PunchScale(&robe, 0.06f, 0.2f);
    });
}

void MagicDlg::GiveBack() {
    Object& counter = At<Object>("view/cherries");
    // Emptied at once, so a later call can't let the same cherries fly twice. They all start
    // together, and the Refresh() below counts them in on landing.
    for (int cherries = std::exchange(m_givenBack, 0); cherries > 0; --cherries) {
        Object* flying = Fly(*counter.ChildAt(0), m_pot->Position(), counter.ChildAt(0)->Position());
        After(flying, kFlight, [flying] { flying->Destroy(); });
    }
    After(&counter, kFlight, [this] { Refresh(); });
}

// Who is still on the way there can't be sent back yet.
void MagicDlg::ClickSlot(int slot) {
    // The slot on screen is checked first, because SendBack() already changes the run. 0 means
    // that nobody leaves.
    int colour = MayPlay() && LastRow().ColourAt(slot) ? Indigo().SendBack(slot) : 0;
    if (!colour)
        return;
    Sounds::Play("object_tap");
    auto choice = m_choices->Find(ToText(colour));
    Object* guest = Fly(*choice, LastRow().SlotAt(slot)->Position(), choice->Position());
    LastRow().Fill(slot, 0, PotRow::Empty);
    // The choice comes back only after the landing, so the same colour can't be touched while it
    // is on its way.
    After(guest, kFlight, [guest, choice] {
        guest->Destroy();
        choice->SetActive(true);
    });
}

// The broom

void MagicDlg::ClickRemoveItem() {
    constexpr int kNobody = 8247;
    if (TellOver() || !MayPlay())
        return;
    // Checked before the brooms, so nobody is sent to get one when there is no decoy left to
    // sweep.
    if (Indigo().run->errorNum < 1)
        return (void)UITipsManager::ShowTextTips(Texts::Of(kNobody), 2.5f, Tone::No);
    if (Indigo().run->removeItemNum < 1)
        return (void)DialogManager::Open("MagicGetRemoceItem");
    // Copied before Sweep(), which may take the colour out of the row; the copy still tells where
    // it sat. If it wasn't there, the broom goes to the choice instead.
    std::vector<int> row = Indigo().Riddle().Row();
    int colour = Indigo().Sweep();
    auto slot = std::ranges::find(row, colour);
    Start(SweepOut(slot == row.end() ? m_choices->Find(ToText(colour)) : LastRow().SlotAt(int(slot - row.begin()))->Find("spirit")));
}

Task MagicDlg::SweepOut(Object* target) {
    Object* broom = At<Object>("view/broom/icon").CopyLook(m_baseView);
    // Stays locked until ShowRiddle() below, which also replaces the target that has been shrunk
    // to nothing.
    Wait(true);
    broom->SetPosition(At<Object>("view/broom/icon").Position());
    MoveTo(broom, target->Position(), 0.3f);
    Sounds::Play("remover_use");
    co_await Seconds(0.32f);
    RotateTo(broom, 40, 0.12f).SetLoops(4, Loop::BackAndForth);
    MoveLocalX(target, target->LocalPosition().x + 60, 0.5f);
    RotateTo(target, -360, 0.5f);
    ScaleTo(target, 0, 0.5f);
    // Outlasts both the broom's four swings of 0.12, 0.48 in all, and the half second that the
    // target takes to vanish.
    co_await Seconds(0.55f);
    broom->Destroy();
    if (Indigo().HasRun())
        ShowRiddle();
}
