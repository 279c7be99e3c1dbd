/*
 * Draws a league's season as a tall sky in which the members' balloons hang by rank, with borders
 * where places rise or fall. Everything is read from the event: InitUI fills the page once, after
 * that a change of the track refreshes the gifts, and a task asks for news at intervals and
 * rebuilds the sky when the player's rank has moved. A player without a team sees a lone balloon
 * and a bar instead. Gifts, closing and the end of the season are tied together, since what is
 * still to be taken holds the page open once.
 */
#include <algorithm>
#include <array>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/StarRows.h"
#include "game/events/league/ArenaEvent.h"
#include "game/events/league/LeagueGuests.h"
#include "game/life/tasks/Ways.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardTrack.h"

static ArenaEvent& League() { return ArenaEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenArenaDlg", {
    .layout = "ArenaDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The sky with everybody's balloon. The player's flies to its new place before their eyes. At the end of a season its prize
// and the next league are shown from here.
class ArenaDlg : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override { ShowEnd(); }
    void ClickClose();
    void ClickGo();
    void ClickRules() { DialogManager::Open("ArenDescDlg"); }
    void ClickLeagues() { DialogManager::Open("RankDescDialog", "drift_click"); }
    void ClickMe();
    void ClickBasket();

private:
    void ShowTown();
    void ShowTime();
    void ShowGifts();
    bool TakeGifts();
    void ShowSky();
    void ShowAlone();
    Object* ShowFlyer(const ArenaServerRankInfo& who);
    void ShowPrize(const Object& flyer, int place) const;
    float ShowBorder(const char* clouds, const char* sign, float y);
    void FlyToPlace();
    void ShowMe();
    Task KeepLooking();
    void ShowEnd();

    Ref<ScrollView> m_sky = Child("view/sky");
    Ref<Object> m_flyers = Child("view/sky/content/flyers");
    // One of the flyers, so it goes with them whenever the sky is rebuilt; null when the player
    // isn't among the members.
    Ref<Object> m_mine;
    int m_shown = 0;  // the place at which the player's balloon flies
    // Set when the end has been opened, so that the repeated looks don't open it again.
    bool m_ended = false;
};
}
COMPONENT(ArenaDlg, BaseDialog, ClickClose, ClickGo, ClickRules, ClickLeagues, ClickMe, ClickBasket);

// The kind's distance from Build is added to each: a kind two after Build has its name at 5008 and
// its rules at 5013.
constexpr int kNames = 5006, kRules = 5011, kTooLate = 5030;  // a name and its rules for each kind of season

void ArenaDlg::InitUI() {
    if (!League().HasRun())
        return CloseAction();
    static constexpr std::array kWinds{"#EEF4FF", "#FFFFFF", "#FFE6EC", "#F4FFD8"};
    // One tint for each of four kinds, counted from Build. An id outside of them makes at() throw.
    At<Image>("view/layer").SetTint(Color::Hex(kWinds.at(size_t(League().run->actiyityId - ArenaEvent::Build))));
    int level = League().run->level;
    At<Label>("view/caitiao/title").SetText(Texts::Of(ArenaEvent::LeagueOf(level)->levelName));
    At<Image>("view/caitiao/icon").SetPicture("UIIcon/arena_level_" + ToText(level));
    At<Label>("view/desc/season/text").SetText(Texts::Of(kNames + League().run->actiyityId - ArenaEvent::Build));
    m_sky->moved.Listen(this, [this] { ShowMe(); });
    GiftTrack::changed.Add(this, [this] {
        if (!League().HasRun())
            return;
        ShowGifts();
        // In a team the sky waits for KeepLooking, which rebuilds it by rank. Alone, the bar and
        // the balloon show the player's points and have to follow them at once.
        if (!League().InTeam())  // workers may finish something meanwhile
            ShowSky();
    });
    ShowTown();
    ShowTime();
    ShowGifts();
    ShowSky();
    Start(KeepLooking());
}

// Its houses grow out of the clouds one after another, and its friend hurries to the weathercock.
void ArenaDlg::ShowTown() {
    constexpr float kEach = 0.15f, kGrows = 0.45f, kFromTheSide = 260;
    // The street is a hook that may be unset. An empty street takes its place then, and the town
    // stays as it is in the layout.
    const auto street = LeagueGuests::street ? LeagueGuests::street() : LeagueGuests::Street();
    if (street.houses.empty())
        return;
    At<Object>("view/town").SetActive(true);
    const auto& places = At<Object>("view/town/houses").Children();
    // Whichever is fewer, places or houses, sets the limit.
    for (size_t i = 0; i < std::min(places.size(), street.houses.size()); ++i) {
        places[i]->SetActive(true);
        places[i]->Get<Image>()->SetPicture(street.houses[i]);
        ScaleTo(places[i], 0, kGrows).From().SetEase(Ease::OutBack).SetDelay(kEach * float(i));
    }
    Object& folk = At<Object>("view/folk");
    folk.SetActive(true);
    folk.Get<Figure>()->SetData(street.folk);
    folk.Get<Figure>()->Play(0, "lookabout", true);
    MoveLocalX(&folk, folk.LocalPosition().x - kFromTheSide, 2 * kGrows).From().SetEase(Ease::OutCubic);
}

void ArenaDlg::ShowTime() {
    constexpr int kJoin = 5010, kEnds = 5029;
    const bool joins = League().TimeToJoin() > 0;
    auto& time = At<Countdown>("view/time");
    time.lead = joins ? kJoin : kEnds;
    // When the time to join runs out and the season goes on, ShowTime runs again and the same
    // clock then counts to the end. Once the season isn't open any more, only the button is left
    // to hide.
    time.Until(Clock::Now() + League().ShownTime(), [this] {
        if (League().IsOpen())
            ShowTime();
        else
            At<Object>("view/go").SetActive(false);
    });
    At<Object>("view/go").SetActive(League().IsOpen());
    // The rules are of use to whoever can still join or has a team; anybody else reads that it is
    // too late.
    int what = joins || League().InTeam() ? kRules + League().run->actiyityId - ArenaEvent::Build : kTooLate;
    At<Label>("view/desc/text").SetText(Replace(Texts::Of(what), "|icon|", Texts::Sprite("arenastar")));
}

// Gifts

void ArenaDlg::ShowGifts() {
    auto gifts = League().Gifts();
    std::vector<int> needed;
    for (size_t i = 0; i < gifts.size(); ++i) {
        auto& cell = At<RewardCell>("view/gifts/" + ToText(int(i) + 1));
        // Whichever cell is tapped, all gifts that are ready are taken together.
        cell.take = [this] { TakeGifts(); };
        cell.ShowGift(gifts[i].rewards, League().StateOf(gifts[i]));
        At<Label>("view/gifts/num" + ToText(int(i) + 1)).SetText(ToText(gifts[i].needed));
        needed.push_back(gifts[i].needed);
    }
    // Divided by the number of gifts to get a share of the bar: a progress of 2 with four gifts
    // fills half.
    At<Image>("view/gifts/bar").SetFillAmount(RewardTrack::Progress(League().Points(), needed) / float(gifts.size()));
}

// All that are ready
bool ArenaDlg::TakeGifts() {
    bool any = false;
    int cell = 0;
    for (const auto& gift : League().Gifts()) {
        // Counted before gifts are skipped, so that the number still fits the cell from which a
        // reward flies.
        ++cell;
        if (League().StateOf(gift) != RewardCell::Ready)
            continue;
        any = true;
        League().Take(gift);
        for (const ItemReawrdInfo& reward : gift.rewards)
            Give(reward, At<Object>("view/gifts/" + ToText(cell)).Position());
    }
    return any;
}

// The weathercock says that parcels lie in the player's own.
void ArenaDlg::ClickBasket() {
    if (!Closing())
        TakeGifts();
}

// The sky

static bool IsMe(const ArenaServerRankInfo& who) { return CommondInfo::loginInfo && who.userid == CommondInfo::loginInfo->userid; }

constexpr float kStep = 66, kBorder = 190, kTop = 170, kBottom = 300;

void ArenaDlg::ShowSky() {
    m_flyers->DestroyChildren();
    // The balloon it pointed to has just been destroyed, and it is set again only if the player is
    // found below.
    m_mine = nullptr;
    const auto& members = League().Members();
    At<Object>("view/noTeam").SetActive(!League().InTeam());
    if (!League().InTeam())
        return ShowAlone();
    if (members.empty())
        return;
    static constexpr std::array kColumns{-100.f, 160.f, -360.f, 370.f};
    const ArenaRankInfo& rules = *League().Rules();
    const int last = int(members.size()), level = League().run->level;
    const int rises = std::min(rules.upRank, last);  // in a small team everybody may
    // The highest league has nowhere to rise and the lowest nowhere to fall. The lower border is
    // also left out when nobody is placed beyond keepRank.
    float up = level < ArenaEvent::kLevels ? kBorder : 0, down = level > 1 && rules.keepRank < last ? kBorder : 0;
    // Twenty members with both borders need 170 + 20 * 66 + 190 + 190 + 300 = 2170. A small team
    // still gets at least the height of the window.
    float height = std::max(m_sky->Owner().Size().y, kTop + kStep * float(last) + up + down + kBottom);
    m_sky->Content()->SetSize({m_sky->Content()->Size().x, height});
    // Heights count from the middle of the content, so the first balloon hangs kTop below its
    // upper edge.
    float y = height / 2 - kTop;
    for (int place = 1; place <= last; ++place) {
        const ArenaServerRankInfo& who = *members[size_t(place) - 1];
        Object* flyer = ShowFlyer(who);
        // Four columns take turns, so neighbours in rank don't hang straight below each other.
        // Place 6 has index 5, and 5 % 4 gives the second column.
        flyer->SetLocalPosition({kColumns[size_t(place - 1) % kColumns.size()], y});
        if (IsMe(who))
            m_mine = flyer;
        // Moved on before the borders are asked for, as ShowBorder expects the height at which the
        // next balloon would hang.
        y -= kStep;
        if (up > 0 && place == rises)
            y = ShowBorder("gold", "up", y);
        if (down > 0 && place == rules.keepRank)
            y = ShowBorder("storm", "down", y);
    }
    if (m_mine)
        m_mine->SetLast();
    FlyToPlace();
}

// Clouds between two leagues
float ArenaDlg::ShowBorder(const char* clouds, const char* sign, float y) {
    constexpr float kSide = 340;
    auto band = m_sky->Content()->Find(clouds), tells = m_sky->Content()->Find(sign);
    // The last balloon is at y + 66 and the next will be at y - 190, so the middle between them is
    // y - 62, which is y - 95 + 33.
    float middle = y - kBorder / 2 + kStep / 2;
    band->SetActive(true);
    band->SetLocalPosition({0, middle});
    tells->SetActive(true);
    tells->SetLocalPosition({kSide, middle});
    // The next place starts below the clouds. The room for this was added to the height in
    // ShowSky.
    return y - kBorder;
}

// Whoever has no team yet stands on the meadow, and points fill the balloon.
void ArenaDlg::ShowAlone() {
    ArenaServerRankInfo me;
    // Without a login the id is 0, and the balloon is shown all the same.
    me.userid = CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0;
    me.integral = League().Points();
    m_mine = ShowFlyer(me);
    m_mine->SetLocalPosition({-20, 40});
    constexpr int kLetsYouIn = 92500;
    const auto [points, needed] = League().Goal();
    At<Object>("view/noTeam/lets").SetActive(League().TimeToJoin() > 0);
    At<Label>("view/noTeam/lets/text").SetText(
        Replace(Replace(Texts::Of(kLetsYouIn), "|icon|", Texts::Sprite("arenastar")), "|num|", ToText(League().Rules()->scores)));
    // Points beyond the goal don't overfill the bar: 30 of 120 gives a quarter, 150 of 120 gives
    // 1.
    At<Slider>("view/noTeam/bar").SetValue(std::min(1.f, float(points) / float(needed)));
    At<Label>("view/noTeam/bar/text").SetText(ToText(std::min(points, needed)) + "/" + ToText(needed));
}

Object* ArenaDlg::ShowFlyer(const ArenaServerRankInfo& who) {
    constexpr int kColours = 8, kYou = 5005;
    constexpr float kLarger = 1.3f;
    // Place 0 also counts as the player, for whoever has no rank yet. The disc then shows a
    // question mark, and ShowPrize leaves out the box.
    bool me = IsMe(who) || who.ranking == 0;
    const HeadModel& heads = HeadModel::Instance();
    Object* flyer = Layouts::Create("arenaBalloon", m_flyers);
    auto picture = [&](const char* part, const std::string& name) { flyer->At<Image>(part).SetPicture(name); };
    auto text = [&](const char* part, const std::string& words) { flyer->At<Label>(part).SetPlainText(words); };
    // The colour comes from the id, so a member keeps it each time the sky is rebuilt: id 21 gives
    // 21 % 8 = 5 and so the sixth balloon.
    picture("balloon", me ? "league/balloon_mine" : "league/balloon" + ToText(1 + std::abs(who.userid) % kColours));
    picture("head", "UIIcon/" + (me ? heads.GetCurrentIcon() : HeadModel::FaceOf(who.avatar, who.used_id)));
    // There may be no frame for this id; the part is hidden then and its picture left alone.
    Rec<HeadKuangInfo> frame = heads.GetHeadKuangInfoById(me ? heads.stateInfo->usedHKId : ToInt(who.used_hk_id));
    flyer->Find("frame")->SetActive(frame != nullptr);
    if (frame)
        picture("frame", "UIIcon/" + frame->pic);
    // A player who hasn't chosen a name is called by the word for "you".
    const std::string& name = GameData::Instance().playInfo->playerName;
    text("plate/name", !me ? who.nickname : name.empty() ? Texts::Of(kYou) : name);
    text("plate/points", ToText(who.integral));
    text("disc/place", who.ranking ? ToText(who.ranking) : "?");
    if (me) {
        flyer->SetLocalScale(kLarger);
        flyer->Find("glow")->SetActive(true);
        flyer->Find("parcels")->SetActive(true);
        flyer->At<Image>("plate").SetTint(Color::Hex("#FFD24A"));
    }
    ShowPrize(*flyer, who.ranking);
    return flyer;
}

// A tap on the box tells all that is inside.
void ArenaDlg::ShowPrize(const Object& flyer, int place) const {
    constexpr int kBoxes = 4;
    auto gift = flyer.Find("gift");
    // This check also keeps PrizeOf below to places from 1 to kPrizes.
    gift->SetActive(place > 0 && place <= ArenaEvent::kPrizes);
    if (!gift->Active())
        return;
    gift->Get<RewardCell>()->ShowGift(League().PrizeOf(place));
    // From the fourth place on, all share the fourth box.
    gift->At<Image>("icon").SetPicture("league/gift" + ToText(std::min(place, kBoxes)));
    gift->Find("more")->SetActive(false);
    gift->Find("num")->SetActive(false);
}

void ArenaDlg::FlyToPlace() {
    constexpr float kSeconds = 1.5f;
    if (!m_mine)
        return;
    auto& run = *League().run;
    const auto& flyers = m_flyers->Children();
    // The old rank is read and the new one stored in one step, so a change is shown once.
    // Rebuilding the sky at the same rank goes straight to the player's balloon.
    if (int before = std::exchange(run.lastRank, run.curRank); before != run.curRank) {
        size_t from = size_t(std::clamp(before ? before : int(flyers.size()), 1, int(flyers.size()))) - 1;
        m_sky->SetOffset(m_sky->OffsetOf(*flyers[from]));
        m_sky->GlideTo(m_sky->OffsetOf(*m_mine), kSeconds).SetEase(Ease::InSine).OnEnd([mine = m_mine] {
            if (mine)
                PunchScale(mine, 0.15f, 0.5f);
        });
        // Saved, so that the same change isn't shown again when the page is next opened.
        League().run.Save();
    } else {
        m_sky->SetOffset(m_sky->OffsetOf(*m_mine));
    }
    // KeepLooking compares this with the current rank to see whether the sky is out of date.
    m_shown = run.curRank;
    ShowMe();
}

// The player's place stays in sight.
void ArenaDlg::ShowMe() {
    constexpr float kAbove = 230, kBelow = -40;  // at the edge, where nobody flies
    Object& me = At<Object>("view/me");
    float y = m_mine ? m_baseView->ToLocal(m_mine->Position()).y : 0;
    // Shown only while the balloon is further from the middle than half the window's height, that
    // is, scrolled out of sight. This runs with every move of the sky.
    me.SetActive(League().InTeam() && m_mine && std::abs(y) > m_sky->Owner().Size().y / 2);
    if (!me.Active())
        return;
    // The sign stands at the side on which the balloon lies: above for a positive height, else
    // below.
    me.SetLocalPosition({me.LocalPosition().x, y > 0 ? kAbove : kBelow});
    At<Label>("view/me/text").SetText(Texts::Of(5005) + "  " + ToText(League().run->curRank));
}

void ArenaDlg::ClickMe() {
    if (m_mine)
        m_sky->GlideTo(m_sky->OffsetOf(*m_mine), 0.5f);
}

Task ArenaDlg::KeepLooking() {
    constexpr float kPause = 10;
    for (;;) {
        // The answer may come after the page has gone, so the callback holds a Ref and asks it
        // first.
        League().Look([self = Ref<ArenaDlg>(this)] {
            if (!self || self->Closing())
                return;
            // Fewer than two balloons means that the team wasn't there yet when the sky was drawn,
            // so it is drawn again even at an unchanged rank.
            if (self->m_shown != League().run->curRank || self->m_flyers->ChildCount() < 2)
                self->ShowSky();
            self->ShowEnd();
        });
        co_await Seconds(kPause);
        // Asked after each pause too, so the end doesn't depend on an answer to the look.
        ShowEnd();
    }
}

// The end

void ArenaDlg::ShowEnd() {
    // The flag comes last in the chain and is set only when all else holds. Until the places
    // stand, each call simply tries again later. Without a prize the page goes straight on to the
    // change of league.
    if (League().HasRun() && League().MovesOn() && League().PlacesStand() && !std::exchange(m_ended, true))
        DialogManager::Open(League().HasPrize() ? "ArenaRewardDlg" : "SegmentChangeDialog");
}

// When the season is over, the first press takes what is left.
void ArenaDlg::ClickClose() {
    // While the season runs, TakeGifts isn't reached and the page closes with its gifts untouched.
    // Afterwards the second press finds nothing ready and closes.
    if (Closing() || (League().IsOver() && TakeGifts()))
        return;
    CloseAction();
}

// To what brings points in this league
static Ways WaysToPoints(int league) {
    // Looks at what the item merges into, not at the item itself: that has to have a star for
    // merging.
    const auto leadsToFriend = [](const ItemInfo& item) { return StarRows::GetMergeActStarById(ToInt(item.composeId)) > 0; };
    const Way fell = Way::Kind(ItemInfo::Felling);
    switch (league) {
        case ArenaEvent::Build: return {Way::Unbuilt(), Way::NewSite(), Way::Site(), Way::Mergeable(), fell};
        case ArenaEvent::Merge: return {Way::ThreeThat(leadsToFriend), Way::Mergeable(), fell};
        case ArenaEvent::Chest: return Way::ToChests();
        // Serves each kind that has no case of its own.
        default: return {Way::Work(), Way::Kind(ItemInfo::Workshop)};
    }
}

void ArenaDlg::ClickGo() {
    const bool plays = !Closing() && League().IsOpen();
    // The run is read only while the season is open, and before the page closes, so that Lead
    // needs nothing more from it.
    const int league = plays ? League().run->actiyityId : 0;
    ClickClose();
    if (plays)
        WaysToPoints(league).Lead();
}
