#pragma once

#include <array>

#include "game/calendar/ButtonCount.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/ItemReawrdInfo.h"

struct BinguoData {
    int64_t openTime = 0;
    int jifenSum = 0;                     // towards the next egg
    int qiuNum = 0;                       // eggs
    int index = 0;                        // the card, from 1
    std::vector<std::string> chosedNum;   // rooms that are awake, in this order
    std::vector<int> getRewardList;       // lines that are paid
    int openShow = 0;                     // the player has seen how it works,
    int gameOver = 0;
    int dayOpenShow = 0;                  // and today once more, since there was no egg
    RECORD(BinguoData, openTime, jifenSum, qiuNum, index, chosedNum, getRewardList, openShow, gameOver, dayOpenShow);
};

// A hotel of five floors with five sleepers each. Packs of pet cards bring eggs, each egg wakes the next room of the run's
// card, and each line that is awake has breakfast. It lasts as long as the album, but no longer than a week.
class BinguoEvent : public EventOf<BinguoData>, public ButtonCount {
public:
    static constexpr int kId = 59, kAlbum = 1200, kSide = 5, kRooms = kSide * kSide, kLines = 12, kForEgg = 10;

    static BinguoEvent& Instance();
    BinguoEvent();

    // What a pack of cards is worth
    static int PointsOf(int pack);
    void AddPoints(int points);
    // An egg wakes somebody: the room, or 0 without an egg.
    int Wake();
    bool IsAwake(int room) const;

    // Lines are the floors from the lowest up, a diagonal, the columns, and the other diagonal.
    using Line = std::array<int, kSide>;
    static Line RoomsOf(int line);
    static ItemReawrdInfo PrizeOf(int line);
    bool IsPaid(int line) const;
    // Those that are awake and not paid: floor, column, diagonals
    std::vector<int> ReadyLines() const;
    // Its prize is for the caller to hand over; nothing when it isn't ready.
    std::vector<ItemReawrdInfo> TakeLine(int line);
    // A line in which only one still sleeps
    bool IsNearly() const;

    bool HasReward() const override { return !ReadyLines().empty(); }
    bool Calls() const override { return IsOpen() && run->qiuNum > 0; }
    std::pair<int, int> Goal() const override;
    int Counted() override { return run->qiuNum; }  // eggs

protected:
    int64_t OpenTime() const override { return run && !run->gameOver ? run->openTime : 0; }
    int64_t Length() const override;
    bool HasPlayed(int64_t start) const override;
    bool IsDone() const override { return run && run->getRewardList.size() == kLines; }
    void Prepare(const ActivityServerInfo&) override;
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override;
    void Forget() override;

private:
    void Mend();
    bool IsFull(int line) const;
    std::vector<std::string> Order() const;
};
