#pragma once

// Every island has items of its own, numbered like those of the first: its 5601 is 608001 on island 608.
struct OwnItems {
    static constexpr int home = 701, homeItems = 5600, most = 100;
    static constexpr int mostWanted = 30;  // those below are what merging makes

    static int FirstOf(int island) { return island == home ? homeItems : island * 1000; }
    // What an item of one island is on another. Those that all have in common stay what they are.
    static int Moved(int item, int from, int to) {
        int number = item - FirstOf(from);
        return number >= 0 && number < most ? FirstOf(to) + number : item;
    }
};
