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
    const Rec<ExplorBoxPlace>& Box() const { return m_box; }

private:
    enum Kind { Video = 4, Key = 9, TwoKeys = 10 };
    int Keys() const { return m_box->boxtype == Key ? 1 : m_box->boxtype == TwoKeys ? 2 : 0; }
    void BuyBox();
    void UseKeys(int bought);
    void Open();

    Rec<ExplorBoxPlace> m_box;
};
