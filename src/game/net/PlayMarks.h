#pragma once

#include <cstdint>
#include <map>
#include <string>

class GameServerData;

// Whose play lies in a progress. Each device that saves what was played on it leaves a mark there: a name, under which only this
// device plays this story, and the time. It stays in whatever goes on from that save.
class PlayMarks {
public:
    static PlayMarks Here();
    static PlayMarks In(const GameServerData& document);

    // Whether what the account's cloud holds and the progress here are versions of one story. They are two people's where the account
    // is new to this device, where its player has gone on without it, and where somebody else has linked it on theirs.
    static bool AreOfOwnStory(const GameServerData& document);

    // Two that have none in common are different people's stories.
    bool ShareWith(const PlayMarks& other) const;
    // The first lesson is behind it: somebody would miss it.
    bool AreOfStory() const { return m_lesson != 0; }
    // The device's own play until then is in it.
    bool HoldOwn(int64_t until) const;

    // What was played here leaves one in the progress, before that is saved.
    static void Leave();
    // The last one that the progress here goes on from
    static int64_t Own();
    // The progress with these was taken over, which may hold some of this device's play.
    void RecallOwn() const;

    // The progress here goes on in place of that with these marks. Who gives up a version of their own story does so for all their
    // devices: it passes for one that goes on from there. Somebody else's mustn't, also where both began as one.
    void GiveUp(bool isOwnStory) const;

private:
    std::map<std::string, int64_t> m_times;
    int64_t m_lesson = 0;
};
