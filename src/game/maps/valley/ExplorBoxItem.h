#pragma once

#include "engine/core/Object.h"
#include "engine/input/Touch.h"
#include "game/maps/valley/ExplorTables.h"

// A box that waits in the valley: opened with a tap, a video or keys, or sold with what is in it.
class ExplorBoxItem : public Component, public Touchable {
public:
    void Init(Rec<ExplorBoxPlace> box);
    void OnClick(const Touch& touch) override;
    // The same for who was led here.
    void Tell();
    void OnClickBoxTips();
    // Testers take what a box sells without paying.
    void ShowCollectTips();
    void ClickCollectTips();
    const Rec<ExplorBoxPlace>& Box() const { return m_box; }
    // What keys have opened stays there.
    static bool Stays(const ExplorBoxPlace& box) { return !box.IsSold() && KeysOf(box) > 0; }

private:
    enum Kind { Video = 4, Key = 9, TwoKeys = 10 };
    static int KeysOf(const ExplorBoxPlace& box) { return box.boxtype == Key ? 1 : box.boxtype == TwoKeys ? 2 : 0; }
    int Keys() const { return KeysOf(*m_box); }
    bool IsToBeHad() const;
    void StandOpen();
    void BuyBox();
    void HandOver();
    void UseKeys(int bought);
    void Open();

    Rec<ExplorBoxPlace> m_box;
};
