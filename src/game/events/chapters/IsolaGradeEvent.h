#pragma once

#include "engine/core/Strings.h"
#include "game/calendar/Guests.h"
#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/Trail.h"
#include "game/ui/Guide.h"

class KanFaItem;
struct ItemInfo;

struct IsolaGradeInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    int curLevel = 0;
    std::vector<int> getRewardListo;
    bool isbuyJQ = false;
    std::vector<int> getRewardListt;
    int changeItemNum = 0;
    std::vector<std::string> getChangePro;  // steps that were taken, of all chapters
    std::vector<std::string> isolaList;     // what was made of the great tale
    int isGetFinReward = 0;                 // chapters that were finished
    int useTili = 0;                        // towards the next free shelf
    std::string choseKuang;                 // whose treasures it will hold
    bool hadFrame = false;                  // so that the whole story brought something else
    RECORD(IsolaGradeInfo, openTime, jifenSum, curLevel, getRewardListo, isbuyJQ, getRewardListt, changeItemNum, getChangePro,
           isolaList, isGetFinReward, useTili, choseKuang, hadFrame);

    PassTrack::Fields Track() { return {jifenSum, curLevel, getRewardListo, &getRewardListt, &isbuyJQ}; }
};

// A free shelf that was called, and what it holds
struct IsolaGradeFreeKuang {
    std::string itemId;
    std::string kuangId;
    int64_t startTime = 0;
    RECORD(IsolaGradeFreeKuang, itemId, kuangId, startTime);
};

// A story in three chapters, told within three days. A shelf gives tales and pages; tales are merged to tokens that lead
// through a chapter, each with a trail of its own and a prize at its end, and pages bring points for a track. Who works
// much at the shelf finds a free one.
class IsolaGradeEvent : public PassEvent<IsolaGradeInfo>, public Trail {
public:
    static constexpr int kId = 45, kChapters = 3, kFrame = 30, kShelfStamina = 150;
    static constexpr const char* kFreeShelf = "10861";

    static IsolaGradeEvent& Instance();
    IsolaGradeEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    const MergeChain pages{*this, &IsolaGradeInfo::isolaList,
                           {.first = {10841}, .paysFrom = 10843, .icon = "isolaGradeIcon",
                            .pays = [this] { return !AllPassed(); }}};

    bool Calls() const override { return HasReward() || CanStep(); }

    int GetCurChapter() const;
    // What a player is shown when they open that chapter for the first time
    static Guide& LessonOf(int chapter);
    // At the end of a chapter; the last one can be told again, for a smaller one.
    static int PrizeOf(int chapter, bool again);
    // What its keeper says when a chapter has been told that isn't the last
    static constexpr int StoryAfter(int chapter) { return 3690 + 10 * chapter; }
    std::vector<Rec<TrailStep>> Steps() const override;
    std::string Ticket() const override;
    Words Speaks() const override {
        return {.gift = 824, .yours = 825, .balls = 821, .best = 822, .pick = 823, .ball = "chapters/marble"};
    }
    void Find() override;
    bool IsWalkable() const override { return IsOpen(); }

    // Treasures that a free shelf can hold: those of the monuments that stand
    static std::vector<std::string> Treasures();
    void ChooseTreasure(const std::string& kuangId);
    // They come out of the shelf that the player works at, as long as there is room.
    const Guests shelves{*this, {.family = "210", .together = true, .next = [this] { return NextShelf(); },
                                 .comes = [this] { PayShelf(); }, .from = [] { return StoryShelf(); }}};

    Saved<std::vector<Rec<IsolaGradeFreeKuang>>> freeKuang{
        "isolagradefreekuang", WhenMissing::CreateEmpty, {68, "isolaGradeFreeKuang"}};

protected:
    void Prepare(const ActivityServerInfo&) override;
    void Begun() override;
    void Forget() override;
    void LeadIn() override;
    void BoardStands() override;
    int Frame() const override { return kFrame; }

    Trail::Fields Walk() const override { return {run->changeItemNum, run->getChangePro}; }
    void SaveTrail() override { SaveTrack(); }
    std::vector<ItemReawrdInfo> Arrive() override;
    std::vector<ItemReawrdInfo> Left() const override { return {{ToInt(Ticket()), Tickets()}}; }

private:
    void Worked(int stamina);
    std::string NextShelf() const;
    void PayShelf();
    static Vec3 StoryShelf();
    std::string TreasureOf(const KanFaItem& shelf) const;
    static void TurnPage(int chapter);
};
