#pragma once

#include <string>

#include "game/core/Hook.h"

class Object;

// What one hears with an answer that isn't the one hoped for: a head is shaken, or a padlock rattles.
enum class Tone { Plain, No, Locked };

// Short tips that float up over the screen and fade. Each call makes its own; they neither queue nor replace each other.
class UITipsManager {
public:
    // One line of text in the player's language.
    static void ShowUiTips(const std::string& desc, Tone tone = Tone::Plain);
    // A text with item pictures in it, by its kind: an id between "|" is that item, "param1" the one given.
    static void ShowUiTips(const std::string& imgPath, int type);
    static void ShowGoldTips() { ShowUiTips("", 0); }
    static void ShowDiamondTips() { ShowUiTips("", 1); }
    static void ShowZooMaigcTips();
    static void ShowYuanliaoTips(const std::string& itemId) { ShowUiTips(itemId, 4); }
    // Stays still for a while, then goes.
    static Object* ShowTextTips(const std::string& desc, float waitseconds, Tone tone = Tone::Plain);

    // How high above the middle of the screen a tip goes while the map moves to what it speaks of. Things that are shown lie elsewhere as
    // long as there is one.
    static constexpr float aside = 190, height = 70;
    static bool AnyRises();

    // The board is full, and no land for sale is shown.
    static inline Hook<void()> needsRoom;

private:
    static void ShowBusyWorker();
    static void OfferLand();
};
