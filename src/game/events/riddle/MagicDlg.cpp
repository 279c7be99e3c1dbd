#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/ScrollView.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/calendar/Unseen.h"
#include "game/core/Texts.h"
#include "game/events/riddle/MagicEvent.h"
#include "game/events/riddle/PotRow.h"
#include "game/ui/Guide.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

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
    void ClickColour(int colour);
    void ClickSlot(int slot);
    void ClickRemoveItem();
    void ClickEnterBtn() { DialogManager::Call("OpenMagicReward"); }
    void ClickGetReward() { ClickEnterBtn(); }
    void ClickHelpBtn() { DialogManager::Open("MagicShowDlg"); }
    bool MayPlay() const { return !m_busy && !Closing() && Indigo().IsOpen(); }

private:
    void ShowRiddle();
    void ShowRows();
    void ShowChoices();
    void ShowBubbles();
    void ShowPrize();
    void ShowRobe();
    void Refresh();
    Task Come(int colour, int slot, MagicEvent::Move move);
    Task Return(Object* guest, Object* choice, int slot);
    Task Answer(MagicEvent::Move move);
    Task SweepOut(Object* target);
    Object* Fly(const Object& colour, Vec3 from, Vec3 to);
    PotRow& LastRow() const { return *m_rows->Content()->Children().back()->Get<PotRow>(); }

    Ref<ScrollView> m_rows = Child("view/rows");
    Ref<Object> m_choices = Child("view/choices"), m_bubbles = Child("view/hut/hidden"), m_pot = Child("view/hut/pot");
    Unseen& m_unseen = Owner().Add<Unseen>();
    bool m_busy = false;
};

// The track, with what the apprentice has learnt
class MagicReward : public PassTrackDlg {
public:
    void InitUI() override {
        PassTrackDlg::InitUI();
        if (Indigo().HasRun())
            At<ChainRow>("view/chain").Show(Indigo().apprentice);
    }
};
}
COMPONENT(MagicDlg, BaseDialog, ClickColour, ClickSlot, ClickRemoveItem, ClickEnterBtn, ClickGetReward, ClickHelpBtn);
COMPONENT(MagicReward, PassTrackDlg);

// The second level's, once the first one has been celebrated
static Object* FindBroom() {
    Object* dialog = Scene::Find("MagicDlg");
    return dialog && Indigo().run->level > 1 && dialog->Get<MagicDlg>()->MayPlay() ? dialog->Find("view/broom") : nullptr;
}

// The first level is for touching, the second one for the broom.
static Guide& Lesson() {
    constexpr int kGoOn = 23940;
    static Guide guide(Guide::Kept(MagicEvent::kLesson), [] { return Indigo().IsOpen(); }, {
        {.mark = 1, .find = [] { return Scene::Find("MagicDlg/view/choices/" + ToText(Indigo().run->allList.front())); }, .text = kGoOn},
        {.mark = 2, .find = FindBroom, .text = kGoOn}});
    return guide;
}

void MagicDlg::InitUI() {
    if (!Indigo().HasRun())
        return CloseAction();
    GiftTrack::changed.Add(0, this, [this] { Refresh(); });
    ShowRiddle();
    Refresh();
    if (Indigo().HasReward())
        return ClickEnterBtn();
    Lesson().Begin();
    Lesson().GoOn();
}

void MagicDlg::Refresh() {
    if (!Indigo().HasRun())
        return;
    At<Object>("view/state/points/red").SetActive(Indigo().HasReward());
    TextAt("view/cherries/num")->SetText(ToText(Indigo().run->guoshiNum));
    TextAt("view/broom/count/num")->SetText(ToText(Indigo().run->removeItemNum));
}

void MagicDlg::ShowRiddle() {
    ShowRows();
    ShowChoices();
    ShowBubbles();
    ShowPrize();
    ShowRobe();
    m_busy = false;
}

void MagicDlg::ShowRows() {
    m_rows->Content()->DestroyChildren();
    const auto& rows = Indigo().run->chosedList;
    for (const Rec<ListInfo>& row : rows) {
        bool last = row == rows.back();
        auto* shown = Layouts::Create("potRow", m_rows->Content())->Get<PotRow>();
        shown->Show(row->list, last ? Indigo().Riddle().Found() : Indigo().run->trueList, last);
    }
    After(m_rows->Content(), 0.03f, [this] { m_rows->GlideTo(m_rows->Range(), 0.2f); });
}

void MagicDlg::ShowChoices() {
    constexpr float kWidth = 440, kMost = 84;
    m_choices->DestroyChildren();
    const std::vector<int>& choices = Indigo().run->allList;
    float gap = std::min(kMost, kWidth / float(choices.size()));
    for (size_t i = 0; i < choices.size(); ++i) {
        Object* choice = Layouts::Create("potColour", m_choices);
        choice->SetName(ToText(choices[i]));
        choice->SetLocalPosition({gap * (float(i) - float(choices.size() - 1) / 2), 0});
        choice->SetLocalScale(std::min(1.f, gap / 76));
        choice->Get<Image>()->SetPicture("riddle/" + ToText(choices[i]));
        choice->Get<Button>()->click = "ClickColour";
        choice->Get<Button>()->argument = ToText(choices[i]);
        choice->SetActive(!Holds(Indigo().Riddle().Row(), choices[i]));
    }
}

// What the pot hides rises in bubbles; those who were found look out.
void MagicDlg::ShowBubbles() {
    constexpr float kAll = 336, kMost = 84, kArc = 40;
    m_bubbles->DestroyChildren();
    const std::vector<int>& hidden = Indigo().run->trueList;
    const float wide = std::min(kMost, kAll / float(hidden.size()));
    for (size_t slot = 0; slot < hidden.size(); ++slot) {
        Object* bubble = Layouts::Create("potBubble", m_bubbles);
        float side = (float(slot) - float(hidden.size() - 1) / 2) * wide, lift = 2 * side / kAll;
        bubble->SetLocalPosition({side, -lift * lift * kArc});
        bubble->SetLocalScale(wide / kMost);
        if (Indigo().Riddle().IsFound(int(slot)))
            PotRow::Reveal(*bubble, hidden[slot]);
    }
}

void MagicDlg::ShowPrize() {
    constexpr int kLevel = 9006;
    TextAt("view/prize/level")->SetText(Texts::Of(kLevel) + " " + ToText(Indigo().run->level));
    std::vector<ItemReawrdInfo> prize = Indigo().Prize();
    for (int i = 0; i < 2; ++i) {
        auto& cell = At<RewardCell>("view/prize/row/" + ToText(i + 1));
        cell.Owner().SetActive(i < int(prize.size()));
        if (i < int(prize.size()))
            cell.Show(prize[size_t(i)]);
    }
}

// Her robe takes the colour that was found last. She never notices.
void MagicDlg::ShowRobe() {
    static constexpr Color kRobes[] = {{91, 108, 240},  {240, 96, 90},   {255, 166, 74},  {255, 216, 62}, {127, 208, 78},
                                       {95, 184, 246}, {176, 122, 232}, {255, 148, 192}, {255, 255, 255}};
    int robe = Indigo().run->robe;
    for (const char* part : {"robe", "hat"}) {
        auto& cloth = At<Image>(std::string("view/hut/host/picture/") + part);
        cloth.SetPicture(std::string("riddle/") + part + (robe == MagicEvent::kAllColours ? "_all" : ""));
        cloth.SetTint(kRobes[robe]);
    }
    m_pot->Get<Image>()->SetPicture("riddle/pot" + ToText(Indigo().run->guoIndex));
}

// A colour comes

void MagicDlg::ClickColour(int colour) {
    constexpr int kNoCherries = 8256;
    if (!MayPlay())
        return;
    if (Indigo().run->guoshiNum < 1) {
        Sounds::Play("gold_shortage");
        At<Host>("view/hut/host").React(Host::NothingLeft);
        return (void)UITipsManager::ShowTextTips(Texts::Of(kNoCherries), 2.5f);
    }
    Sounds::Play("object_tap");
    int slot = Indigo().Riddle().FreeSlot();
    MagicEvent::Move move = Indigo().Invite(colour);
    m_unseen.Keep(move.prize);
    Start(Come(colour, slot, std::move(move)));
}

Object* MagicDlg::Fly(const Object& colour, Vec3 from, Vec3 to) {
    Object* flying = colour.CopyLook(m_baseView);
    flying->SetActive(true);
    flying->SetPosition(from);
    JumpTo(flying, to, 0.7f, 1, kFlight);
    return flying;
}

Task MagicDlg::Come(int colour, int slot, MagicEvent::Move move) {
    m_busy = true;
    Object* choice = m_choices->Find(ToText(colour));
    Object* guest = Fly(*choice, choice->Position(), LastRow().SlotAt(slot)->Position());
    choice->SetActive(false);
    co_await Seconds(kFlight);
    if (move.slot < 0) {
        Start(Return(guest, choice, slot));
        co_return;
    }
    guest->Destroy();
    LastRow().Fill(slot, colour, PotRow::Invited);
    Sounds::Play("object_release");
    if (move.right.empty()) {
        m_busy = false;
        co_return;
    }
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
    m_busy = false;
    if (!Indigo().HasRun() || slot + 1 < Indigo().run->trueNum || std::exchange(Indigo().run->errorGuid, 1))
        co_return;
    Indigo().run.Save();
    const std::vector<int>& row = Indigo().Riddle().Row();
    auto wrong = std::ranges::mismatch(row, Indigo().run->trueList).in1;  // whoever is stuck hears, once, who is in the way
    PunchScale(LastRow().SlotAt(int(wrong - row.begin())), 0.3f, 1.2f);
}

// One blop for each who is right: with closed eyes one hears how many. When all are, the pot gives back what else it had.
Task MagicDlg::Answer(MagicEvent::Move move) {
    static constexpr int kScale[] = {0, 2, 4, 5, 7, 9, 11};
    constexpr int kWindow = 92426;
    int blops = 0;
    for (int slot = 0; slot < int(move.right.size()); ++slot) {
        bool right = move.right[size_t(slot)];
        int colour = LastRow().ColourAt(slot);
        LastRow().Fill(slot, colour, right ? PotRow::Right : PotRow::Wrong);
        if (right) {
            Sounds::Play("get_xp", kScale[blops++]);
            PunchScale(m_pot, 0.05f, 0.25f);
            PotRow::Reveal(*m_bubbles->ChildAt(slot), colour);
        }
        co_await Seconds(right ? 0.34f : 0.22f);
    }
    bool wasWhole = At<Image>("view/hut/host/picture/robe").PictureName() == "riddle/robe_all";
    if (!move.prize.empty()) {
        co_await Seconds(0.25f);
        Sounds::Play("xiaoyouxi_win1");
        Sounds::Play("firefly_fall", -12);  // a burp
        PunchScale(m_pot, 0.25f, 0.7f);
        Layouts::Create("potBursts", m_pot);
        m_unseen.Fly(move.prize, m_pot->Position());
        At<Host>("view/hut/host").React(Host::Joy);
        co_await Seconds(1.1f);
    }
    co_await Seconds(0.3f);
    if (!Indigo().HasRun())
        co_return;
    ShowRiddle();
    if (!wasWhole && Indigo().run->robe == MagicEvent::kAllColours)
        At<Host>("view/hut/host").Say(Texts::Of(kWindow));
}

void MagicDlg::ClickSlot(int slot) {
    int colour = MayPlay() ? Indigo().SendBack(slot) : 0;
    if (!colour)
        return;
    Sounds::Play("object_tap");
    Object* choice = m_choices->Find(ToText(colour));
    Object* guest = Fly(*choice, LastRow().SlotAt(slot)->Position(), choice->Position());
    LastRow().Fill(slot, 0, PotRow::Empty);
    After(guest, kFlight, [guest, choice] {
        guest->Destroy();
        choice->SetActive(true);
    });
}

// The broom

void MagicDlg::ClickRemoveItem() {
    constexpr int kNobody = 8247;
    if (!MayPlay())
        return;
    if (Indigo().run->errorNum < 1)
        return (void)UITipsManager::ShowTextTips(Texts::Of(kNobody), 2.5f);
    if (Indigo().run->removeItemNum < 1)
        return (void)DialogManager::Open("MagicGetRemoceItem");
    std::vector<int> row = Indigo().Riddle().Row();
    int colour = Indigo().Sweep();
    auto slot = std::ranges::find(row, colour);
    Start(SweepOut(slot == row.end() ? m_choices->Find(ToText(colour)) : LastRow().SlotAt(int(slot - row.begin()))->Find("spirit")));
}

Task MagicDlg::SweepOut(Object* target) {
    m_busy = true;
    Object* broom = At<Object>("view/broom/icon").CopyLook(m_baseView);
    broom->SetPosition(At<Object>("view/broom/icon").Position());
    MoveTo(broom, target->Position(), 0.3f);
    Sounds::Play("remover_use");
    co_await Seconds(0.32f);
    RotateTo(broom, 40, 0.12f).SetLoops(4, Loop::BackAndForth);
    MoveLocalX(target, target->LocalPosition().x + 60, 0.5f);
    RotateTo(target, -360, 0.5f);
    ScaleTo(target, 0, 0.5f);
    co_await Seconds(0.55f);
    broom->Destroy();
    if (Indigo().HasRun())
        ShowRiddle();
}
