/*
 * Shows the levels of one chapter as cards beside a painter's canvas that gains colour with the
 * stars. OnFirstFrame measures the layout, fits it to the screen and starts coroutines that deal
 * out the cards, let newly won stars fly to the canvas and glide to the last open level. Which
 * stars are new is told by a map that outlives the panel and holds the counts of the last visit. A
 * tap asks for the level's state afresh and either starts the level or explains what is missing.
 */
#include "game/player/gallery/FindFaultLevelPanel.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/GalleryScreen.h"
#include "game/player/gallery/HiddenThingsWay.h"
#include "game/player/gallery/Locks.h"
#include "game/player/gallery/Painting.h"
#include "game/ui/DialogManager.h"
#include "game/ui/GuideBase.h"

COMPONENT(FindFaultLevelPanel, GalleryScreen, ClickLevelItem, ClickBack, ClickHome);

static FindFaultDataCtl& Model() { return FindFaultDataCtl::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFindFaultLevelDlg", {
    .layout = "FindFaultLevelPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& key) {
        auto panel = dialog.Get<FindFaultLevelPanel>();
        // The key holds game and chapter with a comma between: "2,5" is chapter 5 of game 2. Both
        // numbers must be there, as at() throws otherwise, and both are needed by OnFirstFrame.
        auto numbers = Split(key.To<std::string>(), ',');
        panel->type = ToInt(numbers.at(0));
        panel->chapter = ToInt(numbers.at(1));
    }});

// How many stars each picture had when its player last stood here
static std::map<std::string, int>& Seen() {
    // Static, because the panel is destroyed whenever a level is played, while the counts must
    // still be there when it opens again.
    static std::map<std::string, int> stars;
    return stars;
}
// Without this, the next player's stars would be measured against those of the one before. The
// comma expression registers the hook at program start and yields true for the variable.
static const bool s_forgets = (Hooks::playerChanged.Add([] { Seen().clear(); }), true);

// The pictures that have won stars since then, once for each.
static std::vector<int> WonSince(int type, int chapter) {
    std::vector<int> won;
    for (const auto& row : Model().GetLevelList(type, chapter)) {
        // With false there may be no record for a level that was not played; that counts as no
        // stars.
        const auto info = Model().GetFindFualtInfo(type, chapter, row->level, false);
        const int stars = info ? info->starNum : 0;
        // A picture met for the first time is entered with its present count, so nothing flies for
        // stars from earlier sessions.
        auto [seen, isNew] = Seen().try_emplace(Model().Key(type, chapter, row->level), stars);
        // A level is entered once for each new star: 3 now and 1 before puts it in twice. max
        // keeps a smaller count from turning into a huge size_t. The exchange stores the new
        // count, so a second call finds nothing new.
        won.insert(won.end(), size_t(std::max(stars - std::exchange(seen->second, stars), 0)), row->level);
    }
    return won;
}

void FindFaultLevelPanel::OnFirstFrame() {
    auto rows = Model().GetLevelList(type, chapter);
    if (rows.empty())
        return Owner().Destroy();
    m_model = m_content->ChildAt(0);
    m_model->SetActive(false);
    m_tips->SetActive(false);
    // Taken before FitIn changes anything. FitIn multiplies the sizes it finds, so OnResize has to
    // start from these values, or the levels would change further with each resize.
    for (const Ref<Object>& part : {Ref(m_content->Parent()), m_studio, Ref(m_studio->Find("stars")), Ref(Owner().Find("says"))})
        m_drawn.push_back({part, part->LocalPosition(), part->LocalScale(), part->Size()});
    // Before the first card is copied, because FitIn also sets the font size of the model's title.
    FitIn(rows.size());
    InitChapterItem(*rows.front());
    // May run just once per opening, as it marks the stars as seen. With 7 stars, 2 of them new,
    // the canvas starts at 5 and PaintOn brings it to 7.
    std::vector<int> won = WonSince(type, chapter);
    ShowStars(float(Model().GetStarNumByChapter(type, chapter) - int(won.size())));
    Start(CreateLevelItem());
    if (!won.empty())
        Start(PaintOn(std::move(won)));
    Start(MoveToMaxLevel());
    // The delay gives CreateLevelItem time to make the card the guide points at.
    After(&Owner(), 0.2f, [this] { ShowGuide(); });
}

void FindFaultLevelPanel::OnResize() {
    GalleryScreen::OnResize();
    // Empty until the first frame has run, and until then there is nothing to put back.
    if (m_drawn.empty())
        return;
    for (const Drawn& drawn : m_drawn) {
        drawn.part->SetLocalPosition(drawn.place);
        drawn.part->SetLocalScale(drawn.scale);
        drawn.part->SetSize(drawn.size);
    }
    FitIn(Model().GetLevelList(type, chapter).size());
}

// All pictures are in sight: where there are many, they are smaller. On a narrow screen the studio is, too, and there is more room
// above it for what is said.
void FindFaultLevelPanel::FitIn(size_t pictures) {
    constexpr size_t kLarge = 4;
    constexpr float kSmall = 0.66f, kFullWidth = 1334, kStudio = 660, kNarrow = 0.8f, kReadable = 0.8f, kTitle = 22;
    Object *levels = m_content->Parent(), *says = Owner().Find("says").Get();
    const float width = Owner().Size().x;
    // With a width of 1000 and levels 800 wide, the wall takes 640 and leaves a room of 360. The
    // studio shrinks to 360 / 660, about 0.55, and its stars grow by 0.8 * 660 / 360, about 1.47,
    // so that they end up at 0.8 however small the studio gets.
    if (kFullWidth - width > 1) {
        const float wall = levels->Size().x * kNarrow, room = width - wall;
        levels->SetLocalScale(kNarrow);
        levels->SetLocalPosition({room / 2 - 6, -4});
        m_studio->SetLocalScale(room / kStudio);
        m_studio->SetLocalPosition({-wall / 2, m_studio->LocalPosition().y});
        m_studio->Find("stars")->SetLocalScale(kReadable * kStudio / room);
        says->SetLocalPosition({-wall / 2, 142});
        says->SetSize({room - 40, 150});
    }
    if (pictures > kLarge) {
        // Larger by 1 / 0.66 and then scaled by 0.66, the frame covers the same area on the screen
        // but has room for more cards. On a narrow screen this comes on top of the 0.8, giving
        // about 0.53. The title's font grows likewise and still looks like 22.
        levels->SetSize(levels->Size() * (1 / kSmall));
        levels->SetLocalScale(levels->LocalScale().x * kSmall);
        m_model->At<Label>("title").SetFontSize(kTitle / kSmall);
    }
}

void FindFaultLevelPanel::InitChapterItem(const FindFaultLevelInfo& first) {
    At<Label>("name/text").SetText(Texts::Of(first.chapterName));
    At<Label>("says/text").SetText(Texts::Of(first.chapterDesc));
}

void FindFaultLevelPanel::ShowStars(float stars) {
    const int all = Model().GetAllStarNumByChapter(type, chapter);
    m_studio->At<PaintedImage>("canvas").ShowChapter(type, chapter, stars);
    auto bar = m_studio->Find("stars/bar");
    // stars is a float because PaintOn counts up through fractions: at 5.6 of 12 the bar stands at
    // about 0.47, while the text says 5/12.
    bar->Get<Slider>()->SetValue(stars / float(all));
    bar->At<Label>("text").SetText(ToText(int(stars)) + "/" + ToText(all));
}

// The new stars fly to the others, and he paints what they are worth.
Task FindFaultLevelPanel::PaintOn(std::vector<int> won) {
    // won is taken by value, since the coroutine goes on long after OnFirstFrame has returned.
    constexpr float kFlight = 0.6f, kEach = 0.15f, kPaints = 1.4f;
    const float stars = float(Model().GetStarNumByChapter(type, chapter)), before = stars - float(won.size());
    auto goal = m_studio->Find("stars/star");
    co_await Seconds(0.6f);
    for (int level : won) {
        auto card = m_content->Find("level" + ToText(level));
        // Some cards may not be on the wall. Their stars do not fly but are still painted, as the
        // count at the end covers them all.
        if (!card)
            continue;
        Object* star = Object::Create("star", &Owner());
        auto& image = star->Add<Image>();
        // A star in flight must not catch taps meant for what lies below it.
        image.touch = false;
        image.SetPicture("skin/star_bit");
        star->SetSize(goal->Size());
        star->SetPosition(card->Find("star")->Position());
        MoveTo(star, goal->Position(), kFlight).SetEase(Ease::InOutQuad).OnEnd([=] {
            star->Destroy();
            PunchScale(goal, 0.3f, 0.3f);
        });
        co_await Seconds(kEach);
    }
    // The last star has already flown for the 0.15 s waited in the loop; the other 0.45 s bring it
    // to its goal, and then the painting begins.
    co_await Seconds(kFlight - kEach);
    NumberTo(m_studio, before, stars, kPaints, [this](float shown) { ShowStars(shown); });
}

// The first one without a star, or none
int FindFaultLevelPanel::NextToPlay() const {
    for (const auto& row : Model().GetLevelList(type, chapter)) {
        const auto info = Model().GetFindFualtInfo(type, chapter, row->level, false);
        // A missing record counts as no star. Levels that are still shut are passed over, so the
        // result is one that can be played at once.
        if ((!info || info->starNum == 0) && Model().GetLevelState(type, chapter, row->level) == Open)
            return row->level;
    }
    return 0;
}

// One a frame, so that a long chapter is there at once. What only a video opens, and all after it, is shown when the level
// before has a star.
Task FindFaultLevelPanel::CreateLevelItem() {
    for (const auto& row : Model().GetLevelList(type, chapter)) {
        if (row->unlockedType == NeedsVideo && row->unlockedCs == 1 && !Model().GetLevelStar(type, chapter, row->level))
            co_return;
        Object* card = m_model->Copy(m_content);
        card->SetName("level" + ToText(row->level));
        card->SetActive(true);
        UpdateLevelItem(*card, *row);
        card->SetLocalScale(0.8f);
        ScaleTo(card, 1, 0.25f).SetEase(Ease::OutBack);
        // Handing back control after each card means that cards are still missing while others are
        // shown; whoever looks one up has to expect that.
        co_await NextFrame();
    }
}

void FindFaultLevelPanel::UpdateLevelItem(Object& card, const FindFaultLevelInfo& row) {
    constexpr int kLevel = 9006;
    // Asked for with true, because info is used below without a test for null.
    auto info = Model().GetFindFualtInfo(type, chapter, row.level, true);
    LevelState state = Model().GetLevelState(type, chapter, row.level);
    std::string number = ToText(row.level);
    // NextToPlay returns open levels only, so glow and play never meet the shut look. On that card
    // the play button takes the place of the stars.
    const bool next = row.level == NextToPlay();
    card.Get<Button>()->argument = card.At<Button>("play").argument = number;
    card.At<Label>("title").SetText(type == HiddenThings ? number + "-" + Texts::Of(row.levelName)
                                                         : Texts::Of(kLevel) + " " + number);
    Image& picture = card.At<Image>("icon/icon");
    picture.SetPicture(Painting::OfLevel(type, chapter, row.level));
    // After SetPicture, since the size comes from the picture.
    picture.SetNativeSize();
    picture.SetLook(state == Open ? Look::Normal : Look::Grey);
    picture.Owner().SetAlpha(state == Open ? 1 : 0.45f);

    auto show = [&](const char* part, bool shown) { card.Find(part)->SetActive(shown); };
    show("frame", state == Open);
    show("shut", state != Open);
    show("glow", next);
    show("play", next);
    show("star", state == Open && !next);
    for (int i = 1; i <= 3; ++i)
        card.Find("star/" + ToText(i) + "/on")->SetActive(i <= info->starNum);
    show("head", state == NeedsFriend);
    // unlockedCs is a friend, a land or a level, depending on the state. It is filled in for both
    // parts, and the state decides which of them is seen.
    card.At<Image>("head/img").SetPicture(Locks::FaceOf(row.unlockedCs));
    show("yun", state == NeedsLand);
    show("cd", state == NeedsVideo);
    show("level", state == NeedsLevel);
    card.At<Label>("level/Text").SetText(ToText(row.unlockedCs));
    show("lock", state == NeedsStar);
    // The cards are made in the order of the list, so the last one to write here is the furthest
    // open level. MoveToMaxLevel reads it after its wait and stays put if it is empty.
    if (state == Open)
        m_last = &card;
}

Task FindFaultLevelPanel::MoveToMaxLevel() {
    co_await Seconds(0.5f);
    auto levels = m_content->Parent()->Get<ScrollView>();
    if (m_last)
        levels->GlideTo(levels->Within(levels->OffsetOf(*m_last)), 1);
}

void FindFaultLevelPanel::ClickLevelItem(int level) {
    // Asked again at the tap, not remembered from when the card was drawn.
    LevelState state = Model().GetLevelState(type, chapter, level);
    if (state == Open)
        Play(level);
    else
        Explain(*Model().GetLevelInfo(type, chapter, level), state);
}

void FindFaultLevelPanel::Explain(const FindFaultLevelInfo& row, LevelState state) {
    switch (state) {
        case NeedsFriend: return Locks::OpenUnlockedRole(row.unlockedCs, type, chapter);
        case NeedsLand:
            // At role level 0 the tap has no effect, and no message comes either.
            if (GameData::Instance().playInfo->roleLevel > 0)
                DialogManager::Call("OpenUnlockYun", row.unlockedCs);
            return;
        case NeedsVideo: return OpenByVideo(row.level);
        case NeedsLevel: return Locks::OpenUnlockedLevel(row.unlockedCs);
        // Reached by NeedsStar and NoSuchLevel, which have no dialog of their own here.
        default: return Refuse();
    }
}

void FindFaultLevelPanel::OpenByVideo(int level) {
    Locks::OpenUnlockedWatchCd(Model().Key(type, chapter, level), [self = Ref<FindFaultLevelPanel>(this), level] {
        // The panel may have been closed while the video ran; then the level is not started.
        if (self)
            self->Play(level);
    });
}

void FindFaultLevelPanel::Refuse() {
    SoundManager::PlaySoundEffect("xiaoyouxi_weijiesuo");
    m_tips->SetActive(true);
    // Tapped at 0 s and again at 1.5 s, the message would go at 2 s if the first timer still ran;
    // so it stays until 3.5 s.
    Tweens::Kill(m_tips);
    After(m_tips, 2, [tips = m_tips] { tips->SetActive(false); });
}

void FindFaultLevelPanel::Play(int level) {
    SoundManager::PlaySoundEffect("button_click");
    Owner().Destroy();
    GalleryScreen::ShowLevel(type, chapter, level);
    // The guide is over as soon as any level is played, in whichever game.
    HiddenThingsWay::End();
}

void FindFaultLevelPanel::ShowGuide() {
    constexpr int kStartHere = 8994;
    // The card may not be there yet or at all, as CreateLevelItem makes them one by one; then
    // nothing is pointed at.
    if (auto first = m_content->Find("level1"); first && type == HiddenThings)
        HiddenThingsWay::Point(Owner(), first, GuideBase::kBelow, kStartHere);
}

void FindFaultLevelPanel::ClickBack() {
    Owner().Destroy();
    // Passing the game along opens the gallery at the tab the player came from.
    DialogManager::Call("OpenFindFaultDlg", type);
}

void FindFaultLevelPanel::ClickHome() {
    SoundManager::PlaySoundEffect("button");
    Owner().Destroy();
}
