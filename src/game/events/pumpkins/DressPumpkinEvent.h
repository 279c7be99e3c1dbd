#pragma once

#include "game/calendar/Guests.h"
#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"

struct DressPumpkinDropKInfo {
    int id = 0;
    int needTili = 0;
    std::string rewardKuang;
    RECORD(DressPumpkinDropKInfo, id, needTili, rewardKuang);
};

struct DressPumpkinInfo {
    int64_t openTime = 0;
    int openDays = 0;
    int jifenSum = 0;
    int curLevel = 0;
    std::vector<int> getRewardListo, getRewardListt;  // levels whose free, and whose paid reward is taken
    bool isbuyJQ = false;
    int costTili = 0;
    int tiliLevel = 0;
    int curLine = 0;
    std::vector<std::string> dressList;  // what was made of the costumes
    std::string kuangId;                 // the last patch that was called,
    int64_t kuangStartTime = 0;          // and when
    int guidStep = 0;
    bool isCloseSumTili = false;
    bool isGetLastPumpkin = false;
    bool headkIsGet = false;  // the player had the frame already when the run began
    RECORD(DressPumpkinInfo, openTime, openDays, jifenSum, curLevel, getRewardListo, getRewardListt, isbuyJQ, costTili,
           tiliLevel, curLine, dressList, kuangId, kuangStartTime, guidStep, isCloseSumTili, isGetLastPumpkin, headkIsGet);

    PassTrack::Fields Track() { return {jifenSum, curLevel, getRewardListo, &getRewardListt, &isbuyJQ}; }
};

// Some days before a costume ball. Spent stamina calls pumpkin patches, which stay for half an hour; what grows there is
// merged to the parts of a costume, and with the last part of one the next begins. Each part brings points for a track.
class DressPumpkinEvent : public PassEvent<DressPumpkinInfo> {
public:
    static constexpr int kFrame = 40, kId = 47, kLines = 3;
    static constexpr const char* kPatches = "211";
    static constexpr ItemReawrdInfo kPalace{10961, 1};

    static DressPumpkinEvent& Instance();
    DressPumpkinEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    // Its button shows what the next patch takes.
    std::pair<int, int> Goal() const override;

    // Patches
    const DressPumpkinDropKInfo& NextPatch() const;
    void AddDressPumpkinTili(int num);
    // One at a time. While there is no place for it stamina is still gathered.
    const Guests patches{*this, {.family = kPatches, .next = [this] { return RipePatch(); }, .comes = [this] { PayPatch(); }}};

    // Costumes
    const MergeChain parts{*this, &DressPumpkinInfo::dressList,
                           {.first = {10921, 10931, 10941}, .built = true,
                            .late = [this](int points) {
                                Climb(points);
                                SaveTrack();
                            },
                            .icon = "dressPumpkinIcon", .pays = [this] { return !AllPassed(); },
                            .made = [this](const ItemInfo&, Object&) { Look(); }}};
    static std::vector<std::string> PartsOf(int line);
    bool IsCostumeDone() const;
    // She wears it, and the next one begins. False when none is done.
    bool PutOn();
    // The last one brings a palace, which is for the caller to hand over once.
    bool TakePalace();
    // What lies about of costumes that she has becomes the same part of the next one, and after the last one sweets.
    void ChangeParts();

protected:
    int64_t Length() const override;
    int64_t WindowOf(int id) const override;
    void Prepare(const ActivityServerInfo& entry) override;
    void BoardStands() override;
    void Begun() override;
    void Ending() override;
    int Frame() const override { return run && run->headkIsGet ? 0 : kFrame; }

private:
    void Look();
    std::string RipePatch() const;
    void PayPatch();

    bool m_speaks = false;  // of her new costume; then the parts change
};
