/*
 * Runs what surrounds a picture game, from the first frame to the end panel. OnFirstFrame fetches
 * the level's row and the player's record, then the derived class builds the picture and reports
 * finds through Find, which pays for stars and redraws the progress. When all is found, End closes
 * the record, LineIsSaid starts the wait and ClickReadOn opens the end panel. Number and stars are
 * worked out from the record's list of finds, so that list has to be right before anything is
 * drawn.
 */
#include "game/player/gallery/LevelScreen.h"

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Coins.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/ShownMoney.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/player/gallery/EndPanel.h"
#include "game/player/gallery/FindFaultSetPanel.h"
#include "game/ui/Countdown.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Purse.h"
#include "game/ui/UITipsManager.h"

COMPONENT(LevelScreen, GalleryScreen, PlayFdjAni, PlayFdjScaleAni, ShowNextDesc, ClickFdjBtn, ClickNextBtn, ClickChapterBtn,
          ClickReadOn, ClickSetBtn, Missed, GreetPip);

// Has to run before OnFirstFrame, which looks up both records by these three numbers.
void LevelScreen::SetLevel(Object& screen, const Value& key) {
    auto numbers = Split(key.To<std::string>(), ',');
    auto self = screen.Get<LevelScreen>();
    self->type = ToInt(numbers.at(0));
    self->chapter = ToInt(numbers.at(1));
    self->level = ToInt(numbers.at(2));
}

void LevelScreen::OnCreate() {
    m_next->SetActive(false);
    m_next->Find("progress")->SetActive(false);
    m_chapter->SetActive(false);
    m_fdj->Find("hand")->SetActive(false);
}

void LevelScreen::OnShow() {
    // Added and removed with the same object and method, so that a hidden screen no longer
    // listens. The direct call below catches up with what changed in the meantime.
    EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &LevelScreen::ShowCoins});
    ShowCoins();
}

void LevelScreen::OnHide() { EventManager::removeEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &LevelScreen::ShowCoins}); }

void LevelScreen::OnFirstFrame() {
    auto& model = FindFaultDataCtl::Instance();
    m_levelInfo = model.GetLevelInfo(type, chapter, level);
    m_findFaultInfo = model.GetFindFualtInfo(type, chapter, level, true);
    // What an older game or another device has saved may know other finds.
    std::erase_if(m_findFaultInfo->findIndex, [this](int index) { return index < 0 || index >= m_levelInfo->threeStarNeed; });
    Data().clickErrorTimes = 0;
    At<Label>("top/title/text").SetText(Texts::Of(m_levelInfo->levelName));
    Build();
    UpdatePro();
    UpdateFdjStatue();
    // A picture finished earlier gets no end panel again: its clock stops, and the way on shows at
    // once.
    if (IsComplete()) {
        Owner().Send("StopCountTime");
        ShowWayOn();
    }
}

// Progress

void LevelScreen::UpdatePro() {
    float all = float(m_levelInfo->threeStarNeed);
    m_progress->At<Label>("num").SetText(ToText(Found()) + "/" + ToText(m_levelInfo->threeStarNeed));
    auto bar = m_progress->Find("bar");
    bar->Get<Slider>()->SetValue(float(Found()) / all);
    const int needs[] = {m_levelInfo->oneStarNeed, m_levelInfo->twoStarNeed, m_levelInfo->threeStarNeed};
    int stars = m_levelInfo->StarsFor(Found());
    for (int i = 0; i < 3; ++i) {
        auto star = bar->Find("star" + ToText(i + 1));
        star->SetLocalPosition({(float(needs[i]) / all - 0.5f) * bar->Size().x, star->LocalPosition().y});
        star->Find("on")->SetActive(i < stars);
        // Only stars gained since the last call jump. At -1 nothing has been shown yet, so stars
        // from an earlier visit stay still when the screen opens.
        if (i < stars && m_shownStars >= 0 && i >= m_shownStars)
            PunchScale(star, 0.5f, 0.5f);
    }
    m_shownStars = stars;
    for (const Ref<Object>& help : {m_fdj, Ref(Owner().Find("right/pip"))})
        help->SetActive(!IsComplete());
}

void LevelScreen::ShowCoins(const EventData&) {
    At<Label>("top/coin/num").SetText(Grouped(ShownMoney::Coins()));
}

// The record's starNum tells which stars have been paid for. Going from 1 to 3 stars in one find
// pays the rewards of stars 2 and 3, and a find that is already noted adds nothing, as AddOnce
// leaves the list alone.
void LevelScreen::Find(int index, Vec3 from) {
    AddOnce(m_findFaultInfo->findIndex, index);
    int coins = 0, stars = m_levelInfo->StarsFor(Found());
    // Must be read before the loop below raises starNum.
    bool first = m_findFaultInfo->starNum == 0 && stars > 0;
    if (m_findFaultInfo->starNum < stars)
        PipRuns();
    while (m_findFaultInfo->starNum < stars)
        coins += m_levelInfo->RewardOf(++m_findFaultInfo->starNum);
    FindFaultDataCtl::Instance().UpdateFindFaultInfo();
    if (coins > 0) {
        Coins::Earn(coins);
        FlyingReward::FlyGoldItem(ItemIds::coins, from, coins);
    }
    if (first && type != Jigsaws)
        AddPoint();
    UpdatePro();
}

void LevelScreen::Chime() {
    // The first tap in a row takes step 0, the third step 4; from the eighth on it stays at 12,
    // until Missed starts again from the bottom.
    static constexpr int kScale[] = {0, 2, 4, 5, 7, 9, 11, 12};
    Sounds::Play("xiaoyouxi_diandui", kScale[std::min(m_inRow++, 7)]);
}

// "30304": differences, chapter 11, level 4
void LevelScreen::AddPoint() const {
    static constexpr int kChapters[] = {1, 2, 11, 101, 102};
    auto at = std::ranges::find(kChapters, chapter);
    // Chapter 11 is third in the list, so its place is 3. A chapter that isn't listed counts as
    // the first.
    int place = at == std::end(kChapters) ? 1 : int(at - kChapters) + 1;
    AdManager::GameBuryingPoint(ToText(type + 2) + "0" + ToText(place) + (level < 10 ? "0" : "") + ToText(level));
}

void LevelScreen::End() {
    m_ends = true;
    // Read before getCoinTimes is set: the first completion shows the sum of all rewards on the
    // end panel, a repeated one 0. Nothing is paid here, as Find has done that star by star.
    m_earned = m_findFaultInfo->getCoinTimes == 0 ? m_levelInfo->AllRewards() : 0;
    m_findFaultInfo->getCoinTimes = 1;
    FindFaultDataCtl::Instance().UpdateFindFaultInfo();
    Owner().Send("StopCountTime");
}

// A closing line of 50 bytes stays for 2 + 0.06 * 50 = 5 seconds. Before End has been called there
// is only the line to hide, and no wait starts.
void LevelScreen::LineIsSaid() {
    constexpr float kLook = 2, kLetter = 0.06f;  // Chinese letters say three times as much, and are three bytes
    m_reading->SetActive(m_ends);
    if (m_ends)
        After(m_reading, kLook + kLetter * float(Texts::Of(m_levelInfo->midi).size()), [this] { ClickReadOn(); });
}

// Reached by the tap and by the timer. Killing the timer and clearing m_ends lets whichever comes
// first open the panel, and the other does nothing.
void LevelScreen::ClickReadOn() {
    Tweens::Kill(m_reading);
    m_reading->SetActive(false);
    if (!std::exchange(m_ends, false))
        return;
    if (auto pause = Scene::Find<FindFaultSetPanel>())
        pause->CloseAction();
    EndPanel::Open(type, chapter, level, m_earned);
}

// To the next picture, or back to the chapter where there is none yet
void LevelScreen::ShowWayOn() {
    bool open = FindFaultDataCtl::Instance().GetLevelState(type, chapter, level + 1) == ::Open;
    m_next->SetActive(open);
    m_chapter->SetActive(!open);
}

// The bubble appears 2 seconds later, and only if there is a next picture to point at. It sways an
// even number of times, so it is back in its place when it is hidden.
void LevelScreen::ShowNextDesc() {
    ShowWayOn();
    auto bubble = m_next->Find("progress");
    bubble->SetActive(false);
    if (!m_next->Active())
        return;
    After(bubble->Parent(), 2, [=] {
        bubble->SetActive(true);
        float x = bubble->LocalPosition().x;
        MoveLocalX(bubble, x + 10, 0.5f).SetLoops(6, Loop::BackAndForth).OnEnd([=] { bubble->SetActive(false); });
    });
}

// The numbers go by value, since ShowLevel destroys this screen before it opens the next.
void LevelScreen::ClickNextBtn() { ShowLevel(type, chapter, level + 1); }
void LevelScreen::ClickChapterBtn() { ShowChapter(type, chapter); }

void LevelScreen::ClickSetBtn() {
    // The panel holds a Ref to this screen and lasts only as long as the screen does, so Reset has
    // something to work on.
    FindFaultSetPanel::Open(type, chapter, level, [self = Ref<LevelScreen>(this)] { self->Reset(); })
        ->LastsWhile([self = Ref<LevelScreen>(this)] { return bool(self); });
}

// Called when the record has been emptied. The pending end panel is called off first, or it would
// come up over the new game; Restart comes before UpdatePro, and the clock is stopped before it
// starts anew.
void LevelScreen::Reset() {
    m_ends = false;
    for (const Ref<Object>& over : {m_next, m_chapter, m_reading})
        over->SetActive(false);
    Tweens::Kill(m_reading);
    m_handShown = false;
    m_shownStars = -1;
    Restart();
    UpdatePro();
    Owner().Send("StopCountTime");
    Owner().Send("StartCountTime");
}

// A mouse

// Along the upper edge of the frame and behind it. The painter looks out when she has gone.
void LevelScreen::PipRuns() {
    constexpr float kSeconds = 2, kHidden = 160, kHead = 74;
    auto frame = Owner().Find("view/frame");
    Rect box = frame->Box();
    Object* both = Layouts::Create("pipRuns", &Owner());
    both->SetSiblingIndex(1);
    auto pip = both->Find("pip"), umber = both->Find("umber");
    auto edge = [=](float part) { return both->ToLocal(frame->ToWorld({box.x + box.w * part, box.y + box.h})); };
    pip->Get<Figure>()->Play(0, "run", true);
    pip->SetLocalPosition(edge(0.02f) - Vec2(0, 6));
    MoveLocal(pip, edge(0.98f) - Vec2(0, 6), kSeconds).SetEase(Ease::Linear).OnEnd([=] { pip->SetActive(false); });
    float x = edge(0.75f).x, y = edge(0.75f).y;
    umber->SetLocalPosition({x, y - kHidden});
    umber->SetLocalScale({-1, 1, 1});
    Sequence::On(umber).Wait(kSeconds).Append(MoveLocalY(umber, y - kHidden + kHead, 0.25f)).Wait(0.5f)
        .Append(ScaleTo(umber, 1, 0.15f)).Wait(0.7f).Append(MoveLocalY(umber, y - kHidden, 0.25f))
        .OnEnd([=] { both->Destroy(); });
}

void LevelScreen::GreetPip() {
    SoundManager::PlaySoundEffect("object_tap");
    for (Object* part : Owner().Find("view/end")->Children())
        if (auto pip = part->Find("pip"))
            pip->Get<Figure>()->Play(1, "beret", false);
}

// Magnifiers

void LevelScreen::UpdateFdjStatue() {
    int64_t left = Data().GetCdLeftTime();
    bool has = Data().fdjNum > 0, rests = !has && Data().cdTime != 0 && left > 0;
    m_fdj->Find("di")->SetActive(has);
    m_fdj->At<Label>("di/num").SetText(ToText(Data().fdjNum));
    m_fdj->Find("cd")->SetActive(!has && !rests);
    m_fdj->Find("djs")->SetActive(rests);
    if (rests)
        m_fdj->At<Countdown>("djs").Until(Clock::Now() + left, [this] { UpdateFdjStatue(); });
}

static void TakeMagnifier() {
    auto& model = FindFaultDataCtl::Instance();
    model.findFaultData->cdTime = Clock::Now();
    ++model.findFaultData->fdjNum;
    model.SaveFindFaultData();
    AdManager::GameBuryingPoint("30003");
}

void LevelScreen::AskForMagnifier() {
    if (Data().cdTime != 0 && Data().GetCdLeftTime() >= 0)
        UITipsManager::ShowTextTips(Texts::Of(4099), 2.5f, Tone::No);
    else
        AdManager::playRewardAds([self = Ref<LevelScreen>(this)] {
            TakeMagnifier();
            if (self)
                self->UpdateFdjStatue();
        }, {});
}

void LevelScreen::ClickFdjBtn() {
    if (IsComplete())
        return;
    if (Data().fdjNum < 1)
        return AskForMagnifier();
    // Help comes before the price: when it can't show anything, no magnifier is spent and the
    // button stays usable.
    if (!Help())
        return;
    m_fdj->Get<Button>()->SetInteractive(false);
    After(m_fdj, float(HelpPause()), [this] { m_fdj->Get<Button>()->SetInteractive(true); });
    SoundManager::PlaySoundEffect("xiaoyouxi_fangdajing");
    --Data().fdjNum;
    FindFaultDataCtl::Instance().SaveFindFaultData();
    UpdateFdjStatue();
}

void LevelScreen::PlayFdjAni() {
    // Once for each game; Reset allows it again.
    if (std::exchange(m_handShown, true))
        return;
    auto hand = m_fdj->Find("hand");
    hand->SetActive(true);
    After(hand, 2, [=] { hand->SetActive(false); });
}

// Somebody looks out from behind the magnifier.
void LevelScreen::PlayFdjScaleAni() {
    constexpr float kHidden = -264, kSeen = -192;
    ScaleTo(m_fdj, 1.12f, 0.5f).SetLoops(6, Loop::BackAndForth);
    auto face = Owner().Find("right/pip");
    // A second call while the face is still moving would otherwise set two sequences on it.
    Tweens::Kill(face);
    Sequence::On(face).Append(MoveLocalY(face, kSeen, 0.3f).SetEase(Ease::OutBack)).Wait(2).Append(MoveLocalY(face, kHidden, 0.3f));
}
