#pragma once

#include <string>

class Object;

// Short tips that float up over the screen and fade. Each call makes its own; they neither queue nor replace each other.
class UITipsManager {
public:
    // One line of text in the player's language.
    static void ShowUiTips(const std::string& desc);
    // A text with item pictures in it, by its kind: an id between "|" is that item, "param1" the one given.
    static void ShowUiTips(const std::string& imgPath, int type);
    static void ShowGoldTips() { ShowUiTips("", 0); }
    static void ShowDiamondTips() { ShowUiTips("", 1); }
    static void ShowZooMaigcTips() { ShowUiTips("bangbang", 2); }
    static void ShowYuanliaoTips(const std::string& itemId) { ShowUiTips(itemId, 4); }
    // Stays still for a while, then goes.
    static Object* ShowTextTips(const std::string& desc, float waitseconds);

private:
    static void Rise(Object* tips);
    static void ShowBusyWorker();
    static void OfferLand();
};
