#pragma once

#include "game/core/rows/MapUnLockInfo.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PayButton.h"

// Sells an island of the main map, for gems or for money, which one sees from the own shore. The profile knows which islands are
// the player's; whoever stands before one hears of it and opens it.
class BuyLandDiaLog : public BaseDialog {
public:
    void OpenUpDateDlg(const Rec<MapUnLockInfo>& info);
    void ClickBuyBtn();
    void OpenDescDlg();

    static int NameOf(int mapType);  // a language text
    static const char* PriceKeyOf(int mapType) { return mapType == 25 ? "4.99" : "9.99"; }  // in the store

private:
    void PullOver();

    Rec<MapUnLockInfo> m_info;
};

// What lies and grows on such an island.
class LandDescDlg : public BaseDialog {
public:
    void UpdateDescItem(int mapType);
    // From where the question has shown it.
    void GoNearer(const Object& question);
};
