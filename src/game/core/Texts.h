#pragma once

#include <string>

// What the game says, in the player's language; with the numbers of those texts that several parts of the game show.
struct Texts {
    static constexpr int clearFirst = 190;  // what stands beside the locked cell
    static constexpr int boardIsFull = 200;
    static constexpr int workersAreBusy = 210;
    // What a tap does
    static constexpr int tapToCollect = 90273;
    static constexpr int sendWorker = 90274;
    static constexpr int workerIsBusy = 90275;

    // The text behind a number; "1" when there is none.
    static std::string Of(int id);
    // An item's picture inside a text.
    static std::string Sprite(const std::string& itemId) { return "<sprite name=\"" + itemId + "\">"; }
    // A text with |id| as that item's picture, and |param1| as that of the item given.
    static std::string WithSprites(int id, const std::string& param1 = "");
    // The country that stands for the player's language: "GB", "DE" …
    static std::string GetSysLanguage();
};
