#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/core/Component.h"
#include "engine/input/Touch.h"
#include "game/board/DragMarks.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/MergePreview.h"
#include "game/core/Hooks.h"

class BaseItem;
class DropTarget;

// Lets a finger pick an item up, carry it over the board and put it down: to merge with its like, to change places, or
// to fly home. Each board builds its own rules on it. A cell change is saved at once; what moves afterwards only shows it.
class BaseMoveCtl : public Component, public Touchable {
public:
    void OnCreate() override;
    void OnHide() override;
    void OnPress(const Touch& touch) override;
    void OnHold(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;

    // Cell and place
    virtual void SetItem(const Rec<MapTileInfo>& tileInfo);
    const Rec<MapTileInfo>& Tile() const { return m_tileInfo; }
    const Rec<ItemInfo>& Info() const { return m_itemInfo; }
    void moveToEmpty(const Rec<MapTileInfo>& tileInfo);
    void SwitchItem(BaseMoveCtl& move1, BaseMoveCtl& move2);
    void ChangePosition(const Rec<MapTileInfo>& tileInfo);
    void MoveToEndPos(bool isAction);
    Vec3 Home() const { return m_tileInfo->Stand(); }  // where it stands on its cell
    void DestroyItem();
    void UpdateSortOrder(int index);
    bool IsCarried() const { return m_held == Held::Carried; }
    bool MakesWay(const BaseMoveCtl& occupant) const;  // when this one is put down there
    bool CarryTo(Cell cell);  // as if a finger had put it down there; whether it merges
    // Where two alike come to lie side by side, beside the other one if anything there makes way; or none
    struct Pair {
        Cell own, others;
    };
    std::optional<Pair> PlacesBeside(const BaseMoveCtl& like) const;
    Rec<MapTileInfo> WayOut(Cell cell) const;  // where what lies there goes when this one comes

    // Merging
    void updateComposeState(bool value) { IscanCompos = value; }
    bool CheckCanCompose() const;
    std::vector<BaseMoveCtl*> MergesWith(Cell cell) const;  // when it is put down there; or none
    // What a merge makes, or leaves, comes out of the place where the items have met, and finds its own cell from there.
    void ComeOutOf(Vec3 place, bool isNew);

    bool IscanCompos = false;
    int dragType = 0;  // any but 0: it stands on a square of four cells
    // The cells on which a large item stands: the first carries it, all carry its flag.
    static std::array<Cell, 4> Square(Cell anchor);

    // A merge: how many joined, what has come of them, and what was over.
    struct Merge {
        int count, made, left;
        Rec<ItemInfo> newInfo;
    };
    // Once for each, when all of it stands there.
    static inline HookOf<MapKind, void(const Merge& merge, ItemCreateFactory& board)> merged;
    // Whether a merge into this item is worth a question while two more would give a second one.
    static inline Hook<bool(const std::string& composeId)> CheckIsOpenExtraTips;

protected:
    // What a board adds to the rules
    virtual bool MayPress() const { return true; }
    virtual bool MayDrag() const;
    virtual bool StandsFirm(const ItemInfo&) const { return false; }  // belongs to its place, and makes no way either
    virtual bool MayShowTips() const { return !m_tileInfo->limit; }
    virtual void TipsClosed() {}                          // the finger has left what it rested on
    virtual bool IsPointedAt() const;                     // a lesson says that it is to be tapped
    virtual bool AsksForWildcard(const Merge& merge) const;  // before it is used up
    virtual void DragEventFun() {}                        // in every frame in which it is carried
    virtual bool MayDrop() const { return true; }         // where it is now
    virtual void dragOneType();
    virtual bool MoveToForItem() const { return false; }  // onto a cell that a large item covers
    virtual void Pushed(const ItemInfo&) {}               // that one makes way
    virtual Merge Outcome() const;
    virtual void Refused() {}                             // equal things that make nothing just now
    virtual void ComposeNewInfo(const Merge&) {}          // before anything is removed
    virtual void Composed(const Merge&);                  // when all is done

    void CancelComp();  // home, as if nothing had been
    bool Merges() const { return m_preview.isCheck.size() >= 2; }
    bool IsWildcard() const;
    GameMapInfoManager& Map() const { return m_itemFactory->Map(); }

    Rec<MapTileInfo> m_tileInfo;
    Rec<ItemInfo> m_itemInfo;
    Cell lastVec3Int;  // under the finger

private:
    // Touch
    bool Near(const Touch& touch) const;
    void Grasp(const Touch& touch);
    void Lift();
    void PutDown();
    void LetGo();
    void BeHeard();
    void StartDrag(const Touch& touch);
    void DragStep(const Touch& touch);
    void RaiseTo(float height);
    void Swing(float speed);
    void ShowHanging() const;
    void LongClick();
    void StopLongClick();
    void Rested();

    // Over the screen's own things
    Sought<DropTarget> Target() const;
    bool GoesHomeFrom(const Touch& touch) const;
    void HoldOver(Object* widget);
    void DropOn(DropTarget& target);

    // Where it may go
    BaseMoveCtl* ItemAt(Cell cell) const;
    BaseItem* TakerAt(Cell cell) const;
    bool FitsAt(Cell cell) const;
    DragMarks::Drop DropAt(Cell cell) const;  // what would come of it
    Cell LandsAt(Cell cell) const;
    void ComeOver(Cell cell);
    void Drop();
    void TakePlace(Cell cell);
    void StayPut();
    bool StepsAside(const BaseMoveCtl& occupant) const;
    int Worth() const;
    std::optional<Pair> BestPair(const BaseMoveCtl& like, int reach, const std::function<bool(const BaseMoveCtl& thing)>& mayGo) const;
    std::optional<Pair> PairsWith(const BaseMoveCtl& occupant) const;
    bool MeetsLikeInPlaceOf(const BaseMoveCtl& occupant) const;
    void dragFourType();
    bool FitsSquare(Cell anchor) const;
    void Change(Cell cell, const MapTileInfo& content);

    // Merging
    std::vector<std::string> GroupAt(const std::string& start, const std::string& leftCell) const;
    void checkCompose(Cell cell);
    void EndPreview();
    void ConfigCompose();
    void StartCompose();
    bool WildcardStays(const Merge& merge) const;
    void ActionEnd(const Merge& merge);
    std::vector<std::string> CreateItemPos(Cell cell, int num) const;
    void PlayHeChengSound(int made) const;

    Ref<ItemCreateFactory> m_itemFactory;
    MergePreview m_preview;
    Ref<DragMarks> m_marks;
    Ref<Object> m_over;  // the widget over which it is held, if that has a use for items
    Vec3 m_grip;     // from the finger to the item; it closes while the item is carried
    float m_height = 0, m_lean = 0;  // of what hangs in the hand, in parts of the item's height
    double m_clicktime = -10;    // of the press that has it, or had it last
    double m_deafUntil = -10;    // a tap that begins earlier isn't meant
    double m_lookedAt = -10;     // when a finger last rested on it that may have meant to tap
    // How far a touch has got. It waits for the other hand, which still carries something.
    enum class Held { Not, Waits, Touched, Lifted, Carried } m_held = Held::Not;
    bool m_isHeard = false;      // The touch that has it has made its sound.
    bool islongclick = false;    // It rests on the item, whose family is shown.
    bool m_pointedAt = false;    // An arrow was over it when the press began, or a lesson asks for it.
    TaskRef m_longPress;
    Ref<Object> ItemTipsObjt;  // the item's family, as long as the finger rests on it
};
