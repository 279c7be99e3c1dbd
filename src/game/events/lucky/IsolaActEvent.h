#pragma once

#include "engine/core/Strings.h"
#include "game/calendar/MergeChain.h"
#include "game/calendar/Trail.h"
#include "game/ui/Guide.h"

struct IsolaActInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    int changeItemNum = 0;
    std::vector<std::string> getChangePro;  // steps that were taken
    std::string finalyRewardId;
    std::vector<std::string> isolaList;  // what has been on the map
    RECORD(IsolaActInfo, openTime, jifenSum, getRewardList, changeItemNum, getChangePro, finalyRewardId, isolaList);
};

// Two lucky days. An idol gives tickets and a piece of island life: the life is merged for points, and the finest tickets
// lead step by step along a trail, where some gifts hide in balls.
class IsolaActEvent : public TrackEvent<IsolaActInfo>, public Trail {
public:
    static constexpr int kId = 37, kFrame = 20;
    static constexpr const char *kIdol = "10510", *kTicket = "10515";

    static IsolaActEvent& Instance();
    IsolaActEvent();

    std::vector<Gift> OwnGifts() const override;
    bool HasReward() const override { return TrackEvent::HasReward() || CanStep(); }
    // Island life
    const MergeChain life{*this, &IsolaActInfo::isolaList,
                          {.first = {10521}, .paysFrom = 10523, .built = true,
                           .late = [this](int points) {
                               run->jifenSum += points;
                               SaveTrack();
                           },
                           .icon = "isolaActIcon"}};

    std::vector<Rec<TrailStep>> Steps() const override;
    std::string Ticket() const override { return kTicket; }
    Words Speaks() const override { return {.firstPick = "isIsolaActGuid"}; }
    void Find() override;
    // Also when time is up: tickets that are left can be spent until the player has said good-bye.
    bool IsWalkable() const override { return HasRun(); }
    void StartOver();
    // The first time the mermaid calls the player, whose tap opens the dialog: until then it doesn't come.
    bool Beckons() const;
    static Guide& FirstMeeting();
    // And then they see how it goes.
    static Guide& FirstTrail();

protected:
    void Prepare(const ActivityServerInfo&) override { run->changeItemNum = 1; }
    void LeadIn() override;
    void BoardStands() override;

    Fields Walk() const override { return {run->changeItemNum, run->getChangePro}; }
    void SaveTrail() override { SaveTrack(); }
    std::vector<ItemReawrdInfo> Arrive() override;
    std::vector<ItemReawrdInfo> Left() const override { return {{ToInt(Ticket()), Tickets()}}; }
};
