/*
 * Shows the player's team and its places, or how far a player without a team is from getting one.
 * InitUI chooses between the two views by teamId. The team view is drawn at once from what Known
 * returns and again when Look brings an answer, so ShowTeam has to bear being called repeatedly.
 * ClickClaim takes the prize through the event, which remembers that it was taken, and closes the
 * dialog after the prize has been shown.
 */
#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/PrizeDlg.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/events/ice/KnockIceCubesEvent.h"
#include "game/player/rankings/RankingListItem.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardCell.h"

static KnockIceCubesEvent& Larder() { return KnockIceCubesEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenKnockIceCubesRanking", {
    .layout = "KnockIceCubesRanking", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// Who knocks with the player, and what the places are worth. Who has no team yet reads how one gets there.
class KnockIceCubesRanking : public BaseDialog {
public:
    void InitUI() override;
    void ClickHelp() { DialogManager::Open("KnockIceCubesRankingShow"); }
    void ClickClaim();

private:
    void ShowTeam();
    void ShowAlone();

    Ref<RecyclingList> m_list = Child("view/team/list");
};
}
COMPONENT(KnockIceCubesRanking, BaseDialog, ClickHelp, ClickClaim);

// Copies a team member into the row type that the shared ranking cell takes. The member's points
// travel in player_level.
static void ShowMember(const ArenaServerRankInfo& member, Object& cell) {
    auto row = std::make_shared<RankingListServerRankInfo>();
    row->userid = member.userid;
    row->nickname = member.nickname;
    row->avatar = member.avatar;
    row->used_id = member.used_id;
    row->used_hk_id = member.used_hk_id;
    row->ranking = member.ranking;
    row->player_level = member.integral;
    cell.Get<RankingListItem>()->UpdateRankInfo(row, 0);
    cell.At<Label>("what").SetText("");
}

// As long as the server is silent, one's own place is all that is known.
static std::vector<Rec<ArenaServerRankInfo>> Known() {
    // The result is never empty: without members from the server it holds one row made from the
    // local run, with user id 0 if there is no login.
    if (!Larder().Members().empty())
        return Larder().Members();
    auto me = std::make_shared<ArenaServerRankInfo>();
    me->userid = CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0;
    me->nickname = GameData::Instance().playInfo->playerName;
    me->ranking = Larder().run->curRank;
    me->integral = Larder().run->totalPoints;
    return {me};
}

void KnockIceCubesRanking::InitUI() {
    // Everything below reads the run, so without one the dialog closes before touching it.
    if (!Larder().HasRun())
        return CloseAction();
    bool hasTeam = Larder().run->teamId > 0;
    At<Object>("view/team").SetActive(hasTeam);
    At<Object>("view/alone").SetActive(!hasTeam);
    for (int place = 1; place <= 4; ++place)
        At<RewardCell>("view/prizes/" + ToText(place) + "/gift").ShowGift(KnockIceCubesEvent::PrizeOf(place));
    // IsOpen is tested first, so the mark for the first visit isn't used up once the event is
    // over. The exchange sets the mark and returns the old value, which opens the help a single
    // time per run.
    if (Larder().IsOpen() && !std::exchange(Larder().run->isOpenRankingShow, 1)) {
        Larder().run.Save();
        ClickHelp();
    }
    if (!hasTeam)
        return ShowAlone();
    // Each cell asks Known again instead of keeping a copy, so a refresh is enough to show new
    // members.
    m_list->fill = [](int index, Object& cell) { ShowMember(*Known()[size_t(index)], cell); };
    ShowTeam();
    // The answer may come when the dialog is closing or gone, hence the Ref and both checks.
    Larder().Look([dialog = Ref(this)] {
        if (dialog && !dialog->Closing())
            dialog->ShowTeam();
    });
}

void KnockIceCubesRanking::ShowTeam() {
    const auto members = Known();
    m_list->SetCount(int(members.size()));
    m_list->Refresh();
    bool won = !Larder().PlacePrize().empty();
    At<Object>("view/team/claimBtn").SetActive(won);
    Object& own = At<Object>("view/team/own");
    own.SetActive(false);
    // The player's own row gives way to the claim button when there is a prize. It is also left
    // out with a single member, where it would only repeat the list.
    for (const Rec<ArenaServerRankInfo>& member : members)
        if (!won && members.size() > 1 && CommondInfo::loginInfo && member->userid == CommondInfo::loginInfo->userid) {
            own.SetActive(true);
            ShowMember(*member, own);
        }
}

void KnockIceCubesRanking::ShowAlone() {
    constexpr int kEarn = 23931, kTooLate = 23933;
    At<Label>("view/alone/text").SetText(Replace(Texts::Of(kEarn), "|param1|", "<sprite name=\"knockIceIcon\">"));
    // Capped so that the bar can't run over: 5 points show as 5/20 and fill a quarter, 35 show as
    // 20/20.
    const int points = std::min(Larder().run->totalPoints, KnockIceCubesEvent::kPointsToJoin);
    At<Label>("view/alone/bar/text").SetText(ToText(points) + "/" + ToText(KnockIceCubesEvent::kPointsToJoin));
    At<Slider>("view/alone/bar").SetValue(float(points) / float(KnockIceCubesEvent::kPointsToJoin));
    // Never negative, so exactly one of the countdown and the late text is visible. The countdown
    // runs to the end of joining, not of the event.
    int64_t left = Larder().TimeToJoin();
    At<Object>("view/alone/time").SetActive(left > 0);
    At<Object>("view/alone/late").SetActive(left == 0);
    At<Label>("view/alone/late").SetText(Texts::Of(kTooLate));
    if (left > 0)
        At<Countdown>("view/alone/time").Until(Clock::Now() + left);
}

void KnockIceCubesRanking::ClickClaim() {
    int place = Larder().run->curRank;
    // Closing is asked first because TakePlacePrize marks the prize as taken; a second click on a
    // closing dialog must not reach it.
    if (std::vector<ItemReawrdInfo> prize = Closing() ? std::vector<ItemReawrdInfo>() : Larder().TakePlacePrize(); !prize.empty())
        PrizeDlg::Win("KnockIceCubesRankRewardDlg", place, prize, [dialog = Ref(this)] {
            if (dialog)
                dialog->CloseAction();
        });
}
