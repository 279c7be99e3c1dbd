#pragma once

#include <string>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/core/Component.h"
#include "engine/input/Touch.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/Hooks.h"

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
    void MoveToEndPos(bool isAction);
    virtual void DestroyItem();
    virtual void UpdateSortOrder(int index);

    // Merging
    void updateComposeState(bool value) { IscanCompos = value; }
    bool CheckCanCompose();
    virtual void checkCompose(Cell cell);
    void removeCheckList();
    void ConfigCompose();
    void StartCompose();
    void CancelComp();
    virtual void ActionEnd();
    // Cells for what a merge makes: the target's own first, then free ones around it.
    std::vector<std::string> CreateItemPos(Cell cell, int num1, int num2) const;

    bool IscanCompos = false;
    bool isInCompose = false;  // flying into a merge

    // Something that takes in what is dropped on it, as a statue takes its food. It says whether it has.
    static inline Hook<bool(BaseMoveCtl& dropped, const Rec<MapTileInfo>& cell)> takesIn;

protected:
    // What a board adds to the rules
    virtual bool MayPress() { return true; }
    virtual bool MoveToForItem() { return false; }
    virtual void ComposeNewInfo(const Rec<ItemInfo>&) {}
    virtual void dragOneType();
    void PlayHeChengSound() const;

    ItemCreateFactory* Factory() const { return m_itemFactory; }
    GameMapInfoManager& Map() const { return *m_MapCtl; }
    Object* Target() const { return isCheck.empty() ? nullptr : isCheck.front().Get(); }

    Rec<MapTileInfo> m_tileInfo;
    Rec<ItemInfo> m_itemInfo;
    std::vector<Ref<Object>> isCheck;  // the target and what is joined to it; never the item in hand
    Cell lastVec3Int;                  // under the finger

private:
    void FindGroup(Object* target);
    void DragStep(const Touch& touch);
    void ShowGroup(bool shown);
    void LongClick();
    void StopLongClick();

    Ref<ItemCreateFactory> m_itemFactory;
    GameMapInfoManager* m_MapCtl = nullptr;
    Ref<Object> targetItem;
    Vec2 m_lastPos;
    double m_clicktime = -10;
    bool m_down = false;
    bool isMove = false;
    bool islongclick = false;
    TaskRef m_longPress;
    Ref<Object> ItemTipsObjt;  // the item's family, as long as the finger rests on it
    Ref<Object> m_bubble;
};
