#pragma once

#include "game/calendar/FloatingPoints.h"
#include "game/calendar/GiftTrack.h"

struct BalloonInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    bool isPlayAni = false;
    bool isShowJiantou = false;
    RECORD(BalloonInfo, openTime, jifenSum, getRewardList, isPlayAni, isShowJiantou);
};

// One that floats over the map
struct BalloonJfInfo {
    int jfNum = 0;
    std::string position;
    RECORD(BalloonJfInfo, jfNum, position);
};

// A fair of two days. Its stand gives threads and cloth; merged further, and built at the end, they send up balloons full
// of points, which a tap lets pop.
class BalloonEvent : public TrackEvent<BalloonInfo> {
public:
    static constexpr int kId = 32;
    static constexpr const char *kStand = "10010", *kStands = "66", *kBalloons = "67", *kChest = "10023";

    static BalloonEvent& Instance();
    BalloonEvent();

    std::vector<Gift> OwnGifts() const override;
    void Find();
    void AddBalloonJfItem(int points, Vec3 place);
    bool RemovBalloonJfInfo(const Rec<BalloonJfInfo>& info);

    Saved<std::vector<Rec<BalloonJfInfo>>> balloonJfList{"balloonjfinfo", WhenMissing::CreateEmpty, {48, "balloonJfList"}};

protected:
    void LeadIn() override;
    void BoardStands() override;
    void Ending() override;
};

class BalloonJfItem : public FloatingPoints {
public:
    static void Create(const Rec<BalloonJfInfo>& info);
    void OnPress(const Touch& touch) override;

protected:
    bool Remove() override;
    void Count() override;
    void Moved(const std::string& place) override;

private:
    Rec<BalloonJfInfo> m_jfInfo;
};
