#pragma once

#include "game/core/Saved.h"
#include "game/player/avatars/HeadKuangInfo.h"
#include "game/player/avatars/HeadStateInfo.h"

// Avatars and their frames: what the player has, what unlocks, what is granted.
class HeadModel {
public:
    static HeadModel& Instance();
    HeadModel();

    Saved<Rec<HeadStateInfo>> stateInfo{
        "HeadStateInfo", WhenMissing::CreateEmpty, {8, "headStateInfo", "", WhenAbsent::Clear}};
    // Where the guide to frames stands: a first frame was granted, then 1 to 4 on the way to the frames page. A start that finds
    // it unfinished begins anew.
    static constexpr int kFrameIsNew = 10;
    int headGuid = 0;
    // The player has chosen a frame, or has had enough of being led there.
    void EndFrameGuide();

    // Brings the avatars in line with the table.
    void initInfoList();
    // Unlocks what the player has earned by now.
    void UpdateInfoState();
    void AddInfoToList(const std::string& img);
    void AddHeadKuangToList(int id);
    bool IsHasKuang(int id) const;
    Rec<HeadKuangInfo> GetHeadKuangInfoById(int id) const;
    // A frame that is to be won: it hangs around a hatchling.
    static std::string PrizePicture(int frame);
    // The picture of the avatar in use.
    std::string GetCurrentIcon() const;
    // That of another player, by its name or, where none is told, by the table's number.
    static std::string FaceOf(const std::string& avatar, const std::string& usedId);
    // Whether the head reward of an island is won. Its row names it in one of two places: a frame's id or an avatar's
    // picture, up to the first ";".
    bool ActivityHeadIsGet(const std::string& rewardTypeB, const std::string& rewardTypeC) const;
};
