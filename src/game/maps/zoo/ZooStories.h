#pragma once

// Stories of the zoo that go on without a merge: how the gate was opened, what everybody said then, and how it was the day after.
struct ZooStories {
    static constexpr int behindTheEar = 23231, lastPage = 23232, dayAfter = 23233;
    static bool IsTold(int story);
};
