/*
 * Shows the cake table and turns taps and drags into moves on it. Each piece is named after its
 * cell, and that name is the link between an object on the screen and a cake on the board.
 * CakeItem sorts out the fingers and calls Tap, Carry or PutDown of the dialog, which first
 * changes the board through Bakery() and then draws the result. PlayBack shows what else the move
 * led to: opened boxes, cakes that came out of others and kinds baked for the first time. The rest
 * is the guide for beginners, the reward dialog, and loops for hints and snoring.
 */
#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/ItemIds.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/events/cakes/MergeCakeEvent.h"
#include "game/ui/ActButton.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Guide.h"
#include "game/ui/UITipsManager.h"

static MergeCakeEvent& Bakery() { return MergeCakeEvent::Instance(); }
static std::string PictureOf(int cake) { return "cakes/mk_" + ToText(cake); }
// Cell middles serve as local coordinates under m_board, so pieces must be placed with
// SetLocalPosition.
static Vec3 PlaceOf(int cell) {
    auto [x, y] = CakeBoard::MiddleOf(cell);
    return {float(x), float(y)};
}

static const bool s_opener = DialogManager::Add("OpenMergeCakeDlg", {
    .layout = "MergeCakeDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
static const bool s_track = DialogManager::Add("OpenMergeCakeReward", {
    .layout = "MergeCakeReward", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The bakery: a table full of cakes, a stand with one of each, and the oven
class MergeCakeDlg : public BaseDialog {
public:
    void InitUI() override;
    void OnDestroy() override { Bakery().cakes.LeadBack(); }
    void ClickCakeBtn();
    void ClickEnterBtn();
    void ClickGetReward() { ClickEnterBtn(); }

    // What fingers do with a cake
    void Tap(int cell);
    void Carry(Object& piece, Vec3 place);
    void PutDown(Object& piece);

private:
    Sought<Object> Piece(int cell) const { return m_board->Find(ToText(cell)); }
    Object* ShowPiece(int cell);
    void Choose(int cell);
    void Describe(int cake);
    bool CashIn(int cell);
    int CellNear(Vec3 place) const;
    void Light(int cell);

    void TellHowToBake();
    void PlayBack(const CakeBoard::Outcome& outcome, Vec3 from);
    void ShowMerged(int cell, int points);
    void Crumb(Vec3 from);
    void ToStand(int cell);
    void ShowStand();
    void Refresh();
    Task GiveHints();
    Task Snore();

    Ref<Object> m_board = Child("view/board/cells"), m_stand = Child("view/stand"), m_mouse = Child("view/mouse");
    // Cells, with -1 for none: the one tapped last and the one lit as a target for a merge.
    int m_chosen = -1, m_lit = -1;
    // Time of the last touch or the last hint, from which GiveHints counts its patience.
    double m_touched = 0;
};

// A cake on the table
class CakeItem : public Component, public Touchable {
public:
    // Locked and boxed cakes can't be carried, though they still take taps.
    bool TakesDrags() const override { return IsFree(); }
    void OnPress(const Touch&) override { m_pressed = true; }
    void OnClick(const Touch&) override {
        // Two presses set the same flag and the first click clears it, so the second finds nothing
        // to do. While any cake is carried, clicks don't count.
        if (!s_carried && std::exchange(m_pressed, false))
            Table().Tap(Cell());
    }
    void OnDragBegin(const Touch& touch) override {
        // If this drag can't start yet it is remembered, and OnHold starts it once nothing else is
        // carried and the finger pulls.
        m_waits = s_carried || touch.tooMany;
        if (!m_waits)
            TakeUp();
    }
    void OnHold(const Touch& touch) override {
        if (!m_waits || s_carried || !Pulls(touch))
            return;
        TakeUp();
        Table().Carry(Owner(), touch.world);
    }
    void OnDrag(const Touch& touch) override {
        OnHold(touch);  // which isn't told of a thumb that has let go
        // OnHold may have taken up this cake or left another one carried, so the owner of the drag
        // is checked again.
        if (s_carried.Get() == this)
            Table().Carry(Owner(), touch.world);
    }
    void OnDragEnd(const Touch& touch) override {
        // Cleared before the return, or a finger that waited in vain would leave the cake waiting
        // after it has gone.
        m_waits = false;
        if (s_carried.Get() != this)
            return;
        // Given up before PutDown, which may destroy this piece in a merge.
        s_carried = nullptr;
        // A cancelled drag goes back to the middle of its own cell first. PutDown then finds the
        // same cell for from and to, which the board answers with Back, so the usual path also
        // tidies up scale and light.
        if (touch.phase == Phase::Cancelled)
            Owner().SetLocalPosition(PlaceOf(Cell()));
        Table().PutDown(Owner());
    }

private:
    void TakeUp() {
        m_waits = false;
        s_carried = this;
        Owner().SetLast();
    }
    MergeCakeDlg& Table() const { return *Owner().GetUp<MergeCakeDlg>(); }
    int Cell() const { return ToInt(Owner().Name()); }
    bool IsFree() const {
        // The board is asked anew each time, as a merge beside it or a cash-in may have changed
        // the cell, and the run itself may be gone.
        Rec<CakeItemInfo> cake = Bakery().HasRun() ? Bakery().Board().At(Cell()) : nullptr;
        return cake && cake->statue == CakeBoard::Free;
    }

    bool m_pressed = false;                 // two fingers on one cake are one tap
    bool m_waits = false;                   // the other thumb still carries one, or this one may only hold the phone
    static inline Ref<CakeItem> s_carried;  // one at a time
};

// The track, with all cakes of the first chain
class MergeCakeReward : public PassTrackDlg {
public:
    void InitUI() override;
    // What the tallest one brings to the land
    void ClickRole() { DialogManager::Call("OpenLandHourRewardPanel", CakeBoard::kCastle); }
};
}
COMPONENT(MergeCakeDlg, BaseDialog, ClickCakeBtn, ClickEnterBtn, ClickGetReward);
COMPONENT(CakeItem, Component);
COMPONENT(MergeCakeReward, PassTrackDlg, ClickRole);

// Each kind has its place, where it is seen as soon as it has been baked once.
static void ShowKinds(Object& row) {
    // The row needs a child for every number from 1 to kTallest, each with an "icon" and a "mask",
    // of which one is shown.
    for (int cake = 1; cake <= CakeBoard::kTallest; ++cake) {
        bool known = Holds(Bakery().run->roleList, ToText(cake));
        auto place = row.Find(ToText(cake));
        place->Find("icon")->SetActive(known);
        place->Find("mask")->SetActive(!known);
    }
}

void MergeCakeReward::InitUI() {
    PassTrackDlg::InitUI();
    if (Bakery().HasRun())
        ShowKinds(At<Object>("view/kinds"));
}

// The first lesson

enum { Hello, Oven, Push, Gifts, Spoons };

// Who hasn't baked yet sees only one of them.
static Sought<Object> TwoAlike() {
    // LayOut puts a locked 1 in cell 34 and makes 35 the first free cell, so the first cake baked
    // lands right beside its like. Without such a pair there the answer is null.
    constexpr int kLeft = 34, kRight = 35;
    Rec<CakeItemInfo> left = Bakery().Board().At(kLeft), right = Bakery().Board().At(kRight);
    return left && right && left->id == right->id ? Scene::Find("MergeCakeDlg/view/board/pair") : nullptr;
}

// Who has never merged two, but only looked or had enough of being shown how, is shown again in the next run.
constexpr const char* kHasMerged = "mergecakeguid";

// The enum above and this list must keep the same order, because Done is told by enum: Oven is 1
// and belongs to the second step, Push is 2 and belongs to the third. The step reached is kept in
// the run, so it is read through a function rather than copied once.
static Guide& Lesson() {
    // The drag goes one cell to the left, from 35 onto 34.
    constexpr float kCell = 80;
    static Guide guide({[] { return Bakery().run->guidStep; },
                        [](int mark) {
                            Bakery().run->guidStep = mark;
                            Bakery().run.Save();
                        }},
                       [] { return Bakery().IsOpen(); }, {
        {.mark = 1, .target = "MergeCakeDlg/view/board/middle", .text = 23964, .ends = Guide::AnyTouch, .arrow = 0},
        {.mark = 2, .target = "MergeCakeDlg/view/act", .text = 23965, .ends = Guide::Told, .arrow = GuideBase::kAbove, .hole = GuideBase::Circle},
        {.mark = 3, .find = TwoAlike, .text = 23966, .ends = Guide::Told, .drag = {-kCell, 0}},
        {.mark = 4, .target = "MergeCakeDlg/view/state/points", .ends = Guide::Touch},
        {.target = "MergeCakeReward/view/gifts", .text = 23967, .ends = Guide::AnyTouch, .arrow = 0}});
    return guide;
}

// PutDown stores kHasMerged at the first real merge. Until then each opening of the dialog starts
// with Begin, and afterwards with GoOn.
static void BeginLesson() { Store::Int(kHasMerged) ? Lesson().GoOn() : Lesson().Begin(); }

// The table

void MergeCakeDlg::InitUI() {
    // Everything below reads the run, so without one the dialog closes before any piece or loop is
    // made.
    if (!Bakery().HasRun())
        return CloseAction();
    for (const Rec<CakeItemInfo>& cake : Bakery().run->cakesList)
        ShowPiece(cake->gezi);
    ShowStand();
    // Nothing is chosen yet; the call fills the side panel with its text for that case.
    Choose(-1);
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
    Start(GiveHints());
    Start(Snore());
    BeginLesson();
    if (Bakery().HasReward())
        DialogManager::Call("OpenMergeCakeReward");
}

void MergeCakeDlg::Refresh() {
    constexpr int kBake = 97330;
    if (!Bakery().HasRun())
        return;
    At<ActButton>("view/act").Show(kBake, "cakes/button", Bakery().cakes.Held());
    // The run can be looked at while the event isn't open, but then there is no baking.
    At<Object>("view/act").SetActive(Bakery().IsOpen());
    At<Object>("view/state/points/red").SetActive(Bakery().HasReward());
}

Object* MergeCakeDlg::ShowPiece(int cell) {
    Rec<CakeItemInfo> cake = Bakery().Board().At(cell);
    auto piece = Piece(cell);
    // A piece that exists keeps its place and gets only its parts redrawn, so callers may use this
    // while it moves. The cell must hold a cake.
    if (!piece) {
        piece = Layouts::Create("cakePiece", m_board);
        piece->SetName(ToText(cell));
        piece->SetLocalPosition(PlaceOf(cell));
    }
    auto show = [piece](const char* part, bool shown) { piece->Find(part)->SetActive(shown); };
    piece->At<Image>("icon").SetPicture(PictureOf(cake->id));
    show("shadow", cake->statue != CakeBoard::Boxed);
    show("icon", cake->statue != CakeBoard::Boxed);
    show("mask", cake->statue == CakeBoard::Locked);
    // Row plus cell number alternates like a chessboard: cell 9 gives 10 and shows box1, its
    // neighbours 8 and 10 give 9 and 11 and show box2. The cell number alone would make columns,
    // as a row has 8 cells.
    show("box1", cake->statue == CakeBoard::Boxed && (cell / CakeBoard::kColumns + cell) % 2 == 0);
    show("box2", cake->statue == CakeBoard::Boxed && (cell / CakeBoard::kColumns + cell) % 2 != 0);
    show("last", cake->statue == CakeBoard::Free && CakeBoard::IsLast(cake->id));
    return piece;
}

void MergeCakeDlg::Choose(int cell) {
    // The old cell loses its mark and the new one gets it. If both are the same, it is switched on
    // twice and stays.
    for (int at : {m_chosen, cell})
        if (auto piece = at < 0 ? nullptr : Piece(at))
            piece->Find("chose")->SetActive(at == cell);
    m_chosen = cell;
    Rec<CakeItemInfo> cake = cell < 0 ? nullptr : Bakery().Board().At(cell);
    // A box is described as if nothing were chosen, so it doesn't give away what is inside.
    Describe(cake && cake->statue != CakeBoard::Boxed ? cake->id : 0);
}

void MergeCakeDlg::Describe(int cake) {
    constexpr int kNothingChosen = 8412;
    // For 0 this is the empty row, so nothing here needs a null check. The text then moves up to
    // the middle, as icon and name are hidden.
    const MergeCakeItemInfo& row = CakeBoard::RowOf(cake);
    Object& said = At<Object>("view/side/desc");
    for (const char* part : {"icon", "name"})
        said.Find(part)->SetActive(cake > 0);
    said.At<Image>("icon").SetPicture(PictureOf(cake));
    if (cake)
        said.At<Label>("name").SetText(Texts::Of(ToInt(row.name)));
    said.Find("text")->SetLocalPosition({0, cake ? -36.f : 0.f});
    said.At<Label>("text").SetText(Replace(Texts::Of(cake ? ToInt(row.desc) : kNothingChosen), "|param1|", ToText(row.tili + row.coin)));
}

// Fingers

void MergeCakeDlg::Tap(int cell) {
    constexpr int kBoxed = 304;
    if (Closing() || !Bakery().HasRun())
        return;
    Rec<CakeItemInfo> cake = Bakery().Board().At(cell);
    m_touched = Clock::Time();
    // A cake that can't be moved shakes. A box stops at its tip below, while a locked cake can
    // still be chosen and described.
    if (cake->statue != CakeBoard::Free) {
        Sounds::Play("xiaoyouxi_weijiesuo");
        Shake(Piece(cell), {5, 0}, 4, 0.3f);
    } else {
        Sounds::Play("object_tap");
    }
    if (cake->statue == CakeBoard::Boxed)
        UITipsManager::ShowTextTips(Texts::Of(kBoxed), 2.5f);
    else if (m_chosen != cell || !CashIn(cell))
        Choose(cell);
}

// The second tap takes what a cake is worth.
bool MergeCakeDlg::CashIn(int cell) {
    ItemReawrdInfo reward;
    CakeBoard::Outcome outcome = Bakery().CashIn(cell, reward);
    // No reward means that nothing was taken, and Tap goes on to choose the cake.
    if (!reward.itemNum)
        return false;
    // Read before the piece is destroyed, as both the reward and the cakes that waited inside
    // start from here.
    Vec3 place = Piece(cell)->Position();
    Give(reward, place);
    Sounds::Play("add_gem");
    Choose(-1);
    // Must come before PlayBack: a cake that waited inside may land in this very cell, and
    // ShowPiece would look for a piece under the same name.
    Piece(cell)->Destroy();
    PlayBack(outcome, place);
    return true;
}

void MergeCakeDlg::ClickCakeBtn() {
    constexpr int kFull = 8405;
    if (Closing() || !Bakery().HasRun())
        return;
    CakeBoard::Outcome outcome;
    int cell = Bakery().Bake(outcome);
    // A negative cell means that nothing was baked. Lacking what baking needs is told first; after
    // that the reason is a full table, or an event that is over.
    if (cell < 0 && Bakery().IsOpen() && Bakery().cakes.IsMissed())
        return TellHowToBake();
    if (cell < 0)
        return (void)UITipsManager::ShowTextTips(Texts::Of(Bakery().IsOpen() ? kFull : Texts::finished), 2.5f, Tone::No);
    Sounds::Play("dafuweng_tiaogezi");
    Object* piece = ShowPiece(cell);
    piece->SetLast();
    // ShowPiece has put it into its cell already. It is moved to the button so that it can fly
    // from there to its cell, growing and shrinking on the way.
    piece->SetPosition(At<Object>("view/act").Position());
    MoveLocal(piece, PlaceOf(cell), 0.4f);
    Sequence::On(piece).Append(ScaleTo(piece, 1.5f, 0.2f)).Append(ScaleTo(piece, 1, 0.2f));
    PlayBack(outcome, piece->Position());
    Lesson().Done(Oven);
}

void MergeCakeDlg::TellHowToBake() {
    constexpr int kSpend = 8402;
    std::string text = Texts::Of(kSpend);
    for (auto [param, picture] : {std::pair("|param1|", ItemIds::stamina), {"|param2|", "65001"}, {"|param3|", "activityTiLi"}})
        text = Replace(text, param, Texts::Sprite(picture));
    At<Host>("view/side/host").React(Host::NothingLeft);
    UITipsManager::ShowTextTips(text, 3, Tone::No);
    PunchScale(&At<Object>("view/oven"), 0.2f, 0.4f);
}

void MergeCakeDlg::ClickEnterBtn() {
    if (!Closing())
        DialogManager::Call("OpenMergeCakeReward");
}

// Over which it is held, or -1 beside the table
int MergeCakeDlg::CellNear(Vec3 place) const {
    // Must equal the pitch in CakeBoard::MiddleOf, or cakes would land in cells other than the
    // ones they are held over.
    constexpr float kPitch = 92;
    Vec2 at = m_board->ToLocal(place);
    // floor and not a plain cast: 10 units left of the table gives -1, where a cast would give 0
    // and count as the first column. The point (137, -137) gives column 1, row 1, which is cell 9.
    int column = int(std::floor(at.x / kPitch)), row = int(std::floor(-at.y / kPitch));
    bool onTable = column >= 0 && column < CakeBoard::kColumns && row >= 0 && row < CakeBoard::kRows;
    return onTable ? row * CakeBoard::kColumns + column : -1;
}

void MergeCakeDlg::Light(int cell) {
    if (auto before = m_lit < 0 ? nullptr : Piece(m_lit))
        before->Find("light")->SetActive(false);
    m_lit = cell;
    if (auto piece = cell < 0 ? nullptr : Piece(cell))
        piece->Find("light")->SetActive(true);
}

void MergeCakeDlg::Carry(Object& piece, Vec3 place) {
    if (!Bakery().HasRun())
        return;
    m_touched = Clock::Time();
    if (m_chosen >= 0)
        Choose(-1);
    // A piece may still be gliding home from an earlier move, and that would pull it away from the
    // finger.
    Tweens::Kill(&piece);
    piece.SetLocalScale(1.15f);
    piece.SetPosition(place);
    int cell = CellNear(place), from = ToInt(piece.Name());
    // Its own cell counts as empty, or the cake would be seen as its own match. Beside the table
    // the cell is -1, where nothing is found.
    Rec<CakeItemInfo> cake = Bakery().Board().At(from), other = cell == from ? nullptr : Bakery().Board().At(cell);
    // The same conditions under which CakeBoard::PutDown merges; if one changes, the other must
    // follow, or the light promises the wrong thing.
    bool merges = other && other->id == cake->id && other->statue != CakeBoard::Boxed && !CakeBoard::IsLast(cake->id);
    if (int lit = merges ? cell : -1; lit != m_lit)
        Light(lit);
}

void MergeCakeDlg::PutDown(Object& piece) {
    if (!Bakery().HasRun())
        return;
    // Both are read first, since the name and the position change below and the piece may be
    // destroyed.
    int from = ToInt(piece.Name()), to = CellNear(piece.Position());
    Light(-1);
    m_touched = Clock::Time();
    CakeBoard::Outcome outcome = Bakery().PutDown(from, to);
    piece.SetLocalScale(1);
    if (outcome.put == CakeBoard::Merged) {
        // The board has already dropped the carried cake. Its piece goes before PlayBack, because
        // a cake that comes out may take the cell it left.
        piece.Destroy();
        ShowMerged(to, outcome.points);
        Store::SetInt(kHasMerged, 1);
    } else {
        int stays = outcome.put == CakeBoard::Back ? from : to;
        Sounds::Play("object_release");
        // The other piece is looked up and renamed before the carried one takes the name of the
        // cell, or two pieces would share a name and Piece could find the wrong one.
        if (auto other = outcome.put == CakeBoard::Swapped ? Piece(to) : nullptr) {
            other->SetName(ToText(from));
            MoveLocal(other, PlaceOf(from), 0.1f);
        }
        piece.SetName(ToText(stays));
        MoveLocal(&piece, PlaceOf(stays), 0.1f);
        Choose(stays);
    }
    // Beside the table to is -1. Nothing has happened then, so cell 0 merely stands in to give
    // PlaceOf a valid number.
    PlayBack(outcome, m_board->ToWorld(PlaceOf(std::max(to, 0)).XY()));
    // Told after any putting down, also when the cake went back. Only kHasMerged asks for a real
    // merge.
    Lesson().Done(Push);
}

// What a move has led to

void MergeCakeDlg::ShowMerged(int cell, int points) {
    constexpr int kStars = 5;
    constexpr float kFlight = 0.8f;
    // The target may have been locked and has a new picture, so it is redrawn before it is
    // animated.
    Object* piece = ShowPiece(cell);
    piece->SetLast();
    int id = Bakery().Board().At(cell)->id;
    // In the chains beyond the first, the last digit is the step: 23 gives 3. In the first chain
    // the id itself is the step, so 12 stays 12.
    Sounds::Play("spoon_glass", id > CakeBoard::kTallest ? id % 10 : id);
    PunchScale(piece, 0.35f, 0.45f);
    Layouts::Create("cakeSpark", m_board)->SetLocalPosition(PlaceOf(cell));
    Choose(cell);
    Crumb(piece->Position());
    Object& goal = At<Object>("view/state/points/icon");
    for (int i = 0; points > 0 && i < kStars; ++i) {
        Object* star = goal.CopyLook(m_baseView);
        star->SetPosition(piece->Position() + Vec3(Random::Range(-0.3f, 0.3f), Random::Range(-0.3f, 0.3f)));
        // The stars leave 0.1 seconds apart, so the fifth arrives after 0.4 + 0.8 = 1.2 seconds. A
        // merge without points sends none.
        MoveTo(star, goal.Position(), kFlight).SetDelay(0.1f * float(i)).SetEase(Ease::InCubic).OnEnd([star] { star->Destroy(); });
    }
}

void MergeCakeDlg::PlayBack(const CakeBoard::Outcome& outcome, Vec3 from) {
    for (int cell : outcome.opened) {
        Object* piece = ShowPiece(cell);
        PunchScale(piece, 0.25f, 0.4f);
        Layouts::Create("cakeSpark", m_board)->SetLocalPosition(PlaceOf(cell));
    }
    float delay = 0.15f;
    for (auto [source, cell] : outcome.dropped) {
        Object* piece = ShowPiece(cell);
        auto out = Piece(source);
        // The cake it came out of may be gone, as after a cash-in; then it starts from where the
        // move took place. The delays run 0.15, 0.25, 0.35 and so on, so they come out one by one.
        piece->SetPosition(out ? out->Position() : from);
        piece->SetLocalScale(0.3f);
        MoveLocal(piece, PlaceOf(cell), 0.3f).SetDelay(delay);
        ScaleTo(piece, 1, 0.3f).SetDelay(delay).SetEase(Ease::OutBack);
        delay += 0.1f;
    }
    // Last, because ToStand needs the piece of each cell, and those that dropped have been made
    // just above. The caller must have shown the piece of the move itself before.
    for (int cell : outcome.found)
        ToStand(cell);
}

// Somebody lives under the table and builds whatever the baker builds.
void MergeCakeDlg::Crumb(Vec3 from) {
    constexpr float kFall = 0.7f;
    Object* crumb = m_mouse->Find("crumb")->CopyLook(m_baseView);
    crumb->SetActive(true);
    crumb->SetPosition(from);
    MoveTo(crumb, m_mouse->Position(), kFall).SetEase(Ease::InQuad).OnEnd([this, crumb] {
        crumb->Destroy();
        JumpTo(m_mouse->Find("picture"), m_mouse->Find("picture")->Position(), 0.25f, 1, 0.3f);
        ShowStand();
    });
}

void MergeCakeDlg::ShowStand() {
    if (!Bakery().HasRun())
        return;
    ShowKinds(*m_stand);
    int tallest = 0;
    // Compared as numbers, since as text "9" would come after "12".
    for (const std::string& cake : Bakery().run->roleList)
        tallest = std::max(tallest, ToInt(cake));
    // A 1 is what the oven gives, so something of her own appears from 2 on.
    m_mouse->Find("own")->SetActive(tallest > 1);
    m_mouse->At<Image>("own").SetPicture(PictureOf(tallest));
}

void MergeCakeDlg::ToStand(int cell) {
    int id = Bakery().Board().At(cell)->id;
    // A copy flies, so the cake itself stays on the table. Board::Meet reports only the first
    // chain, and the stand has a place for each of those.
    Object* flying = Piece(cell)->Find("icon")->CopyLook(m_baseView);
    flying->SetPosition(Piece(cell)->Position());
    auto place = m_stand->Find(ToText(id));
    MoveTo(flying, place->Position(), 0.5f).SetDelay(0.3f).SetEase(Ease::InOutQuad).OnEnd([this, flying, place] {
        flying->Destroy();
        ShowStand();
        PunchScale(place, 0.4f, 0.4f);
    });
}

// She sleeps lighter from day to day.
Task MergeCakeDlg::Snore() {
    constexpr float kBreath = 11;
    for (;; co_await Seconds(kBreath))
        if (Bakery().IsOpen())
            Sounds::Play("snore_" + ToText(std::clamp(3 - int(Bakery().LeftTime() / Clock::kDay), 1, 3)));
}

// Who doesn't see two alike is shown them.
Task MergeCakeDlg::GiveHints() {
    constexpr double kPatience = 5;
    // The wait stands in the loop's step, so continue passes through it too and can't spin without
    // a pause.
    for (;; co_await Seconds(0.5f)) {
        if (!Bakery().HasRun() || Clock::Time() - m_touched < kPatience)
            continue;
        // Counts as a touch, so the next hint comes no sooner than 5 seconds later, whether or not
        // a pair is found.
        m_touched = Clock::Time();
        auto [one, other] = Bakery().Board().Hint();
        for (int cell : {one, other})
            if (auto piece = one != other ? Piece(cell) : nullptr)
                ScaleTo(piece, 1.1f, 0.5f).SetLoops(4, Loop::BackAndForth);
    }
}
