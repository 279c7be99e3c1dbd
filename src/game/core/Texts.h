#pragma once

#include <string>

// What the game says, in the player's language; with the numbers of those texts that several parts of the game show.
struct Texts {
    static constexpr int clearFirst = 190;  // what stands beside the locked cell
    static constexpr int boardIsFull = 200;
    static constexpr int workersAreBusy = 210;
    // What a tap does
    static constexpr int tapToOpen = 90272;
    static constexpr int tapToCollect = 90273;
    static constexpr int sendWorker = 90274;
    static constexpr int workerIsBusy = 90275;
    // What stands on buttons
    static constexpr int find = 800, claim = 440, trade = 675, go = 1628, free = 430;
    static constexpr int yes = 1413, no = 1414, back = 1927, cancel = 1350, gotIt = 1290;
    // Over what asks or explains
    static constexpr int areYouSure = 1924, goodToKnow = 3995, about = 1280;
    // How far something is
    static constexpr int level = 1610, complete = 4015, finished = 5103, giftsLeft = 658;
    // When something is amiss
    static constexpr int offline = 90056, storageIsFull = 90059, serverIsAway = 92801;

    // The text behind a number; "1" when there is none.
    static std::string Of(int id);
    // An item's picture inside a text.
    static std::string Sprite(const std::string& itemId) { return "<sprite name=\"" + itemId + "\">"; }
    // A text with |id| as that item's picture, and |param1| as that of the item given.
    static std::string WithSprites(int id, const std::string& param1 = "");
    // The country that stands for the player's language: "GB", "DE" …
    static std::string GetSysLanguage();
};
