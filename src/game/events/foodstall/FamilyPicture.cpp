/*
 * Lays a grid of covers over the picture and takes them away as pieces are won. OnCreate places
 * the covers so that child number and piece number are the same, which Refresh and Uncover rely
 * on. Refresh reads the event's list of won pieces and its unseen list.
 */
#include "game/events/foodstall/FamilyPicture.h"

#include <ranges>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/player/avatars/HeadModel.h"
#include "game/events/foodstall/FoodActEvent.h"

COMPONENT(FamilyPicture, Component);

constexpr int kColumns = 8, kRows = FoodActEvent::kPieces / kColumns;

// Pieces at the border have a straight side.
static std::string ShapeOf(int column, int row) {
    // The top left corner gives bears/piece_tl, an inner piece bears/piece_mm.
    return std::string("bears/piece_") + (row == 0 ? 't' : row == kRows - 1 ? 'b' : 'm') +
           (column == 0 ? 'l' : column == kColumns - 1 ? 'r' : 'm');
}

void FamilyPicture::OnCreate() {
    constexpr float kSide = 114;
    constexpr Color kLight{251, 241, 220}, kDark{243, 226, 192};
    FillRow(*m_covers, std::views::iota(0, FoodActEvent::kPieces), [&](Object& cover, int piece) {
        int column = piece % kColumns, row = piece / kColumns;
        // Centres the grid: column 0 lies at -399, column 7 at 399.
        cover.SetLocalPosition({(float(column) - 3.5f) * kSide, (1.5f - float(row)) * kSide});
        cover.Get<Image>()->SetPicture(ShapeOf(column, row));
        cover.Get<Image>()->SetTint((column + row) % 2 ? kDark : kLight);
    });
    At<Image>("you").SetPicture("UIIcon/" + HeadModel::Instance().GetCurrentIcon());
}

void FamilyPicture::Refresh() {
    const FoodActEvent& supper = FoodActEvent::Instance();
    if (!supper.HasRun())
        return;
    int covered = 0;
    for (int piece = 0; piece < FoodActEvent::kPieces; ++piece) {
        // A won piece stays covered while it is unseen, so that Uncover can reveal it.
        bool hidden = !Holds(supper.run->pintuList, piece) || Holds(supper.unseen, piece);
        m_covers->ChildAt(piece)->SetActive(hidden);
        covered += hidden;
    }
    Owner().Find("you")->SetActive(covered == 0);
}

// Leaves the unseen list and the player's picture alone. A Refresh that still finds the piece in
// that list switches the cover on again.
void FamilyPicture::Uncover(int piece) {
    Object* cover = m_covers->ChildAt(piece);
    Sounds::Play("puzzle_click");
    MoveLocalY(cover, cover->LocalPosition().y + 60, 0.35f).SetEase(Ease::OutQuad);
    FadeTo(cover, 0, 0.35f).OnEnd([cover] { cover->SetActive(false); });
}
