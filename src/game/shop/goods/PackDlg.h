#pragma once

#include "game/ui/BaseDialog.h"

// What is sold together for money.
struct Pack {
    std::string name;  // of its dialog: there is one at a time
    int title = 0;
    std::string picture;
    int praise = 0;    // a text on its tag
    int words = 0;     // a line about it; without one it says that one payment buys all of it
    std::vector<ItemReawrdInfo> goods;
    std::string price;        // its key
    std::string offer, data;  // as its model has registered it
    int64_t until = 0;        // 0: it stays on sale
    std::string scene = "scene/meadow";
    float former = 0;         // a price that was higher, in dollars
    std::string param1 = {};  // in the line about it
    std::string figure = {};  // who stands in the scene, in place of the picture
    std::string hint = {};    // better advice than that line, and in its place
};

// Shows a pack: what is in it, what it costs, and how long it still stands.
class PackDlg : public BaseDialog {
public:
    static Object* Open(const Pack& pack);
    void InitUI() override;

    Pack pack;
};
