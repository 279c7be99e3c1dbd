#pragma once

// The stories that are told on an island. Those of the main tasks bring the next ones: these are the player's at once, and
// shown at the story's end.
class LandStories {
public:
    // An island begins with its own; one that was broken off is told again.
    static void Begin();
    static void OpenStoryDlg(int storyId);
    // After a main task, or 0 for the first ones. Some are followed by no story.
    static void Follow(int storyId, int frontId);
    // What is said of this island's statue when so many of its pieces are there. Islands with a statue that come after each other
    // speak of it in different ways.
    static int AboutStatue(int pieces);
};
