#pragma once

// How animals come out of the bag and into it, and how a decoration gets onto the board. Each brings something to begin with.
class ZooKeepingLessons {
public:
    // The Director has shown herself.
    static void DecorationsCome();
    // The player has taken hold of an animal in the bag, and it stands on the board.
    static void Takes();
    static void IsOut();
};
