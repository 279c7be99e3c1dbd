/*
 * Runs the jigsaw screen, where JigsawPieces holds what is true and the PuzzlePiece objects are
 * moved to match it. Build makes the pieces hidden, and LayOut shows them once the sheet is cut. A
 * finger goes through Take, Carry and Drop with the one piece in m_held, and Drop joins it,
 * settles it, returns it to the list or leaves it lying. Help settles a piece without a finger.
 * Both end in GameIsOver, which brings up the whole picture when nothing is left.
 */
#include "game/games/jigsaw/Puzzle.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/core/GameModelManager.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/player/gallery/Painting.h"
#include "game/ui/DialogManager.h"

// PlayPicture is among these names because LivingPicture sends it up by name when tapped.
COMPONENT(Puzzle, LevelScreen, ClickPieceBtn, ClickShowImage, CloseShowImage, ClickEndDesc, PlayPicture);

static const bool s_opener = DialogManager::Add("OpenPuzzleDlg", {
    .layout = "Puzzle", .again = DialogManager::Again::Nothing, .pass = LevelScreen::SetLevel});

constexpr float kLying = 1, kLifted = 2.5f;

void Puzzle::Build() {
    JigsawGrid grid = JigsawGrid::For(m_levelInfo->threeStarNeed);
    m_state = std::make_unique<JigsawPieces>(m_findFaultInfo, grid);
    // A finished puzzle has all its pieces in findIndex, so it isn't taken for a new one and dealt
    // again.
    bool isNew = m_findFaultInfo->poolIndex.empty() && m_findFaultInfo->findIndex.empty() && m_findFaultInfo->waitPieces.empty();
    isNew ? m_state->Deal() : m_state->Repair();
    FindFaultDataCtl::Instance().SaveFindFaultData();

    std::string address = Painting::OfLevel(type, chapter, level);
    auto cut = std::make_shared<const JigsawCut>(grid);
    // Address and cut are captured by value, so the cutting may still run after Build has
    // returned.
    m_sheet = std::make_shared<Plate>([=] { return cut->Cut(Plate::Read(address)); });
    for (int i = 0; i < grid.Count(); ++i) {
        Object* piece = Object::Create(ToText(grid.RowOf(i)) + "_" + ToText(grid.ColumnOf(i)), m_board);
        piece->SetActive(false);
        m_pieces.emplace_back(&piece->Add<PuzzlePiece>());
        Piece(i).Init(this, i, m_sheet, cut);
    }
    for (const char* picture : {"view/ghost", "close/Image"})
        At<PlateImage>(picture).SetPicture(address, address);
    At<Label>("view/end/text").SetText(Texts::Of(m_levelInfo->midi));
    Owner().Find("close")->SetActive(false);
    Owner().Find("view/hand")->SetActive(false);
    ShowComplete(IsComplete());
    Start(CreatePieces());
}

// They are there when the picture has been cut.
Task Puzzle::CreatePieces() {
    if (!m_sheet->Ready())
        co_await Until([this] { return m_sheet->Ready(); });
    LayOut();
    ShowGuide();
}

// Everything as the record has it: loose pieces above those in their place, the one touched last on top.
void Puzzle::LayOut() {
    m_laidOut = true;
    // The rows of the list must stand in the order of poolIndex, since Drop uses one position for
    // both.
    for (int index : m_findFaultInfo->poolIndex)
        ToList(Piece(index), m_content->ChildCount());
    for (const auto& loose : m_findFaultInfo->waitPieces) {
        ToBoard(Piece(loose->name));
        Piece(loose->name).SetFixed(false);
    }
    for (int index : m_findFaultInfo->findIndex) {
        ToBoard(Piece(index));
        Piece(index).SetFixed(true);
        Piece(index).Owner().SetFirst();
        ShowGroup(index, 0);
    }
    // Loose pieces get their positions only here; ToBoard sets just parent and size.
    Gather();
    // Walks a copy, because PutBack takes entries out of waitPieces.
    for (const auto& loose : std::vector(m_findFaultInfo->waitPieces))
        if (IsTrays(loose->name))
            PutBack(loose->name, m_content->ChildCount());
    ShowFilter();
    CheckPiecesLeft();
}

void Puzzle::Restart() {
    m_held = nullptr;  // another finger may still have one
    m_state->Deal();
    // Has to come before LayOut, as ToList hides inner pieces while this is set.
    m_edges = false;
    ShowComplete(false);
    for (auto& piece : m_pieces) {
        Tweens::Kill(&piece->Owner());
        piece->Owner().SetAlpha(1);
    }
    LayOut();
}

// Between list and board

static Vec2 SizeOf(const JigsawGrid& grid, float part) { return JigsawCut(grid).Size() * part; }

void Puzzle::ToBoard(PuzzlePiece& piece) {
    Object& object = piece.Owner();
    object.SetActive(true);
    object.SetParent(m_board);
    Vec2 size = SizeOf(m_state->Grid(), 1);
    // A piece from the list grows to full size; one that has no size yet gets it at once.
    if (object.Size().x > 0)
        SizeTo(&object, size, 0.2f);
    else
        object.SetSize(size);
}

void Puzzle::ToList(PuzzlePiece& piece, int position) {
    Object& object = piece.Owner();
    // A piece may still be growing from ToBoard, and that tween would overwrite the small size set
    // below.
    Tweens::Kill(&object);
    piece.SetFixed(false);
    object.SetParent(m_content);
    object.SetSiblingIndex(position);
    object.SetSize(SizeOf(m_state->Grid(), m_state->Grid().waiting));
    object.SetActive(!m_edges || m_state->Grid().IsEdge(piece.Index()));
}

// Brings the objects to where the record has them, so the record has to be changed first.
void Puzzle::ShowGroup(int index, float seconds) {
    for (int member : m_state->GroupOf(index)) {
        Object& object = Piece(member).Owner();
        if (seconds > 0)
            MoveLocal(&object, m_state->PlaceOf(member), seconds);
        else
            object.SetLocalPosition(m_state->PlaceOf(member));
    }
}

// No piece gets lost beyond the screen's edge, or under the buttons.
void Puzzle::KeepInSight(int index) {
    const Rect seen = View::ShownNow();
    const Object& buttons = At<Object>("right");
    const float end = buttons.ToWorld({buttons.Box().x, 0}).x;
    Vec2 low = m_board->ToLocal({seen.x, seen.y}), high = m_board->ToLocal({end, seen.y + seen.h});
    // The middle stays half a cell inside: with cells 167 wide and the left edge at 0, x is at
    // least 83.5. Only this piece is measured; the rest of its group follows and may stick out.
    Vec2 room = m_state->Grid().cell * 0.5f, place = m_state->PlaceOf(index);
    m_state->Move(index, {std::clamp(place.x, low.x + room.x, high.x - room.x),
                          std::clamp(place.y, low.y + room.y, high.y - room.y)});
}

// A phone is folded while the pieces lie there. The board finds its new place within this frame.
void Puzzle::OnResize() {
    LevelScreen::OnResize();
    // Before the first LayOut there is nothing to gather, and LayOut does it itself.
    if (m_laidOut)
        After(&Owner(), 0, [this] { Gather(); });
}

// A group is moved once for each of its members, so the last one in the record has the final say.
// Only places change, not waitPieces itself, so no copy is needed.
void Puzzle::Gather() {
    for (const auto& loose : m_findFaultInfo->waitPieces) {
        KeepInSight(loose->name);
        ShowGroup(loose->name, 0);
    }
}

bool Puzzle::IsBeyondBoard(Vec3 world) const {
    const Object& tray = m_list->Owner();
    // Only x counts: anything right of the tray's left edge is beyond the board, at whatever
    // height.
    return tray.ToLocal(world).x > tray.Box().x;
}

// A single piece there would only cover others.
bool Puzzle::IsTrays(int index) const {
    return m_state->GroupOf(index).size() == 1 && IsBeyondBoard(m_board->ToWorld(m_state->PlaceOf(index)));
}

void Puzzle::PutBack(int index, int position) {
    m_state->PutBack(index, position);
    ToList(Piece(index), position);
}

// In the hand

bool Puzzle::Take(PuzzlePiece& piece) {
    if (m_held || m_state->IsPlaced(piece.Index()))
        return false;
    m_held = &piece;
    Owner().Send("ResetCountTime");
    CloseGuid();
    // Asked before ToBoard changes the parent, since the answer is needed again below.
    bool fromList = InList(piece);
    if (fromList)
        ToBoard(piece);
    // Comes after ToBoard, so that the local position is already measured on the board, as the
    // record wants it.
    m_state->Lift(piece.Index(), piece.Owner().LocalPosition().XY());
    FindFaultDataCtl::Instance().SaveFindFaultData();
    if (fromList)
        CheckPiecesLeft();
    for (int member : m_state->GroupOf(piece.Index())) {
        Piece(member).SetHeight(kLifted);
        Piece(member).Owner().SetLast();
    }
    piece.Owner().SetLast();
    SoundManager::PlaySoundEffect("object_tap");
    return true;
}

void Puzzle::Carry(PuzzlePiece& piece, Vec3 by) {
    if (m_held != &piece)
        return;
    // Both ends are converted and subtracted, so the board's own position cancels out and its
    // scale remains: at half size, 10 in the world are 20 on the board.
    Vec2 way = m_board->ToLocal(m_board->Position() + by) - m_board->ToLocal(m_board->Position());
    m_state->Move(piece.Index(), m_state->PlaceOf(piece.Index()) + way);
    ShowGroup(piece.Index(), 0);
}

void Puzzle::Drop(PuzzlePiece& piece, const Touch& touch) {
    if (m_held != &piece)
        return;
    m_held = nullptr;
    int index = piece.Index();
    // Comes before Join, because a shift afterwards could pull the group away from a placed piece
    // it has just met.
    KeepInSight(index);
    bool joined = m_state->Join(index), alone = m_state->GroupOf(index).size() == 1;
    for (int member : m_state->GroupOf(index))
        Piece(member).SetHeight(kLying);
    if (m_state->IsHome(index)) {
        // Home is tested first, so a fitting piece settles even with the finger over the tray. The
        // finger counts besides the piece's middle, which KeepInSight may have pushed back.
        Settle(index);
    } else if (IsTrays(index) || (alone && IsBeyondBoard(touch.world))) {
        // Before the first one that lies lower
        auto& rows = m_content->Children();
        float y = m_content->ToLocal(touch.world).y;
        // With rows at -50, -150 and -250 and the finger at -120, the position is 1. Hidden rows
        // are passed over but still counted, and with none below the piece goes to the end.
        auto below = std::ranges::find_if(rows, [=](Object* row) { return row->Active() && row->LocalPosition().y < y; });
        PutBack(index, int(below - rows.begin()));
        // Switches the filter off, or an inner piece would vanish as it is dropped.
        if (m_edges)
            ClickPieceBtn();
        CheckPiecesLeft();
    } else {
        ShowGroup(index, 0.08f);
    }
    if (joined) {
        SoundManager::PlaySoundEffect("puzzle_click");
        for (int member : m_state->GroupOf(index))
            Piece(member).Glint();
    }
    FindFaultDataCtl::Instance().SaveFindFaultData();
    GameIsOver();
}

// In their place

void Puzzle::Settle(int index) {
    SoundManager::PlaySoundEffect("puzzle_click");
    // GroupOf returns a copy, so SetPiece may take members out of the record meanwhile.
    for (int member : m_state->GroupOf(index))
        SetPiece(member);
}

void Puzzle::SetPiece(int index) {
    PuzzlePiece& piece = Piece(index);
    m_findFaultInfo->DeletWaitPiece(index);
    Vec2 home = m_state->Grid().HomeOf(index);
    Find(index, m_board->ToWorld(home));
    piece.SetFixed(true);
    piece.Glint();
    // Measured in a straight line: 30 across and 30 up make about 42, which is a long flight.
    bool flies = (piece.Owner().LocalPosition().XY() - home).Length() > 40;
    // It goes beneath the others only on arrival, so that it isn't covered on its way.
    MoveLocal(&piece.Owner(), home, flies ? 0.5f : 0.08f).OnEnd([object = &piece.Owner()] { object->SetFirst(); });
}

bool Puzzle::Help() {
    if (m_held || !m_laidOut)
        return false;
    const FindFaultInfo& info = *m_findFaultInfo;
    // Prefers the last loose piece in the record, and takes the first of the list when none is
    // loose. Its whole group settles with it.
    int index = info.waitPieces.empty() ? info.poolIndex.front() : info.waitPieces.back()->name;
    if (InList(Piece(index))) {
        if (m_edges)
            ClickPieceBtn();
        m_list->SetPosition(1);
        // The same order as in Take: onto the board first, then into the record with the place
        // measured there.
        ToBoard(Piece(index));
        m_state->Lift(index, Piece(index).Owner().LocalPosition().XY());
        CheckPiecesLeft();
    }
    for (int member : m_state->GroupOf(index))
        Piece(member).Owner().SetLast();
    Settle(index);
    GameIsOver();
    return true;
}

void Puzzle::GameIsOver() {
    // The active "view/click" also marks that the end has been reached, so End isn't called again
    // for the same game.
    if (!IsComplete() || Owner().Find("view/click")->Active())
        return;
    // Asks again after the wait, as Restart may have dealt the pieces anew by then.
    After(&Owner(), 0.4f, [this] { ShowComplete(IsComplete()); });
    Owner().Find("view/click")->SetActive(true);
    End();
}

// The cuts close, and the picture is whole again.
void Puzzle::ShowComplete(bool complete) {
    auto whole = Owner().Find("view/whole");
    Tweens::Kill(whole);
    // PlayPicture hangs its timer on this object; left running, it would bring up the end text
    // over a new game.
    Tweens::Kill(&m_picture->Owner());
    whole->SetActive(complete);
    Owner().Find("view/click")->SetActive(complete);
    Owner().Find("view/end")->SetActive(false);
    if (!complete)
        return;
    m_picture->SetPicture(chapter, level);
    whole->SetAlpha(0);
    FadeTo(whole, 1, 0.6f).OnEnd([this] { PlayPicture(); });
}

void Puzzle::PlayPicture() {
    Object *end = Owner().Find("view/end"), *picture = &m_picture->Owner();
    end->SetActive(false);
    // A tap in the middle starts over, and the timer of the earlier run must not show the text too
    // soon.
    Tweens::Kill(picture);
    // If the movement takes 3 seconds, the text comes after 3.2; a picture without moves shows it
    // after 0.2.
    After(picture, m_picture->Play() + 0.2f, [=, this] {
        end->SetActive(true);
        LineIsSaid();
    });
}

void Puzzle::ClickEndDesc() {
    auto end = Owner().Find("view/end");
    end->SetActive(!end->Active());
}

// Only edges

void Puzzle::ClickPieceBtn() {
    // This only flips, so callers that want all pieces shown test m_edges first.
    m_edges = !m_edges;
    ShowFilter();
}

void Puzzle::ShowFilter() {
    // Only waiting pieces are filtered; those on the board stay visible.
    for (int index : m_findFaultInfo->poolIndex)
        Piece(index).Owner().SetActive(!m_edges || m_state->Grid().IsEdge(index));
    Owner().Find("right/btn2/img1")->SetActive(m_edges);
    Owner().Find("right/btn2/img2")->SetActive(!m_edges);
}

void Puzzle::CheckPiecesLeft() {
    const auto& pool = m_findFaultInfo->poolIndex;
    // The filter needs at least two waiting pieces, one of them an edge. It is switched off before
    // the button is disabled, or the inner pieces would stay hidden with no way to show them.
    bool useful = pool.size() > 1 && std::ranges::any_of(pool, [this](int index) { return m_state->Grid().IsEdge(index); });
    if (!useful && m_edges)
        ClickPieceBtn();
    At<Button>("right/btn2").SetInteractive(useful);
}

// The whole picture

void Puzzle::ClickShowImage() { Owner().Find("close")->SetActive(true); }
void Puzzle::CloseShowImage() { Owner().Find("close")->SetActive(false); }

// The first time a hand shows what to do.
void Puzzle::ShowGuide() {
    // The exchange marks the guide as seen and tells whether it already was. A complete puzzle
    // returns before that, so the hand is kept for a later one.
    if (IsComplete() || std::exchange(Data().puzzleGuid, 1))
        return;
    FindFaultDataCtl::Instance().SaveFindFaultData();
    auto hand = Owner().Find("view/hand");
    hand->SetActive(true);
    // Three runs of 1.2 seconds, 3.6 in all, unless Take hides the hand sooner.
    MoveLocal(hand, {}, 1.2f).SetEase(Ease::InOutSine).SetLoops(3).OnEnd([=] { hand->SetActive(false); });
}

void Puzzle::CloseGuid() { Owner().Find("view/hand")->SetActive(false); }
