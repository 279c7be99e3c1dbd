#pragma once

#include <string>

#include "game/life/pets/PetSystemCtl.h"

class Object;

// What the dialogs about pets show alike.
struct PetLook {
    // A pet's own words, from its number on: those for the levels follow upon its first ones.
    enum Line { Helps, Arrives = 2, Lit = 7, Out, About };
    static int LineOf(int petid, Line line) { return petid * 10 + line; }
    static std::string TokenOf(int petid);
    // Without its pet it stands for all of its kind.
    static std::string PictureOf(const struct PetPrize& prize);
    // The first ones of a row of stars are lit.
    static void ShowStars(Object& row, int stars);
    // "level" and "gain" on a card
    static void ShowLevel(Object& card, const PetConfig& pet, int level);
    // Leads to the fair whoever has too few tokens, and closes what asked for them.
    static void OfferFair(class BaseDialog& from);
};
