#pragma once

#include "game/ui/BaseDialog.h"

// Tells what makes a statue grow: its family from the smallest thing on, and how much each gives.
class HowtoUngradeDlg : public BaseDialog {
public:
    // What it says first, by where the player asks.
    enum Place { OnTheMap = 1012, BesideFood = 1049, InItsDialog = 1052 };
    static void Explain(const std::string& statueId, Place place);
    static constexpr int kAllStarsShine = 1295;  // instead, wherever they ask about one that has them all

private:
    void SetItem(const std::string& statueId, Place place);
};
