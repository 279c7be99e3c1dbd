#pragma once

// An island's popups, and their places: the most urgent first.
struct IslandPopups {
    enum Index { Story = -1, TaskDone, Trade, Rewards, AllDone, Complete, Pack, Level };
};
