#pragma once

#include "game/board/Floating.h"
#include "game/core/rows/SunShineInfo.h"

// A little sun that drifts through what the player sees. A tap takes its gift: an item, stamina or, for a video, one of
// three things.
class SunItem : public Floating {
public:
    enum Kind { Gift = 1, Video = 2 };

    void OnUpdate() override;
    void OnPress(const Touch& touch) override;

    // Where it goes and what it is.
    void UpdateEndPos(Vec3 pos, int type);
    // It gives stamina, and the next such sun belongs to this step.
    void SetActSun(int tili, int step);
    // A red one: it brings this to another map.
    void SetRed(const std::string& itemId);
    bool LacksRoom() const;  // for what it drops onto its map
    // What a sun of a kind may give this player here, or none.
    Rec<SunShineInfo> GetSelectInfo(int type, const std::vector<Rec<SunShineInfo>>& except = {}) const;
    // Somebody has watched its video.
    void WatchTv(const std::string& itemId, int num);

protected:
    void Clicked() override;

private:
    void TakeStamina();
    void SendAway();
    void OfferVideo();

    Vec3 m_endPos, m_speed;
    int sunType = Gift, tilinums = 0, nextTiliLevel = 0;
    std::string m_addItemId;  // of another map
    std::vector<Rec<SunShineInfo>> m_sunShineList;  // of a video: rolled once
    Ref<class SunShineDialog> m_offer;
    bool inWatchTv = false;
};
