#pragma once

#include <optional>

#include "game/calendar/GiftTrack.h"

class BaseItem;

// A run of either event, which differ in nothing that is kept
struct OutfireInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    bool isOver = false;
    bool isFirstKFOver = false;  // what gives the tools was used up once
    bool isShowItemJt = false;   // the player was shown the first tool
    RECORD(OutfireInfo, openTime, jifenSum, getRewardList, isOver, isFirstKFOver, isShowItemJt);
};

// A day in which something has to be saved, place by place: six burning houses, or a ship with seven holes. What lies on
// the map for it gives parts, and parts are merged to the tool that mends a place. Who has done all is done.
class MissionEvent : public GoalEvent<OutfireInfo> {
public:
    static constexpr int kShip = 38, kPoints = 10;
    struct Kind {
        int id;
        const char *key, *member;
        int place;          // in the cloud document
        int places;         // to be mended
        int firstText;      // that tells of the first of them
        const char *source, *sources;  // what gives parts, and its family
        const char *tool, *tools;
        const char *dialog, *layout, *end, *button, *figure;
        int popup, story, sourceStory, nextStory;
        EventType begins, ends;
    };
    explicit MissionEvent(const Kind& kind);
    static MissionEvent& Of(int id);

    const Kind& GetKind() const { return m_kind; }
    std::vector<Gift> OwnGifts() const override;
    bool HasReward() const override { return GoalEvent::HasReward() || (IsOver() && AllMended()); }
    // A gift waits until the player has seen what was mended for it.
    void AddPoints(int points) override;
    void ShowGift();
    int Mended() const { return Points() / kPoints; }
    bool AllMended() const { return Mended() >= m_kind.places; }
    // All tools on the board go to what is still to be mended.
    void UseTools(BaseItem& tapped);
    // What gives parts has been used up, or was taken away.
    bool NeedsSource() const;
    // Leads to a tool, or to what gives its parts.
    void FindSource(bool isAsked = true) const;
    void Find() const;
    // The last place is mended. A ship stays in the bay, for everybody to see.
    void Thank();

    std::optional<int> seen;  // mended places that the player has seen in its dialog; none if nothing was mended since the game's start

protected:
    bool HasPlayed(int64_t start) const override;
    bool IsDone() const override;
    void LeadIn() override { FindSource(false); }

private:
    const Kind& m_kind;
};
