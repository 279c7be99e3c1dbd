#pragma once

#include <memory>

#include "engine/widgets/ScrollView.h"
#include "game/games/jigsaw/JigsawCut.h"
#include "game/games/jigsaw/LivingPicture.h"
#include "game/games/jigsaw/PuzzlePiece.h"
#include "game/player/gallery/LevelScreen.h"

// A jigsaw on a wooden table: the board, the pieces, and a list of those that still wait.
class Puzzle : public LevelScreen {
public:
    void OnResize() override;

    // From the pieces
    bool Take(PuzzlePiece& piece);                    // false while another one is in the hand
    void Carry(PuzzlePiece& piece, Vec3 by);
    void Drop(PuzzlePiece& piece, const Touch& touch);
    ScrollView* List() const { return m_list; }
    bool InList(const PuzzlePiece& piece) const { return piece.Owner().Parent() == m_content; }

    void ClickPieceBtn();     // only edges, or all
    void ClickShowImage();
    void CloseShowImage();
    void ClickEndDesc();
    void PlayPicture();       // the whole one, when it is complete

protected:
    void Build() override;
    void Restart() override;
    bool Help() override;
    int HelpPause() const override { return 2; }

private:
    Task CreatePieces();
    PuzzlePiece& Piece(int index) const { return *m_pieces[size_t(index)]; }
    void LayOut();
    void ToBoard(PuzzlePiece& piece);
    void ToList(PuzzlePiece& piece, int position);
    void ShowGroup(int index, float seconds);
    void KeepInSight(int index);
    void Gather();  // what is loose
    bool IsBeyondBoard(Vec3 world) const;
    bool IsTrays(int index) const;
    void PutBack(int index, int position);
    void Settle(int index);
    void SetPiece(int index);
    void CheckPiecesLeft();
    void ShowFilter();
    void GameIsOver();
    void ShowComplete(bool complete);
    void ShowGuide();
    void CloseGuid();

    std::unique_ptr<JigsawPieces> m_state;
    std::vector<Ref<PuzzlePiece>> m_pieces;
    std::shared_ptr<Plate> m_sheet;
    Ref<Object> m_board = Child("view/pieceroot"), m_content = Child("view/list/content");
    Ref<ScrollView> m_list = Child("view/list");
    Ref<PuzzlePiece> m_held;
    Ref<LivingPicture> m_picture = Child("view/whole/picture");
    bool m_laidOut = false;  // not before the picture has been cut
    bool m_edges = false;    // only these are shown
};
