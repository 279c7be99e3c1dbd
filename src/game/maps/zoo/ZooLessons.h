#pragma once

// What newcomers to the zoo are shown, one thing at a time: how animals merge, what is in a chest, that a house has a present, where
// its leaves are spent, and the gift bush. Who leaves in the middle is picked up there.
class ZooLessons {
public:
    // A visit begins, and no story has to be told first.
    static void GoOn();
    // Somebody has moved into a house.
    static void HouseStands();
    // Somebody has taken a present of a house, told or not.
    static void PresentIsTaken();
    // The land with the gift bush is open, or a task asks for gifts and one is ripe: its story comes, also for whoever left before it
    // could be told.
    static void TellOfBush();
    static void BushIsRipe();
    // Nobody has looked into the shop with leaves yet.
    static bool ShopIsNew();
    // The shop is left. After the first time with leaves, the Director comes out.
    static void ShopIsLeft();
};
