/*
 * Hangs the chapters of one picture game as cards on a scrolling wall, with a tab for each of the
 * three games. ChosePanel stores the game in curPanel and has InitPanel rebuild the cards; what is
 * drawn or tapped afterwards reads curPanel, so it has to be set first. A card carries its chapter
 * number as its button's argument, and the click methods get it back from there. Scrolling goes
 * through HangCards, which sizes the cards, and SettleOn, which glides the nearest to the middle.
 * Progress and locks are asked of FindFaultDataCtl and PictureChapters and are not kept here.
 */
#include "game/player/gallery/FindFaultDlg.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameData.h"
#include "game/core/ShownMoney.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/HiddenThingsWay.h"
#include "game/player/gallery/Locks.h"
#include "game/player/gallery/Painting.h"
#include "game/player/gallery/PictureChapters.h"
#include "game/ui/DialogManager.h"
#include "game/ui/GuideBase.h"
#include "game/ui/Purse.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

// ShowBox writes two of these names as text into a button's click, so a method that is renamed
// here has to be renamed there, too.
COMPONENT(FindFaultDlg, GalleryScreen, ChosePanel, ClickChapterItem, ClickBox, ClickView, ClickHome);

// The page lands in curPanel as it comes; FirstSight looks at it in the first frame, before
// anything is drawn from it.
static const bool s_opener = DialogManager::Add("OpenFindFaultDlg", {
    .layout = "FindFaultDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& page) { dialog.Get<FindFaultDlg>()->curPanel = page.To<int>(); }});

static FindFaultDataCtl& Model() { return FindFaultDataCtl::Instance(); }
static FindFaultData& Data() { return *Model().findFaultData; }

void FindFaultDlg::OnShow() {
    // Added on show and taken away on hide with the same pair of object and method. The direct
    // call after it fills in the coins at once, as no event may come for a while.
    EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &FindFaultDlg::ShowCoins});
    ShowCoins();
}

void FindFaultDlg::OnHide() { EventManager::removeEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &FindFaultDlg::ShowCoins}); }

void FindFaultDlg::ShowCoins(const EventData&) {
    At<Label>("coin/num").SetText(Grouped(ShownMoney::Coins()));
}

// The jigsaws show themselves once.
int FindFaultDlg::FirstSight() const {
    bool jigsaws = GameData::Instance().playInfo->playerLevel >= PictureChapters::kJigsawLevel;
    // std::exchange stores 1 and hands back the old value, so this is taken while openPuzzle is
    // still 0 and not again. Below the needed level && stops before it and the flag stays unspent.
    // The method is const, yet it changes the player's data, which is why OnFirstFrame saves right
    // after calling it.
    if (jigsaws && !std::exchange(Data().openPuzzle, 1))
        return Jigsaws;
    // Somebody sent to the jigsaws too early gets the differences instead. A page of 0 becomes 1.
    return curPanel == Jigsaws && !jigsaws ? int(Differences) : std::clamp(curPanel, 1, 3);
}

void FindFaultDlg::OnFirstFrame() {
    // Child 0 is the pattern from which the cards are copied. It stays hidden in its place, and
    // InitPanel counts on finding it there.
    m_model = m_content->ChildAt(0);
    m_model->SetActive(false);
    m_tips->SetActive(false);
    // Needs the model's width. The padding is half of what the screen has beyond one card: with a
    // screen of 1300 and a card of 300 it is 500 on a side, which puts the first card in the
    // middle.
    LeaveRoom();
    // Moving only resizes the cards; once the finger lets go, the nearest one is brought to the
    // middle.
    m_wall->moved.Listen(this, [this] { HangCards(); });
    m_wall->letGo.Listen(this, [this](const Touch&) { SettleOn(m_wall->Offset()); });
    HiddenThingsWay::Enter();
    int first = FirstSight();
    Model().SaveFindFaultData();
    UpdateRedPoint();
    Owner().Find("btns/btn3")->SetActive(GameData::Instance().playInfo->playerLevel >= PictureChapters::kJigsawLevel);
    ChosePanel(first);
    PlayTune();
}

// The first one comes to the middle, too.
void FindFaultDlg::LeaveRoom() { m_content->Get<Arrange>()->padding = (Owner().Size().x - m_model->Size().x) / 2; }

void FindFaultDlg::OnResize() {
    GalleryScreen::OnResize();
    // A resize can come before the first frame, when there is no model to measure and there are no
    // cards to arrange.
    if (!m_model)
        return;
    // The order matters: the new padding moves the cards when the row settles, and only then are
    // their offsets right for SettleOn.
    LeaveRoom();
    m_content->Get<Arrange>()->Settle();
    SettleOn(m_wall->Offset());
}

void FindFaultDlg::UpdateRedPoint() {
    // The numbers of PictureGame are also those of the tabs, btn1 to btn3.
    for (int type = 1; type <= 3; ++type)
        Owner().Find("btns/btn" + ToText(type) + "/red")->SetActive(PictureChapters::Calls(type));
}

void FindFaultDlg::ChosePanel(int type) {
    SoundManager::PlaySoundEffect("window_qieye");
    // Set before InitPanel and ShowGuideStep, which both read it. The guide comes last because it
    // may look for a card that InitPanel has just made.
    curPanel = type;
    for (int i = 1; i <= 3; ++i) {
        auto button = Owner().Find("btns/btn" + ToText(i));
        button->Find("chose")->SetActive(i == type);
        button->Find("nochose")->SetActive(i != type);
    }
    At<Label>("starNum/num").SetText(ToText(Model().GetStarNumByType(type)));
    InitPanel();
    ShowGuideStep();
}

// Cards

void FindFaultDlg::InitPanel() {
    // Walks over a copy of the list, since destroying a card may change the list of children
    // itself.
    for (Object* card : std::vector(m_content->Children()))
        if (card != m_model)
            card->Destroy();
    m_tips->SetActive(false);
    // shown counts the cards hung so far and so is the index of the one at hand, chapters that are
    // not listed left out. -1 means that none was found.
    int shown = 0, next = -1, gift = -1;
    for (int chapter : Model().GetChapterByType(curPanel)) {
        if (!PictureChapters::IsListed(curPanel, chapter))
            continue;
        Object* card = m_model->Copy(m_content);
        card->SetName("chapter" + ToText(chapter));
        UpdateChapterItem(*card, chapter);
        card->Find("entry")->SetActive(shown == 0);  // the wall begins with him who walks through the pictures
        card->SetActive(true);
        // One looks at the first chapter whose gift waits, or else at the first that is open and not yet done.
        if (gift < 0 && Model().RewardWaits(curPanel, chapter))
            gift = shown;
        if (next < 0 && PictureChapters::StateOf(curPanel, chapter) == Open && !Model().IsChapterComplete(curPanel, chapter))
            next = shown;
        ++shown;
    }
    constexpr int kMany = 6;
    // The card for what is still to come is added after at least six real ones; with five the wall
    // ends at the fifth.
    if (shown >= kMany)
        CreateWaitItem();
    // The cards must have their places before the offset of one can be asked for.
    m_content->Get<Arrange>()->Settle();
    // The + 1 steps over the hidden model. With no gift and next = 2 it is child 3; with a gift at
    // 4 it is child 5, whatever next says; with neither, max turns -1 into 0 and the first card is
    // taken.
    m_wall->SetOffset(m_wall->OffsetOf(*m_content->ChildAt(std::max(gift < 0 ? next : gift, 0) + 1)));
    // Called directly, so that new cards have their size and their play button before anybody
    // scrolls.
    HangCards();
    ShowKeepsakes();
}

void FindFaultDlg::UpdateChapterItem(Object& card, int chapter) {
    // The row of level 1 speaks for the whole chapter: its name is read here, and its reward in
    // ShowTips and GetReward.
    auto first = Model().GetLevelInfo(curPanel, chapter, 1);
    int got = Model().GetStarNumByChapter(curPanel, chapter), all = Model().GetAllStarNumByChapter(curPanel, chapter);
    // The card and its play button are separate buttons, and both need the number, as text.
    card.Get<Button>()->argument = card.At<Button>("play").argument = ToText(chapter);
    card.At<Label>("name").SetText(Texts::Of(first->chapterName));
    card.At<Label>("numdi/text").SetText(ToText(got) + "/" + ToText(all));
    // The casts keep the fraction: 12 stars of 30 give 0.4, where whole numbers would give 0.
    card.At<Slider>("numdi").SetValue(float(got) / float(all));
    // A shut chapter passes -1 and not 0, so that it differs from an open one that has no stars
    // yet.
    card.At<PaintedImage>("icon").ShowChapter(curPanel, chapter,
                                              PictureChapters::StateOf(curPanel, chapter) == Open ? float(got) : -1);
    card.Find("red")->SetActive(PictureChapters::IsNew(curPanel, chapter));
    card.Find("wait")->SetActive(false);
    ShowLock(card, chapter);
    ShowBox(card, chapter);
}

void FindFaultDlg::ShowLock(Object& card, int chapter) {
    LevelState state = PictureChapters::StateOf(curPanel, chapter);
    // One number whose meaning depends on the state: a friend for NeedsFriend, a level for
    // NeedsLevel. Face and text are both filled in below, but just the part that fits the state is
    // shown.
    int need = PictureChapters::NeedOf(curPanel, chapter);
    // HangCards looks at whether this part is active before it offers the play button, so it
    // decides more than the looks of the card.
    card.Find("k")->SetActive(state == Open);
    card.Find("gray")->SetActive(state != Open);
    card.Find("head")->SetActive(state == NeedsFriend);
    card.At<Image>("head/img").SetPicture(Locks::FaceOf(need));
    card.Find("level")->SetActive(state == NeedsLevel);
    card.At<Label>("level/Text").SetText(ToText(need));
    card.Find("cd")->SetActive(state == NeedsVideo);
}

void FindFaultDlg::ShowBox(Object& card, int chapter) {
    bool waits = Model().RewardWaits(curPanel, chapter);
    auto box = card.Find("box");
    box->Get<Button>()->argument = ToText(chapter);
    card.Find("guang")->SetActive(waits);
    box->Find("red")->SetActive(waits);
    box->Find("gou")->SetActive(Data().GetRewardState(curPanel, chapter));
    constexpr int kPlay = 168001;
    auto act = card.Find("play");
    // While a gift waits, the play button fetches it instead of opening the chapter, and its text
    // changes along with it.
    act->Get<Button>()->click = waits ? "ClickBox" : "ClickChapterItem";
    act->At<Label>("row/text").SetText(Texts::Of(waits ? Texts::claim : kPlay));
    if (!waits)
        return;
    Spin(card.Find("guang"), 12);
    // The even number of loops brings the box back to its own height before it wiggles, and the
    // last turn ends at 0 degrees, so the endless repeat starts without a jump.
    Sequence::On(box).Append(MoveLocalY(box, box->LocalPosition().y + 8, 0.6f).SetLoops(4, Loop::BackAndForth))
        .Append(RotateTo(box, 6, 0.1f)).Append(RotateTo(box, -6, 0.2f)).Append(RotateTo(box, 0, 0.1f)).SetLoops(-1);
}

// Umber has begun another one.
void FindFaultDlg::CreateWaitItem() {
    Object* card = m_model->Copy(m_content);
    // Without a number in its name, this card is not found by the lookups for "chapter" and a
    // number.
    card->SetName("wait");
    card->Get<Button>()->SetInteractive(false);
    // With k off, HangCards does not bring the play button back when this card reaches the middle.
    for (const char* part : {"numdi", "star", "box", "guang", "k", "gray", "head", "level", "cd", "red", "play"})
        card->Find(part)->SetActive(false);
    card->At<PaintedImage>("icon").SetPainting("", "", 0);
    constexpr int kSoon = 64;
    card->At<Label>("name").SetText(Texts::Of(kSoon));
    card->Find("wait")->SetActive(true);
    // In the last picture of the baker's lane a chair stood for somebody very small.
    constexpr int kBakersLane = 2;
    card->Find("wait/chair")->SetActive(Model().IsChapterComplete(Jigsaws, kBakersLane));
    card->SetActive(true);
}

// The one in the middle is near, and says what can be done with it. The others hang further away.
void FindFaultDlg::HangCards() {
    // away is 0 in the middle and 1 from a card's width on. Half a width off, the scale is 1 -
    // 0.33 * 0.5 = 0.835, and the play button is already gone, as 0.5 is not below kNear.
    constexpr float kFar = 0.67f, kNear = 0.5f;
    for (Object* card : m_content->Children()) {
        float step = card->Size().x;
        float away = std::min(1.f, std::abs(m_wall->OffsetOf(*card) - m_wall->Offset()) / step);
        card->SetLocalScale(1 - (1 - kFar) * away);
        card->Find("play")->SetActive(away < kNear && card->Find("k")->Active());
    }
}

void FindFaultDlg::SettleOn(float offset) {
    Object* nearest = nullptr;
    auto away = [=, this](Object* card) { return std::abs(m_wall->OffsetOf(*card) - offset); };
    // The hidden model is passed over, or the wall could stop at an empty place. Between two
    // equally near cards the earlier one wins, because only a smaller distance replaces it.
    for (Object* card : m_content->Children())
        if (card->Active() && (!nearest || away(card) < away(nearest)))
            nearest = card;
    if (nearest)
        m_wall->GlideTo(m_wall->OffsetOf(*nearest), 0.25f);
}

// Each chest that was opened has left a seat by the skirting board.
void FindFaultDlg::ShowKeepsakes() {
    for (Object* seat : Owner().Find("seats")->Children()) {
        // A seat is named after game and chapter, "1_3" being chapter 3 of game 1. at() throws if
        // a name lacks the second number. The seats belong to all games, so curPanel plays no
        // part.
        auto numbers = Split(seat->Name(), '_');
        seat->SetActive(Data().GetRewardState(ToInt(numbers.at(0)), ToInt(numbers.at(1))));
    }
}

// Taps

void FindFaultDlg::ClickChapterItem(int chapter) {
    int need = PictureChapters::NeedOf(curPanel, chapter);
    switch (PictureChapters::StateOf(curPanel, chapter)) {
        case NeedsFriend: return Locks::OpenUnlockedRole(need, curPanel, chapter);
        case NeedsLevel: return Locks::OpenUnlockedLevel(need);
        case NeedsVideo:
            // The answer may come after this dialog has gone, so the callback holds a Ref and
            // tests it before use.
            return Locks::OpenUnlockedWatchCd(Model().Key(curPanel, chapter), [self = Ref<FindFaultDlg>(this), chapter] {
                if (self)
                    self->EnterToLevelPanel(chapter);
            });
        default: EnterToLevelPanel(chapter);
    }
}

void FindFaultDlg::EnterToLevelPanel(int chapter) {
    // The gallery closes only if the level dialog did open; otherwise it stays as it is.
    if (!DialogManager::Call("OpenFindFaultLevelDlg", Model().Key(curPanel, chapter)))
        return;
    Owner().Destroy();
}

void FindFaultDlg::ClickBox(int chapter) {
    auto box = m_content->Find("chapter" + ToText(chapter) + "/box");
    if (Model().RewardWaits(curPanel, chapter))
        GetReward(chapter);
    else
        ShowTips(*box, chapter);
}

void FindFaultDlg::ShowTips(Object& box, int chapter) {
    // A second tap closes the tips, whichever chest it falls on.
    if (m_tips->Active())
        return ClickView();
    SoundManager::PlaySoundEffect("object_tap");
    auto rewards = Rewards::Read(Model().GetLevelInfo(curPanel, chapter, 1)->reward);
    FillRow(m_tips->At<Object>("row"), rewards, [](Object& cell, const auto& reward) { cell.Get<RewardCell>()->Show(reward); });
    m_tips->SetActive(true);
    m_tips->SetPosition(box.Position() + Vec3(0, 1.3f));
    // ClickView hides the tips but leaves their timer running. Shown at 0 s, closed at 1 s and
    // shown again at 2 s, they would vanish at 3 s instead of 5 s without this. It has to stand
    // before the new timer is set.
    Tweens::Kill(m_tips);
    After(m_tips, 3, [tips = m_tips] { tips->SetActive(false); });
}

void FindFaultDlg::ClickView() { m_tips->SetActive(false); }

void FindFaultDlg::GetReward(int chapter) {
    auto rewards = Rewards::Read(Model().GetLevelInfo(curPanel, chapter, 1)->reward);
    // The gift is granted and noted down before anything flies, so it does not hang on the
    // animation. The cards are not redrawn, since ClickHome closes the gallery; the event is for
    // whoever else listens.
    Rewards::Grant(rewards);
    Model().AddReward(curPanel, chapter);
    ClickHome();
    Rewards::Fly(rewards, Owner().Position());
    EventManager::dispatchEvent(EventType::ONUPDATEFINDFAULTRED);
}

void FindFaultDlg::ClickHome() {
    SoundManager::PlaySoundEffect("button");
    Owner().Destroy();
}

void FindFaultDlg::ShowGuideStep() {
    constexpr int kHere = 8992, kFirst = 8993;
    // On another tab the guide points at the tab of the hidden things, whose nochose part
    // ChosePanel has just made visible. Once there, it points at the first chapter.
    // FindFaultLevelPanel::ShowGuide goes on from that point.
    const bool arrived = curPanel == HiddenThings;
    HiddenThingsWay::Point(Owner(), arrived ? m_content->Find("chapter1") : Owner().Find("btns/btn2/nochose"), GuideBase::kAbove,
                           arrived ? kFirst : kHere);
}
