#pragma once

#include "game/core/ItemReawrdInfo.h"
#include "game/maps/island/IsolaExcelData.h"

// What an island gives to whoever has found everything on it: a decoration for the main map, an avatar or its frame, a
// costume. Who had that before the island came gets a royal box for all that is found on this visit.
struct IslandPrize {

    explicit IslandPrize(int island);

    std::string picture;
    bool isOwned = true;  // also when it gives nothing
    const char* dialog = "";
    int found = 0, all = 0;
    int Percent() const { return all ? found * 100 / all : 0; }
    bool IsWon() const { return !isOwned && all && found == all; }

    // Shows the prize of this island to whoever has just found the last thing.
    static void Offer();
    // It becomes the player's, once, when everything was found.
    static void Give(int island);
    // An avatar's picture, or the number of a frame
    static std::string HeadOf(const LandActivityConfig& row);
    static ItemReawrdInfo BoxesOf(const LandActivityConfig& row);
    static std::string PictureOfHead(const std::string& head);
    // What wears this look on the main map, or 0
    static int SightOf(const std::string& look);
};
